#include "devtools/beginner/hands.h"

namespace game {

static Rect OnScreen(const Node& node) {
    Vec3 corners[4];
    node.Rectangle()->WorldCorners(corners);
    return {Vec2(corners[0]), Vec2(corners[2])};
}
// Where its handle is then: along the longer side of its way.
static Vec2 HandleAt(const Node& lever, float value) {
    const Rect way = OnScreen(*lever.FindBelow("Way"));
    Vec2 place = OnScreen(*lever.FindBelow("Handle")).Center();
    const int along = way.Height() > way.Width();
    place[along] = Lerp(way.min[along], way.max[along], value);
    return place;
}

// A hand shows a place with the tip of its finger.
static Vec2 Middle(const Node& node) { return node.name.starts_with("click") ? Vec2(node.Position()) : OnScreen(node).Center(); }

// ---- Keys -------------------------------------------------------------------------------------------------------------------------------
void BeginnersHands::Key(const char* name, bool down) {
    bool& isHeld = m_held[name];
    if (isHeld != down) Input::Events::Key(name, isHeld = down);
}
void BeginnersHands::Arrows(int right, int up) {
    Key("RightArrow", right > 0);
    Key("LeftArrow", right < 0);
    Key("DownArrow", up > 0);
    Key("UpArrow", up < 0);
}

// ---- The mouse --------------------------------------------------------------------------------------------------------------------------
void BeginnersHands::Keep(Gesture gesture) {
    m_keeps = gesture.on;
    if (m_todo.empty()) m_todo.push_back(std::move(gesture));
}

void BeginnersHands::Begin(const Gesture& gesture) {
    const Node& node = *gesture.on;
    m_from = Middle(gesture.lever ? *node.FindBelow("Handle") : node);
    m_to = gesture.lever ? HandleAt(node, *gesture.lever) : m_from;
    m_since = 0;
    m_pressed = true;
    Input::Events::Mouse(m_from, 0, true);
}

void BeginnersHands::Move(float seconds) {
    constexpr float pulls = 0.4f, taps = 0.1f;         // seconds
    if (m_todo.empty()) return;

    const Gesture now = m_todo.front();
    const bool isThere = now.on && now.on->Active();
    if (isThere && !m_pressed) return Begin(now);

    m_since += seconds;
    const float takes = now.lever ? pulls : taps;
    if (isThere) Input::Events::Mouse(glm::mix(m_from, m_to, Clamp01(m_since / takes)));
    if (isThere && m_since < takes + seconds) return;

    const bool stays = isThere && m_keeps == now.on && m_todo.size() == 1;
    if (stays) return;
    if (std::exchange(m_pressed, false)) Input::Events::Mouse(m_to, 0, false);
    m_todo.pop_front();
}

void BeginnersHands::LetGo() {
    Arrows(0, 0);
    if (std::exchange(m_pressed, false)) Input::Events::Mouse(m_to, 0, false);
    m_todo.clear();
    m_keeps = nullptr;
}

}  // namespace game
