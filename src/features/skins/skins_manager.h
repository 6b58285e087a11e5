#pragma once
#include "features/skins/skin_data.h"
#include "foundation/singleton.h"
#include "model/reward.h"

namespace game {

class Aircraft;

// The paints of the player's airplanes: "S340.Sunrise" is one for the Saab, an empty id the colours of his airline. Each comes in a bundle,
// as soon as somebody wants to see it.
class SkinsManager : public Singleton<SkinsManager> {
public:
    Event<const std::string&, const std::string&> SkinChanged;           // the airplane, and what it wears from now on, or is tried on

    static std::vector<std::string> GetSkinsList(const std::string& airplaneId);         // all that there are
    static bool HasSkin(const std::string& skinId);                      // it is the player's
    std::shared_ptr<SkinDataSO> GetSkinData(const std::string& skinId) const;            // null: not here yet
    Task<std::shared_ptr<SkinDataSO>> FetchSkin(std::string skinId);     // null: it can't be had now
    Task<> FetchSkinsOf(std::vector<Reward> rewards); // the paints among them
    static std::string GetSkinName(const std::string& skinId);

    void PreviewSkin(const std::string& airplaneId, const std::string& skinId) { SkinChanged(airplaneId, skinId); }
    void TrySelectSkin(const std::string& airplaneId, const std::string& skinId, Callback<> onSelectSuccess, Callback<> onError = {});

private:
    std::map<std::string, std::shared_ptr<SkinDataSO>> m_skins;
};

// On the model of one of the player's airplanes: wears what he has chosen, and whatever he tries on.
class SkinSwitcher : public Component {
public:
    void Initialize(const std::string& airplaneId);    // painted in the airline's colours already
protected:
    void OnCreate() override;
private:
    Task<> SetSkinByName(std::string skinId);
    void SetDefaultSkin();
    std::string m_airplaneId, m_skinId;
};

}  // namespace game
