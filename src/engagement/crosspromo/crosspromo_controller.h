#pragma once
#include "engine/ui_kit.h"
#include "foundation/singleton.h"

namespace game {

class CrosspromoIconDragger;

// Another game of ours. It has a picture, and a link to where it is.
struct CrosspromoDefinition {
    std::string clickUrl, campaignId, bannerId;
    double duration = 0;                              // seconds that it is shown
    std::shared_ptr<Sprite> picture;
};

// Asks our service which game to show, and shows it in a bubble. Each one is shown once, and the next one is fetched meanwhile.
class CrosspromoController : public ComponentSingleton<CrosspromoController> {
public:
    void TryToShowIcon(Node& place);
    void OpenOnce();                                  // its window opens by itself, once a run; a link never does
    static void Track(const std::string& action);     // what the player does with it: "BubbleShown"
    static inline bool offersSample = false;          // for developers: the embedded service has a game

private:
    Task<> AskServerForDefinition();
    Task<std::optional<CrosspromoDefinition>> Download() const;
    void Start();
    void Dispose();
    bool OpenWindow();                                // false: the link has none, and opens at once
    void Clicked();
    Ref<Node> m_place;
    Ref<CrosspromoIconDragger> m_bubble;
    std::optional<CrosspromoDefinition> m_definition;
    bool m_isAsking = false, m_hasOpened = false;
    int m_shown = 0;                                  // counts them: an older one's time is over
};

}  // namespace game
