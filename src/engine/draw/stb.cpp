// The code behind the stb header, once for everybody.
#define STB_RECT_PACK_IMPLEMENTATION
#include <stb/stb_rect_pack.h>
