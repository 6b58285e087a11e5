#pragma once
#include <memory>

namespace game {

class UIContent;

// Follows a content's life beside it and can be exchanged while the content is shown. Derive from UIContentBehavior<TheContent>.
class UIContentBehaviorBase {
public:
    virtual ~UIContentBehaviorBase() = default;
    int uid() const { return m_uid; }                                    // from 1 for each kind of content

protected:
    friend class UIContent;
    explicit UIContentBehaviorBase(int uid) : m_uid(uid) {}
    virtual void SwapToBehavior(UIContentBehaviorBase& next) {}
    virtual void SwapFromBehavior(UIContentBehaviorBase& previous) {}
    virtual void OnInit() {}
    virtual void OnDispose() {}
    virtual void WillAppear() {}
    virtual void DidAppear() {}
    virtual void WillDisappear() {}
    virtual void DidDisappear() {}
    virtual void WillUnload() {}
    virtual void Update() {}                                             // each frame of a transition
    UIContent* m_content = nullptr;

private:
    int m_uid;
};

template<class T> class UIContentBehavior : public UIContentBehaviorBase {
public:
    UIContentBehavior() : UIContentBehaviorBase(++uidCounter) {}
    T& content() const { return *static_cast<T*>(m_content); }
private:
    static inline int uidCounter = 0;
};

}  // namespace game
