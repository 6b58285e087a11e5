#include "ui/localization_tuple.h"

#include "app/localization.h"

namespace game {

std::string LocalizationTuple::GetLocalizedText() const {
    return Localization::Instance().Contains(Key) ? Localization::Get(Key) : Fallback;
}

}  // namespace game
