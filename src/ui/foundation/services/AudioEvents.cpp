/*
 * Starts sound events unless a Silence exists, and adds the click sound to callbacks.
 */
#include "ui/foundation/services/AudioEvents.h"

#include "engine/audio/AudioEngine.h"

namespace ui {

namespace {
// A count, not a flag, so that with nested instances the silence lasts until the last is gone.
int silences = 0;
}

Silence::Silence() { ++silences; }
Silence::~Silence() { --silences; }

void PlayAudioEvent(std::string_view path) {
    if (!path.empty() && silences == 0) engine::AudioEngine::PlayAudioEvent(path);
}

std::function<void()> WithClickSound(std::function<void()> clicked) {
    return [clicked = std::move(clicked)] {
        PlayAudioEvent(AudioEvents::Click);
        if (clicked) clicked();
    };
}

}  // namespace ui
