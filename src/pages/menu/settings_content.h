#pragma once
#include "engine/ui_kit.h"
#include "ui/ui_content.h"

namespace engine { class Selector; }

namespace game {

// The settings, over any page of the menu: language, sound and graphics, gift codes, and the way out of an account.
class SettingsContent : public UIContent {
public:
    void OpenGiftCodePanel();                                            // with the code of the link that opened the game

    void ContentDidLoad() override;
    void ContentWillBeUnloaded() override;
    bool ContentBackNavigation() override;

protected:
    void ContentDidAppear() override;
    void ContentWillDisappear() override;

private:
    void ChooseLanguage(int index);
    void ShowTexts();
    void SetMusic(bool on);
    void SetVolume(float percent);
    void SetEffects(bool on);
    void SetQuality(int level);
    void ClaimGift();
    void ShowGifts(const std::string& reply);
    void RefuseGift(const std::string& key);
    void DeleteAccount();
    void Close() { Hide(); }

    Ref<Node> m_languages, m_languageRow;
    Ref<Toggle> m_music, m_effects;
    Ref<Slider> m_volume;
    Ref<Selector> m_quality;
    Ref<Node> m_giftPanel, m_gifts, m_delete;
    Ref<InputField> m_giftCode;
    FIELDS(m_languages, m_languageRow, m_music, m_effects, m_volume, m_quality, m_giftPanel, m_gifts, m_delete, m_giftCode)
    METHODS(ClaimGift, DeleteAccount, Close)
};

}  // namespace game
