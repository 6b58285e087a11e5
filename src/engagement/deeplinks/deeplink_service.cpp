#include "engagement/deeplinks/deeplink_service.h"

#include "backend/client/gift_codes.h"
#include "services/user_acquisition.h"
#include "ui/application_context.h"

namespace game {

// Before the first link comes.
ENGINE_AT_START((ApplicationContext::OnEnteringContext.Add(nullptr, [](ApplicationContext&) { DeeplinkService::Instance(); }), true))
ENGINE_AT_START((ApplicationContext::OnTutorialFinish.Add(nullptr, [] {
    GiftCodeManager::CheckDeeplinks();
    LogWarning("[Tutorial] Tutorial Finished Gift codes");
}), true))

DeeplinkService::DeeplinkService() {
    GiftCodeManager::CheckDeeplinks.Add(this, &DeeplinkService::OpenQueue);
    UserAcquisitionService::ConversionData.Add(this, &DeeplinkService::OnConversionData);
    UserAcquisitionService::AppOpenAttribution.Add(this, &DeeplinkService::OnData);
}
void DeeplinkService::OpenQueue() {
    if (std::exchange(m_isQueueOpen, true)) return LogInfo("The queue is already open");      // each return to the menu asks
    LogInfo("Deeplink queue open. All recorded deeplink data will be immediately flushed to callbacks.");
    for (auto& link : std::exchange(m_waiting, {})) Deliver(link);
}

void DeeplinkService::OnConversionData(const Data& data) {
    auto first = data.find("is_first_launch");
    if (first == data.end() || first->second.Text() != "false") OnData(data);
}
void DeeplinkService::OnData(const Data& data) {
    OrderedMap<std::string, std::string> link;
    for (auto& [key, value] : data)
        if (key.starts_with("deep_link_")) link[key] = value.Text().starts_with('"') ? value.As<std::string>() : "";
    if (link.empty()) return;
    if (!link.contains("deep_link_value"))
        return LogWarning("Deeplink data was found, but it does not contain a \"deep_link_value\" entry. Data is invalid.");
    LogInfo(Format("A valid matched deeplink has been registered. Queue open status: {0}", m_isQueueOpen));
    if (m_isQueueOpen) Deliver(link); else m_waiting.push_back(std::move(link));
}
void DeeplinkService::Deliver(const OrderedMap<std::string, std::string>& link) {
    auto code = link.find("deep_link_code");
    if (link.at("deep_link_value") != "gift_code") LogWarning("nobody knows what a link to \"" + link.at("deep_link_value") + "\" is for");
    else if (code == link.end() || code->second.empty()) LogWarning("a link to a gift came without its code");
    else GiftCodeManager::OnGiftCode(code->second);
}

}  // namespace game
