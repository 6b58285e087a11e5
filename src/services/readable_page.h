#pragma once
#include "engine/ui_kit.h"

namespace game {

struct Paragraph;

// Fetches a page of the web and shows what there is to read in it, as rows of a list.
class ReadablePage : public Component {
public:
    Event<const std::string&> started, loaded;        // with the address
    Event<const std::string&> failed;                 // with the reason
    Event<const std::string&> followed;               // a link in the page, to that address

    Task<> Open(std::string url);                     // a later call takes over

private:
    void Show(const std::vector<Paragraph>& paragraphs, const std::string& url);
    Ref<ScrollRect> m_list;
    Ref<Node> m_heading, m_text, m_link;                 // to copy
    FIELDS(m_list, m_heading, m_text, m_link)
    int m_orders = 0;
};

}  // namespace game
