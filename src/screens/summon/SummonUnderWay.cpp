/*
 * Ties an audio snapshot to the object's lifetime and records in two flags whether toasts are held
 * and music is playing, so that repeated calls have no effect and the destructor undoes only what
 * was started.
 */
#include "screens/summon/SummonUnderWay.h"

#include <utility>

#include "engine/audio/AudioEngine.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/store/GameUIManager.h"

namespace ui {

namespace {
constexpr const char *Music = "event:/Sfx/_Gacha/Gacha_Music_Pull",
                     *Snapshot = "snapshot:/GachaSummonActive";
}

SummonUnderWay::SummonUnderWay() { engine::AudioEngine::PlayAudioEvent(Snapshot); }

SummonUnderWay::~SummonUnderWay() {
    HoldToasts(false);
    if (_playsMusic) engine::AudioEngine::StopAudioEvent(Music);
    engine::AudioEngine::StopAudioEvent(Snapshot);
}

void SummonUnderWay::HoldToasts(bool hold) {
    // Only a change sends a message, so the destructor sends none unless toasts are still held.
    if (std::exchange(_holdsToasts, hold) == hold) return;
    GameUIManager::SendUIMessage(TrovToastSilenceMessage(hold));
}

void SummonUnderWay::PlayMusic() {
    if (!std::exchange(_playsMusic, true)) engine::AudioEngine::PlayAudioEvent(Music);
}

}  // namespace ui
