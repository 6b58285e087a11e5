/*
 * Applies the DATA_ASSET macro to ValueLibrary, the asset of named values.
 */
#include "foundation/collections/value_library.h"

namespace game {

DATA_ASSET(ValueLibrary)

}  // namespace game
