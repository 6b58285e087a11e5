#pragma once
#include "engine/ui_kit.h"

// Switching nodes on and off where there may be none.
namespace game {

inline void ChangeActive(const Ref<Node>& go, bool activate) { if (go && go->ActiveSelf() != activate) go->SetActive(activate); }
template<std::derived_from<Component> T> void ChangeActive(const Ref<T>& c, bool activate) { if (c) ChangeActive(Ref(c->node), activate); }
template<class T> void Activate(const Ref<T>& o) { ChangeActive(o, true); }
template<class T> void Deactivate(const Ref<T>& o) { ChangeActive(o, false); }
template<class T> T& GetOrAddDefaultComponent(Node& child) { return child.GetOrAdd<T>(); }

inline void SetTextOrDisable(Label& label, const std::string& text) {    // without a text the label is not there
    if (!text.empty()) label.SetText(text);
    label.node->SetActive(!text.empty());
}

}  // namespace game
