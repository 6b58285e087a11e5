#pragma once
#include "engine/engine.h"

namespace game {

// A camera whose picture the displays of the cockpit show: all that are painted with its material, and whoever asks for it by its name.
class DisplayIdentifier : public Component {
public:
    static inline std::map<std::string, std::shared_ptr<RenderTexture>> mapping;
protected:
    void OnCreate() override;
    void OnDestroy() override;
private:
    std::string m_DisplayName;
    std::shared_ptr<Material> m_material;
    std::shared_ptr<Texture> m_still;                                    // what stands on it when nobody flies
    Vec2 m_pixels{512, 512};
    FIELDS(m_DisplayName, m_material, m_pixels)
};

// A mesh that shows one of those pictures.
class DisplayRuntimeRemapping : public Component {
    void OnStart() override;
    std::string m_DisplayName;
    FIELDS(m_DisplayName)
};

// Goes dark when the airplane's electricity fails, for the rest of the flight. On whatever glows in the cockpit.
class GoesDark : public Component {
protected:
    void OnCreate() override;
    void OnEnable() override;
private:
    void Fail();
    void Darken();
    Routine Flicker();
    Ref<Node> m_glass;                                                   // black, over all of it
};

}  // namespace game
