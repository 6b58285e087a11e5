/*
 * Checks the templates, and lets one adapter wrap another by numbering its own types above the
 * inner ones and translating each inner change of order.
 */
#include "layouts/adapters/list_adapters.h"

namespace game {

TemplateListAdapter::TemplateListAdapter(std::vector<Ref<RectTransform>> templates) : m_templates(std::move(templates)) {
    for (auto& t : m_templates) if (!t) throw std::invalid_argument("TemplateListAdapter doesn't support null as template");
}

AdapterAround::AdapterAround(AdapterRef inner) : m_inner(std::move(inner)) {
    // Inner types 0 and 2 make the first own type 3.
    for (int i = 0; i < m_inner->Count(); ++i) m_firstOwnType = std::max(m_firstOwnType, m_inner->GetType(i) + 1);
    m_inner->reordered.Add(this, &AdapterAround::InnerReordered);
}

Ref<RectTransform> HeadersListAdapter::GetTemplateForType(int type) const {
    return type < m_firstOwnType ? m_inner->GetTemplateForType(type) : m_headers.at(size_t(type - m_firstOwnType));
}
// With two headers {1, 0} becomes {0, 1, 3, 2}.
ReorderList HeadersListAdapter::Outer(const ReorderList& inner) const {
    ReorderList order;
    for (int i = 0; i < Headers(); ++i) order.push_back(i);
    for (int place : inner) order.push_back(place + Headers());
    return order;
}

// The separators stay where they are.
ReorderList SeparatorListAdapter::Outer(const ReorderList& inner) const {
    // Elements lie at even places, so {1, 0} becomes {2, 1, 0}, with the separator still at 1.
    ReorderList order;
    for (size_t i = 0; i < inner.size(); ++i) {
        if (i) order.push_back(int(i) * 2 - 1);
        order.push_back(inner[i] * 2);
    }
    return order;
}

}  // namespace game
