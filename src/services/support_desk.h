#pragma once
#include "services/service.h"

namespace game {

// Help for players: answers to common questions, and people to write to.
class SupportDesk : public Service<SupportDesk> {
public:
    // "customIssueFields" tells who writes, and on what device; "supportMail" is named to who can't send his letter.
    using Options = OrderedMap<std::string, Json>;

    virtual void Install(const std::string& appId, const std::string& domain, const Options& options) = 0;
    virtual void ShowConversation(const Options& options) = 0;
    virtual void ShowFaqs(const Options& options) = 0;

    // A window with the answers of content/Support.html. Letters are kept in the player's folder, in "support/".
    static std::unique_ptr<SupportDesk> Make();
};

}  // namespace game
