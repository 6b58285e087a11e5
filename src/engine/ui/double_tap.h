#pragma once

namespace engine {

// The click that is told just now is the second of a double one. It was meant for what had been there before the first.
bool TappedTwice();

}  // namespace engine
