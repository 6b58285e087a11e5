#include "devtools/asset_bundle_debug_page.h"

#include "assets/app_asset_bundles_manager.h"
#include "engine/ui/blocks.h"
#include "layouts/adapters/list_adapters.h"
#include "layouts/dynamic_layout.h"
#include "devtools/cheatpanel/cheat_table.h"
#include "layouts/fill.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

COMPONENT(AssetBundleDebugPage, UIContent)
COMPONENT(UIAssetBundleStateDebug)
COMPONENT(UIRequestorDebug)
CHEATS(AssetBundleDebugPage, "Game") {
    Category({.Id = "Screen", .SortOrder = 3});
    Button(MEMBER(Toggle), {.Name = "Show Asset Bundles", .SortOrder = 5, .CloseAfterApply = true, .Hotkey = "F10"});
}

// ---- Words ------------------------------------------------------------------------------------------------------------------------------
struct Said { std::string text; const char* color; };

static std::string Readable(std::string name) {
    std::ranges::replace(name, '_', ' ');
    return name;
}

static Said Storing(const AssetBundleState& state, const ShownBundle& bundle) {
    if (state.storingErrors.IsCompromised() && state.storingState != StoringState::InCache) return {"COMPROMISED!", "red"};
    switch (state.storingState) {
    case StoringState::InCache: return {"On disk", "green"};
    case StoringState::Downloading: {
        const float part = bundle.manager->Worker().GetOperationProgress({state.bundleName}, AssetBundlesWorker::Operation::Download);
        return {"Fetching " + std::to_string(int(part * 100)) + " %", "cyan"};
    }
    case StoringState::Clearing: return {"Deleting", "amber"};
    case StoringState::NotPresent: return {"On the host", "soft"};
    case StoringState::Undefined: break;
    }
    return {"Unknown", "soft"};
}
static Said Loading(const AssetBundleState& state) {
    if (state.loadingErrors.IsCompromised() && state.loadingState != LoadingState::InRam) return {"COMPROMISED!", "red"};
    switch (state.loadingState) {
    case LoadingState::InRam: return {"In memory", "green"};
    case LoadingState::Loading: return {"Loading", "cyan"};
    case LoadingState::WaitForUnloading: return {"Not needed", "amber"};
    case LoadingState::Unloading: return {"Leaving", "amber"};
    default: return {"–", "soft"};
    }
}
// All bundles of a manager, in a line.
static std::string Sum(const AssetBundlesWorker& worker) {
    if (worker.IsWorking()) return "At work, priority " + Lower(Name(worker.CurrentPriorityLayer()));
    const int count = worker.GetDeclaredBundlesCount();
    if (!count) return "No bundles";
    std::string sum = Format("{0} bundles, {1} on disk, {2} in memory", count, int(worker.GetCachedBundleNames().size()),
                             int(worker.GetInRamBundleNames().size()));
    if (worker.HasCompromisedDownloads()) sum += ", some can't be had";
    if (worker.HasCompromisedLoads()) sum += ", some can't be loaded";
    return sum;
}
static void Say(const Ref<Label>& label, const Said& what) {
    label->SetText(what.text);
    label->SetColor(Color(what.color));
}

// ---- A row ------------------------------------------------------------------------------------------------------------------------------
void UIAssetBundleStateDebug::Setup(const ShownBundle& bundle) {
    m_bundle = bundle;
    RefreshGfx();
}
void UIAssetBundleStateDebug::RefreshGfx() {
    const auto* state = m_bundle.State();
    if (!state) return;
    m_name->SetText(Readable(state->CurrentVariantBundleName()));
    const auto& priority = m_bundle.Usage()->VisiblePriority();
    Say(m_priority, {priority.ToString(), m_bundle.Usage()->priorityModifier ? "amber" : "soft"});
    const PackageUsage& usage = *m_bundle.Usage();
    m_needed->SetText(Format("<sprite name=account> {0}  <sprite name=package-variant> {1}/{2}", int(usage.GetRequestors().size()),
        int(usage.ramDependentBundles.size()), int(usage.cacheDependentBundles.size())));
    Say(m_storing, Storing(*state, m_bundle));
    Say(m_loading, Loading(*state));
    m_box->SetLook(node->GetAbove<AssetBundleDebugPage>()->IsChosen(m_bundle) ? "cell.chosen" : "cell");
}

void UIRequestorDebug::Setup(const Ref<IBundleRequestor>& requestor) {
    m_requestor = requestor;
    const auto* one = requestor.Get();
    const auto* component = dynamic_cast<const Component*>(one);
    m_name->SetText(!one ? "[Destroyed]" : NameOf(typeid(*one)) + (component ? ": " + component->node->name : ""));
}

