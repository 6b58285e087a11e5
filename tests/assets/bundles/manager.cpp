#include "bundle_host.h"

using namespace game;

namespace {
struct Fan : Object, IBundleRequestor {
    std::vector<std::string> heard;
    std::shared_ptr<AssetBundleLoadedData> data;
    void OnRequestedBundleLoaded(const std::string& name, std::shared_ptr<AssetBundleLoadedData> loaded) override {
        heard.push_back(name), data = loaded;
    }
    void OnRequestedBundleLoadingFailed(const std::string& name, BundleLoadingFailedReason reason) override {
        heard.push_back("no " + name);
    }
};
struct Diary : Object, IBundleCacheStateListener, IUnloadBundleListener {
    std::string text;
    void OnBundleDownloaded(AssetBundlesManager&, const std::string& name) override { text += "+" + name + " "; }
    void OnBundleDownloadFailed(AssetBundlesManager&, const std::string& name) override { text += "!" + name + " "; }
    void OnBundleCleared(AssetBundlesManager&, const std::string& name) override { text += "-" + name + " "; }
    void OnBundleUnloaded(AssetBundlesManager&, const std::string& name) override { text += "~" + name + " "; }
};

struct BundleManagers : BundleHost {
    Ref<AssetBundlesManager> manager;
    Diary diary;
    Fan fan;
    const std::string stored = "AssetBundles/Skins/";

