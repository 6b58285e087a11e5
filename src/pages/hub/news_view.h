#pragma once
#include "engine/ui/blocks.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

// Hubs where the weather is bad just now, one after the other. A tap shows the place on the map. Without bad weather there is nothing to see.
class NewsView : public Component {
protected:
    void OnStart() override;
    void OnEnable() override { Show(); }

private:
    void Show();
    void Turn(int by);
    void Advance() { Turn(1); }                        // by itself
    void OnArrow(int by);
    void ShowOnMap();
    int m_currIdx = 0;
    float m_refreshInSecs = 5;
    Ref<CanvasGroup> m_shown;                          // all of it
    Ref<CanvasGroup> m_words;                          // fade in anew with each of them
    Ref<Caption> m_text;
    Ref<UIBaseButton> m_prevButton, m_nextButton, m_textButton;
    FIELDS(m_refreshInSecs, m_shown, m_words, m_text, m_prevButton, m_nextButton, m_textButton)
};

}  // namespace game
