#pragma once
#include "engine/engine.h"

namespace game {

// One feature that may greet the player on the home page.
class AnnoyingPopupProviderBase {
public:
    virtual ~AnnoyingPopupProviderBase() = default;
    virtual bool CanShowPopup() = 0;                                     // cheap, changes nothing
    virtual void TryShowPopup(std::function<void()> moveToNextProvider) { if (CanShowPopup()) ShowPopup(); else moveToNextProvider(); }
protected:
    virtual void ShowPopup() = 0;                                        // when it closes, the feature calls DequeuePopup
};

// Shows these greetings one at a time, each once a run, while the home page is there and nothing more important is.
class AnnoyingPopupsManager {
public:
    enum class Turn { Lootboxes, Inbox, EventSummary, EventPlane, OfferPack, Ad };
    using Maker = std::unique_ptr<AnnoyingPopupProviderBase> (*)();

    // In the .cpp of the feature: static const bool joins = AnnoyingPopupsManager::Join<InboxAnnoyingPopupProvider>(Turn::Inbox);
    template<class T> static bool Join(Turn turn) { return Join(turn, []() -> std::unique_ptr<AnnoyingPopupProviderBase> { return std::make_unique<T>(); }); }
    static bool Join(Turn turn, Maker maker);
    static inline std::function<bool()> IsRewardPopupVisible;            // the rewards go first

    static void DequeuePopup();                                          // when home has appeared, and whenever a greeting has closed
    static void Reset();                                                 // as after a fresh start
};

}  // namespace game
