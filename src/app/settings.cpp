#include "app/settings.h"

namespace game {

DATA_ASSET(AppSettings)

std::string AppSettings::EmbeddedHost() { return "file://" + Files::Program() + "/content/host"; }

AppSettings& AppSettings::Get() {
    static std::shared_ptr<AppSettings> settings = [] {
        auto loaded = Resources::Load<AppSettings>("AppSettings");
        if (!loaded) loaded = std::make_shared<AppSettings>();
        bool own = loaded->contentHost.empty();
        if (loaded->privacyPage.empty()) loaded->privacyPage = (own ? "host" : loaded->contentHost) + "/privacy.html";
        if (own) loaded->contentHost = EmbeddedHost();
        return loaded;
    }();
    return *settings;
}

}  // namespace game
