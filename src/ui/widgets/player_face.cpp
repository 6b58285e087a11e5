#include "ui/widgets/player_face.h"

#include "engine/core/background.h"
#include "engine/net/web.h"

namespace game {

COMPONENT(PlayerFace)

void PlayerFace::Show(const std::string& playerId, const std::string& avatarUrl) {
    constexpr unsigned ours = 4;                       // pictures, each player always has the same
    unsigned sum = 0;                                  // no id: the player himself, who has the first one on his profile, too
    for (char letter : playerId) sum += uint8_t(letter);
    // Pilots who are made up say which is theirs.
    for (unsigned face = 0; face < ours; ++face) if (avatarUrl == "Pictures/Pilots/" + std::to_string(face + 1)) sum = face;
    if (!avatarUrl.empty() && avatarUrl == m_url) return;                // his row was only filled again
    m_url = avatarUrl;
    node->Get<Image>()->SetSprite(Resources::Load<Sprite>(Format("Pictures/Pilots/{0}", int(sum % ours) + 1)));
    Load(avatarUrl);
}

// The address comes from another player: it may lead anywhere, to a file of any size, or to a server that never answers.
Task<> PlayerFace::Load(std::string url) {
    constexpr size_t mostBytes = 1 << 20;
    constexpr int mostPixels = 256;                    // a side; more would only fill the memory
    if (!IsWebAddress(url)) co_return;
    const Ref<PlayerFace> self = this;
    auto request = WebRequest::Get(url);
    request.most = mostBytes;
    request.timeout = 10;
    co_await request.Send();
    if (!self || self->m_url != url || request.Result() != WebResult::Success) co_return;
    auto picture = co_await InBackground([file = request.Text()] {
        auto picture = Texture::Decode(file);
        while (picture && std::max(picture->Width(), picture->Height()) > mostPixels) picture = picture->Halved();
        return picture;
    });
    if (self && self->m_url == url && picture) self->node->Get<Image>()->SetSprite(Sprite::Make(picture));
}

}  // namespace game
