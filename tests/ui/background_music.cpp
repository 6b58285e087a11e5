/*
 * Plays the game's music through the static calls of the music manager and checks track, volume
 * and position after a given time. Restart builds the audio node those calls work on, Run lets
 * time pass in whole frames, and Track tells what is heard. The settings for music and sound
 * outlive a Restart, so a test that changes them affects what the next audio node starts with.
 * Full volume is 0.5 unless a test sets another.
 */
#include "app/background_music_manager.h"

#include "../engine/world_test.h"
#include "app/player_settings.h"
using namespace game;
using Music = BackgroundMusicManager;

namespace {
// The player's real tracks: 0 and 2 loop, 1 is a fanfare.
struct BackgroundMusic : WorldTest {
    BackgroundMusic() { Restart(); }
    // The listener's volume is static, so a test that ends with the sound off would silence the
    // next one.
    ~BackgroundMusic() override { AudioListener::volume = 1; }
    void Restart() {
        // The old node goes at once, before its successor is made, so there are never two of them.
        if (node) node->DestroyNow();
        RPlayerSettings::Init();
        node = &Instantiate("UI/Audio");
        source = node->Find("BackgroundMusic")->Get<AudioSource>();
    }
    // Rounds to whole frames: with a step of 0.02 s, half a second is 25 frames.
    void Run(float seconds) { Frames(int(std::round(seconds / Time::step))); }
    // A source that has stopped may still hold its clip, so the name counts only while it plays.
    std::string Track() const { return source->Playing() ? source->clip->name : "silence"; }

    Ref<Node> node;
    Ref<AudioSource> source;
};
}  // namespace

TEST_F(BackgroundMusic, TracksFadeOutAndInOneAfterTheOther) {
    EXPECT_EQ(Track(), "silence");
    Music::FadeToMusic(0);
    Run(0.5f);
    // Halfway through a fade of one second: half of 0.5.
    EXPECT_NEAR(source->volume, 0.25f, 0.02f);
    Run(0.6f);
    EXPECT_EQ(source->volume, 0.5f);
    // Asking for the track that already plays changes nothing; the wish for 7 after it starts the
    // fade out.
    Music::FadeToMusic(0);
    Music::FadeToMusic(7);
    Run(0.8f);
    EXPECT_EQ(Track(), "Evening");
    // After 0.8 s of fading out a fifth of 0.5 is left, and it is still the old track.
    EXPECT_NEAR(source->volume, 0.1f, 0.02f);
    Run(0.3f);
    EXPECT_EQ(Track(), "Chart");
    // The new track starts from its beginning once the old one is silent, about 0.1 s ago.
    EXPECT_LT(source->Position(), 0.2f);
    Run(1);
    EXPECT_EQ(source->volume, 0.5f);

    Music::FadeToMusic(1);
    Run(1.2f);
    EXPECT_EQ(Track(), "Arrival");                    // short fades: it doesn't loop
    EXPECT_EQ(source->volume, 0.5f);
    // Jumps to just before the end, so that 0.3 s are enough to run past it.
    source->SetPosition(source->clip->length - 0.1f);
    Run(0.3f);
    EXPECT_EQ(Track(), "silence");
    Music::FadeToMusic(1);                            // the next landing
    // Nothing is left to fade out, so the same index starts the fanfare anew within 0.2 s.
    Run(0.2f);
    EXPECT_EQ(Track(), "Arrival");

    // A wrong index is logged and leads to the track that index 7 gives.
    Music::FadeToMusic(9);
    EXPECT_TRUE(Logged("Selected music index out of range"));
    Run(1);
    EXPECT_EQ(Track(), "Chart");
}

