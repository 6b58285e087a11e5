/*
 * Decides whether a text key fits a wanted one under the chosen option.
 */
#include "foundation/collections/registry.h"

namespace game {

bool KeyFits(std::string_view key, std::string_view wanted, StringRegistryOptions opt) {
    if (opt == StringRegistryOptions::CaseSensitiveEqual) return key == wanted;
    std::string low = Lower(key, Culture::Device()), lowWanted = Lower(wanted, Culture::Device());
    // An empty wanted text is found in any key.
    return opt == StringRegistryOptions::CaseInsesitiveEqual ? low == lowWanted : low.find(lowWanted) != low.npos;
}

}  // namespace game
