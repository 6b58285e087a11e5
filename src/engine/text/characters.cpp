/*
 * Tells numeric characters by their Unicode general category, through ICU.
 */
#include "engine/text/format.h"

#include <unicode/uchar.h>

namespace engine {

bool IsNumber(char32_t character) { return U_GET_GC_MASK(UChar32(character)) & U_GC_N_MASK; }

}  // namespace engine
