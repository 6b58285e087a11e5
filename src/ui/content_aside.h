#pragma once
#include "engine/core/object.h"

#include <string_view>

namespace game {

class UIContent;

// A content that makes room for another one, and comes back when it was there before.
//     m_topBar.Take(*this, "TopMenuContent");         m_topBar.Return();
class ContentAside {
public:
    void Take(const UIContent& instead, std::string_view name);
    void Return();                                    // at once
private:
    Ref<UIContent> m_content;
};

}  // namespace game
