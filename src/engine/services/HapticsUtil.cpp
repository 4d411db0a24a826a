/*
 * Builds vibration patterns from short pulses, which all go to `Haptics::Current()`. Presets play
 * one or two pulses. The continuous rumble is driven by repeated calls of `UpdateRumble` between
 * `BeginRumble` and `EndRumble`; it shares the state in `rumble` with `Bump`, which raises its
 * strength for a while. The two sequence functions instead carry their state in their callbacks
 * and stop the vibration when they are killed.
 */
#include "engine/services/HapticsUtil.h"

#include <algorithm>
#include <cmath>

#include "base/Exception.h"
#include "engine/core/World.h"
#include "engine/services/Haptics.h"

namespace engine::HapticsUtil {
namespace {

constexpr float PulseSeconds = 0.05f;

struct Pulse {
    float Amplitude, Frequency, Seconds;

    void Play() const { Haptics::Current().PlayConstant(Amplitude, Frequency, Seconds); }
};

/// Indexed by `HapticType`. `Delay` is 0 if there is no second pulse.
constexpr struct {
    Pulse First;
    float Delay = 0;
    Pulse Second{};
} Presets[] = {
    {{0.25f, 0.15f, 0.035f}},
    {{0.55f, 0.2f, 0.055f}},
    {{0.9f, 0.25f, 0.08f}},
    {{0.35f, 0.18f, 0.03f}},
    {{0.5f, 0.22f, 0.035f}, 0.04f, {0.8f, 0.28f, 0.05f}},
    {{0.8f, 0.2f, 0.06f}, 0.08f, {0.8f, 0.2f, 0.06f}},
    {{0.95f, 0.2f, 0.08f}, 0.1f, {0.9f, 0.2f, 0.08f}},
};

// Times are in unscaled seconds, and -1 stands for "not yet", which lets the next pulse pass the
// corresponding filter.
struct {
    bool IsActive = false;
    float LastAmp = -1;  // below 0 if nothing has been sent yet
    double LastSent = -1;
    float Frequency = 0.22f;
    double BumpUntil = -1;
    float BumpAmp = 0, BumpFrequency = 0;
    double LastBump = -1;
} rumble;

}  // namespace

void PlayPreset(HapticType type) {
    const auto& preset = Presets[static_cast<int>(type)];
    preset.First.Play();
    // Capturing a reference is fine here because the table lives as long as the program. The
    // second pulse looks up `Haptics::Current()` only when it is due.
    if (preset.Delay > 0) DelayedCall(preset.Delay, [&preset] { preset.Second.Play(); });
}

TweenPtr Haptic(HapticType type, float delay, std::function<void()> callback) {
    // The tween changes nothing; it only carries the callbacks. `callback` therefore follows the
    // 0.01 s of the tween, not the end of the preset.
    TweenPtr tween = TweenTo<float>([] { return 0.f; }, [](float) {}, 1, 0.01f);
    tween->Delay = delay;
    tween->OnStart = [type] { PlayPreset(type); };
    tween->OnComplete = std::move(callback);
    return tween;
}

void BeginRumble(float frequency01) {
    rumble.Frequency = Clamp01(frequency01);
    // Only a new start forgets the last amplitude. While the rumble is active, a call merely
    // changes the frequency.
    if (!std::exchange(rumble.IsActive, true)) rumble.LastAmp = -1;
}

// Meant to be called repeatedly with the current intensity. Most of the work is deciding whether a
// new pulse is worth sending; a call that is filtered out leaves the state unchanged.
void UpdateRumble(float t, float minAmp, float maxAmp, const Shaping& shaping) {
    constexpr float DeadZone = 0.05f, SmallestChange = 0.02f;
    constexpr double ShortestInterval = 1 / 45.;
    if (!rumble.IsActive) BeginRumble(rumble.Frequency);
    float x = std::isnan(t) ? 0 : Clamp01(t);
    if (shaping) x = Clamp01(shaping(x));
    const double now = Time().unscaledTime;
    const bool isBumping = now < rumble.BumpUntil;
    // The rest of the range is stretched after the dead zone: x = 0.525 gives (0.525 - 0.05) /
    // 0.95 = 0.5, so amplitudes from 0.2 to 0.8 yield 0.5. Up to 0.05, the result is `minAmp`.
    float amp = Lerp(Clamp01(minAmp), Clamp01(maxAmp), Clamp01((x - DeadZone) / (1 - DeadZone)));
    // A bump can only strengthen the rumble, never weaken it.
    if (isBumping) amp = std::max(amp, rumble.BumpAmp);
    // At 60 frames per second, a frame takes about 17 ms and the interval is about 22 ms, so at
    // most every second frame sends a pulse.
    if (rumble.LastSent >= 0 && now - rumble.LastSent < ShortestInterval) return;
    // Compared with the last amplitude sent, not the last one computed, so a slow drift adds up
    // until it is sent.
    if (rumble.LastAmp >= 0 && std::abs(amp - rumble.LastAmp) < SmallestChange) return;
    rumble.LastAmp = amp;
    rumble.LastSent = now;
    const bool isBumps = isBumping && rumble.BumpFrequency > 0;
    Pulse{amp, isBumps ? rumble.BumpFrequency : rumble.Frequency, PulseSeconds}.Play();
}

void EndRumble() {
    // Without an active rumble, this must not stop a vibration that something else has started.
    if (!std::exchange(rumble.IsActive, false)) return;
    rumble.LastAmp = -1;
    StopHaptics();
}

void Bump(float amplitude01, float duration, float frequency01, float cooldown) {
    constexpr float Shortest = 0.01f;
    const double now = Time().unscaledTime;
    if (rumble.LastBump >= 0 && now - rumble.LastBump < cooldown) return;
    rumble.LastBump = now;
    // Lets the next `UpdateRumble` pass the interval check, however recent the last pulse was.
    rumble.LastSent = -1;
    rumble.BumpUntil = now + std::max(duration, Shortest);
    rumble.BumpAmp = Clamp01(amplitude01);
    rumble.BumpFrequency = Clamp01(frequency01);
    // A bump also activates the rumble, so `EndRumble` has an effect afterwards even if
    // `BeginRumble` was never called.
    if (!rumble.IsActive) BeginRumble(rumble.BumpFrequency);
    Pulse{rumble.BumpAmp, rumble.BumpFrequency > 0 ? rumble.BumpFrequency : rumble.Frequency,
          PulseSeconds}
        .Play();
}

std::shared_ptr<Sequence> HapticRumbleRamp(float startAmp, float endAmp, float rampDuration,
                                           float holdDuration, Ease ease, float frequency01,
                                           std::function<void()> onStopped) {
    // Shared, because the getter and setter of the tween outlive this function and must see the
    // same value.
    const auto amplitude = std::make_shared<float>(Clamp01(startAmp));
    const float frequency = Clamp01(frequency01);
    auto ramp = TweenTo<float>([amplitude] { return *amplitude; },
                               [amplitude, frequency](float value) {
                                   *amplitude = value;
                                   Pulse{Clamp01(value), frequency, PulseSeconds}.Play();
                               },
                               Clamp01(endAmp), std::max(rampDuration, 0.f));
    ramp->Ease = ease;
    auto sequence = TweenSequence();
    sequence->Append(std::move(ramp));
    if (holdDuration >= 0) sequence->AppendInterval(holdDuration);
    // `OnKill` also follows `OnComplete`, so make sure that this runs only once.
    sequence->OnKill = sequence->OnComplete =
        [stop = std::make_shared<std::function<void()>>([onStopped = std::move(onStopped)] {
             StopHaptics();
             if (onStopped) onStopped();
         })] {
            // Both callbacks are copies that share one `stop`. It is emptied before the call, so
            // it doesn't run again even if `onStopped` kills the sequence.
            if (const auto once = std::exchange(*stop, nullptr)) once();
        };
    return sequence;
}

std::shared_ptr<Sequence> HapticRumbleWhile(std::function<float()> proximity01, float pollHz,
                                            float frequency01, Shaping shaping) {
    if (!proximity01) throw base::ArgumentError("proximity01");
    // Smooth at both ends: 0.25 becomes 0.0625 × 2.5 ≈ 0.16, while 0, 0.5 and 1 stay the same.
    if (!shaping) shaping = [](float p) { return p * p * (3 - 2 * p); };
    auto sequence = TweenSequence();
    sequence->AppendCallback([=, frequency = Clamp01(frequency01)] {
        Pulse{Clamp01(shaping(Clamp01(proximity01()))), frequency, PulseSeconds}.Play();
    });
    // 20 Hz gives 0.05 s. Rates of 4 Hz or less, including zero and negative ones, end up at 0.25
    // s, and those above 100 Hz at 0.01 s.
    sequence->AppendInterval(std::clamp(1 / std::max(pollHz, 1.f), 0.01f, 0.25f));
    sequence->Loops = -1;
    sequence->IgnoreTimeScale = true;
    sequence->OnKill = [] { StopHaptics(); };
    return sequence;
}

void StopHaptics() { Haptics::Current().Stop(); }

}  // namespace engine::HapticsUtil
