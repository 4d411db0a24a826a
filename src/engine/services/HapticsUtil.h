#pragma once

#include "engine/core/Tween.h"

namespace engine {

enum class HapticType { Light, Medium, Heavy, Selection, Success, Warning, Error };

/// Kinds of vibration. Whether to vibrate at all is the caller's decision. Main thread; times are
/// real ones.
namespace HapticsUtil {

void PlayPreset(HapticType type);
/// Shakes the device after a while, as a tween that can be killed before.
TweenPtr Haptic(HapticType type = HapticType::Medium, float delay = 0,
                std::function<void()> callback = {});

using Shaping = std::function<float(float)>;  ///< 0 to 1, to 0 to 1

// A rumble that follows a value from 0 to 1. It may be told in each frame.
void BeginRumble(float frequency01 = 0.22f);
void UpdateRumble(float t, float minAmp = 0, float maxAmp = 1, const Shaping& shaping = {});
void EndRumble();
/// Lifts the rumble for a moment, unless the one before was less than `cooldown` ago.
void Bump(float amplitude01 = 1, float duration = 0.035f, float frequency01 = 0.25f,
          float cooldown = 0.12f);

/// Swells or fades, and holds its last strength for `holdDuration`, if that isn't negative.
/// `onStopped` is called once, however it ends.
std::shared_ptr<Sequence> HapticRumbleRamp(float startAmp = 0, float endAmp = 1,
                                           float rampDuration = 0.6f, float holdDuration = -1,
                                           Ease ease = Ease::InOutSine, float frequency01 = 0.2f,
                                           std::function<void()> onStopped = {});
/// Follows a value that it asks for, until it is killed. An `ArgumentError` without `proximity01`.
std::shared_ptr<Sequence> HapticRumbleWhile(std::function<float()> proximity01, float pollHz = 30,
                                            float frequency01 = 0.2f, Shaping shaping = {});
void StopHaptics();

}  // namespace HapticsUtil
}  // namespace engine
