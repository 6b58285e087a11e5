#include "../engine/patience.h"
#include "app/texts/localization.h"
#include "app/loading/boot_texts.h"
#include "app/loading/loading_content.h"
#include "app/loading/loading_content_simple.h"
#include "../ui/ui_test.h"

namespace game {

struct Loading : UITest {
    Ref<LoadingContent> page = ui->LoadContentExtraFromTemplate<LoadingContent>("LoadingContent");
    Loading() {
        page->Show();
        Run(1);
    }
    std::string Doing() { return page->node->Find("Doing")->Get<Label>()->Text(); }
    float Bar() { return page->node->Find("Progress")->Get<Image>()->FillAmount(); }
};

TEST_F(Loading, SaysWhatItDoesLongEnoughToBeRead) {
    page->SetAdditionalText("fading");
    page->SetAdditionalText("DownloadingData");                          // the newest counts once there are texts
    EXPECT_EQ(page->node->Find("Word")->Get<Label>()->Text(), "LOADING");
    Localization::Instance().ChangeToLanguage(SystemLanguage::English);
    Await([] { return Localization::Instance().IsInitialized(); }, [this] { Frames(1); });
    EXPECT_EQ(Doing(), "Downloading data");
    EXPECT_TRUE(page->node->Find("Tip")->Active());
    Run(0.2f);
    page->SetAdditionalText("");
    Run(0.3f);
    EXPECT_EQ(Doing(), "Downloading data");
    Run(0.5f);
    EXPECT_EQ(Doing(), "");

    page->SetAdditionalText("page");
    page->SetLoadingInfo("step one");
    std::string first = Doing();
    page->SetLoadingInfo("step two");
    EXPECT_TRUE(first.starts_with("Page (PACK #") && Doing().starts_with("Page (PACK #")) << first << Doing();
    EXPECT_NE(first, Doing());
    EXPECT_EQ(Doing().find('('), Doing().rfind('('));                    // only the latest mark

    PlayFabLoginData::OnLoginSuccessId("4711");
    EXPECT_EQ(page->node->Find("PlayerId")->Get<Label>()->Text(), "4711");
}

TEST_F(Loading, TheBarRunsAndThenIsFull) {
    int arrived = 0;
    page->AnimationCompletedOneShot.Once(nullptr, [&] { ++arrived; });
    page->UpdateProgressAnimated(0.5f);
    Run(0.3f);
    EXPECT_GT(Bar(), 0.1f);
    EXPECT_LT(Bar(), 0.5f);
    Run(1);
    EXPECT_EQ(Bar(), 0.5f);
    EXPECT_EQ(arrived, 1);
    page->UpdateProgressAnimated(0.995f);
    EXPECT_EQ(Bar(), 1);

    auto& simple = *Instantiate("UI/LoadingContentSimple", MakeCanvas("Boot")->node).Get<LoadingContentSimple>();
    simple.AnimationCompletedOneShot.Once(nullptr, [&] { ++arrived; });
    simple.UpdateProgressAnimated(0.005f);                               // too little to see it move
    EXPECT_EQ(arrived, 2);
    simple.AnimationCompletedOneShot.Once(nullptr, [&] { ++arrived; });
    simple.UpdateProgressAnimated(1.5f, 1);
    Run(0.5f);
    EXPECT_EQ(arrived, 2);
    Run(1);
    EXPECT_EQ(arrived, 3);
    EXPECT_EQ(simple.node->Find("Safe/Percent")->Get<Label>()->Text(), "100%");
}

TEST(BootTexts, EveryDeviceIsSpokenTo) {
    EXPECT_STREQ(BootTexts::For(SystemLanguage::German).loading, "LADEVORGANG");
    EXPECT_STREQ(BootTexts::For(SystemLanguage::ChineseSimplified).timeButton, "继续");
    EXPECT_STREQ(BootTexts::For(SystemLanguage::Dutch).loading, "LOADING");
}

}  // namespace game
