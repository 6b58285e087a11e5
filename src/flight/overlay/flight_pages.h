#pragma once
#include "engine/engine.h"

namespace game {

class RW_FlightActivity;
class UIContent;

// The pages that a flight opens. They stand above it, so each comes from a factory that they fill in, and is told what it needs through a
// small interface. Without a factory, or where it answers null, there is no such page and the flight goes on without.
struct IBriefingContent {
    virtual ~IBriefingContent() = default;
    virtual void InitForPause(Callback<> resume) = 0;                    // it becomes the pause page
};
struct BriefingContentFactory {
    static inline std::function<Ref<UIContent>(const RW_FlightActivity&)> CreateBriefingContent;
};

struct IMissionEndContent {
    virtual ~IMissionEndContent() = default;
    virtual void InitAsCompleted() = 0;
    virtual void InitAsFailed(const std::string& message) = 0;           // why, as the player reads it
};
struct MissionEndContentFactory {
    static inline std::function<Ref<UIContent>(const RW_FlightActivity&)> CreateMissionEndContent;
    static const char* PageOf(const RW_FlightActivity& activity);        // its template in UI/
    // Where nobody has a debrief: how it went, and the ways on. The key of a text, and lines as the player reads them.
    static void ShowPlainEnd(const char* title, const std::string& message, bool completed);
    static void ShowCannotBegin();                                       // something that the flight needs is missing: the log says what
};

// The page "ReplayContent", where a flight is watched again.
struct IReplayContent {
    virtual ~IReplayContent() = default;
    virtual void SetCameraTitleText(const std::string& text) = 0;        // where one looks from
    virtual void Play() = 0;
    static IReplayContent* Current();                                    // null: it is not open
};

}  // namespace game
