#pragma once
#include "engine/ui_kit.h"

namespace game {

class WebPage;

// The browser inside the game: a title, a page, and keys to go back, forward, load again and close.
//     m_webView->OpenUrl("https://...");          or the name of a page that came with the game: "privacy.html"
class WebView : public Component {
public:
    void OpenUrl(const std::string& url) { OpenUrl(url, url); }
    void OpenUrl(const std::string& url, const std::string& panelTitle);
    void LoadUrl();                                                      // again from the start
    void GoBack();
    void GoForward();
    void CloseContent() { node->SetActive(false); }
    bool ContentBackNavigation();                                        // the back key closes it

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    void HandleWebPageStarted(const std::string& url);
    void HandleWebPageLoaded(const std::string& url);
    void HandleWebPageError(const std::string& reason);
    void HandleWebPageCallFromJS(const std::string& message) {}
    Routine LoadUrlRoutine();
    std::string CopyLocalPage() const;                                   // where it lies now; empty: there is none
    void SetMargins();
    void ShowHistory();

    Ref<RectTransform> m_webViewRect;                                    // where the page goes
    Ref<Label> m_titleUrl;
    Ref<Node> m_loadingAnimation;
    Ref<Button> m_webBackButton, m_webForwardButton, m_webReloadButton, m_closeButton;
    FIELDS(m_webViewRect, m_titleUrl, m_loadingAnimation, m_webBackButton, m_webForwardButton, m_webReloadButton, m_closeButton)
    std::shared_ptr<WebPage> m_webViewObject;
    std::string m_currentUrl;
    Routine m_reloadRoutine;
};

// Opens a page as soon as it is there, to try the browser.
class WebViewTest : public Component {
protected:
    void OnCreate() override { m_webView->OpenUrl(m_url, m_url); }
private:
    Ref<WebView> m_webView;
    std::string m_url;
    FIELDS(m_webView, m_url)
};

// Turns while it is shown.
class LoadingAnimation : public Component {
protected:
    void OnCreate() override { m_startRotation = node->LocalRotation(); }
    void OnEnable() override { node->SetLocalRotation(m_startRotation); }
    void OnUpdate() override;
private:
    float m_rotationSpeedInDegPerS = 270;
    FIELDS(m_rotationSpeedInDegPerS)
    Quat m_startRotation{1, 0, 0, 0};
};

}  // namespace game
