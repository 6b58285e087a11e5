#include "app/audio_manager.h"
#include "../engine/world_test.h"
#include "app/player_settings.h"
#include "ui/ui_sounds.h"
using namespace game;

namespace {
// What the intro scene brings, with the game's own sounds.
struct Audio : WorldTest {
    Audio() {
        Speakers::overheard = [this](const float* samples, size_t count) { heard.insert(heard.end(), samples, samples + 2 * count); };
        RPlayerSettings::Init();
        Restart();
    }
    ~Audio() override { Speakers::overheard = nullptr; }
    void Restart() {
        if (node) node->DestroyNow();
        node = &Instantiate("UI/Audio");
        audio = node->Get<AudioManager>();
        music = node->Find("Music")->Get<AudioSource>();
        outgoing = node->Find("Outgoing")->Get<AudioSource>();
    }
    float Loudest(float seconds) {
        heard.clear();
        Frames(int(seconds / Time::step));
        float most = 0;
        for (float s : heard) most = std::max(most, std::abs(s));
        return most;
    }
    std::string WhatIsOn() const {
        std::string on;
        for (std::string name : {"Effects", "EffectLoops", "Music", "Outgoing"})
            if (node->Find(name)->Get<AudioSource>()->Enabled()) on += name + " ";
        return on;
    }

    Ref<Node> node;
    Ref<AudioManager> audio;
    Ref<AudioSource> music, outgoing;
    std::vector<float> heard;
};
}  // namespace

TEST_F(Audio, ASourceIsOnWhenTheMasterAndItsOwnSwitchAre) {
    struct { bool master, effects, music; const char* on; } cases[] = {
        {true, true, true, "Effects EffectLoops Music Outgoing "}, {true, false, true, "Music Outgoing "},
        {true, true, false, "Effects EffectLoops Outgoing "}, {false, true, true, ""}, {false, false, false, ""}};
    for (auto& c : cases) {
        audio->SetFxActive(c.effects);
        audio->SetMasterAudioActive(c.master);
        audio->SetMusicActive(c.music);
        EXPECT_EQ(WhatIsOn(), c.on);
        RPlayerSettings::Init();                      // as stored
        Restart();
        EXPECT_EQ(WhatIsOn(), c.on) << "after a restart";
    }
}

TEST_F(Audio, KeysClickUnlessEffectsAreOff) {
    for (auto* click : {&UISounds::Click, &UISounds::ClickInFlight}) {
        (*click)();
        EXPECT_GT(Loudest(0.2f), 0.1f);
        Loudest(1);
    }
    audio->SetFxActive(false);
    UISounds::Click();
    EXPECT_EQ(Loudest(0.2f), 0);
}

TEST_F(Audio, ANewTrackTakesOverSoftly) {
    auto& clips = audio->audioReferences();
    audio->PlayMusic(clips.m_levelup, 0.2f);
    EXPECT_EQ(music->volume, 1);                      // nothing to fade from
    Frames(10);
    audio->PlayMusic(clips.m_premiumCollect, 0.6f);
    EXPECT_EQ(music->clip, clips.m_premiumCollect);
    EXPECT_EQ(outgoing->clip, clips.m_levelup);
    EXPECT_NEAR(outgoing->Position(), 0.2f, 0.05f);
    Frames(13);                                       // half of the fade
    EXPECT_NEAR(music->volume, 0.3f, 0.05f);
    EXPECT_NEAR(outgoing->volume, 0.5f, 0.08f);
    Frames(14);
    EXPECT_EQ(music->volume, 0.6f);
    EXPECT_FALSE(outgoing->Playing());

    audio->FadeOutIn(music, clips.m_levelup, 1);
    Frames(20);
    EXPECT_EQ(music->clip, clips.m_premiumCollect);
    Frames(35);
    EXPECT_EQ(music->clip, clips.m_levelup);
    EXPECT_EQ(music->volume, 1);

    audio->PlayMusic(clips.m_swoosh);
    audio->SetMasterAudioActive(false);               // in the middle of a change
    Frames(5);
    EXPECT_EQ(Loudest(0.2f), 0);
    audio->PlayMusic(clips.m_levelup);                // dropped, not kept for later
    audio->SetMasterAudioActive(true);
    EXPECT_EQ(Loudest(0.2f), 0);
}

TEST_F(Audio, ClipsAreEvenAndBeginAndEndInSilence) {
    auto& clips = audio->audioReferences();
    for (auto& clip : {clips.m_buttonClick, clips.m_ingameButtonClick, clips.m_levelup, clips.m_money, clips.m_premiumCollect,
                       clips.m_swoosh, clips.m_slide}) {
        ASSERT_TRUE(clip);
        SCOPED_TRACE(clip->name);
        audio->PlayFXOneShot(clip);
        float loudest = Loudest(clip->length + 0.1f);
        EXPECT_GT(loudest, 0.1f);
        EXPECT_LT(loudest, 0.5f);
        auto sounds = [](float s) { return s != 0; };
        EXPECT_LT(std::abs(*std::find_if(heard.begin(), heard.end(), sounds)), 0.01f);
        EXPECT_LT(std::abs(*std::find_if(heard.rbegin(), heard.rend(), sounds)), 0.001f);
    }
}
