#pragma once

#include "simulation/model/HitResult.h"

/// What kind of blow a hit was.
namespace fight::HitResultExtensions {

using simulation::HitResult;

bool IsLightEnder(const HitResult& hit);
bool IsMediumEnder(const HitResult& hit);
bool IsHeavy(const HitResult& hit);
/// The last one of its string.
bool IsEnder(const HitResult& hit);
bool IsLauncher(const HitResult& hit);
bool HasTag(const HitResult& hit, simulation::AssetRef<simulation::Tag> tag);
bool IsAerialLauncher(const HitResult& hit);
bool IsSuccessfulHit(const HitResult& hit);

}  // namespace fight::HitResultExtensions
