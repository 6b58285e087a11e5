#include "services/readable_page.h"
#include "engine/core/background.h"
#include "services/html.h"
#include "model/localized.h"

namespace game {

COMPONENT(ReadablePage)

Task<> ReadablePage::Open(std::string url) {
    const int order = ++m_orders;
    co_await NextFrame();
    if (!Alive() || order != m_orders) co_return;
    started(url);
    auto request = WebRequest::Get(url);
    request.timeout = 20;
    request.most = 4 << 20;
    co_await request.Send();
    auto page =
        co_await InBackground([text = request.Text(), language = Culture::Device().tag.substr(0, 2)] { return ReadHtml(text, language); });
    if (!Alive() || order != m_orders) co_return;  // it is gone, or shows another page by now
    const bool good = request.Result() == WebResult::Success;
    if (page.empty() && good) App::OpenLink(url);
    if (page.empty()) page.push_back({.text = good ? Localized("web_page_outside", "This page opens in your browser.")
                                                   : Localized("web_page_failed", "This page can't be reached.")});
    Show(page, url);
    if (good) loaded(url); else failed(request.Error());
}

void ReadablePage::Show(const std::vector<Paragraph>& paragraphs, const std::string& url) {
    Node& rows = *m_list->content->node;
    rows.Clear();
    m_list->Stop();
    m_list->SetNormalizedPosition({0, 1});
    for (Paragraph p : paragraphs) {
        if (p.kind == Paragraph::Cut) p.text = Localized("web_page_cut", "The rest of this page is left out.");
        // No page of the web leads into the player's files.
        std::string link = p.link.empty() ? "" : UrlJoin(url, p.link);
        if (link.starts_with("file:") && !url.starts_with("file:")) link.clear();
        Node& row = Instantiate(*(p.kind == Paragraph::Heading ? m_heading : link.empty() ? m_text : m_link), &rows);
        row.GetBelow<Label>()->SetText((p.kind == Paragraph::Item ? "• " : "") + p.text);
        if (auto button = row.Get<Button>()) button->clicked.Add(this, [this, link] { followed(link); });
        row.SetActive(true);
    }
}

}  // namespace game
