#include "ui/foundation/services/AudioEvents.h"

#include "engine/audio/AudioEngine.h"

namespace ui {

void PlayAudioEvent(std::string_view path) {
    if (!path.empty()) engine::AudioEngine::PlayAudioEvent(path);
}

}  // namespace ui
