#include "engagement/web_view.h"
#include "services/web_page.h"

namespace game {

COMPONENT(WebView)
COMPONENT(WebViewTest)
COMPONENT(LoadingAnimation)

void LoadingAnimation::OnUpdate() {
    node->SetLocalRotation(node->LocalRotation() * FromEuler({0, 0, -m_rotationSpeedInDegPerS * Time::unscaledDt}));
}

void WebView::OnCreate() {
    m_closeButton->clicked.Add(this, &WebView::CloseContent);
    m_webBackButton->clicked.Add(this, &WebView::GoBack);
    m_webForwardButton->clicked.Add(this, &WebView::GoForward);
    m_webReloadButton->clicked.Add(this, &WebView::LoadUrl);
    m_loadingAnimation->SetActive(false);
    m_webViewObject = WebPage::Make();
    m_webViewObject->message.Add(this, &WebView::HandleWebPageCallFromJS);
    m_webViewObject->failed.Add(this, &WebView::HandleWebPageError);
    m_webViewObject->loaded.Add(this, &WebView::HandleWebPageLoaded);
    m_webViewObject->started.Add(this, &WebView::HandleWebPageStarted);
    ShowHistory();
    m_webViewRect->sizeChanged.Add(this, &WebView::SetMargins);          // a window may change its size at any time
    SetMargins();
}
void WebView::OnEnable() { m_webViewObject->SetEnabled(true); }
void WebView::OnDisable() {
    m_webViewObject->SetVisible(false);
    m_webViewObject->SetEnabled(false);
}
void WebView::OnDestroy() { m_webViewObject = nullptr; }

void WebView::SetMargins() {
    Vec3 corners[4];
    m_webViewRect->WorldCorners(corners);
    m_webViewObject->SetMargins(RoundToInt(corners[0].x), RoundToInt(float(Screen::height) - corners[2].y),
                                RoundToInt(float(Screen::width) - corners[2].x), RoundToInt(corners[0].y));
}
void WebView::ShowHistory() {
    m_webBackButton->SetInteractable(m_webViewObject->CanGoBack());
    m_webForwardButton->SetInteractable(m_webViewObject->CanGoForward());
}

void WebView::OpenUrl(const std::string& url, const std::string& panelTitle) {
    m_currentUrl = url;
    m_titleUrl->SetText(panelTitle);
    node->SetActive(true);
    LoadUrl();
}
void WebView::LoadUrl() {
    m_reloadRoutine.Stop();
    m_reloadRoutine = StartRoutine(LoadUrlRoutine());
}
void WebView::GoBack() { if (m_webViewObject->CanGoBack()) m_webViewObject->GoBack(); }
void WebView::GoForward() { if (m_webViewObject->CanGoForward()) m_webViewObject->GoForward(); }
bool WebView::ContentBackNavigation() {
    CloseContent();
    return true;
}

static std::string WithoutBlanks(std::string url) {
    for (size_t at; (at = url.find(' ')) != url.npos;) url.replace(at, 1, "%20");
    return url;
}
Routine WebView::LoadUrlRoutine() {
    m_webViewObject->SetVisible(false);
    std::string url = m_currentUrl;
    if (!url.starts_with("http")) {
        std::string local = CopyLocalPage();
        if (local.empty()) {
            HandleWebPageError("there is no page " + url);
            co_return;
        }
        url = "file://" + local;
    }
    m_webViewObject->Load(WithoutBlanks(url));
    m_webViewObject->SetVisible(true);
}

// A page that came with the game is shown from the player's folder, with the files of its name that belong to it.
std::string WebView::CopyLocalPage() const {
    std::string page;
    for (std::string extension : {".jpg", ".js", ".html"}) {
        std::string name = m_currentUrl;
        for (size_t at = 0; (at = name.find(".html", at)) != name.npos; at += extension.size()) name.replace(at, 5, extension);
        std::string from = Files::Join(Files::Content(), name), to = Files::Join(Files::Home(), name);
        if (from.empty() || to.empty()) return {};                       // it leads out of these folders
        auto bytes = Files::Read(from);
        if (bytes && Files::Write(to, *bytes)) page = to;
        else page.clear();
    }
    return page;
}

// ---- What the page reports --------------------------------------------------------------------------------------------------
void WebView::HandleWebPageStarted(const std::string& url) {
    if (!url.starts_with("file:")) m_titleUrl->SetText(url);             // where it lies on the disk says nothing to the player
    m_webReloadButton->SetInteractable(false);
    m_loadingAnimation->SetActive(true);
}
void WebView::HandleWebPageLoaded(const std::string&) {
    m_webViewObject->Evaluate("window.Game.call('ua=' + navigator.userAgent)");
    ShowHistory();
    m_webReloadButton->SetInteractable(true);
    m_loadingAnimation->SetActive(false);
}
void WebView::HandleWebPageError(const std::string&) {
    m_webReloadButton->SetInteractable(true);
    m_loadingAnimation->SetActive(false);
}

}  // namespace game
