#pragma once
#include "pages/briefing/briefing_content_activity.h"

namespace game {

class UserContractData;
class UserSlotData;

// Before the flights of a contract: it opens at the next one, and the others can be looked through.
class MultipleActivitiesBriefingContent : public BriefingContentActivity {
public:
    void Initialize(const UserContractData& contract);

private:
    void RefreshActivityData(int index);
    std::vector<std::shared_ptr<UserSlotData>> m_flights;
    Ref<Node> m_numbers, m_number, m_keys, m_done;     // m_number: a template
    Ref<UIBaseButton> m_previous, m_next;
    FIELDS(m_numbers, m_number, m_keys, m_done, m_previous, m_next)
};

}  // namespace game
