#pragma once
#include "engine/draw/light.h"
#include "engine/engine.h"
#include "ui/update_every_base.h"

namespace game {

// Lamps that burn at night: everything below its node.
class LightsGroup : public Component {
public:
    int LightQualityLevel = 2;                         // below it only their glow is seen, and no light falls on anything
    bool isOn() const { return ison; }
    void SetOn(bool on);
    void SetNight(bool value);
protected:
    void OnStart() override;
private:
    bool ison = true, inverted = false;                // inverted: it burns by day
    FIELDS(LightQualityLevel, ison, inverted)
};

// Shows one of two groups, by whether the camera looks along its way or against it.
class DirectionalHalo : public Component {
protected:
    void OnEnable() override { Every(0, updateEvery, &DirectionalHalo::UpdateEvery); }
    void OnDisable() override { CancelCall(&DirectionalHalo::UpdateEvery); }
    virtual void UpdateEvery();
private:
    float updateEvery = 0.5f;                          // seconds
    Ref<Node> forwardGroup, backwardGroup;
    FIELDS(updateEvery, forwardGroup, backwardGroup)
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
    float updateEvery = 0.25f;                         // seconds
    Vec3 from{0}, to{0};
    int numberOfStep = 2;
    Ref<Node> RenderTarget;
    FIELDS(updateEvery, from, to, numberOfStep, RenderTarget)
};

// Three flashes, and then it is dark for a while.
class AircraftLightFlashing : public UpdateEveryBase {
protected:
    void OnStart() override { count = Random::Shared().Range(0, 10); }
    void UpdateEvery() override;
private:
    Ref<Node> target;
    int count = 5;
    FIELDS(target)
};

// A light that does as another one.
class AereoLight : public UpdateEveryBase {
protected:
    void OnCreate() override { thisLight = node->Get<Light>(); }
    void UpdateEvery() override;
private:
    Ref<Light> referenceLight, thisLight;
    FIELDS(referenceLight)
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
