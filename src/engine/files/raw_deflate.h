#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Packed as small as it gets, without the frame that tells a format.
std::string DeflateRaw(std::string_view bytes);
std::optional<std::string> InflateRaw(std::string_view bytes, size_t most = 256u << 20);         // none when damaged or larger

}  // namespace engine
