#include "engine/platform/heap.h"

#include <cstdlib>
#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace engine {

void GiveBackHeap() {
#ifdef __GLIBC__
    malloc_trim(0);
#endif
}

}  // namespace engine
