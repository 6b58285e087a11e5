#pragma once
#include "engine/engine.h"

namespace game {

// Those who want to hear of something, as long as they live. They may come and go while they are told: nobody is skipped, and who comes
// then hears it, too.
template<class T> class Listeners {
public:
    void Add(const Ref<T>& listener) {
        if (listener && std::ranges::find(m_all, listener) == m_all.end()) m_all.push_back(listener);
    }
    void Add(Object& object) { if (auto* one = dynamic_cast<T*>(&object)) Add(Ref<T>(one, object)); }         // if it is one
    void Remove(Object& object) { if (auto* one = dynamic_cast<T*>(&object)) Remove(Ref<T>(one, object)); }
    void Remove(const Ref<T>& listener) {
        std::ranges::replace(m_all, listener, Ref<T>());
        Tidy();
    }
    template<class... P, class... A> void Tell(void (T::*what)(P...), A&&... about) {
        ++m_telling;
        for (size_t i = 0; i < m_all.size(); ++i) if (Ref<T> one = m_all[i]) Guard("Listeners", [&] { (one.Get()->*what)(about...); });
        --m_telling;
        Tidy();
    }

private:
    void Tidy() { if (!m_telling) std::erase(m_all, nullptr); }
    std::vector<Ref<T>> m_all;
    int m_telling = 0;
};

}  // namespace game
