/*
 * Tests the audio system from the calls of the game down to the mixed samples. The fixture serves
 * banks and sounds from memory, sets up one node with an `AudioInitializer` and an `AudioGlobal`,
 * and runs frames by hand. The tests then compare the paths of the playing events, or measure the
 * samples that the application has mixed, where volumes and panning matter.
 */
#include "engine/audio/AudioEngine.h"

#include <gtest/gtest.h>

#include "base/Text.h"
#include "base/testing/Waiting.h"
#include "engine/Application.h"
#include "engine/Components.h"
#include "engine/assets/ContentTesting.h"
#include "engine/audio/AudioBehaviours.h"
#include "engine/audio/AudioGlobal.h"
#include "engine/device/Log.h"

namespace engine {
namespace {

class AudioEngineTest : public testing::Test {
protected:
    AudioEngineTest() {
        RegisterComponents();
        base::Await(_assets.Initialize());
        // So few voices let a test use all of them up.
        Settings.MaxVoices = 3;
        // The curve maps the parameter to the same volume, so a music volume of 0.5 halves the
        // bus.
        Settings.Buses = {
            {"Music", 1, {{"MusicVolume", AudioCurveTarget::Volume, {{0, 0}, {1, 1}}}}}};
        // A speed of 0 makes changed parameters take effect at once instead of gliding.
        Settings.Parameters = {{"MusicVolume", 1, 0}, {"PlaybackSpeed", 1, 0}, {"SFXVolume", 1, 0}};
        Node& node = Node::Create("Audio");
        // The node stays inactive until its components are set up, because
        // `AudioInitializer::OnEnable` reads the settings to create the manager.
        node.SetActive(false);
        node.AddComponent<AudioInitializer>().Settings = Settings;
        auto& global = node.AddComponent<AudioGlobal>();
        global.AudioSlowmoEvent = "event:/hum";
        node.SetActive(true);
    }
    void Load(const char* bank) {
        AudioManager::Instance()->LoadAudioBank(bank);
        while (AudioManager::Instance()->IsLoadingBanks()) base::MainThread::RunFrame();
    }
    void Run(int frames) { _application.Run(frames); }
    static std::string Playing() {
        return base::Join(AudioManager::Instance()->PlayingEvents(), " ");
    }
    /// Returns the loudest sample of the next frames.
    float Loudness(int frames) {
        // Drops the samples of earlier frames, so that only the following ones are measured.
        _application.TakeSound();
        Run(frames);
        float loudest = 0;
        for (const float sample : _application.TakeSound()) {
            loudest = std::max(loudest, std::abs(sample));
        }
        return loudest;
    }

    Application _application{{.Output = ApplicationSettings::Outputs::None}};
    // The clip `s/gone` doesn't exist, so `event:/tone` has to play with its other clip.
    // `event:/left` sounds on the left only, until the parameter `Flip` turns its width from 1 to
    // -1.
    const Content _content{std::map<std::string, std::string>{
        {"s/tone.sound.json", R"({"layers": [{"pitch": 440, "hold": 0.2, "decay": 0.01}]})"},
        {"s/hum.sound.json",
         R"({"loop": true, "layers": [{"pitch": 100, "hold": 1, "decay": 0.01}]})"},
        {"s/main.bank.json", R"({"Events": [
            {"Path": "event:/tone", "Clips": ["s/tone", "s/gone"]},
            {"Path": "event:/hum", "Clips": ["s/hum"], "Bus": "Music", "Loop": true, "Fade": 0.1},
            {"Path": "event:/fanfare", "Clips": ["s/tone"], "Fade": 0.5,
             "Buses": [{"Bus": "Music", "Volume": 0}]},
            {"Path": "snapshot:/under water", "Fade": 0.05, "Buses": [{"Bus": "Music", "Volume": 0}]},
            {"Path": "event:/left", "Clips": ["s/left"],
             "Curves": [{"Parameter": "Flip", "To": "Width", "Points": [[0, 1], [1, -1]]}]},
            {"Path": "event:/Sfx/_UI/Home/UI_Settings_Click", "Clips": ["s/tone"]}
        ]})"},
        {"s/left.sound.json",
         R"({"stereo": true, "layers": [{"pan": -1, "pitch": 440, "hold": 0.2, "decay": 0.01}]})"},
        {"s/more.bank.json", R"({"Events": [{"Path": "event:/more", "Clips": ["s/tone"]}]})"},
        {"s/other.bank.json", R"({"Events": [{"Path": "event:/more", "Clips": ["s/tone"]}]})"}}};
    AssetSystem _assets{_content.Settings()};
    AudioSettings Settings;
};

