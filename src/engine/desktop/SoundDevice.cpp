#include "engine/desktop/SoundDevice.h"

#include <SDL.h>

#include "engine/device/Log.h"
#include "engine/sound/AudioMixer.h"

namespace engine {

SoundDevice::SoundDevice(AudioMixer& mixer) {
    SDL_AudioSpec wanted{};
    wanted.freq = AudioMixer::Rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = AudioMixer::Channels;
    wanted.samples = 512;  // a larger buffer would delay the sounds of blows
    wanted.userdata = &mixer;
    wanted.callback = [](void* self, Uint8* bytes, int length) {
        static_cast<AudioMixer*>(self)->Render(
            {reinterpret_cast<float*>(bytes), static_cast<size_t>(length) / sizeof(float)});
    };
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
        _device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    }
    if (_device == 0) {
        Log::Warning(std::string("Failed to open a sound device: ") + SDL_GetError());
        return;
    }
    SDL_PauseAudioDevice(_device, 0);
}

SoundDevice::~SoundDevice() {
    if (_device != 0) SDL_CloseAudioDevice(_device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

}  // namespace engine
