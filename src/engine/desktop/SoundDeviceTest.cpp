/*
 * Runs SoundDevice with SDL's disk driver, which writes the sound to a file that the tests read
 * back. A looping voice with a constant level makes the mixer's output easy to tell from silence.
 * The environment variables must be set before a device is opened, as SDL reads them at that time.
 */
#include "engine/desktop/SoundDevice.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>
#include <thread>
#include <vector>

#include "base/Clock.h"
#include "base/Files.h"
#include "base/TestFolder.h"
#include "base/testing/Waiting.h"
#include "engine/sound/AudioMixer.h"

namespace engine {
namespace {

// Repeats one second of samples that are all 0.5, so the output looks the same wherever playback
// has got to.
std::shared_ptr<AudioMixer::Voice> EndlessVoice() {
    const auto voice = std::make_shared<AudioMixer::Voice>();
    voice->Sound = std::make_shared<const SoundData>(
        SoundData{AudioMixer::Rate, 1, std::vector<float>(AudioMixer::Rate, 0.5f)});
    voice->Loop = true;
    return voice;
}

// The sound is written to a file instead of the loudspeakers.
TEST(SoundDevice, PlaysTheMixersOutputOrStaysClosedWithoutADriver) {
    const base::TestFolder folder;
    const auto file = folder / "heard";
    setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
    setenv("SDL_DISKAUDIODELAY", "0", 1);
    AudioMixer mixer;
    const auto voice = EndlessVoice();
    mixer.Add(voice);
    // The audio thread moves the position while it renders, so reading it takes the mixer's lock.
    const auto position = [&] {
        const auto lock = mixer.Lock();
        return voice->Position;
    };
    for (const auto& [driver, isThere] : {std::pair("disk", true), {"dummy", true}, {"?", false}}) {
        setenv("SDL_AUDIODRIVER", driver, 1);
        const double before = position();
        // Its destructor runs at the end of each round and shuts down SDL's audio, so the next
        // round starts with the new driver.
        const SoundDevice device(mixer);
        ASSERT_EQ(device.IsOpen(), isThere) << driver;
        while (isThere && position() == before) std::this_thread::yield();
    }
    unsetenv("SDL_AUDIODRIVER");
    const std::string heard = base::ReadFile(file);
    std::vector<float> samples(heard.size() / sizeof(float));
    std::memcpy(samples.data(), heard.data(), samples.size() * sizeof(float));
    // Until it has been started, the device writes silence.
    const auto first = std::ranges::find_if(samples, [](float sample) { return sample != 0; });
    ASSERT_NE(first, samples.end());
    EXPECT_EQ(*first, 0.5f);
}

TEST(SoundDevice, ReconnectsAfterTheConnectionWasLost) {
    const base::TestFolder folder;
    const auto file = folder / "heard";
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIODELAY", "1", 1);
    setenv("SDL_DISKAUDIOFILE", "/dev/full", 1);  // SDL disconnects the device if writing fails
    base::TestClock clock;
    AudioMixer mixer;
    mixer.Add(EndlessVoice());
    SoundDevice device(mixer);
    // The first device has already opened /dev/full. This name applies to the device that Update
    // opens in its place.
    setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
    const auto isHeard = [&] {
        const std::string heard = base::ReadFileIfThere(file).value_or("");
        return heard.find_first_not_of('\0') != heard.npos;
    };
    base::RunFramesUntil(isHeard, [&] {
        // Update tries at most once a second, so the test clock jumps by that much instead of
        // making the test wait.
        clock.Advance(std::chrono::seconds(1));
        device.Update();
    });
    unsetenv("SDL_AUDIODRIVER");
}

}  // namespace
}  // namespace engine
