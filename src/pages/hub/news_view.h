#pragma once
#include "engine/ui/blocks.h"
#include "pages/hub/home_news.h"
#include "ui/animators/transform_animators.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

// What waits for the player, and bad weather at the hubs, one after the other. A tap leads there. Without any there is nothing to see.
class NewsView : public Component {
protected:
    void OnStart() override;
    void OnEnable() override { Show(); }

private:
    void Show();
    void KeepTrue();
    void Draw(std::vector<HomeNews> all);
    void Turn(int by);
    void Advance() { Turn(1); }                        // by itself
    void OnArrow(int by);
    void Open();
    std::vector<HomeNews> m_news;
    int m_currIdx = 0;
    float m_refreshInSecs = 5;
    Ref<CanvasGroup> m_shown;                          // all of it
    Ref<CanvasGroup> m_words;                          // fade in anew with each of them
    Ref<SlideRelativeAnimator> m_slide;                // from the side of the arrow
    Ref<Caption> m_text;
    Ref<UIBaseButton> m_prevButton, m_nextButton, m_textButton;
    FIELDS(m_refreshInSecs, m_shown, m_words, m_slide, m_text, m_prevButton, m_nextButton, m_textButton)
};

}  // namespace game
