#pragma once

namespace game {

// A view that shows one value of type T: a row of a list, an item of a reward. Whoever fills it needs to know no more of it:
//     row.Get<ISetupable<Leg>>()->Setup(leg);
template<class T> struct ISetupable {
    virtual ~ISetupable() = default;
    virtual void Setup(const T& value) = 0;
};

}  // namespace game
