#include "engine/desktop/SoundDevice.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>
#include <thread>
#include <vector>

#include "base/Files.h"
#include "base/TestFolder.h"
#include "engine/sound/AudioMixer.h"

namespace engine {
namespace {

// The sound is written to a file instead of the loudspeakers.
TEST(SoundDevice, PlaysTheMixersOutputOrStaysClosedWithoutADriver) {
    const base::TestFolder folder;
    const auto file = folder / "heard";
    setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
    setenv("SDL_DISKAUDIODELAY", "0", 1);
    AudioMixer mixer;
    const auto voice = std::make_shared<AudioMixer::Voice>();
    voice->Sound = std::make_shared<const SoundData>(
        SoundData{AudioMixer::Rate, 1, std::vector<float>(AudioMixer::Rate, 0.5f)});
    voice->Loop = true;
    mixer.Add(voice);
    const auto position = [&] {
        const auto lock = mixer.Lock();
        return voice->Position;
    };
    for (const auto& [driver, isThere] : {std::pair("disk", true), {"dummy", true}, {"?", false}}) {
        setenv("SDL_AUDIODRIVER", driver, 1);
        const double before = position();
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

}  // namespace
}  // namespace engine
