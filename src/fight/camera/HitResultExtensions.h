#pragma once

#include "simulation/model/HitResult.h"

/// Classifies hits by the attack that caused them.
namespace fight::HitResultExtensions {

using simulation::HitResult;

bool IsLightEnder(const HitResult& hit);
bool IsMediumEnder(const HitResult& hit);
bool IsHeavy(const HitResult& hit);
/// Returns whether the attack ends a combo string.
bool IsEnder(const HitResult& hit);
bool IsLauncher(const HitResult& hit);
bool HasTag(const HitResult& hit, simulation::AssetRef<simulation::Tag> tag);
bool IsAerialLauncher(const HitResult& hit);
bool IsSuccessfulHit(const HitResult& hit);

}  // namespace fight::HitResultExtensions