TEST_F(AudioEngineTest, EventsWaitForTheirBanksUnlessTheyAreStopped) {
    AudioManager& manager = *AudioManager::Instance();
    manager.LoadAudioBank("s/main");
    manager.LoadAudioBank("s/more");
    // No bank has arrived yet, so all four events have to wait, even the one that no bank
    // contains.
    for (const char* event : {"event:/tone", "event:/hum", "event:/more", "event:/none"}) {
        AudioEngine::PlayAudioEvent(event);
    }
    // This has to remove the waiting event, since no voice plays it yet.
    AudioEngine::StopAudioEvent("event:/hum");
    EXPECT_EQ(Playing(), "");
    while (manager.IsLoadingBanks()) base::MainThread::RunFrame();
    EXPECT_EQ(Playing(), "event:/tone event:/more");
    EXPECT_GT(Loudness(3), 0.05f);
    // Long enough for the tones to end, which last about 0.2 seconds.
    Run(60);
    EXPECT_EQ(Playing(), "");

    // A bank stays loaded until it has been unloaded as often as loaded.
    manager.LoadAudioBank("s/more");
    // The bank has been loaded twice by now, so this only lowers its count to 1.
    manager.UnloadAudioBank("s/more");
    AudioEngine::PlayAudioEvent("event:/more");
    EXPECT_EQ(Playing(), "event:/more");
    manager.UnloadAudioBank("s/more");
    // The count has reached 0 and the event is unknown, so this starts nothing. The voice from
    // before plays on, because it shares ownership of its event.
    AudioEngine::PlayAudioEvent("event:/more");
    EXPECT_EQ(Playing(), "event:/more");
}

TEST_F(AudioEngineTest, LogsMissingEventsOnceAndPlaysTheOthers) {
    std::string errors;
    const auto log = Log::Listen([&](const Log::Message& message) {
        if (message.Type == LogType::Error) errors += message.Text + "\n";
    });
    Load("s/nothing");
    Load("s/main");
    EXPECT_NE(errors.find("The sound bank s/nothing can't be loaded"), errors.npos);
    errors.clear();
    for (const char* const event : {"event:/none", "event:/none", "event:/tone", "event:/none"}) {
        AudioEngine::PlayAudioEvent(event);
    }
    // The three attempts to play the missing event leave one message, and the tone between them
    // still plays.
    EXPECT_EQ(errors, "PlayAudioEvent: there is no event event:/none\n");
    EXPECT_EQ(Playing(), "event:/tone");
}

TEST_F(AudioEngineTest, StereoPanningCanBeMirrored) {
    Load("s/main");
    for (const bool isFlipped : {false, true}) {
        Node& node = Node::Create("node");
        // The parameter is stored at the node, so it needs no entry in the settings. False becomes
        // 0 and true becomes 1, which are the two ends of the event's curve.
        AudioEngine::SetParameterByName("Flip", isFlipped, false, &node);
        AudioEngine::PlayAudioEvent("event:/left", &node);
        _application.TakeSound();
        Run(3);
        float sides[2] = {};
        size_t next = 0;
        // The samples of the left and right channels alternate, so `sides[0]` adds up the left
        // one.
        for (const float sample : _application.TakeSound()) sides[next++ % 2] += std::abs(sample);
        EXPECT_GT(sides[isFlipped], 10 * sides[!isFlipped]);
        // Lets the sound end before the other direction is measured.
        Run(30);
    }
}

TEST_F(AudioEngineTest, PlaysOneClickAfterAVolumeSliderStops) {
    Load("s/main");
    std::string heard;
    for (int frame = 0; frame < 60; ++frame) {
        // The first call sets the initial volume, and each later one restarts the delay of the
        // click. The last change is in frame 39, so a single click is heard, in frame 48.
        if (frame < 40) AudioGlobal::Instance()->SetMusicVolume(static_cast<float>(100 - frame));
        const std::string before = Playing();
        Run(1);
        if (before.empty() && !Playing().empty()) heard += std::to_string(frame) + " ";
    }
    EXPECT_EQ(heard, "48 ");
}

// Arenas share events, and the next one may be loaded before the last one is unloaded.
TEST_F(AudioEngineTest, UnloadingABankKeepsEventsThatOtherBanksShare) {
    Load("s/more");
    Load("s/other");
    // This removes the event's path at first, but the manager then adds the events of the
    // remaining banks again.
    AudioManager::Instance()->UnloadAudioBank("s/more");
    AudioEngine::PlayAudioEvent("event:/more");
    EXPECT_EQ(Playing(), "event:/more");
}

// The fanfare of a fight's result would otherwise replace the music of the next fight.
TEST_F(AudioEngineTest, MusicFadesOutWhenItsBankIsUnloaded) {
    Load("s/main");
    AudioEngine::PlayAudioEvent("event:/hum");
    AudioEngine::PlayAudioEvent("event:/tone");
    AudioManager::Instance()->UnloadAudioBank("s/main");
    // The hum has a fade and leaves with its bank, while the tone may play to its end.
    Run(8);
    EXPECT_EQ(Playing(), "event:/tone");
}

