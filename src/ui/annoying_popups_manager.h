#pragma once
#include "foundation/singleton.h"

#include <deque>
#include <set>

namespace game {

// One feature that may greet the player on the home page.
class AnnoyingPopupProviderBase {
public:
    virtual ~AnnoyingPopupProviderBase() = default;
    virtual bool CanShowPopup() = 0;                                     // cheap, changes nothing
    virtual void TryShowPopup(Callback<> moveToNextProvider) { if (CanShowPopup()) ShowPopup(); else moveToNextProvider(); }
protected:
    virtual void ShowPopup() = 0;                                        // when it closes, the feature calls DequeuePopup
};

// Shows these greetings one at a time, each feature's once a run, while the home page is there and nothing more important is.
class AnnoyingPopupsManager : public Singleton<AnnoyingPopupsManager> {
public:
    static void DequeuePopup() { Instance().Dequeue(); }                 // when home has appeared, and whenever a greeting has closed

    // In the .cpp of the feature:  static const auto before = AnnoyingPopupsManager::Join<InboxAnnoyingPopupProvider>(Turn::Inbox);
    enum class Turn { Lootboxes, Inbox, Greeting, EventSummary, EventPlane, OfferPack, Season, Consent, Ad };
    using Maker = std::unique_ptr<AnnoyingPopupProviderBase> (*)();
    template<class T> static Maker Join(Turn turn) {
        return Join(turn, []() -> std::unique_ptr<AnnoyingPopupProviderBase> { return std::make_unique<T>(); });
    }
    static Maker Join(Turn turn, Maker maker);                           // answers whose turn it was
    void TakeAnotherTurn(Turn turn);                  // something has happened since: it is told as soon as nothing else is
    void GreetAgain();                                // the game stayed open overnight: as in another run
    bool HasGreeted(Turn turn) const { return m_greeted.contains(turn); }            // in this run
    static inline std::function<bool()> IsRewardPopupVisible, IsOpeningBox, IsCelebrating;             // others tell; these go first

    AnnoyingPopupsManager() { GreetAgain(); }
private:
    static bool MayGreet();
    void Dequeue();
    std::map<Turn, std::unique_ptr<AnnoyingPopupProviderBase>> m_providers;
    std::deque<AnnoyingPopupProviderBase*> m_popupQueue;                 // who has not had his turn
    AnnoyingPopupProviderBase* m_currentProvider = nullptr;
    std::set<Turn> m_greeted;
};

}  // namespace game
