#include "services/web_page.h"
#include "services/readable_page.h"

namespace game {

namespace {
class TextBrowser : public WebPage, public Object {
public:
    TextBrowser() : _view(&Instantiate<ReadablePage>("UI/Services/WebPage")) {
        _view->node->KeepAcrossLoads();
        _view->started.Add(this, [this](const std::string& url) { started(url); });
        _view->loaded.Add(this, [this](const std::string& url) { loaded(url); });
        _view->failed.Add(this, [this](const std::string& why) { failed(why); });
        _view->followed.Add(this, &TextBrowser::Load);
        Refresh();
    }
    ~TextBrowser() override { if (_view) _view->node->Destroy(); }

private:
    void SetMargins(int left, int top, int right, int bottom) override {
        const float scale = _view->node->Get<Canvas>()->ScaleFactor();
        _view->node->Find("Frame")->Rectangle()->SetOffsets(Vec2(left, bottom) / scale, Vec2(-right, -top) / scale);
    }
    void SetEnabled(bool on) override { _enabled = on; Refresh(); }
    void SetVisible(bool on) override { _visible = on; Refresh(); }
    void Refresh() { if (_view) _view->node->SetActive(_enabled && _visible); }
    bool CanGoBack() const override { return _place > 0; }
    bool CanGoForward() const override { return _place + 1 < int(_history.size()); }
    void GoBack() override { if (CanGoBack()) _view->Open(_history[--_place]); }
    void GoForward() override { if (CanGoForward()) _view->Open(_history[++_place]); }
    void Evaluate(const std::string&) override {}     // it runs no scripts
    void Load(const std::string& url) override {
        if (_place < 0 || _history[_place] != url) {
            _history.resize(size_t(++_place));
            _history.push_back(url);
        }
        _view->Open(url);
    }

    Ref<ReadablePage> _view;
    std::vector<std::string> _history;
    int _place = -1;
    bool _enabled = true, _visible = false;
};
}  // namespace

std::unique_ptr<WebPage> (*WebPage::Make)() = []() -> std::unique_ptr<WebPage> { return std::make_unique<TextBrowser>(); };

}  // namespace game
