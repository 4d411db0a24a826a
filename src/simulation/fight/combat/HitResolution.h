#pragma once

#include <optional>
#include <vector>

#include "simulation/core/System.h"
#include "simulation/model/HitComponents.h"
#include "simulation/model/Signals.h"

namespace simulation {

/// Places the hit boxes of all pending hits.
class HitBoxSystem : public System {
public:
    static constexpr FP SpecialsHitBoxHeight = 5;
    static constexpr FP SpecialsHitBoxHalfHeight = 2.5_fp;

    void Update(Frame& f) override;
    /// Where a hit from `source` reaches now; none if it comes from nothing that hits.
    static std::optional<FPBounds2> HitBoxOf(const Frame& f, EntityRef source, AttackType type,
                                             const HitData& hit);
    /// Where the box touches the defender's body; none if it doesn't.
    static std::optional<FPVector2> HitBoxTest(const Frame& f, EntityRef defender,
                                               const FPBounds2& hitBox);
};

struct PotentialHitResult {
    simulation::HitResult HitResult;
    bool HitboxIntersects = false;
};

/// Decides what becomes of the tick's pending hits, and carries it out on both fighters.
class HitResolverSystem : public System {
public:
    void Update(Frame& f) override;

    /// The attacker must have an opponent.
    static PotentialHitResult GenerateHitResult(Frame& f, const HitEvent& hit);
    static void SetHitResultFlags(Frame& f, PotentialHitResult& potential);
    /// The lower number wins. `surge`: the team performs a combination.
    static int32_t GetAttackTypePriority(AttackType type, bool surge);

    /// Applies one resolved hit.
    void ProcessHitResult(Frame& f, HitResult& result);
    static bool ShouldDoHitReact(Frame& f, const HitResult& result);
    /// A hit that throws to the ground staggers whom it catches attacking. Every hit does while its
    /// attacker has `prowess`.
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
    /// -1 if nobody trades hits with this one.
    int GetHitTradeIndex(const Frame& f, const HitResult& hit) const;
    static void UpdateFighterAttackPhase(Frame& f, const HitResult& result);

    // Scratch lists, kept for their memory; `Update` begins by emptying them.
    std::vector<PotentialHitResult> _potential;
    std::vector<HitResult> _results;
    std::vector<HitResult> _missedThrows;
};

/// Gives a hop to attackers whose attacks in the air connect.
class AirAttackSelfKnockupSystem : public System, public IOnHitResult {
public:
    void OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown& damage) override;
};

}  // namespace simulation
