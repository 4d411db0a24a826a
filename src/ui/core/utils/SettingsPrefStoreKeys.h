/*
 * Names the stored preferences for sound, haptics and battery saving, and reads them with defaults
 * and limits so that callers get a usable value.
 */
#pragma once

#include <algorithm>
#include <string_view>

#include "engine/device/Preferences.h"

/// The preferences in which the player's settings are stored.
namespace ui::SettingsPrefStoreKeys {

inline constexpr bool DEFAULT_IS_MUTED_VALUE = false;
inline constexpr float DEFAULT_VOLUME_LEVEL = 100;

// 1 means yes.
inline constexpr std::string_view VOLUME_IS_MUTED_INT = "settings_volume_is_muted",
                                  HAPTICS_ON_INT = "settings_haptics_on",
                                  BATTERY_SAVER_ON_INT = "settings_battery_saver_on";
// From 0 to 100.
inline constexpr std::string_view VOLUME_MUSIC_FLOAT = "settings_volume_music",
                                  VOLUME_SFX_FLOAT = "settings_volume_sound_effects";

// Every number other than 1 counts as no, so a stored 2 reads as false.
inline bool GetIsIntTrue(std::string_view key) { return engine::Preferences::GetInt(key) == 1; }
inline bool IsMuted() { return GetIsIntTrue(VOLUME_IS_MUTED_INT); }
inline float GetVolume(std::string_view key) {
    // The limits apply to whatever was stored: 130 reads as 100 and -5 as 0.
    return std::clamp(engine::Preferences::GetFloat(key, DEFAULT_VOLUME_LEVEL), 0.f, 100.f);
}

}  // namespace ui::SettingsPrefStoreKeys
