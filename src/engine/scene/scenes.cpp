#include "engine/scene/scenes.h"
#include "engine/files/asset.h"
#include "engine/scene/template.h"

#include <algorithm>

namespace engine {

struct Scenes::Request {
    std::string name;
    enum { Load, LoadBeside, Unload } what = Load;
    bool atOnce = true;                               // else it is read in one frame, and appears in a later one
    std::shared_ptr<Loading> loading = std::make_shared<Loading>();
    Source<> done;
    Node* tree = nullptr;                             // read, but not in the world yet
};

namespace {
struct Loaded { std::string name; int id; };
struct {
    std::vector<Loaded> scenes;                       // the active one first
    int lastId = 0;
    std::vector<std::string> all;                     // of content/Scenes.json
} state;
}
std::vector<Scenes::Request>& Scenes::Requests() { static std::vector<Request> all; return all; }

int Scenes::Current() { return state.scenes.empty() ? 0 : state.scenes[0].id; }
const std::string& Scenes::Active() { static const std::string none; return state.scenes.empty() ? none : state.scenes[0].name; }
int Scenes::ActiveIndex() {
    auto it = std::find(All().begin(), All().end(), Active());
    return it == All().end() ? -1 : int(it - All().begin());
}
const std::vector<std::string>& Scenes::All() {
    if (state.all.empty()) Resources::Read("Scenes", state.all);
    return state.all;
}

void Scenes::Load(std::string name, Mode mode) {
    Requests().push_back({std::move(name), mode == Beside ? Request::LoadBeside : Request::Load});
}
void Scenes::Load(int index, Mode mode) {
    if (index >= 0 && index < int(All().size())) Load(All()[index], mode);
    else LogError("there is no scene number " + std::to_string(index));
}
std::shared_ptr<Scenes::Loading> Scenes::LoadAsync(std::string name, Mode mode) {
    Load(std::move(name), mode);
    Request& request = Requests().back();
    request.atOnce = false;
    request.loading->done = request.done.Result();
    return request.loading;
}
void Scenes::Unload(std::string name) { Requests().push_back({std::move(name), Request::Unload}); }

void Scenes::Change() {
    for (Request& request : std::exchange(Requests(), {}))            // hooks may ask for the next one: in the next frame
        if (!Appear(request)) Requests().push_back(std::move(request));
}
bool Scenes::Appear(Request& request) {
    if (request.what == Request::Unload) {
        auto it = std::find_if(state.scenes.begin(), state.scenes.end(), [&](const Loaded& s) { return s.name == request.name; });
        if (it != state.scenes.end()) Destroy(it->id);
        return true;
    }
    if (!request.tree) {
        // of a bundle, or the game's own
        const std::string path = request.name.starts_with('/') ? request.name : "Scenes/" + request.name;
        if (Resources::File(path, "json").empty()) LogError("there is no scene \"" + request.name + '"');
        request.tree = ReadTree(path);
        if (!request.tree) { request.done.Cancel(); return true; }
        request.loading->progress = 0.9f;
        if (!request.atOnce) return false;
    }
    if (!request.loading->mayAppear) return false;

    if (request.what == Request::Load) {
        while (!state.scenes.empty()) Destroy(state.scenes.back().id);
        Destroy(0);                                   // what was made before the first scene
        if (size_t corpses = World::Get().Corpses()) LogInfo(std::to_string(corpses) + " destroyed trees are still held in memory");
        Time::sinceLoad = 0;
    }
    const int id = ++state.lastId;
    state.scenes.push_back({request.name, id});
    std::vector<Node*> roots = std::exchange(request.tree->children_, {});
    for (Node* root : roots) {
        root->parent_ = nullptr;
        root->scene_ = id;
        World::Get().roots_.push_back(root);
    }
    delete std::exchange(request.tree, nullptr);
    for (Node* root : roots) if (root->Alive()) root->Refresh();      // all are there before the first hook runs
    request.loading->progress = 1;
    loaded.Safely("Scenes::loaded", request.name);
    request.done.Set();
    return true;
}
void Scenes::Destroy(int scene) {
    for (Node* root : std::vector(World::Get().Roots())) if (root->scene_ == scene) root->Destroy();
    World::Get().Sweep();
    auto it = std::find_if(state.scenes.begin(), state.scenes.end(), [&](const Loaded& s) { return s.id == scene; });
    if (it == state.scenes.end()) return;
    std::string name = it->name;
    state.scenes.erase(it);
    unloaded.Safely("Scenes::unloaded", name);
}
void Scenes::Reset() {
    for (Request& request : Requests()) delete request.tree;
    Requests().clear();
    state = {};
}

}  // namespace engine
