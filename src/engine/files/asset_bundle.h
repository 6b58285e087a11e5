#pragma once
#include "engine/files/asset.h"

namespace engine {

// Assets in one file, such as a downloaded one: a zip archive of what would else lie in content/. It is read when it is opened, so the
// file may be replaced or deleted meanwhile. What its files name is looked for in the same bundle first, then in those that it needs, then
// among the game's own.
//     if (auto bundle = AssetBundle::Open(Files::Path("oslo"))) tower = bundle->Load<Mesh>("tower");
class AssetBundle {
public:
    static std::shared_ptr<AssetBundle> Open(const std::string& file);   // any thread; null: there is none, or it is damaged
    ~AssetBundle();                                                      // what was loaded from it stays

    // By name without extension. Null when it has no such asset.
    template<class T> std::shared_ptr<T> Load(const std::string& name) const { return Resources::Load<T>(folder_ + name); }
    std::string Template(const std::string& name) const { return folder_ + name; }           // for FindTemplate and Instantiate
    template<class T> Task<std::shared_ptr<T>> LoadAsync(const std::string& name) const { return Resources::LoadAsync<T>(folder_ + name); }
    void Needs(const std::vector<std::shared_ptr<AssetBundle>>& others); // before something is loaded from it. They stay open as long as it
    void ForgetTemplates();                                              // every Ref to one of them reads null from now on
    std::vector<std::string> Names() const;                              // of its files, as they were packed: "A320_Cockpit.json"

private:
    explicit AssetBundle(std::string folder) : folder_(std::move(folder)) {}
    std::string folder_;                              // below which Resources and Files find what is in it
    std::vector<std::shared_ptr<AssetBundle>> needs_;
};

namespace detail {                                    // for those two
bool InBundle(const std::string& path);
std::optional<std::string> ReadFromBundle(const std::string& path);

extern void (*forgetTemplates)(std::string_view folder);                 // set by those who keep them

// While it lives, that file is being read on this thread.
class Reading {
public:
    explicit Reading(const std::string& file);
    ~Reading();
private:
    std::string before_;
};
// where what it names may lie, the best first; none for a file of no bundle
std::vector<std::string> PlacesOf(std::string_view path);
}

}  // namespace engine
