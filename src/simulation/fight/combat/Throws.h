#pragma once

#include "simulation/core/System.h"
#include "simulation/model/HitComponents.h"

namespace simulation {

/// Pushes two fighters apart after one of them has escaped the other's throw.
class ThrowEscapeSystem : public System {
public:
    void Update(Frame& f) override;
};

namespace HitResults {
bool IsGrabHit(const HitResult& result);
/// Returns the grabbed pose that the hit continues, or null if the hit isn't part of a grab in
/// progress.
AssetRef<AnimString> GetContinuedGrab(const Frame& f, const HitResult& result, EntityRef defender);
inline bool ShouldContinueGrab(const Frame& f, const HitResult& result, EntityRef defender) {
    return static_cast<bool>(GetContinuedGrab(f, result, defender));
}
}  // namespace HitResults

}  // namespace simulation
