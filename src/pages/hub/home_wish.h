#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace game {

class HomeContent;

// What a player can have within two evenings of three flights each, or else what is nearest. Home reminds him of one until he has it, and
// the next day of another kind.
struct HomeWish {
    std::string id;                                    // "airplane AT72": first its kind
    std::string text;                                  // "Within reach: ATR 72 (1,260 / 1,600)."
    float flights = 0;                                 // about so many until then
    std::function<void(HomeContent&)> open;            // leads there

    std::string Kind() const { return id.substr(0, id.find(' ')); }

    static std::vector<HomeWish> All();                // the best first
    static std::optional<HomeWish> Today();            // none: he has all
};

}  // namespace game