// ---- The page ---------------------------------------------------------------------------------------------------------------------------
// Wants a bundle, and does nothing with it.
struct FakeRequestor : Object, IBundleRequestor {
    void OnRequestedBundleLoaded(const std::string&, std::shared_ptr<AssetBundleLoadedData>) override {}
    void OnRequestedBundleLoadingFailed(const std::string&, BundleLoadingFailedReason) override {}
};

void AssetBundleDebugPage::ContentWillAppear() {
    UIContent::ContentWillAppear();
    if (!AssetBundlesControl::GetAllManagers().empty()) return;
    Instantiate("Bundles");                           // opened by itself, not from the menu
    AppAssetBundlesManger::Instance().Initialize();
}
void AssetBundleDebugPage::OnUpdate() {
    UIContent::OnUpdate();
    const auto all = AssetBundlesControl::GetAllManagers();
    const int count = int(all.size());
    m_others->SetActive(count > 1);
    if (!count) return m_title->SetText("No Managers are present...");

    auto bundlesOf = [&](int i) { return all[size_t(i)]->IsInitialized() ? all[size_t(i)]->Worker().GetDeclaredBundlesCount() : 0; };
    if (!m_shown) while (m_current + 1 < count && !bundlesOf(m_current)) ++m_current;           // the first with something to see
    m_current = (m_current % count + count) % count;
    const auto& manager = all[size_t(m_current)];
    const int bundles = bundlesOf(m_current);
    if (manager != m_shown || bundles != m_bundlesNumber) m_bundlesNumber = bundles, Set(manager);

    const AssetBundlesExecutor& host = AssetBundlesExecutor::Instance();
    const std::string& group = manager->GroupData().Name;
    m_doing->SetText(!Worker()                        ? "Switched off"
                     : manager->IsPaused()            ? "Paused"
                     : host.IsUpdatingManifest(group) ? Format("Fetching the list, {0:P0}", host.GetUpdatingManifestProgress(group))
                                                      : Sum(*Worker()));
    m_pause->SetText(manager->IsPaused() ? "Resume" : "Pause");
    m_pause->SetIcon(manager->IsPaused() ? "play" : "pause");
    RefreshGfx();
}
void AssetBundleDebugPage::Set(const Ref<AssetBundlesManager>& manager) {
    m_shown = manager;
    m_title->SetText(Readable(manager->IdentifierName()));
    std::vector<ShownBundle> rows;
    if (Worker()) for (auto& name : Worker()->GetDeclaredBundleNames()) rows.push_back({manager, name});
    Choose(rows.empty() ? ShownBundle() : rows[0]);
    m_bundles->Setup(std::make_shared<UniformListAdapter<ShownBundle>>(*m_row, rows));
}
void AssetBundleDebugPage::Choose(const ShownBundle& bundle) {
    m_chosen = bundle;
    m_looksInside = false;
    m_picture->node->SetActive(false);
}
// The first picture in it, or in what it needs: a livery has its paint from another bundle. It is not taken into use for that.
Task<> AssetBundleDebugPage::LookInside(ShownBundle bundle) {
    const Ref<AssetBundleDebugPage> self = this;
    if (!m_pictures) m_pictures = std::make_unique<AssetBundleAsyncLoader<Texture>>(node->Add<AssetBundleManager>(), 12);
    const Ref<AssetBundleManager> opener = node->Get<AssetBundleManager>();

    auto names = bundle.manager->Worker().GetBundleDependencies(bundle.name, false);
    names.insert(names.begin(), bundle.name);
    std::vector<std::string> files;
    for (auto& name : names) {
        const auto* state = ShownBundle{bundle.manager, name}.State();
        files.push_back("file://" + Files::Path(bundle.manager->GroupData().LocalRootPath + '/' + state->CurrentVariantBundleName()));
        m_pictures->PrepareAssetBundle(files.back());
    }
    for (auto& file : files) {
        const auto inside = co_await opener->LoadAssetBundle(file);
        if (!self || m_chosen != bundle) co_return;
        const auto all = inside ? inside->Names() : std::vector<std::string>();
        auto picture = std::ranges::find_if(all, [](auto& name) { return name.ends_with(".png"); });
        if (picture == all.end()) continue;
        m_pictures->Load({{AssetBundleManager::GetAssetBundleNameFromUri(file), picture->substr(0, picture->size() - 4),
            {this, [this](const std::shared_ptr<Texture>& texture) {
                 m_picture->SetTexture(texture);
                 m_picture->node->SetActive(texture != nullptr);
             }}}});
        co_return;
    }
}

