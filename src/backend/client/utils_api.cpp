/*
 * Carries the client's small requests about the player to the server: two bring data back to the
 * caller, the others report what he does. Page events reach the lambdas registered at the bottom,
 * pass through PlayerTracker, which looks up the current server for each report and drops it when
 * there is none, and end as requests of UtilsAPI. The last scene is the state kept in between:
 * each navigation report starts where the previous one ended.
 */
#include "backend/client/utils_api.h"

#include "backend/client/server_playfab.h"
#include "backend/requests/player.h"
#include "foundation/feature_manager.h"
#include "ui/application_context.h"
#include "ui/tooltips/tooltip_trigger_view.h"
#include "ui/ui_manager.h"

namespace game {

void UtilsAPI::GetReadonlyData(const std::vector<std::string>& keys, Callback<const Records&> success, Failure failure) {
    ServerRequest<Records>(*Server).Request("GetReadOnlyData", Json(KeysRequest{keys}), success, failure);
}
void UtilsAPI::GetServerVersion(Callback<const ServerVersionData&> success, Failure failure) {
    ServerRequest<ServerVersionData>(*Server).Request("GetServerVersion", {}, success, failure);
}
void UtilsAPI::TrackItemClicked(const std::string& itemId, const std::string& scenario, const std::optional<std::string>& referenceCode) {
    ServerRequest<Success>(*Server).Request("TrackItemClicked", Json(ClickRequest{itemId, scenario, referenceCode}), {});
}
void UtilsAPI::TrackNavigation(const std::string& fromScene, const std::string& toScene) {
    ServerRequest<Success>(*Server).Request("TrackNavigation", Json(NavigationRequest{fromScene, toScene}), {});
}
void UtilsAPI::TrackItemOccurrence(const std::string& code, std::optional<int64_t> end) {
    using Items = OrderedMap<std::string, TrackedItem>;
    // The lambda takes its own copy of Server and not this object. The player's state is looked up
    // when the answer comes, as there may be none by then.
    ServerRequest<Items>(*Server).Request(
        "PlayerData.Track", Json(TrackRequest{code, end}), {Server, [server = Server](const Items& items) {
                                                                if (auto player = server->playerState()) player->UpdateTracker(items);
                                                            }});
}
void UtilsAPI::SendTrackApplicationLoadingEvent(const TrackApplicationLoadingData& times) {
    ServerRequest<Success>(*Server).Request("TrackApplicationLoaded", Json(times), {});
}

static UtilsAPI* Utils() {
    auto server = ServerPlayFab::current();
    return server ? server->utilsAPI.get() : nullptr;
}
void PlayerTracker::TrackItemClicked(const std::string& itemId, const std::string& scenario) {
    if (auto* utils = Utils()) utils->TrackItemClicked(itemId, scenario);
}
void PlayerTracker::TrackNavigation(const std::string& currentScene) {
    auto* utils = Utils();
    // A report dropped here leaves the remembered scene as it was, so the next one that gets
    // through starts from the last scene told.
    if (!utils || !FeatureManager::IsTrackNavigationEnabled || currentScene == m_lastTrackedScene) return;
    // The exchange hands over the old scene and stores the new one in one step: after "None", a
    // move to "Shop" is sent as None to Shop, and the next starts at Shop.
    utils->TrackNavigation(std::exchange(m_lastTrackedScene, currentScene), currentScene);
}
void PlayerTracker::TrackNavigation() {
    auto context = ApplicationContext::current();
    auto shown = context && context->ui() ? context->ui()->VisibleFromTop() : UIManager::Contents();
    // The first entry counts as the top page. Storing its name means that a later report of the
    // same scene is taken for a repetition and not sent.
    m_lastTrackedScene = shown.empty() ? "Other" : shown[0]->contentName();
}
void PlayerTracker::TrackItemOccurrence(const std::string& code, std::optional<int64_t> end) {
    if (auto* utils = Utils()) utils->TrackItemOccurrence(code, end);
}
// The commas run both registrations in turn and leave true as the value of the whole expression.
ENGINE_AT_START(
    (UIContent::OnNavigation.Add(nullptr, [](UIContent& content) { PlayerTracker::Instance().TrackNavigation(content.contentName()); }),
        TooltipTrackableTriggerView::ItemClicked.Add(nullptr,
            [](const std::string& item, const std::string& scenario) { PlayerTracker::Instance().TrackItemClicked(item, scenario); }),
        true))

}  // namespace game
