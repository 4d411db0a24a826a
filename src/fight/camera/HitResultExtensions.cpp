/*
 * Answers yes-or-no questions about a hit from its attack type, index, tags and flags. The
 * functions keep no state, and the broader ones are built from the narrower ones.
 */
#include "fight/camera/HitResultExtensions.h"

#include <algorithm>

#include "simulation/variables/TagConstants.h"

namespace fight::HitResultExtensions {

using simulation::AttackType, simulation::HitResultFlags;

bool IsLightEnder(const HitResult& hit) {
    return (hit.AttackType == AttackType::Light || hit.AttackType == AttackType::AirLight) &&
           hit.AttackIndex == 3;
}

// On the ground the index decides, while an air medium attack is an ender at any index.
bool IsMediumEnder(const HitResult& hit) {
    return (hit.AttackType == AttackType::Medium && hit.AttackIndex == 1) ||
           hit.AttackType == AttackType::AirMedium;
}

bool IsHeavy(const HitResult& hit) {
    return hit.AttackType == AttackType::Throw || IsLauncher(hit);
}

bool IsEnder(const HitResult& hit) {
    return IsLightEnder(hit) || IsMediumEnder(hit) || IsHeavy(hit);
}

bool IsLauncher(const HitResult& hit) { return hit.AttackType == AttackType::Launcher; }

bool HasTag(const HitResult& hit, simulation::AssetRef<simulation::Tag> tag) {
    // Only the first `DamageTagCount` entries are in use. With a count of 0 the range is empty and
    // the result false.
    const auto end = hit.DamageTags.begin() + hit.DamageTagCount;
    return std::find(hit.DamageTags.begin(), end, tag) != end;
}

bool IsAerialLauncher(const HitResult& hit) {
    return HasTag(hit, simulation::TagConstants::Tag_Hit_IsAerialLauncher);
}

bool IsSuccessfulHit(const HitResult& hit) {
    return hit.Has(HitResultFlags::Hit) && !hit.Has(HitResultFlags::Blocked);
}

}  // namespace fight::HitResultExtensions
