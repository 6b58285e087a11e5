#pragma once
#include "engine/engine.h"

// The account, what the player calls himself, tutorials, tracking.
namespace game {

struct InitPilotRequest { bool IgnoreLicenses = false; FIELDS(IgnoreLicenses) };
struct RecoverPilotRequest { bool CreateEmptyPilot = false; FIELDS(CreateEmptyPilot) };
struct StatisticValue { std::string StatisticName; int Value = 0; FIELDS(StatisticName, Value) };
struct KeysRequest { std::vector<std::string> Keys; FIELDS(Keys) };
struct VersionRequest { int VersionNumber = 0; FIELDS(VersionNumber) };
struct AchievementRequest { std::string AchievementID; FIELDS(AchievementID) };
struct ReplayRequest { std::string PlayFabId; FIELDS(PlayFabId) };
struct ReplayFile { std::string DownloadUrl; FIELDS(DownloadUrl) };
struct ReplayResult { OrderedMap<std::string, ReplayFile> Metadata; FIELDS(Metadata) };
struct TutorialRequest { std::string TutorialCode, StepCode; FIELDS(TutorialCode, StepCode) };
struct TrackRequest { std::string Key; std::optional<int64_t> End; FIELDS(Key, End) };
struct ClickRequest { std::string ItemId, Scenario; std::optional<std::string> ReferenceCode; FIELDS(ItemId, Scenario, ReferenceCode) };
struct NavigationRequest { std::string FromScreen, ToScreen; FIELDS(FromScreen, ToScreen) };

}  // namespace game
