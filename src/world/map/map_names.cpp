#include "world/map/map_names.h"

#include "world/map/map_renderers.h"
#include "world/map/pins.h"

namespace game {

std::vector<Rect> MapNames::Spread() {
    TakeCovered();
    TakePins();
    TakeRouteEnds();
    m_dots = m_taken.size();

    NameHubs();
    NameRouteEnds();
    NamePoints();
    NameCities();
    return std::move(m_taken);
}

static Ref<PinBase> ViewOf(const MapPin& pin) { return pin.PinSceneObject ? pin.PinSceneObject->Get<PinBase>() : nullptr; }

// Those that are seen from afar first.
template<class View> static std::vector<View*> ViewsOf(const MapManager& map) {
    std::vector<View*> views;
    for (auto& pin : map.VisiblePins)
        if (auto* view = dynamic_cast<View*>(ViewOf(*pin).Get())) views.push_back(view);
    std::ranges::stable_sort(views, std::greater(), [](View* view) { return view->Pin()->ZoomFrom; });
    return views;
}

// ---- What isn't a name ------------------------------------------------------------------------------------------------------------------
void MapNames::TakeCovered() {
    for (const Rect& covered : {m_map.Covered, m_map.Keys}) if (covered.Width() > 0) m_taken.push_back(covered);
}

void MapNames::TakePins() {
    for (auto& pin : m_map.VisiblePins) {
        const auto view = ViewOf(*pin);
        const bool isClosed = view && !view->node->ActiveSelf();         // a hub that isn't his yet: a mere ring
        if (isClosed) view->MapChanged();              // it doesn't hear of moves
        if (dynamic_cast<PinSelection*>(view.Get())) continue;           // it lies on something that has a name

        const Vec2 at(pin->Position);
        const bool isHub = pin->IsAirportOfPlayer(), isPoint = dynamic_cast<PinPoint*>(view.Get());
        if (pin->ShowAlways && !isHub) {               // an airplane, with its headings below
            const float scale = m_map.PinScale;
            Take(at, Vec2(28) * scale);
            m_taken.push_back({at - Vec2(50, 80) * scale, at + Vec2(50, -46) * scale});
        } else if (isHub || isPoint || pin->pinType == MapPin::Type::GENERIC) {
            Take(at, Vec2(isPoint || isClosed ? PinPoint::Dot : 20));
        }
    }
}

// A short route would be gone below the name of its own hub.
void MapNames::TakeRouteEnds() {
    for (auto& [from, to] : m_routes)
        for (auto& end : {from, to}) Take(Vec2(m_map.CalculatePinPosition360(end.y, end.x)), Vec2(8));
}

// ---- Room -------------------------------------------------------------------------------------------------------------------------------
bool MapNames::IsFree(const Rect& name) const {
    return std::ranges::none_of(m_taken, [&](const Rect& one) { return one.Overlaps(name); });
}
bool MapNames::IsOffDots(const Rect& name) const {
    return std::ranges::none_of(std::span(m_taken).first(m_dots), [&](const Rect& one) { return one.Overlaps(name); });
}

bool MapNames::PutBeside(PinBase& view, float height, const std::function<bool(const Rect& name)>& hasRoom) {
    constexpr float away = 21;
    const Vec2 at(view.Pin()->Position), half = Vec2(view.NameWidth(), height) / 2.f;
    for (Vec2 side : {Vec2(1, 0), Vec2(-1, 0), Vec2(0, 1), Vec2(0, -1)}) {
        const Vec2 middle = at + side * (half + away);
        const Rect name{middle - half, middle + half};
        if (!hasRoom(name)) continue;
        view.PutName(side);
        m_taken.push_back(name);
        m_told.push_back(at);
        return true;
    }
    view.PutName(Vec2(0));
    return false;
}

// ---- Names ------------------------------------------------------------------------------------------------------------------------------
// Those that are lit choose first, then those in front. They have short names where the whole ones have no room; from afar some have none,
// and a closed one never has.
void MapNames::NameHubs() {
    std::vector<PinBase*> hubs;
    for (auto& pin : m_map.mgAirports()) if (const auto view = ViewOf(*pin); view && view->node->ActiveSelf()) hubs.push_back(view.Get());
    std::ranges::reverse(hubs);                        // southern ones stand in front
    std::ranges::stable_partition(hubs, [](PinBase* hub) { return hub->node->Get<CanvasGroup>()->Alpha() == 1; });

    const float edge = MapManager::CanvasHeight / 2 * float(Screen::width) / float(Screen::height);
    const float from = std::max(m_map.NamesWithin.x, -edge), to = std::min(m_map.NamesWithin.y, edge);
    const auto hasRoom = [&](const Rect& name) {
        return name.min.x >= from && name.max.x <= to && name.min.y >= m_map.NamesAbove && IsFree(name);
    };
    constexpr float height = 40;
    for (PinBase* hub : hubs) {
        hub->RefreshLabel(m_map.ActualZoom());
        if (PutBeside(*hub, height, hasRoom)) continue;
        hub->RefreshLabel(FLT_MAX);                    // as if from afar: its short name
        PutBeside(*hub, height, hasRoom);
    }
}

// They always have one, and so do the charter fleet's airports.
void MapNames::NameRouteEnds() {
    const auto isFree = [this](const Rect& name) { return IsFree(name); };
    const auto isOffDots = [this](const Rect& name) { return IsOffDots(name); };
    const auto anywhere = [](const Rect&) { return true; };
    for (auto& pin : m_map.VisiblePins) {
        const bool isCharter = pin->pinType == MapPin::Type::CHARTER_AIRPORT;
        const auto view = isCharter || pin->pinType == MapPin::Type::GENERIC ? ViewOf(*pin) : nullptr;
        if (!view || !view->NameWidth()) continue;
        const float height = isCharter ? 40 : 34;
        if (!PutBeside(*view, height, isFree) && !PutBeside(*view, height, isOffDots)) PutBeside(*view, height, anywhere);
    }
}

// Beside a way that leads north, below one that leads east.
void MapNames::NamePoints() {
    static constexpr Vec2 besideNorth[] = {{1, 0}, {-1, 0}, {0, -1}, {0, 1}, {0, -2}, {0, 2}};
    static constexpr Vec2 besideEast[] = {{0, -1}, {0, 1}, {1, 0}, {-1, 0}, {0, 2}, {0, -2}};
    for (PinPoint* point : ViewsOf<PinPoint>(m_map)) {
        const MapPin& pin = *point->Pin();
        const bool leadsEast = std::abs(std::sin(glm::radians(pin.Angle))) > 0.7f;
        const auto& sides = leadsEast ? besideEast : besideNorth;
        const auto side = std::ranges::find_if(sides, [&](Vec2 one) { return IsFree(point->NameAt(one)); });
        const bool isTold = std::ranges::find(m_told, Vec2(pin.Position)) != m_told.end();
        const bool isNamed = side != std::end(sides) && !isTold;
        point->PutName(isNamed ? *side : Vec2(0));
        if (isNamed) m_taken.push_back(point->NameAt(*side));
    }
}

// They go a little aside where they would lie on something, or on a route.
void MapNames::NameCities() {
    std::vector<std::pair<Vec2, Vec2>> lines;
    for (auto& [from, to] : m_routes) {
        const Vec2 start(m_map.CalculatePinPosition360(from.y, from.x));
        const float shortWay = to.x - 360 * std::round((to.x - from.x) / 360);
        const Vec2 along(m_map.CalculatePinPosition(to.y, shortWay) - m_map.CalculatePinPosition(from.y, from.x));
        lines.emplace_back(start, start + along);
    }
    auto isCrossed = [&](const Rect& name) {
        return std::ranges::any_of(lines, [&](auto& line) {
            const Vec2 part = MapRouteLayer::Within(name, line.first, line.second);
            return part.x < part.y;
        });
    };

    for (PinCity* city : ViewsOf<PinCity>(m_map)) {
        const Vec2 at(city->node->LocalPosition()), half = city->NameSize() / 2.f;
        auto name = [&](Vec2 away) { return Rect{at + away - half, at + away + half}; };
        const float aside = half.x + 16;               // its airport may lie there, too
        const Vec2 places[] = {{0, 0}, {0, 24}, {0, -24}, {0, 32}, {0, -32}, {aside, 0}, {-aside, 0}};
        const auto place = std::ranges::find_if(places, [&](Vec2 one) { return IsFree(name(one)) && !isCrossed(name(one)); });
        const bool hasRoom = place != std::end(places);
        city->MoveName(hasRoom ? std::optional(*place) : std::nullopt);
        if (hasRoom) m_taken.push_back(name(*place));
    }
}

}  // namespace game
