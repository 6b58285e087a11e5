#include "../engine/patience.h"
#include "assets/asset_bundle_async_loader.h"
#include "../engine/world_test.h"
#include "backend/titledata/datasets.h"

#include <zip.h>
using namespace game;

namespace {
struct AssetBundles : WorldTest {
    static inline std::map<std::string, std::string> host;               // what it has, by address
    static inline int asked = 0;
    Ref<App_AssetBundleManager> bundles;
    AssetBundles() {
        host.clear();
        asked = 0;
        static const bool once = WebRequest::Serve([](const WebRequest& request) -> std::optional<Task<WebRequest::Answer>> {
            auto found = host.find(request.url);
            if (found == host.end() && !request.url.starts_with("https://bundles/")) return std::nullopt;
            ++asked;
            Source<WebRequest::Answer> answer;
            answer.Set(found == host.end() ? WebRequest::Answer{404, ""} : WebRequest::Answer{200, found->second});
            return answer.Result();
        });
        EXPECT_TRUE(once);
        bundles = &Node::Make("Bundles").Add<App_AssetBundleManager>();
    }
    static std::string Pack(const std::map<std::string, std::string>& files) {
        Files::Write("pack", "");
        zip_t* zip = zip_open(Files::Path("pack").c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
        for (auto& [name, text] : files) zip_file_add(zip, name.c_str(), zip_source_buffer(zip, text.data(), text.size(), 0), 0);
        zip_close(zip);
        return Files::Read("pack").value_or("");
    }
    template<class T> void Wait(const Task<T>& task) {
        Await([&] { return task.Finished(); }, [this] { Frames(1); });
    }
    std::shared_ptr<AssetBundle> Load(const std::string& url, int version = 1) {
        auto load = bundles->LoadAssetBundle(url, version);
        Wait(load);
        return load.Result() ? *load.Result() : nullptr;
    }
};

TEST_F(AssetBundles, AreFetchedOncePerVersion) {
    const std::string url = "https://bundles/ENGM";
    host[url] = Pack({{"tower.png", Texture::Make(3, 1)->EncodePng()}});
    auto first = bundles->LoadAssetBundle(url), second = bundles->LoadAssetBundle(url);
    Wait(first);
    ASSERT_TRUE(first.Result() && *first.Result());
    EXPECT_EQ(*first.Result(), *second.Result());
    EXPECT_EQ(asked, 1);
    EXPECT_EQ(bundles->LoadFromBundle<Texture>("ENGM", "tower")->Width(), 3);
    EXPECT_FALSE(bundles->LoadFromBundle<Texture>("engm", "gate"));

    bundles->Unload("engm");
    EXPECT_TRUE(Load(url));
    EXPECT_EQ(asked, 1) << "it lies in the player's folder";
    bundles->Unload("engm");
    EXPECT_TRUE(Load(url, 2));
    EXPECT_EQ(asked, 2);
    EXPECT_FALSE(AssetBundleManager::IsAssetBundleCached(url, 1)) << "an old version is of no use";
}

TEST_F(AssetBundles, WhatCannotBeHadIsTriedAgainAfterAMinute) {
    EXPECT_FALSE(Load("https://bundles/enbr"));
    EXPECT_FALSE(Load("https://bundles/.."));
    host["https://bundles/enbr"] = Pack({{"gate.json", "{}"}});
    EXPECT_FALSE(Load("https://bundles/enbr"));
    Time::real += 61;
    EXPECT_TRUE(Load("https://bundles/enbr"));
}

TEST_F(AssetBundles, TheStartFetchesOneAirportAtMost) {
    for (auto* name : {"enbr", "engm", "enva"}) host[AssetBundlesData{name, 1}.GetURL()] = Pack({{"gate.json", "{}"}});
    const std::vector<AssetBundlesData> list{{"ENBR", 1}, {"ENGM", 1}, {"ENVA", 1}};
    Wait(bundles->Initialize(list, {"engm", "enva"}));
    EXPECT_EQ(asked, 1);
    EXPECT_TRUE(bundles->Loaded("engm") && !bundles->Loaded("enva"));
    Wait(bundles->Initialize(list, {"engm", "enva"}));
    EXPECT_TRUE(bundles->Loaded("engm") && bundles->Loaded("enva"));
    bundles->OnAirportUpdated("enbr");
    Frames(3);
    EXPECT_EQ(asked, 3);
}

// Somebody scrolls through pictures: only what he wants now is loaded, and the last ones are kept.
TEST_F(AssetBundles, PicturesComeOneByOneAsTheyAreWanted) {
    const std::string url = "https://bundles/engm", picture = Texture::Make(2, 1)->EncodePng();
    host[url] = Pack({{"a.png", picture}, {"b.png", picture}, {"c.png", picture}});
    ASSERT_TRUE(Load(url));
    AssetBundleAsyncLoader<Texture> loader(*bundles, 2);
    std::string shown;
    auto want = [&](const std::string& names) {
        std::vector<AssetBundleAsyncLoaderData<Texture>> all;
        for (char name : names) all.push_back({"engm", {name}, {&loader, [&, name](auto& loaded) { shown += loaded ? name : '-'; }}});
        loader.Load(all);
    };
    auto settle = [&](size_t answers) {
        Await([&] { return shown.size() >= answers; }, [&] { Frames(1); });
        Frames(60);                                   // and nothing comes behind them
        return std::exchange(shown, {});
    };
    want("ab");
    want("ac");                                       // a goes on, b is not wanted any more
    EXPECT_EQ(settle(2), "ac");
    want("ca");
    EXPECT_EQ(std::exchange(shown, {}), "ca") << "they were kept";
    want("b");
    want("x");                                        // b comes without a word
    EXPECT_EQ(settle(1), "-");
}
}  // namespace
