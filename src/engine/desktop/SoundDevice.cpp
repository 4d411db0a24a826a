#include "engine/desktop/SoundDevice.h"

#include <SDL.h>

#include <utility>

#include "base/Clock.h"
#include "engine/device/Log.h"
#include "engine/sound/AudioMixer.h"

namespace engine {

SoundDevice::SoundDevice(AudioMixer& mixer) : _mixer(mixer) {
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) _device = Open();
    if (_device == 0) {
        Log::Warning(std::string("Failed to open a sound device: ") + SDL_GetError());
        return;
    }
    SDL_PauseAudioDevice(_device, 0);
}

std::uint32_t SoundDevice::Open() {
    SDL_AudioSpec wanted{};
    wanted.freq = AudioMixer::Rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = AudioMixer::Channels;
    wanted.samples = 512;  // a larger buffer would delay the sounds of blows
    wanted.userdata = &_mixer;
    wanted.callback = [](void* self, Uint8* bytes, int length) {
        static_cast<AudioMixer*>(self)->Render(
            {reinterpret_cast<float*>(bytes), static_cast<size_t>(length) / sizeof(float)});
    };
    return SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
}

void SoundDevice::Update() {
    if (_device == 0 || SDL_GetAudioDeviceStatus(_device) != SDL_AUDIO_STOPPED) return;
    const base::Ticks now = base::Clock::Uptime();
    if (now - _triedAt < std::chrono::seconds(1)) return;
    _triedAt = now;
    // Keep the disconnected device until there is a new one: SDL still calls its callback, so that
    // sounds end at their usual time.
    const std::uint32_t next = Open();
    if (next == 0) return;
    SDL_CloseAudioDevice(std::exchange(_device, next));
    SDL_PauseAudioDevice(_device, 0);
}

SoundDevice::~SoundDevice() {
    if (_device != 0) SDL_CloseAudioDevice(_device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

}  // namespace engine