TEST_F(BackgroundMusic, TheLastWishCounts) {
    // Each story begins with track 0 at full volume, and its outcome is looked at 2.5 s after its
    // last step. Stop with an index ends only that track: Stop(7) leaves track 0 playing.
    struct { const char* story; void (*happens)(BackgroundMusic&); const char* then;
    } cases[] = {
        {"changes their mind",
            [](BackgroundMusic& m) {
                Music::FadeToMusic(7);
                m.Run(0.5f);
                Music::FadeToMusic(0);
            },
            "Evening"},
        {"asks again and again",
            [](BackgroundMusic& m) {
                // Twenty calls 0.1 s apart span two seconds, as long as a whole change, so they
                // fall into the fade out and the fade in alike.
                for (int i = 0; i < 20; ++i) {
                    Music::FadeToMusic(7);
                    m.Run(0.1f);
                }
            },
            "Chart"},
        {"stops", [](BackgroundMusic&) { Music::Stop(); }, "silence"},
        {"stops another track", [](BackgroundMusic&) { Music::Stop(7); }, "Evening"},
        {"stops, and wants it back",
            [](BackgroundMusic& m) {
                Music::Stop();
                m.Run(0.5f);
                Music::FadeToMusic(0);
            },
            "Evening"},
        {"chooses while the music is off",
            [](BackgroundMusic& m) {
                Music::SetMusicEnabled(false);
                // A wish made while the music is off is kept until it is on again.
                Music::FadeToMusic(7);
                m.Run(2);
                Music::SetMusicEnabled(true);
            },
            "Chart"},
        {"chooses while it goes off",
            [](BackgroundMusic& m) {
                Music::SetMusicEnabled(false);
                Music::FadeToMusic(7);
                m.Run(0.3f);
                Music::SetMusicEnabled(true);
            },
            "Chart"},
        {"stops while the music is off",
            [](BackgroundMusic& m) {
                Music::SetMusicEnabled(false);
                m.Run(2);
                // Stopping also drops the wish that switching on would otherwise bring back.
                Music::Stop();
                Music::SetMusicEnabled(true);
            },
            "silence"},
        {"switches off during a change",
            [](BackgroundMusic& m) {
                Music::FadeToMusic(7);
                Music::SetMusicEnabled(false);
                m.Run(2);
            },
            "silence"},
        {"pauses and resumes",
            [](BackgroundMusic& m) {
                Music::Pause();
                m.Run(0.5f);
                Music::FadeToMusic(0);
                Music::Resume();
            },
            "Evening"},
    };
    for (auto& c : cases) {
        // Comes before Restart because the setting is kept, and a story may have left the music
        // off.
        Music::SetMusicEnabled(true);
        Restart();
        Music::FadeToMusic(0);
        Run(1.5f);
        c.happens(*this);
        // Longer than a fade out and a fade in together, which take two seconds.
        Run(2.5f);
        EXPECT_EQ(Track(), c.then) << c.story;
        // Catches a fade that got stuck halfway; in silence the volume doesn't matter.
        EXPECT_TRUE(Track() == "silence" || source->volume == 0.5f) << c.story;
    }
}

TEST_F(BackgroundMusic, VolumeAndSwitchesWorkAtOnceAndStay) {
    Music::FadeToMusic(0);
    Run(1.5f);
    Music::SetMusicVolume(0.8f);
    EXPECT_EQ(source->volume, 0.8f);
    Music::SetMusicVolume(0);                         // dragged to the end and back a little
    Run(0.1f);
    Music::SetMusicVolume(0.1f);
    Run(1.1f);
    EXPECT_FLOAT_EQ(source->volume, 0.1f);
    // It has played for 1.5 + 0.1 + 1.1 = 2.7 s. Had it started again when the volume came back,
    // it would be at about 1.1.
    EXPECT_GT(source->Position(), 2.5f);              // it never began anew
    Music::SetSoundOn(false);
    EXPECT_EQ(AudioListener::volume, 0);
    Music::SetMusicEnabled(false);
    Run(1.1f);
    EXPECT_EQ(Track(), "silence");

    // A new audio node has to take over all three settings, and the silent listener with them.
    Restart();
    EXPECT_FALSE(Music::SoundOn());
    EXPECT_FALSE(Music::MusicEnabled());
    EXPECT_EQ(Music::MusicVolume(), 0.1f);
    EXPECT_EQ(AudioListener::volume, 0);
    Music::SetSoundOn(true);                          // for the next test
    node->DestroyNow();
    // Without the audio node the static calls have nothing to work on, and say so.
    EXPECT_THROW(Music::FadeToMusic(0), std::logic_error);
}

TEST_F(BackgroundMusic, TracksLoopWithoutASeam) {
    std::vector<float> heard;
    // Keeps the first of two interleaved channels. The function refers to the local vector, so it
    // has to be taken off again before the test ends.
    Speakers::overheard = [&](const float* samples, size_t count) { for (size_t i = 0; i < count; ++i) heard.push_back(samples[2 * i]); };
    for (int track : {0, 3, 4, 5, 6, 7}) {
        Music::FadeToMusic(track);
        Run(2.5f);
        source->SetPosition(source->clip->length - 0.5f);
        // Plays on a little and throws that away, so the jump of SetPosition itself isn't in the
        // recording. The end of the clip is then 0.4 s ahead.
        Run(0.1f);
        heard.clear();
        Run(0.8f);
        // It has played 0.9 s from half a second before the end, so it must have gone round.
        EXPECT_LT(source->Position(), 0.5f);
        // A seam would bend the wave more than the music itself does.
        auto bend = [&](size_t i) { return std::abs(heard[i] - 2 * heard[i - 1] + heard[i - 2]); };
        float most = 0, atSeam = 0;
        // Starts at 2 because bend looks two samples back. An even slope such as 1, 2, 3 gives 0,
        // a kink such as 1, 2, 0 gives 3.
        for (size_t i = 2; i < heard.size(); ++i) {
            // The seam is expected at 0.4 s, sample 19200 of 48000 a second; samples 18241 to
            // 20159 count as near it.
            bool seam = i > size_t(0.38f * 48000) && i < size_t(0.42f * 48000);
            (seam ? atSeam : most) = std::max(seam ? atSeam : most, bend(i));
        }
        EXPECT_LT(atSeam, most * 1.2f);
    }
    Speakers::overheard = nullptr;
}
