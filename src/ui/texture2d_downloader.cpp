#include "ui/texture2d_downloader.h"

#include "engine/core/background.h"

namespace game {

COMPONENT(Texture2DDownloader)

void Texture2DDownloader::Stop() {
    ++m_orders;
    m_downloader.Abort();
}
void Texture2DDownloader::Download(const std::string& url) {
    node->SetActive(true);
    if (url.empty()) return;
    Stop();
    if (IsWebAddress(url)) Load(url); else LogWarning("Failed to download texture from " + url + ": not a web address");
}

// The address comes from another player: it may lead anywhere, to a file of any size, or to a server that never answers.
// It comes, and is read, beside the game: what the feature "MultiThread" asks for is always so.
Task<> Texture2DDownloader::Load(std::string url) {
    constexpr size_t mostBytes = 1 << 20;
    constexpr int mostPixels = 256;                    // a side; more would only fill the memory
    const int order = m_orders;
    auto request = WebRequest::Get(url);
    request.most = mostBytes;
    request.timeout = 10;
    auto sent = request.Send();
    m_downloader = request;
    co_await sent;
    if (order != m_orders || !Alive()) co_return;
    if (request.Result() != WebResult::Success)
        co_return LogWarning(
            Format("Failed to download texture from {0}. Result: {1}. Error: {2}", url, Name(request.Result()), request.Error()));

    auto picture = co_await InBackground([file = request.Text()] {
        auto picture = Texture::Decode(file);
        while (picture && std::max(picture->Width(), picture->Height()) > mostPixels) picture = picture->Halved();
        return picture;
    });
    if (picture && order == m_orders && Alive()) Show(std::move(picture));
}

}  // namespace game
