#pragma once
#include "engine/engine.h"

namespace game {

// Something that the device, or an online service behind it, answers to. The version that works on a desktop is made when it
// is first asked for; a phone or a test puts its own in place. None of them holds up a frame, and no reply arrives inside the
// call that asked for it.
//     Analytics::Get().DesignEvent("MAP:Exit");       Analytics::Set(std::make_unique<Recorder>());
template<class T> class Service {
public:
    virtual ~Service() = default;
    static T& Get() {
        if (!current_) Set(T::Make());
        return *current_;
    }
    static void Set(std::unique_ptr<T> service) {
        [[maybe_unused]] static const bool once = (World::ended.Add(nullptr, [] { current_.reset(); }), true);
        current_ = std::move(service);
    }

private:
    static inline std::unique_ptr<T> current_;
};

}  // namespace game
