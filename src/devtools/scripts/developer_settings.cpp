#include "devtools/scripts/developer_settings.h"

namespace game {

DATA_ASSET(DeveloperSettings)

DeveloperSettings& DeveloperSettings::Get() {
    static const std::shared_ptr<DeveloperSettings> settings = [] {
        auto loaded = Resources::Load<DeveloperSettings>("DeveloperSettings");
        return loaded ? loaded : std::make_shared<DeveloperSettings>();
    }();
    return *settings;
}

}  // namespace game
