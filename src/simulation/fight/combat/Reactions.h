#pragma once

#include "simulation/core/System.h"
#include "simulation/model/Signals.h"

namespace simulation {

/// An event that a fighter may want to respond to, such as an incoming attack.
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

/// Maintains each fighter's list of reactions, lowest priority first, and adds the ones that the
/// fight itself causes.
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

    /// Returns the reaction's entity, which is removed after `duration` seconds. If `duration` is
    /// 0, it stays until it is removed explicitly.
    static EntityRef AddReaction(Frame& f, EntityRef fighter, AssetRef<Reaction> reaction,
                                 FP duration);
    static void RemoveReaction(Frame& f, EntityRef reaction);
};

}  // namespace simulation
