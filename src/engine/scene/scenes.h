#pragma once
#include "engine/scene/world.h"

namespace engine {

// A scene is a file of content/Scenes, written like a template; its children are the roots of the scene. content/Scenes.json
// lists the names in build order.
class Scenes {
public:
    enum Mode { Replace, Beside };                    // Replace: everything else goes, but for kept roots
    struct Loading {
        float progress = 0;                           // 0 to 0.9 while it loads; then 0.9 until it may appear; 1 when it is there
        bool mayAppear = true;
        Task<void> done;
    };

    // At the end of this frame. Its create hooks have run before `loaded` is raised.
    static void Load(std::string name, Mode mode = Replace);
    static void Load(int index, Mode mode = Replace);
    static std::shared_ptr<Loading> LoadAsync(std::string name, Mode mode = Replace);
    static void Unload(std::string name);

    static const std::string& Active();               // name of the one that was loaded last with Replace
    static int ActiveIndex();                         // -1: not in the list
    static const std::vector<std::string>& All();

    static inline Event<const std::string&> loaded, unloaded;

private:
    friend class Node;
    friend class World;
    static constexpr int Kept = -1;                   // the mark of roots that outlive their scene
    static int Current();                             // new roots go with this one
    static void Change();                             // at the end of a frame
    static void Reset();
    struct Request;
    static std::vector<Request>& Requests();
    static bool Appear(Request& request);
    static void Destroy(int scene);
};

}  // namespace engine
