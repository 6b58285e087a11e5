#pragma once
#include "engine/engine.h"

namespace game {

class UIContent;

// A content that only says that something is being done: it hides by itself when that takes too long.
class Throbber : public Component {
public:
    static inline float Timeout = -1;                                    // seconds of game time, as the server's data say; below 0: none
    void Hide();
protected:
    void OnStart() override;
private:
    void StartTimeout(UIContent&);
    void Cancel(UIContent&) { CancelCall(&Throbber::Hide); }
    Ref<UIContent> m_contentParent;
    FIELDS(m_contentParent)
    METHODS(Hide)
};

}  // namespace game
