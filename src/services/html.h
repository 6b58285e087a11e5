#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace game {

// One paragraph of a web page, in plain text.
struct Paragraph {
    enum Kind { Text, Heading, Item, Cut } kind = Text;                  // Cut, without a text: the page was too long, and ends here
    std::string text;
    std::string link;                                 // where its first link leads, as written in the page
};

// What there is to read in a page: no pictures, no layout, nothing that scripts would add. Of sections in several languages,
// <section lang="de">, it shows only the reader's, or else the English one.
std::vector<Paragraph> ReadHtml(std::string_view page, const std::string& language = "en");

}  // namespace game
