/*
 * Packs name and values into the task for World::Post, so that they outlive the call until Sent
 * passes them on.
 */
#include "foundation/reporting.h"

namespace game {

void Reporting::SendSafely(std::string eventName, Parameters parameters) {
    World::Post([name = std::move(eventName), values = std::move(parameters)] { Sent(name, values); });
}

}  // namespace game
