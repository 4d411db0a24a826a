#pragma once

#include "simulation/core/Types.h"

namespace simulation {

/// Constants that apply to every fight.
namespace FightingConstants {
inline constexpr int32_t kMaxLightAttacks = 4;
inline constexpr int32_t kMaxMediumAttacks = 2;
inline constexpr int32_t kMaxLightAirAttacks = 4;
inline constexpr int32_t kMaxMediumAirAttacks = 1;
inline constexpr int32_t kNumMaxSpecials = 3;
inline constexpr int32_t kMaxComboProgression = 5;
inline constexpr int32_t kInputBufferTimeInFrames = 10;
inline constexpr FP MeleeBufferZone = FP::FromRaw(0x16668);  // 1.4
inline constexpr FP RunZone = 1.5_fp;
inline constexpr FP OffensiveTagInBufferZone = 2;
inline constexpr FP kZTranslation_RestingSpeed = 2;
inline constexpr FP kGravity = -31;
inline constexpr FP kFloatStartThreshold = FP::FromRaw(0xF0A4);  // 0.94
inline constexpr FP HackHitBoxYRange = 1;
inline constexpr FP HackFighterHeight = 2;
inline constexpr FP HackHitHeight = 1;
inline constexpr FP BlockKnockbackReduction = 0.75_fp;
/// A duration that lasts until it is ended explicitly.
inline constexpr FP kIndefinitely = FP::FromRaw(0x7FFFFFFF);
}  // namespace FightingConstants

/// The teams' positions and orientations at the start of a fight.
namespace FightingEntityConfig {
inline constexpr FPVector3 StartPosition[] = {{-1, 0, 0}, {1, 0, 0}};
inline constexpr FPQuaternion StartRotation[] = {{0, FP::FromRaw(0xB505), 0, FP::FromRaw(0xB505)},
                                                 {0, FP::FromRaw(-0xB505), 0, FP::FromRaw(0xB505)}};
constexpr int32_t TeamIDToStartingInfoIndex(int32_t teamID) { return teamID - 1; }
}  // namespace FightingEntityConfig

}  // namespace simulation
