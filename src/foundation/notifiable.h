#pragma once
#include "engine/engine.h"

namespace game {

// A value that tells when it becomes another one. Listeners already see the new one.
//     NotifiableValue<bool> isActive{false};    isActive.OnChange.Add(this, &Badge::Show);    isActive.SetValue(true);
template<class T> class NotifiableValue {
public:
    explicit NotifiableValue(T value = {}) : m_value(std::move(value)) {}
    Event<T> OnChange;
    const T& Value() const { return m_value; }
    void SetValue(T value) {
        if (m_value != value) Store(std::move(value));
    }
protected:
    void Store(T value) {
        m_value = std::move(value);
        OnChange(m_value);
    }
private:
    T m_value;
};

// The same for a reference, of which every write over none is a change.
template<class T> class NotifiableReference : public NotifiableValue<T> {
public:
    using NotifiableValue<T>::NotifiableValue;
    void SetValue(T value) {
        if (this->Value() == nullptr || this->Value() != value) this->Store(std::move(value));
    }
};

struct Notifiable {
    template<class T> static NotifiableReference<T> Ref(T value) { return NotifiableReference<T>(std::move(value)); }
    template<class T> static NotifiableValue<T> Val(T value) { return NotifiableValue<T>(std::move(value)); }
};

}  // namespace game
