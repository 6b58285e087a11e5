#include "ui/localization_tuple.h"

#include "model/localized.h"

namespace game {

std::string LocalizationTuple::GetLocalizedText() const { return Localized(Key, Fallback); }

}  // namespace game
