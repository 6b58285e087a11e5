#pragma once
#include "pages/clubs/club_forms.h"
#include "pages/clubs/clubs_view.h"

namespace game {

// A new club: its name, what it says of itself, who may join, its badge and country, and the key that founds it.
class ClubsCreate : public ClubsView {
protected:
    void OnSetup() override;

private:
    void OnNameChange();
    void OnAvatarChange(const std::string& avatar);
    void OnCountryChange(const std::string& country);
    void OnClickCreate();
    static bool HasLevel();
    void Create();

    Ref<UIBaseButton> m_rulesButton, m_countryButton, m_createButton;
    std::vector<Ref<Button>> m_avatarButtons;          // the badge, and the pencil on it
    Ref<CountedInput> m_nameInput, m_descriptionInput;
    Ref<ClubStatusChoice> m_statusChoice;
    Ref<Image> m_avatarImage;
    Ref<Node> m_createPriceObject, m_createPriceSCObject, m_createPriceHCObject, m_errorNameTakenObject;
    Ref<Label> m_createPriceText, m_countryFlag;
    FIELDS(m_rulesButton, m_countryButton, m_createButton, m_avatarButtons, m_nameInput, m_descriptionInput, m_statusChoice, m_avatarImage,
        m_createPriceObject, m_createPriceSCObject, m_createPriceHCObject, m_errorNameTakenObject, m_createPriceText, m_countryFlag)
    std::string m_avatar, m_country;
};

}  // namespace game
