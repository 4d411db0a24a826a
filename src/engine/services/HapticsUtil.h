#pragma once

#include "engine/core/Tween.h"

namespace engine {

enum class HapticType { Light, Medium, Heavy, Selection, Success, Warning, Error };

/// Plays different kinds of vibrations, unless `Haptics` are disabled. Times are in real seconds,
/// independent of the time scale. Main thread only.
namespace HapticsUtil {

void PlayPreset(HapticType type);
/// Vibrates after a delay. The returned tween can be killed to prevent that.
TweenPtr Haptic(HapticType type = HapticType::Medium, float delay = 0,
                std::function<void()> callback = {});

using Shaping = std::function<float(float)>;  ///< maps values from 0 to 1 to the same range

// A rumble whose strength follows a value from 0 to 1. `UpdateRumble` may be called in each frame.
void BeginRumble(float frequency01 = 0.22f);
void UpdateRumble(float t, float minAmp = 0, float maxAmp = 1, const Shaping& shaping = {});
void EndRumble();
/// Strengthens the rumble for a moment, unless the last bump was less than `cooldown` seconds ago.
void Bump(float amplitude01 = 1, float duration = 0.035f, float frequency01 = 0.25f,
          float cooldown = 0.12f);

/// Raises or lowers the strength gradually, then holds it for `holdDuration` seconds if that isn't
/// negative. `onStopped` is called exactly once, however the vibration ends.
std::shared_ptr<Sequence> HapticRumbleRamp(float startAmp = 0, float endAmp = 1,
                                           float rampDuration = 0.6f, float holdDuration = -1,
                                           Ease ease = Ease::InOutSine, float frequency01 = 0.2f,
                                           std::function<void()> onStopped = {});
/// Vibrates with the strength that `proximity01` returns, until the sequence is killed. Throws
/// `ArgumentError` if `proximity01` is empty.
std::shared_ptr<Sequence> HapticRumbleWhile(std::function<float()> proximity01, float pollHz = 30,
                                            float frequency01 = 0.2f, Shaping shaping = {});
void StopHaptics();

}  // namespace HapticsUtil
}  // namespace engine
