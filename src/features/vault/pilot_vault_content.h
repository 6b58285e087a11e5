#pragma once
#include "engine/ui_kit.h"
#include "features/vault/vault_manager.h"
#include "ui/ui_content.h"

namespace game {

class UIBaseButton;

// The picture of the vault: closed while it fills, open and shining when it is full, empty in the end.
class PilotVaultIconView : public Component {
public:
    void Set(PilotVaultState state);
private:
    Ref<Image> m_image;
    Ref<Node> m_light;                                // behind it while it is full
    std::shared_ptr<Sprite> m_defaultSprite, m_filledSprite, m_claimedSprite;
    FIELDS(m_image, m_light, m_defaultSprite, m_filledSprite, m_claimedSprite)
};

// How full it is. The line stands where the free part ends. Once it was emptied, each part says whether he got it.
class PilotVaultProgressBarView : public Component {
public:
    void Set(const VaultServerData& vault);
private:
    Ref<RectTransform> m_fill, m_divider;             // a small bar has only the first, and its score below
    Ref<Label> m_score;
    Ref<Icon> m_freeTick, m_premiumTick;
    FIELDS(m_fill, m_divider, m_score, m_freeTick, m_premiumTick)
};

// One of the two ways to open it. Template "UI/VaultKey".
class PilotVaultButtonView : public Component {
public:
    struct Offer {
        std::string price, part, gain;                // "Free", "40% of the vault", "Collect 2 400"
        std::string look = "key.off";                 // a box
        bool interactable = false;
    };
    void Set(const Offer& offer, Callback<> onClick);
    void SetWord(const std::string& word);            // it is over, one way or the other
private:
    void ShowOffer(bool show);
    Ref<UIBaseButton> m_button;
    Ref<Label> m_price, m_part, m_gain, m_word;
    FIELDS(m_button, m_price, m_part, m_gain, m_word)
};

// The pilot vault: what is in it, and how it opens.
class PilotVaultContent : public UIContent {
public:
    static void Open();                               // over the present page
    bool ContentBackNavigation() override;

protected:
    void ContentDidLoad() override;
    void ContentWillAppear() override;

private:
    void Refresh();
    void ShowTime();
    void FillKeys(const VaultServerData& vault);
    void AskForFreePart();
    void ShowLesson(bool show);
    Ref<UIBaseButton> m_closeButton, m_help, m_lessonButton;
    Ref<CanvasGroup> m_lesson;
    Ref<Label> m_endsIn, m_news, m_inTheVault;
    Ref<Node> m_newsBox;
    Ref<PilotVaultIconView> m_icon;
    Ref<PilotVaultProgressBarView> m_progressBar;
    Ref<PilotVaultButtonView> m_free, m_premium;
    bool m_isFilled = false, m_wasFull = false, m_hasEnded = false;
    FIELDS(m_closeButton, m_help, m_lessonButton, m_lesson, m_endsIn, m_news, m_inTheVault, m_newsBox, m_icon, m_progressBar, m_free,
        m_premium)
};

}  // namespace game
