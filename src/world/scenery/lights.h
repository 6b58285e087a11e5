#pragma once
#include "engine/draw/light.h"
#include "engine/engine.h"
#include "ui/update_every_base.h"

namespace game {

// Lamps that burn at night: everything below its node.
class LightsGroup : public Component {
public:
    int LightQualityLevel = 2;                         // below it only their glow is seen, and no light falls on anything
    bool isOn() const { return m_ison; }
    void SetOn(bool on);
    void SetNight(bool value);
protected:
    void OnStart() override;
private:
    bool m_ison = true, m_inverted = false;            // inverted: it burns by day
    FIELDS(LightQualityLevel, m_ison, m_inverted)
};

// Shows one of two groups, by whether the camera looks along its way or against it.
class DirectionalHalo : public Component {
protected:
    void OnEnable() override { Every(0, m_updateEvery, &DirectionalHalo::UpdateEvery); }
    void OnDisable() override { CancelCall(&DirectionalHalo::UpdateEvery); }
    virtual void UpdateEvery();
private:
    float m_updateEvery = 0.5f;                        // seconds
    Ref<Node> m_forwardGroup, m_backwardGroup;
    FIELDS(m_updateEvery, m_forwardGroup, m_backwardGroup)
};

// A lamp that hops along a line, seen only from its front: the way to the runway.
class FlashingHalo : public Component {
public:
    int position = 0;                                  // on the line
protected:
    void OnEnable() override;
    void OnDisable() override { CancelCall(&FlashingHalo::UpdateEvery); }
    virtual void UpdateEvery();
private:
    float m_updateEvery = 0.25f;                       // seconds
    Vec3 m_from{0}, m_to{0};
    int m_numberOfStep = 2;
    Ref<Node> m_RenderTarget;
    FIELDS(m_updateEvery, m_from, m_to, m_numberOfStep, m_RenderTarget)
};

// Three flashes, and then it is dark for a while.
class AircraftLightFlashing : public UpdateEveryBase {
protected:
    void OnStart() override { m_count = Random::Shared().Range(0, 10); }
    void UpdateEvery() override;
private:
    Ref<Node> m_target;
    int m_count = 5;
    FIELDS(m_target)
};

// A light that does as another one.
class AereoLight : public UpdateEveryBase {
protected:
    void OnCreate() override { m_thisLight = node->Get<Light>(); }
    void UpdateEvery() override;
private:
    Ref<Light> m_referenceLight, m_thisLight;
    FIELDS(m_referenceLight)
};

// Tells a map where it is day: by the device's clock, not by the flight's. At the lowest graphics quality it is day everywhere.
class DayNightCycleSet : public Component {
public:
    void Refresh();
protected:
    void OnEnable() override { Refresh(); }
    METHODS(Refresh)
};

}  // namespace game
