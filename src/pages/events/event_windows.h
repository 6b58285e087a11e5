#pragma once
#include "pages/events/event_plane_selector.h"

namespace game {

// What an airplane still lacks for a task.
struct LiveOpsEventTaskPackage {
    std::shared_ptr<EventModel> Model;
    std::shared_ptr<PlaneStateModel> PlaneStateModel;
    int NeededUpgrade = 0, TaskCost = 0;               // the second in service points
    bool WantsToStart = false;                         // he has pressed "Fly", and not the airplane's own key
    Callback<> ButtonAction;                           // once it has that
};

// A small window over the event: it tells what is missing, and its key gets it.
class LiveOpsEventTaskProxyWindow : public Component {
public:
    void Display(const LiveOpsEventTaskPackage& package);
    void Hide() { node->SetActive(false); }
    bool CanClose() const { return m_bgClose->Interactable(); }

protected:
    void OnCreate() override;
    virtual void Refresh() {}                          // shows what is missing
    virtual void ClickButton() { Done(); }
    void Done();                                       // it has it now
    void SetPrice(int diamonds) { m_price->SetText(Format("-{0}", diamonds)); }
    const PlaneStateModel& Plane() const { return *m_package.PlaneStateModel; }

    LiveOpsEventTaskPackage m_package;
    Ref<UIBaseButton> m_close, m_bgClose, m_actionButton;
    Ref<Label> m_price;
    FIELDS(m_close, m_bgClose, m_actionButton, m_price, m_planeIcon, m_planeName)

private:
    Ref<Image> m_planeIcon;
    Ref<Label> m_planeName;
};

// For the time of the event. What costs nothing can only be taken.
class LiveOpsEventRentProxyWindow : public LiveOpsEventTaskProxyWindow {
protected:
    void OnCreate() override;
    void Refresh() override;
    void ClickButton() override;
private:
    Ref<Node> m_priceContainer;
    Ref<Label> m_title, m_description, m_info, m_buttonLabel;
    Ref<UIBaseButton> m_cancel;                        // the same as the cross
    FIELDS(m_priceContainer, m_title, m_description, m_info, m_buttonLabel, m_cancel)
};

// All the service that it has lost, for diamonds.
class LiveOpsEventRefillProxyWindow : public LiveOpsEventTaskProxyWindow {
protected:
    void Refresh() override;
    void ClickButton() override;
    void ShowGain(int64_t points, int gain);
private:
    Ref<ServicePointsBar> m_servicePointsBar;
    Ref<Label> m_servicePoints, m_needs;               // the second: how much it has, and what the task takes
    FIELDS(m_servicePointsBar, m_servicePoints, m_needs)
};

// The same with toolboxes of this event.
class LiveOpsEventToolboxesProxyWindow : public LiveOpsEventRefillProxyWindow {
protected:
    void Refresh() override;
    void ClickButton() override;
private:
    std::string m_toolbox;
    int m_toolboxAmount = 0;
};

// It is too weak, and gets better in its hangar.
class LiveOpsEventUpdateProxyWindow : public LiveOpsEventTaskProxyWindow {
protected:
    void Refresh() override;
    void ClickButton() override;
private:
    Ref<Label> m_currentLevel, m_neededLevel, m_gain, m_gainCaption;
    FIELDS(m_currentLevel, m_neededLevel, m_gain, m_gainCaption)
};

}  // namespace game