TEST_F(AudioEngineTest, LoopsDoNotOutliveTheirNodes) {
    Node& node = Node::Create("node");
    AudioManager::Instance()->LoadAudioBank("s/main");
    AudioEngine::PlayAudioEvent("event:/hum", &node);
    AudioEngine::PlayAudioEvent("event:/tone", &node);
    // Both events are still waiting for the bank. The loop is dropped with its node, but the tone
    // ends by itself and is played without one.
    DestroyNow(node);
    while (AudioManager::Instance()->IsLoadingBanks()) base::MainThread::RunFrame();
    EXPECT_EQ(Playing(), "event:/tone");
}

TEST_F(AudioEngineTest, StoppingAnEventAffectsOnlyItsNode) {
    Load("s/main");
    Node &one = Node::Create("one"), &other = Node::Create("other");
    AudioEngine::PlayAudioEvent("event:/tone", &one);
    Run(60);  // it has ended, and its voice plays for another node
    AudioEngine::PlayAudioEvent("event:/hum", &other);
    AudioEngine::PlayAudioEvent("event:/tone", &other);
    // The first voice once played for `one` but has a new owner now, so this must not stop the
    // hum.
    AudioEngine::StopAudioEvent("event:/hum", &one);
    // `KeepPlaying` spares an event that ends by itself, so the tone goes on.
    AudioEngine::StopAudioEvent("event:/tone", &other, OnStopBehaviour::KeepPlaying);
    Run(10);
    EXPECT_EQ(Playing(), "event:/hum event:/tone");

    // All voices are in use: further events aren't played.
    AudioEngine::PlayAudioEvent("event:/tone", &one);
    // The tone above has taken the third and last voice, so this one is dropped without stopping
    // another.
    AudioEngine::PlayAudioEvent("event:/hum", &one);
    EXPECT_EQ(Playing(), "event:/hum event:/tone event:/tone");

    // A loop ends with its node, because nobody could stop it afterwards.
    DestroyNow(other);
    Run(60);
    EXPECT_EQ(Playing(), "");
}

TEST_F(AudioEngineTest, BusesFollowVolumesAndSnapshots) {
    Load("s/main");
    AudioEngine::PlayAudioEvent("event:/hum");
    // The hum swells over 0.1 seconds, and its full loudness can be measured only afterwards.
    Run(30);
    const float full = Loudness(3);
    EXPECT_GT(full, 0.05f);
    AudioGlobal::Instance()->SetMusicVolume(50);
    Run(2);
    EXPECT_NEAR(Loudness(3), full / 2, 0.1f * full);
    AudioEngine::PlayAudioEvent("snapshot:/under water");
    // At its full level the snapshot multiplies the volume of the music bus by 0.
    Run(10);
    EXPECT_LT(Loudness(3), 0.001f);
    AudioEngine::StopAudioEvent("snapshot:/under water");
    Run(10);
    // The volume set before the snapshot applies again, not the full one.
    EXPECT_NEAR(Loudness(3), full / 2, 0.1f * full);
}

TEST_F(AudioEngineTest, AnEventStartedTwiceInAFramePlaysOnce) {
    Load("s/main");
    for (int i = 0; i < 2; ++i) {
        AudioEngine::PlayAudioEvent("event:/tone");
        AudioEngine::PlayAudioEvent("event:/tone");
        // The second call in the same frame was ignored. Running a frame ends that, so the next
        // round adds one more voice, which makes two in all.
        Run(1);
    }
    EXPECT_EQ(Playing(), "event:/tone event:/tone");
}

TEST_F(AudioEngineTest, MusicFadesBackInAfterAFanfare) {
    Load("s/main");
    AudioEngine::PlayAudioEvent("event:/hum");
    Run(10);
    const float full = Loudness(3);
    AudioEngine::PlayAudioEvent("event:/fanfare");
    // The fanfare silences the music at once, as an event that ends by itself starts at its full
    // level. After its sound of about 0.2 seconds, the music comes back over the fade of 0.5
    // seconds.
    Run(14);
    EXPECT_LT(Loudness(3), full / 2);
    Run(30);
    EXPECT_NEAR(Loudness(3), full, 0.1f * full);
    EXPECT_EQ(Playing(), "event:/hum");
}

TEST_F(AudioEngineTest, TheSlowMotionSoundPlaysWhileAnyCallerIsSlow) {
    Load("s/main");
    const auto frame = [&](std::initializer_list<float> speeds) {
        // Several callers report in the same frame, and the lowest speed has to win in whatever
        // order they come.
        for (const float speed : speeds) AudioGlobal::Instance()->SetAudioPlaybackSpeed(speed);
        Run(1);
    };
    frame({1, 1});
    EXPECT_EQ(Playing(), "");
    for (int i = 0; i < 20; ++i) {
        frame({0.5f, 1});
        // The sound must not start again in each slow frame, or its path would appear more than
        // once.
        EXPECT_EQ(Playing(), "event:/hum");
    }
    frame({0.25f, 0.5f});
    EXPECT_EQ(Playing(), "event:/hum");
    frame({1, 1});
    // Gives the hum time to fade out.
    Run(10);
    EXPECT_EQ(Playing(), "");
}

}  // namespace
}  // namespace engine
