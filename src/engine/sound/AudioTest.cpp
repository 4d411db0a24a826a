/*
 * Renders short blocks from tiny clips and compares the samples with values worked out by hand.
 * `Hear` calls the mixer directly, so a test decides when a block is mixed. `World::Step` runs the
 * components' callbacks, which is how changed fields reach a voice. The last test decodes a real
 * sound file instead.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "base/Exception.h"
#include "base/Files.h"
#include "engine/core/World.h"
#include "engine/sound/AudioSource.h"

namespace engine {
namespace {

struct AudioTest : testing::Test {
    AudioSource& Play(SoundData data) {
        clips.push_back(std::make_unique<AudioClip>(std::move(data)));
        AudioSource& source = Node::Create("source").AddComponent<AudioSource>();
        source.Clip = *clips.back();
        source.Play();
        return source;
    }
    std::vector<float> Hear(size_t frames) {
        // Starts with 9s, so samples that `Render` fails to overwrite show up.
        std::vector<float> block(frames * 2, 9);
        mixer.Render(block);
        return block;
    }

    // Declared before `world`, so it exists first and is destroyed last.
    AudioMixer mixer;
    World world;
    std::vector<std::unique_ptr<AudioClip>> clips;
};

using Floats = std::vector<float>;

TEST_F(AudioTest, MixesSourcesWithTheirSampleRateAndVolume) {
    AudioSource& mono = Play({48000, 1, {0.1f, 0.2f, 0.3f}});
    AudioSource& stereo = Play({24000, 2, {0, 0.5f, 0.5f, 0}});
    const Floats heard = Hear(5);
    // At 24000 Hz the stereo clip advances half a frame per output frame: its left side gives 0,
    // 0.25, 0.5, 0.5. Adding the mono 0.1, 0.2, 0.3 makes 0.1, 0.45, 0.8, 0.5.
    const Floats expected = {0.1f, 0.6f, 0.45f, 0.45f, 0.8f, 0.3f, 0.5f, 0, 0, 0};
    for (size_t i = 0; i < expected.size(); ++i) EXPECT_NEAR(heard[i], expected[i], 1e-4f) << i;
    EXPECT_FALSE(mono.IsPlaying());
    EXPECT_FALSE(stereo.IsPlaying());

    AudioSource& loop = Play({48000, 1, {0.5f, 0}});
    loop.Volume = 0.5f;
    loop.Loop = true;
    world.Step();
    Hear(4);  // the volume changes gradually
    // Four frames were two full loops, so this block starts at the first sample: 0.5 times the
    // volume 0.5.
    EXPECT_EQ(Hear(3), Floats({0.25f, 0.25f, 0, 0, 0.25f, 0.25f}));
    EXPECT_TRUE(loop.IsPlaying());
}

TEST_F(AudioTest, VolumeChangesAreSmooth) {
    constexpr float Tone = 0.8f;  // louder sounds are limited
    AudioSource& source = Play({48000, 1, {Tone}});
    source.Loop = true;
    const auto expectGlide = [&](float from, float to) {
        const Floats heard = Hear(100);
        EXPECT_NEAR(heard.front(), from * Tone, 0.02f);
        EXPECT_NEAR(heard.back(), to * Tone, 0.02f);
        // Neighbouring samples of one channel are two apart; a sudden jump in volume would exceed
        // the tolerance.
        for (size_t i = 2; i < heard.size(); ++i) {
            EXPECT_NEAR(heard[i], heard[i - 2], 0.02f) << "sample " << i;
        }
    };
    world.Step();
    expectGlide(1, 1);
    mixer.SetVolume(0.5f);
    expectGlide(1, 0.5f);
    // The removed voice still plays one block, gliding to 0.
    DestroyNow(source.SceneNode());
    expectGlide(0.5f, 0);
    expectGlide(0, 0);
}

TEST_F(AudioTest, AnInvalidPitchNeverReadsOutsideOfTheClip) {
    for (const float pitch : {-1.f, NAN, INFINITY, -INFINITY}) {
        AudioSource& source = Play({48000, 1, {0.5f, 0.5f}});
        source.Loop = true;
        source.Pitch = pitch;
        world.Step();
        const Floats heard = Hear(10);
        // An invalid pitch pauses the voice, so the frame it stands on is heard 10 times in both
        // channels: 20 samples.
        EXPECT_EQ(heard, Floats(20, 0.5f)) << pitch;
        DestroyNow(source.SceneNode());
        // Uses up the fade of the destroyed source before the next pitch.
        Hear(1);
    }
}

TEST_F(AudioTest, APooledSourceRestartsWhenEnabled) {
    AudioSource& source = Play({48000, 1, {1}});
    // Drops the voice, so `OnStart` has to start a new one in `Step`.
    source.Stop();
    world.Step();
    EXPECT_TRUE(source.IsPlaying());
    source.SceneNode().SetActive(false);
    EXPECT_FALSE(source.IsPlaying());
    source.SceneNode().SetActive(true);
    EXPECT_TRUE(source.IsPlaying());
}

TEST_F(AudioTest, FiltersWorkOnTheSourcesOfTheirNode) {
    struct Swap : AudioFilter {
        void Process(std::span<float> samples, int channels) override {
            for (size_t i = 0; i < samples.size(); i += 2) std::swap(samples[i], samples[i + 1]);
        }
    };
    struct Hum : AudioFilter {
        void Process(std::span<float> samples, int channels) override {
            std::fill(samples.begin(), samples.end(), 0.25f);
        }
    };
    AudioSource& swapped = Play({48000, 2, {0.5f, 0, 0.5f, 0, 0.5f, 0}});
    auto& swap = swapped.SceneNode().AddComponent<Swap>();
    EXPECT_EQ(Hear(1), Floats({0, 0.5f}));
    swap.SetEnabled(false);
    EXPECT_EQ(Hear(1), Floats({0.5f, 0}));

    struct Count : AudioFilter {
        void Process(std::span<float>, int) override { ++Blocks; }
        int Blocks = 0;
    };
    Node& node = Node::Create("hum");
    node.AddComponent<Hum>();
    auto& count = node.AddComponent<Count>();
    node.AddComponent<AudioSource>();
    node.AddComponent<AudioSource>();  // plays on start, without a clip
    // The new sources haven't started yet, so this is the third and last frame of the swapped
    // clip.
    EXPECT_EQ(Hear(1), Floats({0.5f, 0}));
    world.Step();
    EXPECT_EQ(Hear(1), Floats({0.25f, 0.25f}));
    EXPECT_EQ(count.Blocks, 1);  // once for both sources
}

TEST(AudioClip, ReadsOggVorbis) {
    const std::string bytes = base::ReadFile("src/engine/sound/Chime.ogg");
    const SoundData sound = DecodeSound(bytes);
    EXPECT_EQ(sound.Rate, 48000);
    EXPECT_EQ(sound.Frames(), 57600);
    float loudest = 0;
    for (size_t i = 0; i < sound.Frames(); ++i) loudest = std::max(loudest, std::abs(sound.At(i)));
    EXPECT_GT(loudest, 0.1f);
    EXPECT_THROW(DecodeSound(bytes.substr(0, 40)), base::FormatError);
    EXPECT_THROW(DecodeSound("RIFF"), base::FormatError);
}

}  // namespace
}  // namespace engine
