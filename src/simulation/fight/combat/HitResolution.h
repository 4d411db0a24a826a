#pragma once

#include <optional>
#include <vector>

#include "simulation/core/System.h"
#include "simulation/model/HitComponents.h"
#include "simulation/model/Signals.h"

namespace simulation {

/// Updates the hit boxes of all pending hits.
class HitBoxSystem : public System {
public:
    static constexpr FP SpecialsHitBoxHeight = 5;
    static constexpr FP SpecialsHitBoxHalfHeight = 2.5_fp;

    void Update(Frame& f) override;
    /// Returns the area that a hit from `source` covers now, or nothing if `source` is neither a
    /// fighter nor a projectile.
    static std::optional<FPBounds2> HitBoxOf(const Frame& f, EntityRef source, AttackType type,
                                             const HitData& hit);
    /// Returns the point where the box touches the defender's body, or nothing if it doesn't.
    static std::optional<FPVector2> HitBoxTest(const Frame& f, EntityRef defender,
                                               const FPBounds2& hitBox);
};

struct PotentialHitResult {
    simulation::HitResult HitResult;
    bool HitboxIntersects = false;
};

/// Determines the outcome of all hits pending in this tick, and applies it to both fighters.
class HitResolverSystem : public System {
public:
    void Update(Frame& f) override;

    /// The attacker must have an opponent.
    static PotentialHitResult GenerateHitResult(Frame& f, const HitEvent& hit);
    static void SetHitResultFlags(Frame& f, PotentialHitResult& potential);
    /// Returns the priority; lower numbers win. `surge` is true while the team performs a
    /// combination.
    static int32_t GetAttackTypePriority(AttackType type, bool surge);

    /// Applies one resolved hit.
    void ProcessHitResult(Frame& f, HitResult& result);
    static bool ShouldDoHitReact(Frame& f, const HitResult& result);
    /// Returns whether the hit staggers the defender: a punish or counter hit with a knockdown
    /// reaction does, and while the attacker has `prowess`, every hit that isn't blocked.
    static bool DoesStagger(Frame& f, const HitResult& result);
    static void OverrideHitData(HitData& hit, const OverrideHitPropertiesComponent& overrides);
    static void ResolveKnockback(Frame& f, const HitResult& result);

private:
    struct Trade {
        simulation::AttackType PartnerType{};
        EntityRef Source;
        EntityRef Defender;
        FPVector2 Midpoint;
    };

    static void React(Frame& f, HitResult& result);
    bool IsHitLowerPriority(const Frame& f, const HitResult& hit) const;
    /// Returns the index of the hit that trades with this one, or -1.
    int GetHitTradeIndex(const Frame& f, const HitResult& hit) const;
    static void UpdateFighterAttackPhase(Frame& f, const HitResult& result);

    // Scratch lists, kept as members to reuse their memory. `Update` clears them first.
    std::vector<PotentialHitResult> _potential;
    std::vector<HitResult> _results;
    std::vector<HitResult> _missedThrows;
};

/// Lifts attackers slightly when their air attacks connect.
class AirAttackSelfKnockupSystem : public System, public IOnHitResult {
public:
    void OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown& damage) override;
};

}  // namespace simulation
