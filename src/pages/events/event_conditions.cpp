#include "pages/events/event_conditions.h"

#include "app/texts/localization.h"
#include "backend/client/utils_api.h"
#include "features/economy/shop_manager.h"
#include "features/events/live_ops_event_manager.h"
#include "foundation/string_ext.h"
#include "layouts/fill.h"
#include "model/server_time.h"
#include "pages/events/event_lobby.h"
#include "pages/flight_words.h"
#include "pages/hangar/airplanes_content.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"
#include "world/flights/player_career.h"

namespace game {

COMPONENT(EventEntryConditionViewer)
COMPONENT(EventEntryInfoConditionViewer, EventEntryConditionViewer)
COMPONENT(EventEntryAirplaneConditionViewer, EventEntryConditionViewer)
COMPONENT(EventEntryAirplanePreview)
COMPONENT(EventEntryNoneConditionViewer, EventEntryConditionViewer)
COMPONENT(EventEntryConditionButtonViewer, EventEntryConditionViewer)
COMPONENT(EventEntryNoneConditionButtonViewer, EventEntryConditionButtonViewer)
COMPONENT(EventEntryFlightPassConditionButtonViewer, EventEntryConditionButtonViewer)
COMPONENT(EventEntryHangarConditionButtonViewer, EventEntryConditionButtonViewer)
COMPONENT(EventEntryShopConditionButtonViewer, EventEntryConditionButtonViewer)
COMPONENT(LiveOpsEventTileConditionViewer)

// ---- The airplanes ----------------------------------------------------------------------------------------------------------------------

void EventEntryAirplanePreview::Setup(const std::shared_ptr<PlaneStateModel>& plane) {
    m_airplaneName->SetText(FlightWords::Airplane(plane->Code));
    m_checkMark->SetActive(plane->IsUsable());
    node->Get<CanvasGroup>()->SetAlpha(plane->IsUsable() ? 1 : 0.5f);
}

void EventEntryAirplaneConditionViewer::Display(const std::shared_ptr<EventModel>& event) {
    std::vector<std::shared_ptr<PlaneStateModel>> planes;
    for (auto& condition : event->EntryConditions)
        if (condition.Type == EntryConditionType::Airplane)
            for (auto& code : Split(condition.Code, ','))
                if (auto plane = event->FindPlane(code)) planes.push_back(plane);
    Fill(*m_airplanes, *m_template, planes);
}

// A line has one airplane less where the names are too long for it. Beside the second stands how many more there are.
void EventEntryNoneConditionViewer::Display(const std::shared_ptr<EventModel>& event) {
    using Planes = std::vector<std::shared_ptr<PlaneStateModel>>;
    const auto& planes = event->Planes;
    size_t shown = 0;
    const auto fill = [&](Node& places, Node& line) {
        for (size_t count = std::min(LINE_MAX_PLANES_TO_SHOW, planes.size() - shown);; --count) {
            const auto from = planes.begin() + long(shown);
            Fill(places, *m_template, Planes(from, from + long(count)));
            const size_t more = planes.size() - shown - count;
            m_moreIndicatorHolder->SetActive(more > 0);
            m_moreIndicator->SetText(Format("+{0}", more));
            if (count <= 1 || Layout::SizesOf(*line.Rectangle(), 0).preferred <= m_lineWidth) return void(shown += count);
        }
    };
    fill(*m_parentFirstLine, *m_parentFirstLine);
    m_secondLine->SetActive(planes.size() > shown);
    if (planes.size() > shown) fill(*m_parentSecondLine, *m_secondLine);
}

// ---- The way in, or to what is missing --------------------------------------------------------------------------------------------------

void EventEntryNoneConditionButtonViewer::Display(const std::shared_ptr<EventModel>& event) {
    m_currentModel = event;
    const bool isFlown = event->Type == EventType::Flight_Activities;
    const int level = event->MissingLevel(PlayerCareer::Current()->Level());
    node->Find("Badge")->Get<CountBadge>()->SetCount(int(event->UnclaimedThresholds));
    node->Get<Button>()->SetInteractable(!level);
    node->Get<Box>()->SetLook(event == LiveOpsEventLobby::Next() ? "key.yellow" : "key.blue");
    if (level) return node->GetBelow<Label>()->SetText(Format(Localization::Get("liveops_unlock_requirement"), level));
    node->GetBelow<Label>()->SetText(Localization::Get(event->IsUnderWay() ? "liveops_lobby_continue"
            : event->HasEntered() && !isFlown                              ? "liveops_main_show_rewards"
                                                                           : "liveops_lobby_enter"));
}
void EventEntryNoneConditionButtonViewer::Enter() {
    auto& manager = LiveOpsEventManager::Instance();
    auto key = node->Get<Button>();
    const Callback<> ended{key, [key] { key->SetInteractable(true); }};
    key->SetInteractable(false);
    PlayerTracker::Instance().TrackItemClicked("EventTile", std::to_string(m_currentModel->Id));
    if (m_currentModel->IsOver(ServerNow())) manager.UpdateCurrentLiveOpsEvents(ended);                  // it goes
    else manager.EnterEvent(m_currentModel, ended, ended);
}

void EventEntryFlightPassConditionButtonViewer::Enter() {
    ShopManager::Instance().ShowShop(ShopCategoryType::ShopPacc);        // the season's premium levels come with it
}
void EventEntryHangarConditionButtonViewer::Enter() {
    auto hangar = ApplicationContext::current()->ui()->GetOrLoadContentForCurrentPageFromTemplate<AirplanesContent>();
    auto lobby = node->GetAbove<UIContent>();
    lobby->Hide();
    hangar->SetPreviousPage(lobby);
    hangar->Show();
}
void EventEntryShopConditionButtonViewer::Enter() { ShopManager::Instance().ShowShop(); }

void LiveOpsEventTileConditionViewer::Refresh(const std::shared_ptr<EventModel>& event) {
    const auto& conditions = event->EntryConditions;
    const auto missing = std::ranges::find(conditions, false, &EntryCondition::IsMet);
    Show(*m_conditionViewerParent, m_tags, conditions.empty() ? EntryConditionType::None : conditions[0].Type, event);
    Show(*m_buttonParent, m_buttons, missing == conditions.end() ? EntryConditionType::None : missing->Type, event);
}
void LiveOpsEventTileConditionViewer::Show(
    Node& place, const std::vector<View>& views, EntryConditionType type, const std::shared_ptr<EventModel>& event) {
    auto view = std::ranges::find(views, type, &View::type);
    if (view == views.end()) view = views.begin();
    auto& wanted = *view->viewer->node;
    auto shown = place.Children().empty() ? nullptr : place.Children()[0];
    if (!shown || shown->name != wanted.name) {        // else it stays, for a finger may be on it
        place.Clear();
        shown = &Instantiate(wanted, &place);
        shown->name = wanted.name;
    }
    shown->Get<EventEntryConditionViewer>()->Display(event);
}

}  // namespace game
