/*
 * Tests ReadHtml, which turns a page into a list of paragraphs with a kind, a text and perhaps a
 * link. The first test flattens that list into one string, so that a page and its expected reading
 * fit in one row of a table. The second feeds it huge pages and limits both the paragraphs that
 * come back and the processor time spent.
 */
#include "services/html.h"

#include <ctime>
#include <gtest/gtest.h>
using namespace game;

TEST(Html, ReadsWhatThereIsToRead) {
    // The '|' closes a paragraph, so an expected text of "" means that no paragraph came back at
    // all.
    auto read = [](std::string_view page) {
        std::string all;
        for (auto& p : ReadHtml(page))
            all += std::string(p.kind == Paragraph::Heading ? "# "
                           : p.kind == Paragraph::Item      ? "* "
                                                            : "") +
                p.text + (p.link.empty() ? "" : "(" + p.link + ")") + "|";
        return all;
    };
    // Where a paragraph has two links, the first one is kept. An unknown entity stays as written,
    // and pages that break off inside a tag, script or comment give nothing.
    struct { std::string_view page, text;
    } cases[] = {
        {"<html><head><title>x</title><style>p{}</style></head><body><h1 class='a>b'>Your\n  data</h1><p>We keep <b>little</b>.</p></body>",
            "# Your data|We keep little.|"},
        {"<ul><li>One<li>Two &amp; &lt;three&gt; &#169;&#x20AC; &unknown;</ul>after", "* One|* Two & <three> ©€ &unknown;|after|"},
        {"<p>Read <A HREF=\"/more?a=1&amp;b=2\">more</a> or <a href=no>not</a></p><a name=top></a><a href=x.html>last</a>",
            "Read more or not(/more?a=1&b=2)|last(x.html)|"},
        {"a<br>b<script>if (a < b) document.write('<p>no</p>')</script><!-- <p>no --> c", "a\nb c|"},
        {"plain text only", "plain text only|"},
        {"", ""},
        {"<", ""},
        {"<p", ""},
        {"<a href=", ""},
        {"<a href='x", ""},
        {"<script>open", ""},
        {"<!--", ""},
        {"&", "&|"},
        {"&#0;&#9999999;", ""},
    };
    for (auto& c : cases) EXPECT_EQ(read(c.page), c.text) << c.page;

    // No section is in "ar", so the "en" one, which is also the first, is read instead.
    std::string_view page = "<p>all</p><section lang=\"en\">Hello</section><section lang=\"de\">Hallo</section>";
    EXPECT_EQ(ReadHtml(page, "de").back().text, "Hallo");
    EXPECT_EQ(ReadHtml(page, "ar").back().text, "Hello");
}

TEST(Html, LongPagesAreCutAndReadInNoTime) {
    std::string open, rows, word;
    for (int i = 0; i < 100'000; ++i) {
        // Opens a script that nothing closes, 100,000 times over.
        open += "<a href =<script></s>";
        rows += "<p>é";
        word += "é";
    }
    const auto start = std::clock();                   // of this program alone, however busy the machine is
    for (auto& page : {open, rows, word}) {
        auto all = ReadHtml(page);
        EXPECT_LT(all.size(), 3000u);
        if (page != open) EXPECT_EQ(all.back().kind, Paragraph::Cut);
        // The letter takes two bytes in UTF-8, and the cut must not fall between them.
        if (page == word) EXPECT_TRUE(all[0].text.ends_with("é"));
    }
    EXPECT_LT(std::clock() - start, 3 * CLOCKS_PER_SEC);                                 // it took a minute once
}
