#pragma once
#include <string>

namespace engine {

// Reads what a template shows on other threads, before there is a world: it appears without a wait soon after the start. For scenes, too,
// as "Scenes/menu".
void ReadAhead(std::string name);

}  // namespace engine
