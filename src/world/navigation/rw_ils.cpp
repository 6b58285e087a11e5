#include "world/navigation/rw_ils.h"

namespace game {

COMPONENT(RW_ILS)
COMPONENT(TargetTag)

// A marker that comes again with a new scene takes its old one's place, at the end.
template<class T> static void Join(std::vector<Ref<T>>& all, T& one, std::string T::* name) {
    std::erase_if(all, [&](auto& other) { return !other || (*other).*name == one.*name; });
    all.push_back(&one);
}
void RW_ILS::OnEnable() { Join(AllILSs, *this, &RW_ILS::ILS_ID); }
void RW_ILS::OnDestroy() { std::erase(AllILSs, this); }
void TargetTag::OnEnable() { Join(AllTargetTags, *this, &TargetTag::Name); }
void TargetTag::OnDestroy() { std::erase(AllTargetTags, this); }

std::vector<Ref<RW_ILS>> RW_ILS::OfAirport(const std::string& ident) {
    std::vector<Ref<RW_ILS>> ends;
    for (auto& ils : AllILSs) if (ils && ils->ILS_ID.find(ident) != std::string::npos) ends.push_back(ils);
    return ends;
}

}  // namespace game
