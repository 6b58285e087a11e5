#pragma once
#include "engine/engine.h"

namespace game {

// A page of the web that the device draws over a part of the screen.
class WebPage {
public:
    virtual ~WebPage() = default;
    Event<const std::string&> started, loaded;        // with the address
    Event<const std::string&> failed;                 // with the reason
    Event<const std::string&> message;                // from the page's own scripts

    virtual void SetMargins(int left, int top, int right, int bottom) = 0;           // pixels to the edges of the screen
    virtual void SetEnabled(bool on) = 0;             // one that is off is not seen, and keeps its page
    virtual void SetVisible(bool on) = 0;
    virtual void Load(const std::string& url) = 0;
    virtual bool CanGoBack() const = 0;
    virtual bool CanGoForward() const = 0;
    virtual void GoBack() = 0;
    virtual void GoForward() = 0;
    virtual void Evaluate(const std::string& script) = 0;

    // On a desktop: shows what there is to read, and opens the player's browser for pages that consist of scripts.
    static std::unique_ptr<WebPage> (*Make)();
};

}  // namespace game
