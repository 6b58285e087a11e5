#pragma once
#include "layouts/dynamic_layout.h"
#include "pages/clubs/clubs_view.h"
#include "ui/widgets/button_behaviours.h"

namespace game {

// A window with many things, one of which is taken:
//     Page().ShowPopup<ClubsAvatarPick>().Setup({this, &ClubsCreate::OnAvatarChange});
class ClubsPicker : public ClubsWindow {
public:
    void Setup(Callback<const std::string&> picked) { m_picked = std::move(picked); }
    void Pick(const std::string& value);
private:
    Callback<const std::string&> m_picked;
};
class ClubsPickOption : public BaseButton, public ISetupable<std::string> {
public:
    void Setup(const std::string& value) override;
protected:
    void OnButtonClicked() override;
    virtual void Show(const std::string& value) = 0;
private:
    std::string m_value;
};

// The badge of a club.
class ClubsAvatarPick : public ClubsPicker {
protected:
    void OnSetup() override;
private:
    Ref<ClubsPickOption> m_optionTemplate;
    Ref<Node> m_optionsContent;
    FIELDS(m_optionTemplate, m_optionsContent)
};
class ClubsAvatarPickOption : public ClubsPickOption {
    void Show(const std::string& value) override;
};

// A country: the whole world first, then all others as their names are sorted.
class ClubsCountryPick : public ClubsPicker {
protected:
    void OnSetup() override;
private:
    static std::vector<std::string> ReadCountries();
    Ref<ClubsPickOption> m_rowTemplate;
    Ref<DynamicLayout> m_rowsContent;
    FIELDS(m_rowTemplate, m_rowsContent)
};
class ClubsCountryPickRow : public ClubsPickOption {
    void Show(const std::string& value) override;
    Ref<Label> m_flag, m_text;
    FIELDS(m_flag, m_text)
};

}  // namespace game
