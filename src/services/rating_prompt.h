#pragma once
#include "services/service.h"

namespace game {

// Asks players who know the game by now to rate it where they got it. Each is asked once, unless they say "later".
class RatingPrompt : public Service<RatingPrompt> {
public:
    struct Texts { std::string title, message, rate, postpone, reject; };

    virtual void SetTexts(Texts texts) = 0;
    virtual bool ConditionsMet() const = 0;
    virtual void Show() = 0;                          // only when they are

    static std::unique_ptr<RatingPrompt> Make();      // a popup; a release without a store page asks nobody
};

}  // namespace game
