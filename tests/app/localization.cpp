#include "app/texts/localization.h"

#include "app/loading/boot_texts.h"
#include "app/remote_config_helper.h"
#include "app/settings.h"
#include "app/texts/feature_texts.h"
#include "app/texts/localization_keys.h"
#include "../engine/web_server.h"
#include "../engine/world_test.h"
using namespace game;

namespace {
// A content host in the test's own folder.
struct Languages : WorldTest {
    std::string before = AppSettings::Get().contentHost;
    int succeeded = 0, failed = 0;
    Languages() {
        AppSettings::Get().contentHost = "file://" + Files::Path("host");
        Localization::Instance().InitializationSuccess.Add(nullptr, [this] { ++succeeded; });
        Localization::Instance().InitializationFailed.Add(nullptr, [this] { ++failed; });
    }
    ~Languages() override { AppSettings::Get().contentHost = before; }

    static void Publish(const std::string& file, const std::string& text) { Files::Write("host/file/Torvane/localizations/" + file, text); }
    static std::string Language(const std::string& texts) { return "loading=Loading\n" + texts; }            // each has this one
    void Load(SystemLanguage language = SystemLanguage::English) {
        int reports = succeeded + failed;
        Localization::Instance().ChangeToLanguage(language);
        for (int i = 0; i < 2000 && succeeded + failed == reports; ++i)
            Frames(1), std::this_thread::sleep_for(std::chrono::microseconds(500));
    }
};
}  // namespace

TEST_F(Languages, LinesBecomeTexts) {
    auto texts = Localization::Parse(
        "// a comment\r\n\r\nHome_Welcome = Welcome = hello\\nthere \n=nothing\nempty=\nno text\n  // key = "
        "kept\ntwice=1\ntwice=2\n\tspace=   ");
    std::unordered_map<std::string, std::string> expected{
        {"home_welcome", "Welcome = hello\nthere"}, {"// key", "kept"}, {"twice", "2"}, {"space", ""}};
    EXPECT_EQ(texts, expected);
}

TEST_F(Languages, TheNewestPublishedTextsAreKeptForStartsWithoutTheHost) {
    Publish("phrase/current-version.txt", "7");
    Publish("phrase/7/English.txt", Language("fly=Fly\nhint=Now {fly}, {fly}!"));
    Load();
    EXPECT_EQ(Localization::Get("FLY"), "Fly");
    EXPECT_EQ(Localization::Get("Not There"), "Not There");
    EXPECT_EQ(Localization::Instance().GetTextWithRegex("hint"), "Now Fly, Fly!");
    EXPECT_EQ(Localization::Get(LocalizationData{"gone", "Fallback"}), "Fallback");

    std::filesystem::remove_all(Files::Path("host"));
    Load();
    EXPECT_EQ(Localization::Get("fly"), "Fly");
    EXPECT_EQ(succeeded, 2);
}

TEST_F(Languages, AnUnchangedVersionCostsOneSmallRequest) {
    std::string asked;
    WebServer server([&](const std::string& request) {
        std::string path = request.substr(4, request.find(" HTTP") - 4);
        asked += path.substr(path.rfind('/', path.rfind('/') - 1)) + " ";
        return WebServer::Answer("200 OK", path.ends_with("version.txt") ? "8" : Language("fly=Fly"));
    });
    AppSettings::Get().contentHost = server.Url("");
    Load();
    EXPECT_EQ(asked, "/phrase/current-version.txt /8/English.txt ");
    asked.clear();
    Load();
    EXPECT_EQ(Localization::Get("fly"), "Fly");
    EXPECT_EQ(asked, "/phrase/current-version.txt ");
}

TEST_F(Languages, AHotelsLoginPageIsNotTakenForTexts) {
    Publish("phrase/current-version.txt", "7");
    Publish("phrase/7/English.txt", Language("fly=Fly"));
    Load();
    for (auto* file : {"phrase/current-version.txt", "phrase/8/English.txt", "English.txt"}) Publish(file, " <html lang=en>\nfly=Log in");
    Load();
    EXPECT_EQ(Localization::Get("fly"), "Fly");
    Publish("phrase/current-version.txt", "8");
    Load();
    EXPECT_EQ(Localization::Get("fly"), "Fly");
}

