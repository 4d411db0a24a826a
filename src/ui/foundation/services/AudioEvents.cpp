#include "ui/foundation/services/AudioEvents.h"

#include "ui/foundation/services/AudioManager.h"

namespace ui {

void PlayAudioEvent(std::string_view path) {
    AudioManager* const audio = AudioManager::Instance();
    if (audio && !path.empty()) audio->Play(std::string(path.substr(path.rfind('/') + 1)));
}

}  // namespace ui
