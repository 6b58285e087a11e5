#pragma once
#include "engine/engine.h"
#include "foundation/collections/dictionary_extensions.h"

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

    void AddListener(Listener listener) { m_added.push_back(std::move(listener)); }
    void RemoveListener(Listener listener) { m_removed.push_back(std::move(listener)); }
    void SetListener(Listener listener) {                                // instead of all that were there at the last Handle
        m_removed.insert(m_removed.end(), m_listeners.begin(), m_listeners.end());
        AddListener(std::move(listener));
    }
    void RemoveAllListeners() override { m_listeners.clear(); ++m_version; }
    int Count() const override { return int(m_listeners.size() + m_added.size()) - int(m_removed.size()); }
    const T& Recent() const { return m_recent; }                          // the last value that reached all

    void Handle(const T& value) {
        Merge();
        for (size_t i = 0, version = m_version; i < m_listeners.size(); ++i) {
            Listener listener = m_listeners[i];                           // its own call may empty the list
            listener(value);
            if (version != m_version) throw std::logic_error("the listeners changed while they were being called");
        }
        m_recent = value;
    }
    void Handle(const std::any& value) override { Handle(std::any_cast<const T&>(value)); }

private:
    void Merge() {
        for (auto& listener : std::exchange(m_added, {})) m_listeners.push_back(std::move(listener)), ++m_version;
        for (auto& listener : std::exchange(m_removed, {}))
            if (auto it = std::ranges::find(m_listeners, listener); it != m_listeners.end()) m_listeners.erase(it), ++m_version;
    }

    std::vector<Listener> m_listeners, m_added, m_removed;
    T m_recent{};
    size_t m_version = 0;
};

// A small bus of its owner's: whoever wants values of a type hears them, in order of adding.
//     m_notifications.AddListener<ChatMessage>({this, &ChatPage::OnMessage});
//     m_notifications.Handle(ChatMessage{...});
class EventsManager {
public:
    template<class T> using Listener = typename EventHandler<T>::Listener;

    template<class T> void AddListener(Listener<T> listener) { Channel<T>()->AddListener(std::move(listener)); }
    template<class T> void RemoveListener(Listener<T> listener) { Channel<T>()->RemoveListener(std::move(listener)); }
    template<class T> void SetListener(Listener<T> listener) { Channel<T>()->SetListener(std::move(listener)); }
    template<class T> void RemoveAllListeners() { Channel<T>()->RemoveAllListeners(); }
    void RemoveAllListeners() {                                          // and forgets the channels with what they had waiting
        for (auto& [type, handler] : m_handlers) handler->RemoveAllListeners();
        m_handlers.clear();
    }

    template<class T> void Handle(const T& value) { Channel<T>()->Handle(value); }
    void Handle(std::type_index type, const std::any& value) {           // throws when nobody ever asked for such a type
        std::shared_ptr(m_handlers.at(type))->Handle(value);
    }
    template<class T> T GetRecentValue() { return Channel<T>()->Recent(); }

private:
    template<class T> std::shared_ptr<EventHandler<T>> Channel() {       // held during a call, in which it may be forgotten
        auto& channel = GetValueOrCreate(m_handlers, typeid(T), [] { return std::make_shared<EventHandler<T>>(); });
        return std::static_pointer_cast<EventHandler<T>>(channel);
    }
    OrderedMap<std::type_index, std::shared_ptr<IEventHandler>> m_handlers;
};

}  // namespace game
