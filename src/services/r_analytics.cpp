#include "services/r_analytics.h"
#include "services/analytics.h"

namespace game {

const std::string FabricEvents::SceneChange = App::Version() + " SCENE_CHANGED";
const std::string FabricEvents::InitEvents = App::Version() + " INIT_PHASE";
const std::string FabricEvents::LoginEvents = App::Version() + " CASCADE LOGIN";
const std::string FabricEvents::UserCreationEvents = App::Version() + " CASCADE CREATE";

static bool analyticsStarted = false;
ENGINE_AT_START((World::ended.Add(nullptr, [] {                          // the end of the run
    analyticsStarted = false;
    RAnalytics::alreadyLoadedScenes.clear();
    RAnalytics::alreadySentEventAttributes.clear();
}), true))

void RAnalytics::Initialize() {
    if (!std::exchange(analyticsStarted, true)) Analytics::Get().Initialize();
}

void RAnalytics::DesignEvents(Part a, Part b, Part c, Part d, Part e) {
    Initialize();
    std::string id = a.value_or("") + ":" + b.value_or("");
    for (const Part& part : {c, d, e}) if (part) id += ":" + *part;
    Analytics::Get().DesignEvent(id);
}

static void SendResource(Analytics::Flow flow, RAnalytics::Currencies currency, float amount, RAnalytics::ItemTypes itemType,
                         const std::string& itemId) {
    RAnalytics::Initialize();
    Analytics& service = Analytics::Get();
    auto at = [](const std::vector<std::string>& names, auto index) {
        return size_t(index) < names.size() ? std::optional(names[size_t(index)]) : std::nullopt;
    };
    service.ResourceEvent(flow, at(service.currencies, currency), amount, at(service.itemTypes, itemType), itemId);
}
void RAnalytics::SinkResource(Currencies currency, float amount, ItemTypes itemType, const std::string& itemId) {
    SendResource(Analytics::Flow::Sink, currency, amount, itemType, itemId);
}
void RAnalytics::SourceResource(Currencies currency, float amount, ItemTypes itemType, const std::string& itemId) {
    SendResource(Analytics::Flow::Source, currency, amount, itemType, itemId);
}

static void AddOnce(std::vector<std::string>& to, const std::string& name) {
    if (std::find(to.begin(), to.end(), name) == to.end()) to.push_back(name);
}
void RAnalytics::SendFabricSceneChangedEvent() { AddOnce(alreadyLoadedScenes, Scenes::Active()); }
void RAnalytics::SendFabricEventAttributeOnlyFirstTime(const std::string& event, const std::string& attribute) {
    AddOnce(alreadySentEventAttributes[event], attribute);
}

}  // namespace game
