#pragma once
#include "../../engine/background_work.h"
#include "../../engine/world_test.h"
#include "assets/bundles/asset_bundles_manager.h"
#include "assets/bundles/caching_system.h"

#include <zip.h>

namespace game {

// A content host with bundles, inside the test.
struct BundleHost : WorldTest {
    static inline std::map<std::string, std::string> files;              // by address
    static inline std::map<std::string, int> asked;
    static constexpr const char* folder = "https://host-of-bundles/skins/";

    BundleHost() {
        files.clear();
        asked.clear();
        static const bool once = WebRequest::Serve([](const WebRequest& request) -> std::optional<Task<WebRequest::Answer>> {
            if (!request.url.starts_with("https://host-of-bundles/")) return std::nullopt;
            const std::string address = request.url.substr(0, request.url.find('?'));
            ++asked[address.substr(address.rfind('/') + 1)];
            auto found = files.find(address);
            Source<WebRequest::Answer> answer;
            answer.Set(found == files.end() ? WebRequest::Answer{404, ""} : WebRequest::Answer{200, found->second});
            return answer.Result();
        });
        EXPECT_TRUE(once);
    }

    static std::string Pack(const std::vector<std::pair<std::string, std::string>>& contents) {
        Files::Write("pack", "");
        zip_t* zip = zip_open(Files::Path("pack").c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
        for (auto& [name, text] : contents) zip_file_add(zip, name.c_str(), zip_source_buffer(zip, text.data(), text.size(), 0), 0);
        zip_close(zip);
        const std::string bytes = Files::Read("pack").value_or("");
        Files::Delete("pack");
        return bytes;
    }
    static std::string ManifestFor(const std::string& bytes) {
        return "Version: 0\nHashes:\n  AssetFileHash:\n    version: 2\n    Hash: " + BundleHashOf(bytes) + "\n";
    }

    // A bundle on the host, and on its list.
    void Publish(const std::string& name, const std::vector<std::pair<std::string, std::string>>& contents,
                 std::vector<std::string> dependencies = {}) {
        const std::string bytes = Pack(contents);
        files[folder + name] = bytes;
        files[folder + name + ".manifest"] = ManifestFor(bytes);
        list.Bundles[name] = {BundleHashOf(bytes), std::move(dependencies)};
        PublishList();
    }
    void PublishList() { files[folder + std::string("Skins")] = Pack({{"AssetBundleManifest.json", ToJson(list)}}); }
    AssetBundleManifest list;

    bool Until(const std::function<bool()>& reached, int frames = 3000) {
        for (int i = 0; i < frames && !reached(); ++i) Frames(1), detail::WaitForBackground(), usleep(200);
        return reached();
    }
};

}  // namespace game
