#include "career/ga_events.h"

#include "career/player_data.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

std::string GAEvents::PlayerLevel() {
    auto player = PlayerData::Current();
    return std::to_string(player ? player->Level() : 1);
}
std::string GAEvents::HubCount() {
    auto player = PlayerData::Current();
    return std::to_string(player ? player->userAirports.size() : 0);
}
std::string GAEvents::GetCurrentMainView() {
    static constexpr std::pair<const char*, const char*> views[] = {{"FlightsContent", "Map"}, {"AircraftSelectionContent", "Map"}, {"WorldMapContent", "Map"},
        {"AirplanesContent", "Hangar"}, {"LicensesContent", "Hangar"}, {"HomeContent", "Home"}};
    auto context = ApplicationContext::current();
    if (!context || !context->ui()) return "Other";
    auto shown = context->ui()->GetVisibleContents();
    std::ranges::sort(shown, std::greater(), [](auto& content) { return content->SortKey(); });          // the topmost first
    for (auto& content : shown) for (auto& [page, view] : views) if (content->contentName() == page) return view;
    return "Other";
}

}  // namespace game
