#include "ui/localization_tuple.h"

#include "app/localization.h"

namespace game {

std::string LocalizationTuple::GetLocalizedText() const {
    return Localization::Instance().Contains(_key) ? Localization::Get(_key) : _fallback;
}

}  // namespace game
