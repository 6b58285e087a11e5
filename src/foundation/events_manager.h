#pragma once
#include "engine/engine.h"
#include "foundation/dictionary_extensions.h"

#include <any>
#include <typeindex>

namespace game {

// Calls what may be none: a std::function, a callback, an event, a template's binding.
template<class F, class... A> void InvokeSafe(F&& callback, A&&... arguments) {
    if constexpr (std::is_constructible_v<bool, F>) if (!callback) return;
    callback(std::forward<A>(arguments)...);
}

class IEventHandler {
public:
    virtual ~IEventHandler() = default;
    virtual int Count() const = 0;
    virtual void Handle(const std::any& value) = 0;                      // throws when it holds something else
    virtual void RemoveAllListeners() = 0;
};

// One channel of an EventsManager. What is added or removed takes part from the next Handle on, and a listener that was
// added twice is called twice.
template<class T> class EventHandler : public IEventHandler {
public:
    using Listener = Callback<const T&>;

    void AddListener(Listener listener) { _added.push_back(std::move(listener)); }
    void RemoveListener(Listener listener) { _removed.push_back(std::move(listener)); }
    void SetListener(Listener listener) {                                // instead of all that were there at the last Handle
        _removed.insert(_removed.end(), _listeners.begin(), _listeners.end());
        AddListener(std::move(listener));
    }
    void RemoveAllListeners() override { _listeners.clear(); ++_version; }
    int Count() const override { return int(_listeners.size() + _added.size()) - int(_removed.size()); }
    const T& Recent() const { return _recent; }                          // the last value that reached all

    void Handle(const T& value) {
        Merge();
        for (size_t i = 0, version = _version; i < _listeners.size(); ++i) {
            Listener listener = _listeners[i];                           // its own call may empty the list
            listener(value);
            if (version != _version) throw std::logic_error("the listeners changed while they were being called");
        }
        _recent = value;
    }
    void Handle(const std::any& value) override { Handle(std::any_cast<const T&>(value)); }

private:
    void Merge() {
        for (auto& listener : std::exchange(_added, {})) _listeners.push_back(std::move(listener)), ++_version;
        for (auto& listener : std::exchange(_removed, {}))
            if (auto it = std::ranges::find(_listeners, listener); it != _listeners.end()) _listeners.erase(it), ++_version;
    }

    std::vector<Listener> _listeners, _added, _removed;
    T _recent{};
    size_t _version = 0;
};

// A small bus of its owner's: whoever wants values of a type hears them, in order of adding.
//     _notifications.AddListener<ChatMessage>({this, &ChatPage::OnMessage});
//     _notifications.Handle(ChatMessage{...});
class EventsManager {
public:
    template<class T> using Listener = typename EventHandler<T>::Listener;

    template<class T> void AddListener(Listener<T> listener) { Channel<T>()->AddListener(std::move(listener)); }
    template<class T> void RemoveListener(Listener<T> listener) { Channel<T>()->RemoveListener(std::move(listener)); }
    template<class T> void SetListener(Listener<T> listener) { Channel<T>()->SetListener(std::move(listener)); }
    template<class T> void RemoveAllListeners() { Channel<T>()->RemoveAllListeners(); }
    void RemoveAllListeners() {                                          // and forgets the channels with what they had waiting
        for (auto& [type, handler] : _handlers) handler->RemoveAllListeners();
        _handlers.clear();
    }

    template<class T> void Handle(const T& value) { Channel<T>()->Handle(value); }
    void Handle(std::type_index type, const std::any& value) {           // throws when nobody ever asked for such a type
        std::shared_ptr(_handlers.at(type))->Handle(value);
    }
    template<class T> T GetRecentValue() { return Channel<T>()->Recent(); }

private:
    template<class T> std::shared_ptr<EventHandler<T>> Channel() {       // held during a call, in which it may be forgotten
        auto& channel = GetValueOrCreate(_handlers, typeid(T), [] { return std::make_shared<EventHandler<T>>(); });
        return std::static_pointer_cast<EventHandler<T>>(channel);
    }
    OrderedMap<std::type_index, std::shared_ptr<IEventHandler>> _handlers;
};

}  // namespace game
