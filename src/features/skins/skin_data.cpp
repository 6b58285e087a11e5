#include "features/skins/skin_data.h"

namespace game {

DATA_ASSET(SkinDataSO)

std::shared_ptr<Sprite> SkinDataSO::SkinIcon() {
    if (!m_spriteIcon && m_skinTexture) m_spriteIcon = Sprite::Make(m_skinTexture);
    return m_spriteIcon;
}
void SkinDataSO::SetData(std::string id, std::shared_ptr<Sprite> icon, std::string nameKey, std::string defaultName,
                         std::shared_ptr<Material> material) {
    m_skinId = std::move(id);
    if (icon) m_spriteIcon = std::move(icon);
    m_skinNameKey = std::move(nameKey);
    m_defaultName = std::move(defaultName);
    m_skinMaterial = std::move(material);
}

}  // namespace game
