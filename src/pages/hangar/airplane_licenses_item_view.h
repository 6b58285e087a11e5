#pragma once
#include "engine/ui/blocks.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

class AirplaneData;

// The card of one airplane: its exams as windows, what there is to do with it, or its price. A small one has a picture and a name;
// one that only tells, as after an exam, also has the windows.
class AirplaneLicensesItemView : public Component {
public:
    void Init(std::shared_ptr<AirplaneData> airplane, Callback<> onClick);
    void InitStatus(Callback<> onClick);               // what it says of its exams leads elsewhere than the card
    void Refresh();                                    // and it looks chosen when the player flies with it
    void SetGraphicSelection(bool active);             // a small one looks chosen when its page says so
    const std::shared_ptr<AirplaneData>& Airplane() const { return m_airplane; }
    RectTransform& Rectangle() const { return *node->Rectangle(); }

private:
    void ShowPicture();
    std::shared_ptr<AirplaneData> m_airplane;
    std::optional<std::string> m_worn;                 // the paint in its picture
    Ref<Image> m_picture;
    Ref<Label> m_name, m_status, m_price;
    Ref<CabinWindows> m_exams;
    Ref<UIBaseButton> m_statusButton;                  // around exams and status
    Ref<Node> m_priceTag;
    Ref<Node> m_coupon, m_film;                        // he has one that brings it; there is one that shortens the wait for its exam
    FIELDS(m_picture, m_name, m_status, m_price, m_exams, m_statusButton, m_priceTag, m_coupon, m_film)
};

}  // namespace game
