#include "../draw/picture.h"
#include "../world_test.h"
#include "engine/draw/paint.h"

using namespace engine;

struct Specimen : WorldTest {};

// Every script of the game, with its weights, numbers, symbols and flags: what a page of texts looks like.
TEST_F(Specimen, AllLanguages) {
    const Vec2 size{1280, 1080};
    Unseen window{int(size.x), int(size.y)};
    Paint paint;
    BoxLook panel{.top = Color("#1B3567"), .bottom = Color("#10214A")};
    paint.Box({{0, 0}, size}, panel);

    const Color pale("#FFF6E8"), soft("#C3D0E8");
    const TextStyle title{.size = 44, .weight = 700, .lineHeight = 1.1f, .tracking = -1.5f}, body{}, caption{.size = 28, .weight = 600},
        number{.font = "Numbers", .size = 44, .weight = 700};
    auto write = [&](const TextStyle& style, Vec2 topLeft, float width, Color color, const char* text) {
        auto layout = LayOut(text, style, {width, std::numeric_limits<float>::infinity()});
        paint.Text(*layout, topLeft, color);
        EXPECT_LE(layout->size.x, width + 0.1f) << text;
        return layout->size.y;
    };
    struct { const char *language, *title, *text; } pages[] = {
        {"en-US", "Ready for take-off", "The tower waits. Wind 240° at 12 kn."},
        {"it-IT", "Pronti al decollo", "La torre è già libera: più vento, però."},
        {"fr-FR", "Prêt à décoller", "L'équipage a vérifié où sont les bagages."},
        {"de-DE", "Startklar", "Die Flugzeugwartung dauert länger, tschüß!"},
        {"es-ES", "Listos para despegar", "¿Qué pista? Mañana habrá más tráfico."},
        {"pt-PT", "Prontos a descolar", "A tripulação já está a bordo do avião."},
        {"ru-RU", "Готовы к взлёту", "Над Осло снегопад. Что будем делать?"},
        {"tr-TR", "Kalkışa hazır", "Işıklar açık, yağış az: İzmir'e uçuş."},
        {"ja-JP", "離陸準備完了", "天候は良好です。パイロットは直ちに搭乗。"},
        {"ko-KR", "이륙 준비 완료", "승객이 모두 탑승했습니다. 날씨가 맑습니다."},
        {"zh-CN", "航班准备就绪", "乘客已登机，天气晴朗，可以直接起飞。"},
        {"en-US", "שלום لجميع الطيارين", "مرحبا بكم في الرحلة 12, נמריא בשעה 04:12. สวัสดี नमस्ते"},       // as other players may write
    };
    const std::string before = Culture::Device().tag;
    Vec2 at{40, size.y - 24};
    for (auto& page : pages) {
        Culture::SetDevice(page.language);
        float used = write(title, at, 580, pale, page.title);
        used += write(body, at - Vec2(0, used), 580, soft, page.text);
        at.y -= used + 28;
        if (at.y < 100) at = {660, size.y - 24};
    }
    Culture::SetDevice(before);
    at.y -= write(number, at, 580, pale, "LIS 04:12  2 480 500 <sprite name=\"coin\">");
    at.y -= write(
        number, at, 580, pale, "<size=32><color=#FFBE45>84%</color> <sprite=1> <sprite=2> <sprite=3> <color=#33ccff>Ʋ</color></size> 🇵🇹🇳🇴");
    write(caption, at - Vec2(0, 6), 580, pale,
        "400 <b>bold</b> <i>slanted</i> <sprite name=\"airplane-takeoff\"> <sprite name=\"weather-snowy\">");

    Renderer::Batch batch{&paint, Mat4(1), Color(), {{0, 0}, size}, 0, nullptr};
    Renderer::Get()->Begin();
    Renderer::Get()->Draw2D({&batch, 1}, size, {{0, 0}, size});
    EXPECT_TRUE(LooksLike("text"));
}
