#include "bundle_host.h"
#include "../../engine/web_server.h"

#include <csignal>
#include <sys/resource.h>

using namespace game;

namespace {
struct Waiter : Object, IDownloadRequestor {
    std::string heard;
    void OnDownloadCompleted(const std::string& file, const std::any&, const std::string&, const std::string&) override {
        heard += file + " ";
    }
    void OnDownloadAborted(const std::string& file, const std::any&, const std::string&) override { heard += "aborted "; }
    void OnDownloadFailed(const std::string& file, const std::any&, const std::string&, ErrorReason error) override {
        heard += Name(error) + " ";
    }
};

struct BundleDownloads : BundleHost {
    Downloader& downloader = DownloadManager::Instance().GetDownloader();
    Waiter first, second, third;
    const std::string url = "https://host-of-bundles/a";
};

TEST_F(BundleDownloads, ThoseWhoWantTheSameShareATransfer) {
    files[url] = "A";
    files["https://host-of-bundles/b"] = "B";
    files["https://host-of-bundles/c"] = "C";
    downloader.RequestDownload("x", url, &first);
    downloader.RequestDownload("x", url, &second);
    downloader.RequestDownload("x", "https://host-of-bundles/b", &third);        // waits until that one is there
    downloader.RequestDownload("x", "https://host-of-bundles/c", &first);
    EXPECT_EQ(third.heard, "aborted ") << "another one is wanted there now";
    EXPECT_TRUE(Until([&] { return first.heard == "x x "; }));
    EXPECT_EQ(second.heard, "x ");
    EXPECT_EQ(Files::Read("x"), "C");
    EXPECT_EQ(downloader.GetDownloadProgress("x", &first), 1);
}

TEST_F(BundleDownloads, WhyAFileCannotBeHad) {
    const std::tuple<const char*, std::string, const char*, int> cases[] = {
        {"missing", "https://host-of-bundles/missing", "InternalError ", 3},
        {"no address", "", "ArgumentError ", 0},
        {"no web address", "ftp://bundles/a", "InvalidRemoteUrl ", 0},
        {"a file of this device", "file:///nowhere", "InternalError ", 0}};
    for (auto& [what, address, expected, tries] : cases) {
        Waiter waiter;
        downloader.RequestDownload("x", address, &waiter);
        EXPECT_TRUE(Until([&] { return !waiter.heard.empty(); })) << what;
        EXPECT_EQ(waiter.heard, expected) << what;
        EXPECT_EQ(asked["missing"], tries ? tries : asked["missing"]) << what;
    }
    files[url] = "A";
    downloader.RequestDownload("../x", url, &first);                     // out of the player's folder
    EXPECT_TRUE(Until([&] { return !first.heard.empty(); }));
    EXPECT_EQ(first.heard, "IOException ");
}

TEST_F(BundleDownloads, AHostThatFallsSilentIsGivenUp) {
    TestServer server([](Peer& peer) {
        peer.ReadHead();
        peer.Write("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf of it");
        peer.Read(1);                                 // until the client goes
    });
    Files::Write("x", "old");
    downloader.RequestDownload("x", "http://127.0.0.1:" + std::to_string(server.port), &first);
    for (int i = 0; i < 500 && first.heard.empty(); ++i) Frames(1, i < 100 ? 0.01f : 0.1f), detail::WaitForBackground(), usleep(1000);
    EXPECT_EQ(first.heard, "Timeout ");
    EXPECT_EQ(Files::Read("x"), "old");
    EXPECT_EQ(Files::List(""), std::vector<std::string>{"x"});
}

TEST_F(BundleDownloads, OnAFullDiskTheOldFileStays) {
    files[url] = std::string(1 << 20, 'x');
    Files::Write("x", "old");
    auto before = signal(SIGXFSZ, SIG_IGN);
    rlimit limit;
    getrlimit(RLIMIT_FSIZE, &limit);
    const rlimit little{1 << 16, limit.rlim_max};      // bytes that a file may have
    setrlimit(RLIMIT_FSIZE, &little);
    downloader.RequestDownload("x", url, &first);
    EXPECT_TRUE(Until([&] { return !first.heard.empty(); }));
    setrlimit(RLIMIT_FSIZE, &limit);
    signal(SIGXFSZ, before);
    EXPECT_EQ(first.heard, "IOException ");
    EXPECT_EQ(Files::Read("x"), "old");
    EXPECT_EQ(Files::List(""), std::vector<std::string>{"x"});
}

TEST_F(BundleDownloads, OfASetAllArriveOrNone) {
    MultiDownloadRequestor sets(downloader);
    std::string heard;
    auto fetch = [&](MultiDownloadRequestor::Check check = {}) {
        heard.clear();
        sets.RequestMultiDownload(
            "set", [&](auto&, std::optional<ErrorReason> error) { heard = error ? Name(*error) : "good"; },
            {{"one", url}, {"two", "https://host-of-bundles/b"}}, check);
    };
    files[url] = "A";
    Files::Write("one", "old");
    fetch();
    EXPECT_TRUE(Until([&] { return !heard.empty(); }));
    EXPECT_EQ(heard, "InternalError");

    files["https://host-of-bundles/b"] = "B";
    fetch([](auto& all) { return Files::Read(all[1]) != "B"; });
    EXPECT_TRUE(Until([&] { return !heard.empty(); }));
    EXPECT_EQ(heard, "IOException");
    fetch();
    sets.AbortMultiDownload("set");
    EXPECT_TRUE(Until([&] { return !heard.empty(); }));
    EXPECT_EQ(heard, "Aborted");
    Frames(10);
    EXPECT_EQ(Files::Read("one"), "old");
    EXPECT_EQ(Files::List(""), std::vector<std::string>{"one"});

    fetch();
    EXPECT_TRUE(Until([&] { return !heard.empty(); }));
    EXPECT_EQ(Files::Read("one").value() + Files::Read("two").value(), "AB");
    EXPECT_EQ(Files::List(""), (std::vector<std::string>{"one", "two"}));
}

TEST_F(BundleDownloads, ARecordTellsWhichVersionLiesThere) {
    const std::string hash = "0123456789ABCDEF0123456789abcdef";
    const std::pair<std::string, bool> manifests[] = {{"Hashes:\n  AssetFileHash:\n    Hash: " + hash + "  \n", true},
                                                      {"Hashes:\r\n- AssetFileHash:\r\n  - Hash: " + hash, true},
                                                      {"Hashes:\n  TypeTreeHash:\n    Hash: " + hash, false},
                                                      {"Hashes:\n  AssetFileHash:\n    Hash: " + std::string(32, '0'), false},
                                                      {"Hash: " + hash, false},
                                                      {"", false}};
    for (auto& [manifest, good] : manifests) {
        Files::Write("b", "bundle"), Files::Write("b.manifest", manifest);
        EXPECT_EQ(CachingSystem::GenerateCacheFileFromManifest("b"), good) << manifest;
        EXPECT_EQ(CachingSystem::HasHash("b", Lower(hash)), good) << manifest;
        EXPECT_EQ(Files::Exists("b.manifest"), !good);
        EXPECT_TRUE(CachingSystem::ClearBundleFile("b"));
        EXPECT_TRUE(Files::List("").empty());
    }
    Files::Write("b", "bundle"), Files::Write("b.manifest", manifests[0].first);
    CachingSystem::GenerateCacheFileFromManifest("b");
    const DateTime noon = DateTime::Of(2026, 7, 1, 12);
    CachingSystem::SaveBundleLastUsageTime("b", noon);
    EXPECT_EQ(CachingSystem::ReadBundleLastUsageTime("b"), noon);
}
}  // namespace
