/*
 * Shows pages as readable text in a view of its own, and keeps the history itself. The view's
 * events are passed on as the page's, and a followed link comes back through Load, like an address
 * from outside. m_place points at the current entry of m_history, -1 before the first. The view is
 * shown only while it is both enabled and visible, and it starts hidden.
 */
#include "services/web_page.h"
#include "services/readable_page.h"

namespace game {

namespace {
class TextBrowser : public WebPage, public Object {
public:
    TextBrowser() : m_view(&Instantiate<ReadablePage>("UI/Services/WebPage")) {
        // As the view survives loads, the destructor has to remove it.
        m_view->node->KeepAcrossLoads();
        m_view->started.Add(this, [this](const std::string& url) { started(url); });
        m_view->loaded.Add(this, [this](const std::string& url) { loaded(url); });
        m_view->failed.Add(this, [this](const std::string& why) { failed(why); });
        m_view->followed.Add(this, &TextBrowser::Load);
        Refresh();
    }
    ~TextBrowser() override { if (m_view) m_view->node->Destroy(); }

private:
    void SetMargins(int left, int top, int right, int bottom) override {
        const float scale = m_view->node->Get<Canvas>()->ScaleFactor();
        // Pixels are divided by the canvas scale: at scale 2, a margin of 100 becomes 50 units.
        // Right and top are negative, since they run inwards from the upper right corner.
        m_view->node->Find("Frame")->Rectangle()->SetOffsets(Vec2(left, bottom) / scale, Vec2(-right, -top) / scale);
    }
    void SetEnabled(bool on) override { m_enabled = on; Refresh(); }
    void SetVisible(bool on) override { m_visible = on; Refresh(); }
    void Refresh() { if (m_view) m_view->node->SetActive(m_enabled && m_visible); }
    bool CanGoBack() const override { return m_place > 0; }
    bool CanGoForward() const override { return m_place + 1 < int(m_history.size()); }
    // Opens the page directly: Load would cut off the pages ahead.
    void GoBack() override { if (CanGoBack()) m_view->Open(m_history[--m_place]); }
    void GoForward() override { if (CanGoForward()) m_view->Open(m_history[++m_place]); }
    void Evaluate(const std::string&) override {}     // it runs no scripts
    void Load(const std::string& url) override {
        // A new address drops the pages ahead: at A in A, B, C, loading D leaves A, D. The current
        // address again only reloads.
        if (m_place < 0 || m_history[m_place] != url) {
            m_history.resize(size_t(++m_place));
            m_history.push_back(url);
        }
        m_view->Open(url);
    }

    Ref<ReadablePage> m_view;
    std::vector<std::string> m_history;
    int m_place = -1;
    bool m_enabled = true, m_visible = false;
};
}  // namespace

std::unique_ptr<WebPage> (*WebPage::Make)() = []() -> std::unique_ptr<WebPage> { return std::make_unique<TextBrowser>(); };

}  // namespace game
