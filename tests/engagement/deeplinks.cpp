#include "../engine/world_test.h"
#include "backend/client/gift_codes.h"
#include "engagement/deeplinks/deeplink_service.h"
#include "services/user_acquisition.h"
using namespace game;

struct LinksFromOutside : WorldTest {
    std::string codes;
    LinksFromOutside() {
        DeeplinkService::Instance();
        UserAcquisitionService::Initialize("1");
        GiftCodeManager::OnDeeplinkGiftCodeProvided.Add(
            &DeeplinkService::Instance(), [this] { codes += GiftCodeManager::CodeFromDeeplink + " "; });
    }
    ~LinksFromOutside() override { GiftCodeManager::IsGiftCodeClaimedFromDeeplink = false; }
};
TEST_F(LinksFromOutside, BringGiftCodesToTheMenuAndNothingElse) {
    auto opened = [](const char* data) { Attribution::Get().appOpenAttribution(data); };
    auto installed = [](const char* data) { Attribution::Get().conversionData(data); };
    opened(R"({"deep_link_value": "gift_code", "deep_link_code": "SKY"})");
    installed(R"({"is_first_launch": false, "deep_link_value": "gift_code", "deep_link_code": "OLD"})");
    installed(R"({"is_first_launch": true, "deep_link_value": "gift_code", "deep_link_code": "NEW"})");
    EXPECT_EQ(codes, "");
    GiftCodeManager::CheckDeeplinks();
    EXPECT_EQ(codes, "SKY NEW ");
    for (auto* odd : {R"({"deep_link_value": "gift_code"})", R"({"deep_link_value": "rm -rf /"})", R"({"deep_link_code": "X"})",
             R"({"deep_link_value": 5})", R"({"other": "X"})"})
        opened(odd);
    for (auto* broken : {"<html>", "", "[1, 2]", R"({"deep_link_value": )"}) opened(broken);
    opened(R"({"deep_link_value": "gift_code", "deep_link_code": "SUN"})");
    EXPECT_EQ(codes, "SKY NEW SUN ");
}
TEST_F(LinksFromOutside, ReachAGameThatRuns) {
    GiftCodeManager::CheckDeeplinks();
    for (auto* link : {"flight://gift_code?code=SKY%2021&from=letter", "flight://gift_code", "flight://", "flight://?code=X", "a://%"}) {
        Files::Write("link.txt", link);
        App::focusChanged(true);
        App::focusChanged(true);                       // once is enough
    }
    EXPECT_EQ(codes, "SKY 21 ");
}
