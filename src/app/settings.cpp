#include "app/settings.h"

namespace game {

DATA_ASSET(AppSettings)

AppSettings& AppSettings::Get() {
    static std::shared_ptr<AppSettings> settings = [] {
        auto loaded = Resources::Load<AppSettings>("AppSettings");
        if (!loaded) loaded = std::make_shared<AppSettings>();
        if (loaded->contentHost.empty()) loaded->contentHost = "file://" + Files::Content() + "/host";
        return loaded;
    }();
    return *settings;
}

}  // namespace game
