#pragma once
#include "engine/ui_kit.h"

#include <deque>
#include <mutex>

namespace game {

// The last lines of the log, on the screen while it is switched on. Errors and warnings are red.
class ConsoleLog : public Component {
public:
    static constexpr size_t Most = 75;                                   // lines
    void Add(Severity kind, const std::string& message);
    std::vector<std::string> Lines() const;                              // the oldest first

protected:
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    mutable std::mutex m_lock;                                           // others log, too
    std::deque<std::string> m_logs;
    bool m_changed = false;
    std::function<void(Severity, const std::string&)> m_before;          // who heard of it until then
    Ref<Label> m_label;
    FIELDS(m_label)
};

// Frames of the last half second, as so many in a second. Hidden until somebody begins to count.
class FPSCounter : public Component {
public:
    void InitializeFPSCounter();
    void CountFrame(double now);                                         // seconds of real time
protected:
    void OnCreate() override { node->SetActive(false); }
    void OnUpdate() override { CountFrame(Time::real); }
private:
    Ref<Label> m_textComponent;
    float m_fpsMeasurePeriod = 0.5f;                                     // seconds
    int m_maxFPS = 500;                                                  // that it tells apart
    FIELDS(m_textComponent, m_fpsMeasurePeriod, m_maxFPS)
    int m_accumulatedFPS = 0;
    double m_nextFlushTime = 0;
};

// What lies over all pages and flights, and how those are drawn until the next scene.
struct ScreenCheats {
    static bool FrameRate();
    static void SetFrameRate(bool on);
    static bool ShowLog();
    static void SetShowLog(bool on);
    static bool Shadows();
    static void SetShadows(bool on);
    static bool VerticalSync();
    static void SetVerticalSync(bool on);
    static int Preset();                                                 // 0 to 5; pictures are filtered as it was when they were read
    static void SetPreset(int preset);
    static bool BareMetal();
    static void SetBareMetal(bool on);                                   // the airplane in flight or in the hangar
    static void NextLanguage();                                          // to see a page in all of them
};

}  // namespace game
