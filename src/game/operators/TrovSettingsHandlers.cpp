/*
 * Handles the messages with which the settings change the sound. Volume and mute changes take the
 * same path: the new value is stored and saved first, and then ApplyVolumeToAudio sets both
 * channels from what Keys reports. A mute change is also announced with a TrovSettingMessage.
 */
#include "engine/audio/AudioGlobal.h"
#include "engine/device/Log.h"
#include "engine/device/Preferences.h"
#include "game/operators/HandlerFamilies.h"
#include "game/operators/Operator.h"
#include "ui/core/messages/SettingsMessages.h"
#include "ui/core/utils/SettingsPrefStoreKeys.h"

namespace game {

using SettingsType = ui::TrovSettingMessage::SettingsType;
namespace Keys = ui::SettingsPrefStoreKeys;
namespace Preferences = engine::Preferences;

namespace {

void ApplyVolumeToAudio() {
    auto* const audio = engine::AudioGlobal::Instance();
    if (!audio) return;
    const auto volume = [](std::string_view key) {
        // Muting yields 0 here and leaves the stored volumes alone, so they apply again after
        // unmuting.
        return Keys::IsMuted() ? 0 : Keys::GetVolume(key);
    };
    audio->SetMusicVolume(volume(Keys::VOLUME_MUSIC_FLOAT));
    audio->SetSFXVolume(volume(Keys::VOLUME_SFX_FLOAT));
}

void AdjustVolume(const std::string& key, float value) {
    // Only these two keys get through, so a message can't overwrite an unrelated preference.
    if (key != Keys::VOLUME_MUSIC_FLOAT && key != Keys::VOLUME_SFX_FLOAT) {
        return engine::Log::Warning("Couldn't adjust volume '" + key + "'");
    }
    Preferences::SetFloat(key, value);
    Preferences::Save();
    ApplyVolumeToAudio();
}

void ToggleMute(bool mute) {
    Preferences::SetInt(Keys::VOLUME_IS_MUTED_INT, mute ? 1 : 0);
    Preferences::Save();
    ApplyVolumeToAudio();
    ui::GameUIManager::SendUIMessage(
        ui::TrovSettingMessage(mute ? SettingsType::SoundWasMuted : SettingsType::SoundWasUnmuted));
}

void HandleVolume(const ui::TrovVolumeMessage& message) {
    // A complete volume change wins over a mute flag in the same message. A key without a value
    // falls through to the flag.
    if (!message.PrefStoreValueKey.empty() && message.NewFloatValue) {
        AdjustVolume(message.PrefStoreValueKey, *message.NewFloatValue);
    } else if (message.MuteAllSound) {
        ToggleMute(*message.MuteAllSound);
    }
}

/// Those that only tell what has been done.
void OnSettingsMessage(const ui::TrovSettingMessage&) {}

}  // namespace

void TrovSettingsHandlers(Operator& registry) {
    registry.On<ui::TrovVolumeMessage>(HandleVolume);
    registry.On<ui::TrovSettingMessage>(OnSettingsMessage);
}

}  // namespace game
