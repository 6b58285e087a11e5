#pragma once
#include "engine/core/background.h"
#include "engine/core/type.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Whatever is loaded by its path and shared: pictures, sounds, meshes, authored data. A field of type
// std::shared_ptr<Sprite> is written in a template as the path, "Icons/plane".
class Asset : public Object {
public:
    std::string name;                                 // the last part of the path
    std::string path;                                 // without extension; empty for what was made at run time
    virtual bool Prepare() { return true; }           // one step towards the graphics card, on the main thread; true once it is there
private:
    friend class Resources;                           // ends its life when it is released
};

// An authored record: a component's settings that several places share. One JSON file each, read by field name.
//     class MusicList : public DataAsset { ... FIELDS(clips) };      DATA_ASSET(MusicList) in its .cpp
// A file may say "type": "MusicList"; it must where a field or a folder takes several classes.
class DataAsset : public Asset {
public:
    virtual void OnLoaded() {}
};

// Everything in content/, by path without extension. A missing file is a normal answer: null, and no error.
// A damaged one is logged with its name and place, and is null, too. May be used on any thread.
class Resources {
public:
    template<class T> static std::shared_ptr<T> Load(std::string_view path) {
        return std::dynamic_pointer_cast<T>(FindAsset(path, typeid(T), detail::IsA<T>));
    }
    // Beside the game; done in a later frame, when it can be shown without a hitch.
    template<class T> static Task<std::shared_ptr<T>> LoadAsync(std::string path) {
        auto asset = co_await InBackground([path] { return Load<T>(path); });
        co_await Prepare({asset});
        co_return asset;
    }
    // some of them each frame, as there is time
    static Task<> Prepare(std::vector<std::shared_ptr<Asset>> assets);
    template<class T> static std::vector<std::shared_ptr<T>> LoadAll(std::string_view folder) {  // sorted by name
        std::vector<std::shared_ptr<T>> all;
        for (auto& path : List(folder)) if (auto asset = Load<T>(path)) all.push_back(std::move(asset));
        return all;
    }
    static std::vector<std::string> List(std::string_view folder);                               // paths without extension, sorted
    // An authored record that is no asset, such as content/Look.json. False when it is missing, or damaged: then that is logged.
    template<class T> static bool Read(std::string_view path, T& to) { return Read(path, &to, ValueTypeOf<T>::type); }

    static bool Exists(std::string_view path);
    static std::string File(std::string_view path, std::string_view extensions);                 // the real file's name, or empty
    static void AddFolder(std::string folder);                                                   // its files go before the game's own

    static std::vector<std::shared_ptr<Asset>> LoadedBy(const std::function<void()>& work);     // all that it asked for, on this thread
    static void Release(const std::shared_ptr<Asset>& asset);                                    // every Ref to it reads null from now on
    static Task<> ReleaseUnused();                                                               // ends in a later frame

    // A kind of asset joins with one line in its .cpp: ASSET_KIND(Sprite, "png jpg", LoadSprite)
    // The loader may run on any thread. It logs what is wrong with a file and answers null.
    using Loader = std::shared_ptr<Asset> (*)(const std::string& file, std::string_view path);
    static bool AddKind(const std::type_info& type, const char* extensions, Loader loader);
    static bool AddDataClass(const char* name, const std::type_info& type, std::shared_ptr<DataAsset> (*make)(), const Type& (*fields)());

private:
    static bool Read(std::string_view path, void* to, const ValueType& type);
};

#define ASSET_KIND(Class, extensions, loader) ENGINE_AT_START(engine::Resources::AddKind(typeid(Class), extensions, loader))
#define DATA_ASSET(Class) ENGINE_AT_START(engine::Resources::AddDataClass( \
    #Class, typeid(Class), []() -> std::shared_ptr<engine::DataAsset> { return std::make_shared<Class>(); }, \
    engine::detail::RecordOf<Class>))

}  // namespace engine
