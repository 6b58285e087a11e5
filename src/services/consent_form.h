#pragma once
#include "services/service.h"

namespace game {

// Asks the player whether ads may follow them, where the law wants it.
class ConsentForm : public Service<ConsentForm> {
public:
    INNER_ENUM(Status, Unknown, NotRequired, Required, Obtained)
    struct Error { int code = 0; std::string message; };
    using Done = Callback<const std::optional<Error>&>;                  // none: it went well

    virtual void UpdateInformation(bool underAge, Done done) = 0;        // which law applies here
    virtual void ShowIfRequired(Done done) = 0;
    virtual Status GetStatus() const = 0;
    virtual std::string Read(const std::string& key) const = 0;          // what was agreed to, as "IABTCF_PurposeConsents"; empty: nothing

    static std::unique_ptr<ConsentForm> Make();       // no window of its own: the game asks, once the player is at home
};

// Whether what leaves this device may say who the player is. Until he has agreed it doesn't, and a refusal holds from the same moment.
struct Consent {
    static bool IsGiven() { return given; }
    static void Set(bool value);                      // for this run
    static bool IsAnswered();                         // he has been asked, in this run or an earlier one
    static void Answer(bool yes);                     // his own word, which also counts for later starts
    static inline Event<> changed;                    // whoever has told a service who he is says it anew
private:
    static inline bool given = false;
};

}  // namespace game
