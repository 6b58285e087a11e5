#pragma once
#include "engine/draw/material.h"
#include "engine/engine.h"
#include "model/localization_data.h"

namespace game {

// What an airplane can wear. It comes with its bundle, "A320.Sunrise":
//     auto data = co_await AppAssetBundlesManger::Instance().RequestBundle(BundleType::Skins, "A320.Sunrise");
//     auto skin = data ? data->First<SkinDataSO>() : nullptr;
class SkinDataSO : public DataAsset {
public:
    const std::string& SkinId() const { return m_skinId; }               // the airplane, a full stop, the skin
    const std::shared_ptr<Texture>& SkinTexture() const { return m_skinTexture; }
    const std::shared_ptr<Material>& SkinMaterial() const { return m_skinMaterial; }             // in place of the airplane's own ones
    LocalizationData SkinName() const { return {m_skinNameKey, m_defaultName}; }
    std::shared_ptr<Sprite> SkinIcon();               // without one of its own it shows the whole texture

    void SetData(std::string skinId, std::shared_ptr<Sprite> spriteIcon, std::string skinNameKey, std::string defaultName,
                 std::shared_ptr<Material> skinMaterial);

private:
    std::string m_skinId, m_skinNameKey, m_defaultName;
    std::shared_ptr<Texture> m_skinTexture;
    std::shared_ptr<Material> m_skinMaterial;
    std::shared_ptr<Sprite> m_spriteIcon;
    FIELDS(m_skinId, m_skinTexture, m_skinNameKey, m_defaultName, m_skinMaterial, m_spriteIcon)
};

}  // namespace game
