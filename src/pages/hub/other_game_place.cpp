#include "career/player_profile.h"
#include "engagement/crosspromo/crosspromo_controller.h"
#include "foundation/feature_manager.h"
#include "ui/ui_content.h"

namespace game {

// Where the bubble of another game floats over the home page.
class OtherGamePlace : public Component {
    void OnStart() override {
        if (!FeatureManager::HasCrosspromo) return;
        CrosspromoController::get()->TryToShowIcon(*node);
        auto home = node->GetAbove<UIContent>();
        home->OnShowCompleted.Add(this, [this](UIContent&) { Greet(); });
    }
    void Greet() {                                    // it may still be on its way, or there is none
        auto player = PlayerProfile::Current();
        if (node->Children().empty() || !player || !player->IsTutorialCompleted()) return;
        CrosspromoController::Track("BubbleShown");
        CrosspromoController::get()->OpenOnce();
    }
};
COMPONENT(OtherGamePlace)

}  // namespace game
