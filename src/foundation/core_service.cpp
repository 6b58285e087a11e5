/*
 * Gives CoreService its log settings: a display name and a colour.
 */
#include "foundation/core_service.h"

#include "foundation/logger.h"

namespace game {

LOG_SETTINGS(CoreService, "Services Core", "#c41d1d")

}  // namespace game
