#pragma once
#include "engine/engine.h"

namespace game {

// A manager of which there is one. Made on first use, and lives as long as the world: each test starts with fresh ones.
//     class SkinsManager : public Singleton<SkinsManager> { ... };    SkinsManager::Instance().Load();
template<class T> class Singleton : public Object {
public:
    static T& Instance() {
        if (!m_instance) {
            m_instance = new T;
            World::ended.Once(nullptr, [] { delete std::exchange(m_instance, nullptr); });
        }
        return *m_instance;
    }
protected:
    Singleton() = default;
private:
    static inline T* m_instance = nullptr;
};

// ---- Components of which there is one: the first that wakes, none once it is destroyed ---------------------------------
// A class that overrides OnCreate calls its base's first.
template<class T> class OnlyOne : public Component {
protected:
    static inline Ref<T> instance;
    bool Claim() {                                    // true once, for the one that counts
        if (instance) return false;
        instance = static_cast<T*>(this);
        return true;
    }
    static T& Make() { return Node::Make("Autocreated " + std::string(ComponentClass::Find(typeid(T))->name)).template Add<T>(); }
};

// Somebody puts it into a scene; it is kept from then on, and later ones remove themselves.
template<class T> class SingletonScript : public OnlyOne<T> {
public:
    static Ref<T> Instance() { return OnlyOne<T>::instance; }
protected:
    void OnCreate() override {
        if (this->Claim()) this->node->KeepAcrossLoads(); else this->node->Remove(*this);
    }
};

// The same, but made when nobody has put one there. Initialize runs once, before anybody gets it.
template<class T> class SceneSingleton : public OnlyOne<T> {
public:
    static T& Instance() {
        if (!IsValid()) {
            auto found = Node::FindFirst<T>();
            if (found) found->OnCreate(); else OnlyOne<T>::Make();       // a found one is just about to wake
        }
        return *OnlyOne<T>::instance;
    }
    static bool IsValid() { return bool(OnlyOne<T>::instance); }         // false while the game shuts down
    virtual void Initialize() {}
    void OnCreate() override {
        if (this->Claim()) this->node->KeepAcrossLoads(), Initialize();
        else if (OnlyOne<T>::instance.Get() != this) this->node->Remove(*this);
    }
};

// The publisher's: second ones live on, unused, and Init runs again for an instance that get() has made.
template<class T> class ComponentSingleton : public OnlyOne<T> {
public:
    static Ref<T> get() {                             // none from the moment the game quits
        auto& one = OnlyOne<T>::instance;
        if (isShuttingDown) return {};
        if (one) return one;
        one = Node::FindFirst<T>();
        if (!one) one = &OnlyOne<T>::Make();
        one->node->KeepAcrossLoads();
        static_cast<ComponentSingleton&>(*one).Init();
        return one;
    }
protected:
    virtual void Init() {}
    void OnCreate() override { if (this->Claim()) Init(); }
    void OnQuit() override {
        OnlyOne<T>::instance = nullptr;
        isShuttingDown = true;
        World::ended.Once(nullptr, [] { isShuttingDown = false; });
    }
private:
    static inline bool isShuttingDown = false;
};

}  // namespace game
