#include "services/service_settings.h"

namespace game {

DATA_ASSET(ServiceSettings)

ServiceSettings& ServiceSettings::Get() {
    static const auto settings = Resources::Load<ServiceSettings>("ServiceSettings");
    return *settings;
}

}  // namespace game
