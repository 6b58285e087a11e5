#pragma once
#include "assets/asset_bundle_async_loader.h"
#include "assets/bundles/asset_bundles_manager.h"
#include "engine/ui_kit.h"
#include "foundation/i_setupable.h"
#include "ui/ui_content.h"

namespace game {

class DynamicLayout;
class UIAssetBundleStateDebug;

// One bundle of one manager.
struct ShownBundle {
    Ref<AssetBundlesManager> manager;
    std::string name;
    const AssetBundleState* State() const { return manager && manager->IsInitialized() ? manager->Worker().GetBundleState(name) : nullptr; }
    PackageUsage* Usage() const { return State() ? State()->usage : nullptr; }
    friend bool operator==(const ShownBundle&, const ShownBundle&) = default;
};

// What each downloaded bundle does now, manager by manager, and keys to make it do something else. ./play --page AssetBundleDebugPage
class AssetBundleDebugPage : public UIContent {
public:
    void Choose(const ShownBundle& bundle);
    bool IsChosen(const ShownBundle& bundle) const { return bundle == m_chosen; }
    static void Toggle();                             // over whatever is shown
    void Signal_RemoveRequestor(const Ref<IBundleRequestor>& requestor);

protected:
    void ContentWillAppear() override;
    void OnUpdate() override;

private:
    // Of the manager.
    void Signal_OnPrevClick() { --m_current; }
    void Signal_OnNextClick() { ++m_current; }
    void Signal_TogglePause();
    void Signal_EmulateOnLowMemory();
    void Signal_EnableOnDemandUnloads();
    void Signal_ReadListAnew();                       // of what the host has
    void Signal_OnShowButtonClick() { Toggle(); }
    void Signal_ToggleInteractable();                 // one sees through it, and plays on behind it
    // Of the chosen bundle.
    void Signal_OnStoringStateTap();                  // fetch it, let it be, delete it
    void Signal_Reload();
    void Signal_ToggleInRamByDefault();
    void Signal_AddFakeRequestor();
    METHODS(Signal_OnPrevClick, Signal_OnNextClick, Signal_TogglePause, Signal_EmulateOnLowMemory, Signal_EnableOnDemandUnloads,
            Signal_OnShowButtonClick, Signal_ToggleInteractable, Signal_OnStoringStateTap, Signal_Reload, Signal_ToggleInRamByDefault,
            Signal_AddFakeRequestor, Signal_ReadListAnew)

    void Set(const Ref<AssetBundlesManager>& manager);
    void RefreshGfx();                                // the panel of the chosen one
    Task<> LookInside(ShownBundle bundle);
    PackageUsage::CacheCriteria NextWish() const;
    AssetBundlesWorker* Worker() const { return m_shown && m_shown->IsInitialized() ? &m_shown->Worker() : nullptr; }

    Ref<Label> m_title, m_doing, m_name, m_facts, m_users, m_dependents;
    Ref<Node> m_others, m_panel, m_requestors, m_veil;
    Ref<CanvasGroup> m_all;
    Ref<Caption> m_pause, m_wish, m_byDefault;
    Ref<DynamicLayout> m_bundles;
    Ref<UIAssetBundleStateDebug> m_row;
    Ref<Component> m_requestor;
    Ref<RawImage> m_picture;
    FIELDS(m_title, m_doing, m_name, m_facts, m_users, m_dependents, m_others, m_panel, m_requestors, m_veil, m_all, m_pause, m_wish,
           m_byDefault, m_bundles, m_row, m_requestor, m_picture)

    Ref<AssetBundlesManager> m_shown;
    int m_current = 0, m_bundlesNumber = -1;
    ShownBundle m_chosen;
    bool m_looksInside = false;                       // once it is on the disk
    std::unique_ptr<AssetBundleAsyncLoader<Texture>> m_pictures;         // the last ones stay: one goes up and down the rows
};

// A row: the bundle, its priority, how many use it and how many others need it (in memory, on the disk), and where it is.
class UIAssetBundleStateDebug : public Component, public ISetupable<ShownBundle> {
public:
    void Setup(const ShownBundle& bundle) override;
protected:
    void OnUpdate() override { RefreshGfx(); }
private:
    void RefreshGfx();
    void OnTap() { node->GetAbove<AssetBundleDebugPage>()->Choose(m_bundle); }
    METHODS(OnTap)
    ShownBundle m_bundle;
    Ref<Label> m_name, m_priority, m_needed, m_storing, m_loading;
    Ref<Box> m_box;
    FIELDS(m_name, m_priority, m_needed, m_storing, m_loading, m_box)
};

// Somebody who wants the chosen bundle in memory.
class UIRequestorDebug : public Component, public ISetupable<Ref<IBundleRequestor>> {
public:
    void Setup(const Ref<IBundleRequestor>& requestor) override;
private:
    void Signal_OnRemoveButtonClick() { node->GetAbove<AssetBundleDebugPage>()->Signal_RemoveRequestor(m_requestor); }
    METHODS(Signal_OnRemoveButtonClick)
    Ref<IBundleRequestor> m_requestor;
    Ref<Label> m_name;
    FIELDS(m_name)
};

}  // namespace game
