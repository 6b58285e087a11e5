#pragma once
#include "engine/ui_kit.h"
#include "foundation/i_setupable.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

// A paint. A tap puts it on the airplane beside the list, to look at; what the shop has for sale can be bought here.
class SkinPreviewItem : public Component, public ISetupable<std::string> {
public:
    void Setup(const std::string& skinId) override;
    void ToggleSelection();
private:
    Task<> ShowPicture();
    void ShowWait(bool on);
    void OnButtonClicked();
    void OnPurchase();
    std::string m_skinId;
    Ref<RawImage> m_paint;
    Ref<Label> m_name;
    Ref<Node> m_brush, m_wait, m_lockIcon, m_currentSkinMarker, m_selectionFrame;
    Ref<UIBaseButton> m_purchaseButton;
    FIELDS(m_paint, m_name, m_brush, m_wait, m_lockIcon, m_currentSkinMarker, m_selectionFrame, m_purchaseButton)
    METHODS(OnButtonClicked, OnPurchase)
};

// All paints of an airplane. The one that is looked at stays on it only when the key below is pressed.
class SkinSelectorView : public Component {
public:
    void Initialize(const std::string& airplaneId);
    void RefreshSelectedSkin(std::string skinId);
    void EquipOnceBought(const std::string& skinId) { m_buying = skinId; }
    void TakeOff() { RefreshSelectedSkin(CurrentSkinId()); }             // what was only looked at
    const std::string& SelectedSkinId() const { return m_selected; }
    std::string CurrentSkinId() const;

protected:
    void OnCreate() override;
    void OnEnable() override { Refresh(); }
    void OnDisable() override;                         // it was only looked at

private:
    void Refresh();
    void OnShopDataChanged();
    void OnSkinSelected();
    std::string m_airplaneId, m_selected, m_buying;
    Ref<Label> m_currentSkinName;
    Ref<Node> m_skinsContainer;
    Ref<SkinPreviewItem> m_skinPreview;
    Ref<UIBaseButton> m_selectSkinButton;
    FIELDS(m_currentSkinName, m_skinsContainer, m_skinPreview, m_selectSkinButton)
    METHODS(OnSkinSelected)
};

}  // namespace game