void AssetBundleDebugPage::RefreshGfx() {
    const auto* state = m_chosen.State();
    m_panel->SetActive(state);
    if (!state) return;
    auto& usage = *m_chosen.Usage();
    if (!m_looksInside && Worker()->IsBundleInCache(m_chosen.name)) m_looksInside = true, LookInside(m_chosen);
    using enum PackageUsage::CacheCriteria;
    const auto wish = usage.GetCacheCriteria();

    m_name->SetText(Readable(state->bundleName));
    std::string facts = state->managed ? "managed" : "unmanaged";
    if (state->dependencyOnly) facts += " - dependency";
    if (state->currentVariantIsInUse && !state->currentVariant.empty()) facts += "\nv: " + state->currentVariant;
    if (!state->loadedVariant.empty()) facts += "\nm: " + state->loadedVariant;
    if (!state->IsUsingDesiredVariant()) facts += "\nd: " + (state->desiredVariant.empty() ? "–" : state->desiredVariant);
    facts += "\nErrors: " + std::to_string(state->storingErrors.GetErrors()) + " fetching, " +
             std::to_string(state->loadingErrors.GetErrors()) + " loading";
    facts += wish == Add ? "\nShall be on the disk" : wish == Remove ? "\nShall leave the disk" : "\nMay stay as it is";
    m_facts->SetText(facts);
    const auto next = NextWish();
    m_wish->SetText(next == Keep ? "Don't fetch" : next == Remove ? "Delete" : "Fetch");
    m_byDefault->SetText(usage.shouldBeInRamByDefault ? "Let it go" : "Hold it");

    m_users->SetText(usage.GetRequestors().empty() ? "Nobody uses it" : "Used by");
    Fill<Ref<IBundleRequestor>>(*m_requestors, *m_requestor, usage.GetRequestors());
    std::string dependents;
    for (auto* other : usage.ramDependentBundles)
        dependents += (dependents.empty() ? "Needed by\n" : "\n") + Readable(other->bundleName) + ": " + Loading(*other).text;
    m_dependents->SetText(dependents);
}

void AssetBundleDebugPage::Toggle() {
    auto page = ApplicationContext::current()->ui()->GetOrLoadContentForCurrentPageFromTemplate<AssetBundleDebugPage>();
    if (page->currentTargetState() == TargetState::VISIBLE) page->Hide(); else page->Show();
}
void AssetBundleDebugPage::Signal_ToggleInteractable() {
    const bool seesThrough = m_veil->ActiveSelf();
    m_veil->SetActive(!seesThrough);
    m_all->SetAlpha(seesThrough ? 0.6f : 1);
    m_all->SetBlocksRaycasts(!seesThrough);
}

void AssetBundleDebugPage::Signal_TogglePause() { if (m_shown) m_shown->SetPause(!m_shown->IsPaused()); }
void AssetBundleDebugPage::Signal_EmulateOnLowMemory() { if (m_shown) m_shown->ApplicationOnLowMemory(); }
void AssetBundleDebugPage::Signal_EnableOnDemandUnloads() { if (Worker()) Worker()->EnableUnloadsOnDemandOnce(); }
void AssetBundleDebugPage::Signal_ReadListAnew() {
    if (!Worker()) return;
    Worker()->InterruptDownload();                    // it may be of a bundle that the new list doesn't have
    Worker()->ResetGroup(false);
    Worker()->RequestUpdateManifest();
    Worker()->RequestLoadGroup();
}

// What makes sense where it is now: one on the disk can only leave it, whatever was wished last.
PackageUsage::CacheCriteria AssetBundleDebugPage::NextWish() const {
    using enum PackageUsage::CacheCriteria;
    if (m_chosen.State()->storingState == StoringState::InCache) return Remove;
    return m_chosen.Usage()->GetCacheCriteria() == Add ? Keep : Add;
}
void AssetBundleDebugPage::Signal_OnStoringStateTap() {
    if (!m_chosen.State()) return;
    const auto next = NextWish();
    if (next == PackageUsage::CacheCriteria::Remove) Worker()->RequestClearBundle(m_chosen.name, false);
    else Worker()->SetBundleAsDownloadable(m_chosen.name, next == PackageUsage::CacheCriteria::Add);
}
void AssetBundleDebugPage::Signal_Reload() {
    auto* usage = m_chosen.Usage();
    if (!usage) return;
    usage->reDownloadRequired = true;
    Worker()->SetBundleAsDownloadable(m_chosen.name, true);
}
void AssetBundleDebugPage::Signal_ToggleInRamByDefault() {
    auto* usage = m_chosen.Usage();
    if (!usage) return;
    usage->shouldBeInRamByDefault = !usage->shouldBeInRamByDefault;
    Worker()->EnableOnDemandUnloads(true);            // it looks at its bundles again
}
void AssetBundleDebugPage::Signal_AddFakeRequestor() {
    if (!Worker()) return;
    auto* fake = new FakeRequestor;
    World::ended.Once(nullptr, [fake] { delete fake; });
    Worker()->SetBundleAsDownloadable(m_chosen.name, true);
    Worker()->RequestLoadBundle(m_chosen.name, fake);
}
void AssetBundleDebugPage::Signal_RemoveRequestor(const Ref<IBundleRequestor>& requestor) {
    if (Worker()) Worker()->RequestUnloadBundle(m_chosen.name, requestor);
}

}  // namespace game
