#pragma once
#include "engine/engine.h"

namespace game {

// Shows what belongs to one value of an enumeration and hides what belongs to the others. A class for each use only names the values:
//     class WorldMapStatusView : public StatusViewBase<MapState> {};    COMPONENT(WorldMapStatusView)
template<class T> class StatusViewBase : public Component {
public:
    struct StatusToElements {
        T _status{};
        std::vector<Ref<Node>> _elements;                                // there while this is the status
        std::vector<Ref<Component>> _components;                         // and these enabled
        void SetActive(bool active) const {
            for (auto& element : _elements) element->SetActive(active);
            for (auto& component : _components) component->SetEnabled(active);
        }
        template<class C> Ref<C> GetElementOfType() const {
            for (auto& element : _elements) if (auto found = element->template Get<C>()) return found;
            return {};
        }
        FIELDS(_status, _elements, _components)
    };
    void InitView(T status) {                                            // whatever it has shown before
        for (auto& entry : _statusElements) entry.SetActive(false);
        Activate(status);
    }
    void ChangeStatus(T newStatus) {
        if (auto* old = GetActiveStatus()) old->SetActive(false);
        Activate(newStatus);
    }
    const StatusToElements* GetActiveStatus() const {                    // null when nothing belongs to it
        for (auto& entry : _statusElements) if (entry._status == _activeStatus) return &entry;
        return nullptr;
    }
private:
    void Activate(T status) {
        _activeStatus = status;
        if (auto* entry = GetActiveStatus()) entry->SetActive(true);
    }
    std::vector<StatusToElements> _statusElements;
    T _activeStatus{};
    FIELDS(_statusElements)
};

}  // namespace game
