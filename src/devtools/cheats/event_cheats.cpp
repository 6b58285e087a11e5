/*
 * Shows the codes of the live events and enters the player in one of them through a server
 * request. The panel and Enter both get the event from Code(), so the one that is shown is the one
 * that is entered.
 */
#include "devtools/cheats/event_cheats.h"

#include "backend/client/server_playfab.h"
#include "backend/client/server_request.h"
#include "backend/requests/events.h"
#include "features/events/live_ops_event_manager.h"

namespace game {

CHEATS(EventCheats, "Game") {
    Category({.Id = Self::CATEGORY_ID, .SortOrder = 3});
    Value(MEMBER(Code), &Self::SetCode, {.Name = "Event", .GetValuesFunctionName = "GetEvents"});
    Button(MEMBER(Enter), {.Name = "Enter It", .SortOrder = 1});
    Function(MEMBER(GetEvents));
}

std::vector<Boxed> EventCheats::GetEvents() {
    std::vector<Boxed> codes;
    for (auto& event : LiveOps().Events()) codes.push_back(event->Code);
    return codes;
}
std::string EventCheats::Code() {
    const auto& events = LiveOps().Events();
    // A choice counts as long as an event has its code. When that event is gone, the first one
    // takes its place, while chosen itself is kept.
    return events.empty() || LiveOps().GetEventWithCode(chosen) ? chosen : events[0]->Code;
}
void EventCheats::Enter() {
    const auto event = LiveOps().GetEventWithCode(Code());
    auto server = ServerPlayFab::current();
    if (!event || !server) return;
    ServerRequest<EventAssignmentData>(*server).Request("Events.Assignment.Assign", Json(EventRequest{event->Id}),
        {&LiveOps(), [id = event->Id](const EventAssignmentData&) { LiveOps().RefreshEventSummaries({id}); }});
}

}  // namespace game
