#include "engagement/web_view.h"
#include "services/web_page.h"
#include "../engine/ui/ui_test.h"
#include "../engine/web_server.h"

using namespace game;

namespace {
struct Browser : CanvasTest {
    std::string asked;
    WebServer server{[this](const std::string& request) {
        asked = request.substr(4, request.find(" HTTP") - 4);
        if (asked == "/missing") return WebServer::Answer("404 Not Found", "");
        return WebServer::Answer("200 OK",
            "<title>x</title><h1>" + asked +
                "</h1><p>Read <a href='next page'>more</a></p><p><a href='file:///etc/hostname'>yours</a></p>");
    }};
    WebView& view = Instantiate<WebView>("UI/WebView", &canvas);

    bool Busy() { return view.node->FindBelow("Busy")->Active(); }
    Ref<Button> Key(const char* name) { return view.node->FindBelow(name)->Get<Button>(); }
    std::string Page() {                              // what the player reads
        auto rows = Node::FindActive("Rows");
        std::string text;
        if (rows) for (Node* row : rows->Children()) text += row->GetBelow<Label>()->Text() + "|";
        return text;
    }
    void Load() {
        for (int i = 0; i < 2000 && !Busy(); ++i) Rest(0.01f);
        for (int i = 0; i < 2000 && Busy(); ++i) { std::this_thread::sleep_for(std::chrono::milliseconds(1)); Rest(0.01f); }
        ASSERT_FALSE(Busy());
        Rest(0.05f);
    }
};

TEST_F(Browser, ShowsPagesAndRemembersTheWay) {
    view.OpenUrl(server.Url("/first page"), "Privacy");
    EXPECT_EQ(view.node->FindBelow("Title")->Get<Label>()->Text(), "Privacy");
    Load();
    EXPECT_EQ(asked, "/first%20page");
    EXPECT_EQ(Page(), "/first%20page|Read more|yours|");
    EXPECT_FALSE(Key("Back")->Interactable() || Key("Forward")->Interactable());

    auto links = Node::FindActive("Rows")->GetAllBelow<Button>();
    ASSERT_EQ(links.size(), 1u);                      // the page may not lead into the player's files
    links[0]->Click();
    Load();
    EXPECT_EQ(Page(), "/next%20page|Read more|yours|");
    EXPECT_TRUE(Key("Back")->Interactable());
    Key("Back")->Click();
    Load();
    EXPECT_EQ(asked, "/first%20page");
    EXPECT_TRUE(Key("Forward")->Interactable());

    view.OpenUrl(server.Url("/missing"));
    Load();
    EXPECT_EQ(Page(), "This page can't be reached.|");
    EXPECT_TRUE(Key("Reload")->Interactable());
    EXPECT_TRUE(view.ContentBackNavigation());
    Rest(0.05f);
    EXPECT_EQ(Page(), "");
    EXPECT_FALSE(view.node->Active());
}

// The device's side, as the panel sees it.
struct PageDouble : WebPage {
    static inline std::string log;
    void SetMargins(int left, int top, int right, int bottom) override { margins = {left, top, right, bottom}; }
    void SetEnabled(bool on) override { log += on ? "on " : "off "; }
    void SetVisible(bool on) override { log += on ? "show " : "hide "; }
    void Load(const std::string& url) override { log += url + " "; }
    bool CanGoBack() const override { return false; }
    bool CanGoForward() const override { return false; }
    void GoBack() override {}
    void GoForward() override {}
    void Evaluate(const std::string&) override {}
    static inline std::vector<int> margins;
};
struct LocalPages : CanvasTest {
    LocalPages() {
        PageDouble::log.clear();
        WebPage::Make = []() -> std::unique_ptr<WebPage> { return std::make_unique<PageDouble>(); };
    }
    ~LocalPages() override { WebPage::Make = before; }
    std::unique_ptr<WebPage> (*before)() = WebPage::Make;
};
TEST_F(LocalPages, AreCopiedAndNeverLeaveTheirFolders) {
    auto& view = Instantiate<WebView>("UI/WebView", &canvas);
    Rest(0.05f);
    EXPECT_EQ(PageDouble::margins, (std::vector<int>{96, 172, 96, 88}));
    PageDouble::log.clear();
    view.OpenUrl("UI/WebView.json");                  // any file of the game's content will do
    EXPECT_EQ(PageDouble::log, "hide file://" + Files::Path("UI/WebView.json") + " show ");
    EXPECT_TRUE(Files::Exists("UI/WebView.json"));
    PageDouble::log.clear();
    for (auto* bad : {"../README.md", "/etc/hostname", "none.html"}) view.OpenUrl(bad);
    EXPECT_EQ(PageDouble::log, "hide hide hide ");
}
}  // namespace
