#pragma once
#include "engine/engine.h"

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
    Ref<ScrollRect> _list;
    Ref<Node> _heading, _text, _link;                 // to copy
    FIELDS(_list, _heading, _text, _link)
    int _orders = 0;
};

}  // namespace game
