#include "ui/widgets/player_face.h"

namespace game {

COMPONENT(PlayerFace, Texture2DDownloader)

void PlayerFace::Show(const std::string& playerId, const std::string& avatarUrl) {
    constexpr unsigned ours = 12;                      // pictures, each player always has the same
    unsigned sum = 0;                                  // no id: the player himself, who has the first one on his profile, too
    for (char letter : playerId) sum += uint8_t(letter);
    // Pilots who are made up say which is theirs.
    for (unsigned face = 0; face < ours; ++face) if (avatarUrl == "Pictures/Pilots/" + std::to_string(face + 1)) sum = face;
    if (!avatarUrl.empty() && avatarUrl == m_url) return;                // his row was only filled again
    m_url = avatarUrl;
    node->Get<Image>()->SetSprite(Resources::Load<Sprite>(Format("Pictures/Pilots/{0}", int(sum % ours) + 1)));
    Stop();
    if (IsWebAddress(avatarUrl)) Download(avatarUrl);
}

}  // namespace game
