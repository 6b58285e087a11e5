#pragma once

namespace game {

// Whether reports may say who he is. Asked once, at home, when he knows the game a little; the settings have a switch for it.
struct ConsentQuestion {
    static void Show();
};

}  // namespace game