TEST_F(Languages, WhatIsNoLanguageFileReplacesNothing) {
    Publish("phrase/current-version.txt", "7");
    Publish("phrase/7/English.txt", Language("fly=Fly\nland=Land\ntaxi=Taxi\npark=Park"));
    Load();
    const std::pair<const char*, std::string> answers[] = {{"noise", "\x93\x01=\x88\xFF\n\x12 =\xC0"}, {"another file", "fly=1\nland=2"},
        {"a broken letter", Language("fly=Fl\xFF\nland=Land\ntaxi=Taxi")}, {"half of it", Language("fly=F")},
        {"too much of it", Language("fly=" + std::string(5 << 20, 'y'))}};
    for (auto& [what, text] : answers) {
        for (auto* file : {"phrase/8/English.txt", "English.txt"}) Publish(file, text);
        Publish("phrase/current-version.txt", "8");
        Load();
        EXPECT_EQ(Localization::Get("taxi"), "Taxi") << what;
        EXPECT_EQ(RemoteConfigHelper::TranslationsVersion(), "7") << what;       // so the next start asks again
    }
    Publish("phrase/8/English.txt", Language("fly=Up\nland=Down\ntaxi=Roll"));
    Load();
    EXPECT_EQ(Localization::Get("taxi"), "Roll");
}

TEST_F(Languages, AnotherLanguageIsNotServedFromTheOldOnesCache) {
    Publish("phrase/current-version.txt", "7");
    Publish("phrase/7/English.txt", Language("fly=Fly"));
    Publish("phrase/7/German.txt", Language("fly=Fliegen"));
    Load();
    Load(SystemLanguage::German);
    EXPECT_EQ(Localization::Get("fly"), "Fliegen");
    EXPECT_EQ(Format(Culture::Device(), "{0:0.0}", 1.5), "1,5");           // numbers go with the words
    EXPECT_EQ(Preferences::GetString("language"), "German");              // and the next start speaks it
    EXPECT_STREQ(BootTexts::Get().loading, "LADEVORGANG");                // from its first word on
    Load(SystemLanguage::Dutch);                          // not supported: English
    EXPECT_EQ(Localization::Get("fly"), "Fly");
}

TEST_F(Languages, AFailedDownloadDoesNotStandInTheWayOfTheNextStart) {
    Publish("phrase/current-version.txt", "7");           // published before its file
    Load();
    EXPECT_EQ(failed, 1);
    EXPECT_EQ(Localization::Get("popup_init_failed_title"), "Error");
    Publish("phrase/7/English.txt", Language("fly=Fly"));
    Load();
    EXPECT_EQ(succeeded, 1);
    EXPECT_EQ(Localization::Get("fly"), "Fly");
}

TEST_F(Languages, TheRemoteFileMaySetEverythingButWhatIsThePlayersOwn) {
    Preferences::SetString("PRIVACY_VER", "3");
    RemoteConfigHelper::Apply("PRIVACY_SHOW=YES\nlink=a=b\nno line\n=empty key\nPRIVACY_VER=9\nApplicationQuitEnabled=yes\r\n");
    EXPECT_TRUE(RemoteConfigHelper::PrivacyShow());
    EXPECT_EQ(Preferences::GetString("link"), "a=b");
    EXPECT_EQ(Preferences::GetString(""), "empty key");
    EXPECT_EQ(Preferences::GetString("PRIVACY_VER"), "3");
    EXPECT_EQ(RemoteConfigHelper::ApplicationQuitEnabled(), "yes\r");
}

TEST_F(Languages, FeaturesSpeakOfMoneyInItsColours) {
    Publish("English.txt",
        Language("pay=<<vcs>> or <<vcp>>, <<vcs>> again, <<VCS>>\nreward_label_skin_text=Paint\nquiz=Fly {paint}\npaint=the new one\n"));
    Load();
    EXPECT_EQ(DialogFormatting::GetCurrencyFormattedTranslatedText("pay"),
              "<color=#33ccff>Ʋ</color> or <color=#3fbb32>Ƴ</color>, <color=#33ccff>Ʋ</color> again, <<VCS>>");
    EXPECT_EQ(DialogFormatting::GetCurrencyFromattedFromPlayfabKey("PP"), "<color=#ff7f00>Ʊ</color>");
    EXPECT_EQ(DialogFormatting::GetCurrencyFromattedFromPlayfabKey("HC"), "");
    EXPECT_EQ(
        LocalizationKeys::ChallengeEnded::GetRewardToCollectTMString(100, 0, 5), "100 <color=#33ccff>Ʋ</color>5 <color=#3fbb32>Ƴ</color>");
    EXPECT_EQ(LocalizationManager::GetLocText({"pay_more", "More"}), "More");
    EXPECT_EQ(LocalizationManager::GetLocTextWithParameter({"quiz", ""}), "Fly the new one");
    EXPECT_EQ(LocalizationManager::GetLocTextWithParameter({"pay_more", "More"}), "More");
    EXPECT_EQ(LocalizationManager::GetRewardLabel(RewardType::AirplaneSkin), "Paint");
    EXPECT_EQ(LocalizationManager::GetRewardLabel(RewardType::SC), "");
}
