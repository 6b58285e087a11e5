#pragma once
#include "engine/ui_kit.h"

// Small things that are done to scene objects everywhere.
namespace game {

inline void Click(Button& button) { EventSystem::Submit(*button.node); }             // as if it had been chosen with the keyboard
inline void Destroy(Node& object) { object.Destroy(); }
inline void Destroy(Component& component) { component.node->Remove(component); }
inline void DestroyObject(Component& component) { component.node->Destroy(); }       // the whole object it sits on
inline void DestroyChildren(Node& transform) { transform.Clear(); }
inline void SetActiveSafe(const Ref<Node>& object, bool active) { if (object) object->SetActive(active); }
void SetLayerRecursively(const Ref<Node>& object, int newLayer);
void SetXPosition(Node& transform, float xPos);       // in the world
std::string GetHierarchy(const Node& transform, int level = 0);          // a line for each object, indented with tabs

// Makes a component like another of its class. None, and an error line, when the classes differ. References stay shared.
Ref<Component> CopyState(Component& comp, const Component& other);
template<class T> Ref<T> GetCopyOf(T& comp, const T& other) { return static_cast<T*>(CopyState(comp, other).Get()); }

inline std::shared_ptr<Sprite> GetSprite(const SpriteAtlas& atlas, std::string_view name, std::string_view fallback) {
    auto sprite = atlas.Get(name);
    return sprite ? sprite : atlas.Get(fallback);
}

// RectTransformExtensions
int CountCornersVisibleFrom(const RectTransform& rectTransform);         // inside the screen's safe area
inline bool IsFullyVisible(const RectTransform& rectTransform) { return CountCornersVisibleFrom(rectTransform) == 4; }

struct AnimationHelper {
    // Seconds; 0 when there is no such clip.
    static float GetAnimationDuration(const Animator& animator, const std::string& clipName) {
        return animator.Length(clipName);
    }
};

// Moves its object and all below it to a layer.
class SetLayerOnEnable : public Component {
protected:
    void OnEnable() override;
private:
    int m_layer = 1;                                  // one bit: 1 is layer 0, 32 is layer 5
    FIELDS(m_layer)
};

}  // namespace game
