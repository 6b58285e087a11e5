#include "ui/effects/image_arc_filler.h"
#include "ui/effects/materials_applyer.h"
#include "ui/popups/throbber.h"
#include "ui/texture2d_downloader.h"
#include "../engine/web_server.h"
#include "ui_test.h"

namespace game {

struct SmallComponents : UITest {
    // Time also for what happens beside the game.
    template<class F> bool Within(F happened) {
        for (int i = 0; i < 2000 && !happened(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1)), Frames(1, 0);
        return happened();
    }
};

TEST_F(SmallComponents, APictureOfTheWebStaysUntilTheNextOneIsThere) {
    std::atomic<int> answered = 0;
    WebServer server([&](const std::string& request) {
        ++answered;
        if (request.starts_with("GET /page")) return WebServer::Answer("200 OK", "<p>no picture</p>");
        if (request.starts_with("GET /wide")) return WebServer::Answer("200 OK", Texture::Make(3, 1)->EncodePng());
        return WebServer::Answer("404 Not Found", "");
    });
    LoadTemplate("Avatar",
        R"({"active": false, "components": [{"type": "RectTransform"}, {"type": "RawImage"}, {"type": "Texture2DDownloader", "target": "@"}]})");
    auto& node = Instantiate("Avatar", MakeCanvas("Page")->node);
    auto& avatar = *node.Get<Texture2DDownloader>();
    auto width = [&] { auto picture = node.Get<RawImage>()->Texture(); return picture ? picture->Width() : 0; };

    avatar.Download(server.Url("/missing"));                             // given up at once
    avatar.Download(server.Url("/wide"));
    EXPECT_TRUE(node.Active());
    EXPECT_TRUE(Within([&] { return width() == 3; }));
    for (std::string bad :
        {server.Url("/missing"), server.Url("/page"), "file://" + Files::Content() + "/Pictures/CabinView.svg", std::string()}) {
        int before = answered;
        avatar.Download(bad);
        if (bad.starts_with("http")) EXPECT_TRUE(Within([&] { return answered > before; }));
        Frames(5, 0);
        EXPECT_EQ(width(), 3) << bad;
    }
}

TEST_F(SmallComponents, ABusyPageHidesWhenItTakesTooLong) {
    Throbber::Timeout = 2;
    LoadTemplate("UI/Busy",
        R"({"name": "Busy", "components": [{"type": "RectTransform"}, {"type": "UIContent"}, {"type": "Throbber", "contentParent": "@"}]})");
    auto busy = ui->LoadContentExtraFromTemplate("Busy");
    Run(0.2f);
    busy->Show();
    Run(1);
    EXPECT_TRUE(ui->IsContentVisible("Busy"));
    Run(3);
    EXPECT_FALSE(ui->IsContentVisible("Busy"));
    Throbber::Timeout = -1;
}

TEST_F(SmallComponents, AnArcFillsFromItsBeginToItsEnd) {
    LoadTemplate("Arc",
        R"({"components": [{"type": "RectTransform"}, {"type": "Image"}, {"type": "ImageArcFiller", "arcBegin": 90, "arcEnd": 270}]})");
    auto& node = Instantiate("Arc");
    for (auto [amount, fill] : {std::pair(0.0f, 0.25f), {0.5f, 0.5f}, {1.0f, 0.75f}}) {
        node.Get<ImageArcFiller>()->Fill(amount);
        EXPECT_EQ(node.Get<Image>()->FillAmount(), fill);
    }
}

TEST_F(SmallComponents, AModelGetsOneMaterialAndItsOwnBack) {
    LoadTemplate("Model",
        R"({"components": [{"type": "MaterialsApplyer"}], "children": [{"components": [{"type": "MeshRenderer"}]}, {"components": [{"type": "MeshRenderer"}]}]})");
    auto& node = Instantiate("Model");
    auto wood = std::make_shared<Material>(), steel = std::make_shared<Material>();
    auto parts = node.GetAllBelow<MeshRenderer>();
    parts[0]->materials = {wood, steel};
    parts[1]->materials = {steel};
    auto& painter = *node.Get<MaterialsApplyer>();
    painter.Apply();
    EXPECT_EQ(parts[0]->materials, (std::vector<std::shared_ptr<Material>>{nullptr, nullptr}));
    painter.Revert();
    EXPECT_EQ(parts[0]->materials, (std::vector{wood, steel}));
    EXPECT_EQ(parts[1]->materials, std::vector{steel});
}

}  // namespace game
