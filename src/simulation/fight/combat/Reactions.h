#pragma once

#include "simulation/core/System.h"
#include "simulation/model/Signals.h"

namespace simulation {

/// Something that a fighter may want to respond to, such as a coming attack.
class Reaction : public AssetObject {
public:
    std::string Name;
    FP Priority;
    OBJECT_FIELDS(Reaction, AssetObject, Name, Priority)
};

namespace ReactionConstants {
using Ref = AssetRef<Reaction>;
constexpr Ref Named(std::string_view name) {
    return Ref(AssetGuid::FromPath("Lattix/DB/AI/Reactions/", name));
}
inline constexpr Ref AttackIncoming = Named("AttackIncoming");
inline constexpr Ref BlockBreakIncoming = Named("BlockBreakIncoming");
inline constexpr Ref DashAttackIncoming = Named("DashAttackIncoming");
inline constexpr Ref FightStart = Named("FightStart");
inline constexpr Ref FinishedDefense = Named("FinishedDefense");
inline constexpr Ref ProjectileIncoming = Named("ProjectileIncoming");
inline constexpr Ref RecoveredFromCombo = Named("RecoveredFromCombo");
inline constexpr Ref ThrowEscapeWindowEntered = Named("ThrowEscapeWindowEntered");
}  // namespace ReactionConstants

/// Keeps each fighter's reactions, the lowest priority first, and posts those of the fight itself.
class ReactionsSystem : public System,
                        public IOnAttackStarted,
                        public IOnHitResult,
                        public IOnMoveComplete,
                        public IOnFightStart {
public:
    void Update(Frame& f) override;
    void OnAttackStarted(Frame& f, EntityRef source, AttackType type, int32_t index) override;
    void OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown& damage) override;
    void OnMoveComplete(Frame& f, EntityRef entity, const FPVector3& from, const FPVector3& to,
                        bool isTeleport) override;
    void OnFightStart(Frame& f) override;

    /// Returns the reaction's entity. It goes after `duration` seconds; 0 is never.
    static EntityRef AddReaction(Frame& f, EntityRef fighter, AssetRef<Reaction> reaction,
                                 FP duration);
    static void RemoveReaction(Frame& f, EntityRef reaction);
};

}  // namespace simulation
