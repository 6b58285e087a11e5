#pragma once
#include "engine/engine.h"

namespace game {

// Shows what belongs to one value of an enumeration and hides what belongs to the others. A class for each use only names the values:
//     class WorldMapStatusView : public StatusViewBase<MapState> {};    COMPONENT(WorldMapStatusView)
template<class T> class StatusViewBase : public Component {
public:
    struct StatusToElements {
        T m_status{};
        std::vector<Ref<Node>> m_elements;                                // there while this is the status
        std::vector<Ref<Component>> m_components;                         // and these enabled
        void SetActive(bool active) const {
            for (auto& element : m_elements) element->SetActive(active);
            for (auto& component : m_components) component->SetEnabled(active);
        }
        template<class C> Ref<C> GetElementOfType() const {
            for (auto& element : m_elements) if (auto found = element->template Get<C>()) return found;
            return {};
        }
        FIELDS(m_status, m_elements, m_components)
    };
    void InitView(T status) {                                            // whatever it has shown before
        for (auto& entry : m_statusElements) entry.SetActive(false);
        Activate(status);
    }
    void ChangeStatus(T newStatus) {
        if (auto* old = GetActiveStatus()) old->SetActive(false);
        Activate(newStatus);
    }
    const StatusToElements* GetActiveStatus() const {                    // null when nothing belongs to it
        for (auto& entry : m_statusElements) if (entry.m_status == m_activeStatus) return &entry;
        return nullptr;
    }
private:
    void Activate(T status) {
        m_activeStatus = status;
        if (auto* entry = GetActiveStatus()) entry->SetActive(true);
    }
    std::vector<StatusToElements> m_statusElements;
    T m_activeStatus{};
    FIELDS(m_statusElements)
};

}  // namespace game