    AssetBundlesWorker& Start(RAMHandlingCriteria criteria = {.unloadingCriteria = RAMHandlingCriteria::UnloadingCriteria::Always}) {
        if (manager) manager->node->DestroyNow();
        manager = &Node::Make("Skins").Add<AssetBundlesManager>();
        manager->Initialize({.Name = "Skins",
                             .RemotePaths = {.androidContent = folder},
                             .LocalRootPath = "/AssetBundles//Skins/",
                             .ManifestNames = {.androidContent = "Skins"}},
                            false, criteria);
        manager->Worker().AddListener(diary);
        manager->Worker().RequestUpdateManifest();
        manager->Worker().RequestLoadGroup();
        EXPECT_TRUE(Until([this] { return manager->Worker().IsGroupLoaded(); }));
        return manager->Worker();
    }
    // The game begins anew: the list is read again.
    AssetBundlesWorker& Restart() {
        AssetBundlesExecutor::Instance().UnloadGroup("Skins", true);
        return Start();
    }
    bool Rests() { return Until([this] { return !manager->Worker().IsWorking(); }); }
};

TEST_F(BundleManagers, WhatIsWantedIsFetchedWithAllThatItNeedsAndStaysOnTheDisk) {
    Publish("shared", {{"Colors.json", R"({"name": "Colors"})"}});
    Publish("sunrise",
        {{"Paint.json", R"({"name": "Paint", "children": [{"template": "Parts/Body"}, {"template": "Colors"}]})"},
            {"Parts/Body.json", R"({"name": "Body"})"}},
        {"shared"});
    auto& worker = Start();
    worker.DeclareBundle(" sunrise ", true);
    EXPECT_TRUE(worker.RequestLoadBundle("sunrise", &fan) && worker.RequestLoadBundle("sunrise", &fan));
    EXPECT_FALSE(worker.RequestLoadBundle("sunset", &fan));
    worker.SetBundleAsDownloadable("sunrise", true);
    ASSERT_TRUE(Until([&] { return worker.IsBundleInRam("sunrise"); }));
    EXPECT_EQ(fan.heard, std::vector<std::string>{"sunrise"});
    EXPECT_EQ(diary.text, "+shared +sunrise ");
    EXPECT_EQ(worker.GetBundleDependencies("sunrise", true), std::vector<std::string>{"shared"});

    auto content = worker.GetBundleLoadedData<ContentBundleLoadedData>("sunrise");
    ASSERT_TRUE(content && content->allAssets.size() == 1u) << "its folders only serve what lies at the top";
    EXPECT_EQ(content->allAssets[0].node->Children().size(), 2u) << "parts of its own, and those of the other bundle";

    fan.heard.clear();
    auto& again = Restart();
    again.DeclareBundle("sunrise", true);
    EXPECT_TRUE(again.IsBundleInCache("sunrise"));
    again.RequestLoadBundle("sunrise", &fan);
    ASSERT_TRUE(Until([&] { return !fan.heard.empty(); }));
    EXPECT_EQ(asked["sunrise"], 1);
}

TEST_F(BundleManagers, ANewVersionTakesThePlaceOfTheOldOne) {
    Publish("sunrise", {{"Paint.json", R"({"name": "Old"})"}});
    Start().DeclareBundle("sunrise", true);
    manager->Worker().SetBundleAsDownloadable("sunrise", true);
    ASSERT_TRUE(Rests() && manager->Worker().IsBundleInCache("sunrise"));

    Publish("sunrise", {{"Paint.json", R"({"name": "New"})"}});
    auto& worker = Restart();
    worker.DeclareBundle("sunrise", true);
    EXPECT_FALSE(worker.IsBundleInCache("sunrise"));
    worker.SetBundleAsDownloadable("sunrise", true);
    worker.RequestLoadBundle("sunrise", &fan);
    ASSERT_TRUE(Until([&] { return !fan.heard.empty(); }));
    EXPECT_EQ(manager->GetManagedBundleContentLoadedAsset("sunrise", "Paint")->node->name, "New");
    EXPECT_EQ(Files::List(stored), (std::vector<std::string>{"Skins", "sunrise", "sunrise.cache"}));
}

TEST_F(BundleManagers, WhatNobodyWantsLeavesMemoryWhenItIsTime) {
    Publish("sunrise", {{"Paint.json", "{}"}});
    auto& worker = Start({.unloadingCriteria = RAMHandlingCriteria::UnloadingCriteria::OnDemand});
    worker.DeclareBundle("sunrise", true);
    worker.SetBundleAsDownloadable("sunrise", true);
    worker.RequestLoadBundle("sunrise", &fan);
    ASSERT_TRUE(Until([&] { return worker.IsBundleInRam("sunrise"); }));
    const Ref<Node> paint = manager->GetManagedBundleContentLoadedAsset("sunrise", "Paint")->node;

    worker.RequestUnloadBundle("sunrise", &fan);
    EXPECT_EQ(diary.text, "+sunrise ~sunrise ");
    ASSERT_TRUE(Rests());
    EXPECT_TRUE(paint) << "it may be wanted again";
    worker.RequestLoadBundle("sunrise", &fan);
    EXPECT_TRUE(Until([&] { return fan.heard.size() == 2; }));

    worker.RequestUnloadBundle("sunrise", &fan);
    worker.EnableUnloadsOnDemandOnce();
    EXPECT_TRUE(Until([&] { return !paint; }));

    worker.RequestLoadBundle("sunrise", &fan);
    ASSERT_TRUE(Until([&] { return worker.IsBundleInRam("sunrise"); }));
    worker.RequestUnloadBundle("sunrise", &fan);
    App::lowMemory();
    EXPECT_EQ(worker.GetBundleState("sunrise")->loadingState, LoadingState::NotLoaded);
}

TEST_F(BundleManagers, WhatIsDamagedNeverGetsItsName) {
    Publish("sunrise", {{"Paint.json", "{}"}});
    auto& worker = Start();
    worker.DeclareBundle("sunrise", true);
    const std::string whole = files[folder + std::string("sunrise")];
    const std::pair<const char*, std::string> answers[] = {
        {"half of it", whole.substr(0, whole.size() / 2)}, {"a login page", "<html>"}, {"nothing", ""}};
    for (auto& [what, answer] : answers) {
        files[folder + std::string("sunrise")] = answer;
        diary.text.clear(), fan.heard.clear();
        worker.SetBundleAsDownloadable("sunrise", true);
        worker.RequestLoadBundle("sunrise", &fan);
        EXPECT_TRUE(Until([&] { return !fan.heard.empty(); })) << what;
        EXPECT_EQ(fan.heard, std::vector<std::string>{"no sunrise"}) << what;
        EXPECT_EQ(diary.text, "!sunrise ") << what;
        EXPECT_EQ(Files::List(stored), std::vector<std::string>{"Skins"}) << what;
        worker.RequestUnloadBundle("sunrise", &fan);
    }
    files[folder + std::string("sunrise")] = whole;                      // the host has been mended
    worker.SetBundleAsDownloadable("sunrise", true);
    worker.RequestLoadBundle("sunrise", &fan);
    EXPECT_TRUE(Until([&] { return fan.heard.size() == 2; }));

    files[folder + std::string("Skins")] = "<html>";  // in place of the list
    auto& again = Restart();
    again.DeclareBundle("sunrise", true);
    EXPECT_TRUE(again.IsBundleInCache("sunrise")) << "the list that is here stays";
}

TEST_F(BundleManagers, ACopyThatDoesNotLoadIsFetchedAgain) {
    Publish("sunrise", {{"Paint.json", "{}"}});
    auto& worker = Start();
    worker.DeclareBundle("sunrise", true);
    worker.SetBundleAsDownloadable("sunrise", true);
    ASSERT_TRUE(Rests());
    Files::Write(stored + "sunrise", "the disk has forgotten");
    worker.RequestLoadBundle("sunrise", &fan);
    for (int i = 0; i < 3000 && fan.heard.empty(); ++i) Frames(1, 0.1f), detail::WaitForBackground(), usleep(200);
    EXPECT_EQ(fan.heard, std::vector<std::string>{"sunrise"});
    EXPECT_GE(asked["sunrise"], 2) << "more often where a busy host is late";
    while (Logged("damaged")) {}
}

// Names and hashes come from the host.
TEST_F(BundleManagers, AHostileListHarmsNobody) {
    Publish("ring", {{"A.json", "{}"}}, {"round", "../../preferences.json", "/etc/passwd", "gone"});
    Publish("round", {{"B.json", "{}"}}, {"ring"});
    Publish("alone", {{"C.json", "{}"}});
    list.Bundles["liar"] = {"00000000000000000000000000000000", {"liar"}};
    PublishList();
    auto& worker = Start();
    for (auto* name : {"ring", "round", "alone", "liar", "../out", "/tmp/out", "a.hd", ""}) worker.DeclareBundle(name, true);
    EXPECT_EQ(worker.GetDeclaredBundleNames(), (std::vector<std::string>{"ring", "round", "gone", "alone", "liar"}));
    for (auto* name : {"alone", "round"}) worker.RequestLoadBundle(name, &fan), worker.SetBundleAsDownloadable(name, true);
    EXPECT_TRUE(Until([&] { return fan.heard.size() == 2; }));
    EXPECT_EQ(std::ranges::count(fan.heard, "alone"), 1) << "who has no such friends goes on";
    EXPECT_FALSE(Files::Exists("preferences.json.manifest"));
}

TEST_F(BundleManagers, WhatHasNoAddressIsGivenUp) {
    Publish("sunrise", {{"Paint.json", "{}"}}, {"no address"});
    auto& worker = Start();
    worker.DeclareBundle("sunrise", true);
    worker.SetBundleAsDownloadable("sunrise", true);
    worker.RequestLoadBundle("sunrise", &fan);
    EXPECT_TRUE(Until([&] { return !fan.heard.empty(); }));
    EXPECT_TRUE(Rests());
}

TEST_F(BundleManagers, OneThatIsNotReadyRefusesAndDoesNotHoldUpTheOthers) {
    auto& idle = Node::Make("Idle").Add<AssetBundlesManager>();
    EXPECT_THROW(idle.Worker(), std::logic_error);
    EXPECT_EQ(AssetBundlesControl::GetAllManagers().size(), 1u);
    Node& starter = Node::Make("Starter");
    starter.Add<AssetBundlesManagersDefaultInitializer>();
    Frames(1);
    EXPECT_TRUE(idle.IsInitialized() && Node::Make("Late").Add<AssetBundlesManager>().IsInitialized());
    Node::FindActive("Late")->DestroyNow();
    starter.DestroyNow();
    idle.node->DestroyNow();
    EXPECT_FALSE(AssetBundlesControl::GetManager());

    Publish("sunrise", {{"Paint.json", "{}"}});
    auto& worker = Start();
    manager->SetPause(true);
    worker.DeclareBundle("sunrise", true);
    worker.SetBundleAsDownloadable("sunrise", true);
    Frames(20);
    EXPECT_EQ(asked["sunrise"], 0);
    manager->SetPause(false);
    EXPECT_TRUE(Until([&] { return worker.IsBundleInCache("sunrise"); }));
}

// ---- The choice -------------------------------------------------------------------------------------------------------------------------
TEST(BundlePriorities, LayersBeatGradesAndAnyGradeBeatsNone) {
    using enum PriorityLayer;
    EXPECT_GT((BundlePriority{High, -1}), (BundlePriority{Standard, 7}));
    EXPECT_GT((BundlePriority{Standard, 0}), (BundlePriority{Standard, -1}));
    EXPECT_EQ((BundlePriority{Standard, -1}), (BundlePriority{Standard, -3}));
    // Of the grade 5.
    const std::tuple<PriorityLayer, int, bool, BundlePriority> changes[] = {
        {High, 2, true, {Standard, 5}}, {High, -1, true, {High, 5}}, {Low, -1, true, {Standard, 5}},
        {Low, -1, false, {Low, 5}}, {Low, 1, false, {Low, 1}}};
    for (auto& [layer, grade, promoteOnly, expected] : changes) {
        BundlePriority priority{Standard, 5};
        priority.Set(layer, grade, promoteOnly);
        EXPECT_EQ(priority, expected) << Name(layer) << grade;
    }
}

TEST_F(BundleManagers, TheMostWantedComeFirst) {
    for (auto* name : {"a", "b", "c", "d"}) Publish(name, {{"Paint.json", "{}"}});
    auto& worker = Start();
    manager->SetPause(true);
    for (auto* name : {"a", "b", "c", "d"}) worker.DeclareBundle(name, true);
    worker.SetBundlePriority("a", PriorityLayer::Low);
    worker.SetBundlePriority("c", PriorityLayer::High);
    worker.SetBundlePriority("d", PriorityLayer::Standard, 3);
    for (auto* name : {"a", "b", "c", "d"}) worker.SetBundleAsDownloadable(name, true);
    manager->SetPause(false);
    ASSERT_TRUE(Rests());
    EXPECT_EQ(diary.text, "+c +d +b +a ");
    EXPECT_EQ(worker.GetOperationProgress({"a", "b", "unknown"}, AssetBundlesWorker::Operation::Download), 1);
    worker.RequestClearAllBundles();
    ASSERT_TRUE(Rests());
    EXPECT_EQ(Files::List(stored), std::vector<std::string>{"Skins"});
}
}  // namespace
