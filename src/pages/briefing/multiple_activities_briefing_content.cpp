#include "pages/briefing/multiple_activities_briefing_content.h"

#include "career/user_contract_data.h"

namespace game {

COMPONENT(MultipleActivitiesBriefingContent, BriefingContentActivity)

void MultipleActivitiesBriefingContent::Initialize(const UserContractData& contract) {
    m_flights = contract.SlotActivities();
    auto next = std::ranges::find(m_flights, false, [](auto& flight) { return flight->Completed; });
    if (next != m_flights.end()) RefreshActivityData(int(next - m_flights.begin()));
}

void MultipleActivitiesBriefingContent::RefreshActivityData(int index) {
    const int count = int(m_flights.size());
    index = (index + count) % count;
    const bool done = m_flights[size_t(index)]->Completed;
    Init(m_flights[size_t(index)]->Activity);
    m_keys->SetActive(!done);
    m_done->SetActive(done);
    auto leafTo = [this](int other) { return Callback<>{this, [=, this] { RefreshActivityData(other), ShowDestination(); }}; };
    m_previous->Init(leafTo(index - 1));
    m_next->Init(leafTo(index + 1));
    m_numbers->Clear();
    for (int i = 0; i < count; ++i) {
        Node& number = Instantiate(*m_number, m_numbers.Get());
        number.Get<Box>()->SetLook(i == index ? "letter.now" : m_flights[size_t(i)]->Completed ? "letter.done" : "letter");
        number.Find("Label")->Get<Label>()->SetText(std::to_string(i + 1));
    }
}

}  // namespace game
