#include "devtools/scripts/developer_overlay.h"

#include "aircraft/aircraft.h"
#include "app/texts/localization.h"
#include "devtools/cheatpanel/cheat_table.h"
#include "engine/platform/graphics.h"
#include "engine/platform/window.h"
#include "features/skins/skins_manager.h"
#include "foundation/string_ext.h"
#include "ui/effects/materials_applyer.h"

#include <cstdio>

namespace game {

COMPONENT(ConsoleLog)
COMPONENT(FPSCounter)

CHEATS(ScreenCheats, "Game") {
    Category({.Id = "Screen", .SortOrder = 3});
    Value(MEMBER(FrameRate), &Self::SetFrameRate, {.Name = "Frame Rate"});
    Value(MEMBER(ShowLog), &Self::SetShowLog, {.Name = "Log", .SortOrder = 1});
    Value(MEMBER(Shadows), &Self::SetShadows, {.SortOrder = 2});
    Value(MEMBER(VerticalSync), &Self::SetVerticalSync, {.Name = "Vertical Sync", .SortOrder = 3});
    Value(MEMBER(Preset), &Self::SetPreset, {.Name = "Samples And Filtering", .SortOrder = 4});
    Value(MEMBER(BareMetal), &Self::SetBareMetal, {.Name = "Airplane Without Paint", .SortOrder = 5});
    Button(MEMBER(NextLanguage), {.Name = "Next Language", .SortOrder = 6});
}

// ---- The log ----------------------------------------------------------------------------------------------------------------------------
void ConsoleLog::OnEnable() {
    m_before = std::exchange(logSink, [this](Severity kind, const std::string& message) {
        Add(kind, message);
        if (m_before) m_before(kind, message);
        else if (kind != Severity::Info || verboseLog) std::fprintf(stderr, "%s\n", message.c_str());
    });
}
void ConsoleLog::OnDisable() { logSink = std::exchange(m_before, {}); }

void ConsoleLog::Add(Severity kind, const std::string& message) {
    static constexpr const char* names[] = {"", "Warning", "Error"};
    std::string text = kind == Severity::Info ? message : Format("[!!{0}] {1}", names[int(kind)], message);
    std::lock_guard hold(m_lock);
    for (size_t from = 0, to; from <= text.size(); from = to + 1) {
        to = std::min(text.find('\n', from), text.size());
        m_logs.push_back(text.substr(from, to - from));
    }
    while (m_logs.size() > Most) m_logs.pop_front();
    m_changed = true;
}
std::vector<std::string> ConsoleLog::Lines() const {
    std::lock_guard hold(m_lock);
    return {m_logs.begin(), m_logs.end()};
}
void ConsoleLog::OnUpdate() {
    {
        std::lock_guard hold(m_lock);
        if (!std::exchange(m_changed, false)) return;
    }
    std::string text;
    for (auto& line : Lines()) text += line.starts_with("[!!") ? "<color=#FF5A5F>" + line + "</color>\n" : line + "\n";
    m_label->SetText(text);
}

// ---- Frames -----------------------------------------------------------------------------------------------------------------------------
void FPSCounter::InitializeFPSCounter() {
    m_accumulatedFPS = 0;
    m_nextFlushTime = Time::real + m_fpsMeasurePeriod;
}
void FPSCounter::CountFrame(double now) {
    ++m_accumulatedFPS;
    if (now < m_nextFlushTime) return;
    const int fps = int(float(std::exchange(m_accumulatedFPS, 0)) / m_fpsMeasurePeriod);
    m_nextFlushTime += m_fpsMeasurePeriod;
    m_textComponent->SetText(fps < m_maxFPS ? Format("{0} FPS", fps) : Format("{0}+ FPS", m_maxFPS));
}

// ---- Both of them -----------------------------------------------------------------------------------------------------------------------
template<class T> static Ref<T> Find() { return Node::FindFirst<T>(Node::InactiveToo); }
template<class T> static T& FindOrMake() {
    if (!Find<T>()) Instantiate("UI/CheatOverlay").KeepAcrossLoads();
    return *Find<T>();
}
template<class T> static bool IsShown() { return Find<T>() && Find<T>()->node->Active(); }

bool ScreenCheats::FrameRate() { return IsShown<FPSCounter>(); }
void ScreenCheats::SetFrameRate(bool on) {
    auto& counter = FindOrMake<FPSCounter>();
    if (on) counter.InitializeFPSCounter();
    counter.node->SetActive(on);
}
bool ScreenCheats::ShowLog() { return IsShown<ConsoleLog>(); }
void ScreenCheats::SetShowLog(bool on) { FindOrMake<ConsoleLog>().node->SetActive(on); }

// ---- How it is drawn --------------------------------------------------------------------------------------------------------------------
bool ScreenCheats::Shadows() { return Sun::Current() && Sun::Current()->shadows; }
void ScreenCheats::SetShadows(bool on) { if (auto sun = Sun::Current()) sun->shadows = on; }
bool ScreenCheats::VerticalSync() { return Window::WaitsForScreen(); }
void ScreenCheats::SetVerticalSync(bool on) { Window::WaitForScreen(on); }
int ScreenCheats::Preset() { return Graphics::preset; }
void ScreenCheats::SetPreset(int preset) { Graphics::preset = std::clamp(preset, 0, 5); }

// Its form alone: faults of a model show on plain metal.
static Ref<MaterialsApplyer> stripped;
bool ScreenCheats::BareMetal() { return bool(stripped); }
void ScreenCheats::SetBareMetal(bool on) {
    if (on == BareMetal()) return;
    if (!on) {
        stripped->Revert();
        stripped->node->Remove(*std::exchange(stripped, {}));
        return;
    }
    auto flown = Node::FindFirst<Aircraft>();
    auto stands = Node::FindFirst<SkinSwitcher>();
    if (!flown && !stands) return;
    stripped = &(flown ? flown->node : stands->node)->Add<MaterialsApplyer>();
    stripped->material1 = Resources::Load<Material>("Materials/Airliner/Bare");
    stripped->Apply();
}

void ScreenCheats::NextLanguage() {
    Localization::Instance().ChangeToNextSupportedLanguage();
    Localization::Instance().Initialize();
}

}  // namespace game
