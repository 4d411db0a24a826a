/*
 * Keeps the data of a fighter's current state in one fixed block of words, with a number that says
 * which record the block holds. Each record type has its own number, and 0 stands for none. Access
 * through As or a named accessor switches the block to the requested record, while TryAs only
 * looks. FighterStateContext adds what is common to all states, such as the owner and the start
 * position.
 */
#pragma once

#include <algorithm>
#include <cstring>

#include "simulation/model/HitResult.h"

namespace simulation {

struct FighterStateAttackContext {
    // Has to be unique and not 0. As and TryAs compare nothing but this number, so two records
    // sharing it would read each other's bytes.
    static constexpr int32_t kKind = 1;
    // Qualified because the member bears the name of its type.
    simulation::AttackType AttackType{};
    int32_t AttackIndex{};
    AttackPhase Phase{};
    int32_t StartFrame{};
    QBoolean FirstHitFinished;
    AssetRef<AnimString> AnimName;
    FIELDS(FighterStateAttackContext, AttackType, AttackIndex, Phase, StartFrame, FirstHitFinished,
           AnimName)
};

struct FighterStateHitReactContext {
    static constexpr int32_t kKind = 2;
    simulation::HitResult HitResult;  // the hit that caused the reaction
    QBoolean TransitioningToSelf;
    QBoolean DontTransitionToFall;
    QBoolean DeadIdle;
    AssetRef<AnimString> AnimName;
    FIELDS(FighterStateHitReactContext, HitResult, TransitioningToSelf, DontTransitionToFall,
           DeadIdle, AnimName)
};

struct FighterStateCinematicContext {
    static constexpr int32_t kKind = 3;
    AssetRef<AnimString> AbilityName;
    FIELDS(FighterStateCinematicContext, AbilityName)
};

struct FighterStateDashContext {
    static constexpr int32_t kKind = 4;
    FP DashXLocation;
    int32_t StartFrame{};
    FIELDS(FighterStateDashContext, DashXLocation, StartFrame)
};

struct FighterStateDodgeContext {
    static constexpr int32_t kKind = 5;
    int32_t StartFrame{};
    FIELDS(FighterStateDodgeContext, StartFrame)
};

struct FighterStateBlockContext {
    static constexpr int32_t kKind = 6;
    int32_t BlockStartFrame{};
    FIELDS(FighterStateBlockContext, BlockStartFrame)
};

struct FighterStateTagOutContext {
    static constexpr int32_t kKind = 7;
    int32_t TagOutFrame{};
    FIELDS(FighterStateTagOutContext, TagOutFrame)
};

struct FighterStateTagInContext {
    static constexpr int32_t kKind = 8;
    FP TagInXLocation;
    FIELDS(FighterStateTagInContext, TagInXLocation)
};

struct FighterStateCustomContext {
    static constexpr int32_t kKind = 9;
    AssetRef<AnimString> AnimName;
    FP AnimBlendTime;
    QBoolean EnableRootMotion;
    FIELDS(FighterStateCustomContext, AnimName, AnimBlendTime, EnableRootMotion)
};

struct FighterStateDeadIdleContext {
    static constexpr int32_t kKind = 10;
    FP TimeInState;  // seconds
    FIELDS(FighterStateDeadIdleContext, TimeInState)
};

/// Holds one of the records above, or none. Accessing it as a kind other than the current one
/// clears the contents first.
struct FighterStateContextUnion {
    int32_t Kind{};
    // Sized by the hit reaction record. If another record outgrows it, the assertion in As fails
    // to compile and this size has to follow.
    uint32_t Bytes[sizeof(FighterStateHitReactContext) / 4]{};
    FIELDS(FighterStateContextUnion, Kind, Bytes)

    template <class T>
    T& As() {
        // Records live here as raw words, with no constructor or destructor run on a switch, so
        // they have to be trivially copyable.
        static_assert(sizeof(T) <= sizeof(Bytes) && std::is_trivially_copyable_v<T>);
        if (Kind != T::kKind) {
            // Clears the whole block, so nothing of a longer record remains behind a shorter one.
            // Calling Dash() on an attack, kind 1, zeroes it and sets kind 4; a second Dash()
            // finds 4 and keeps what was written.
            std::fill(std::begin(Bytes), std::end(Bytes), 0u);
            Kind = T::kKind;
        }
        // Refers into the block itself, so it must not be used after access as another kind.
        return *reinterpret_cast<T*>(Bytes);
    }
    /// Returns null if the union holds another kind.
    template <class T>
    const T* TryAs() const {
        // Leaves kind and contents alone, which makes it the way to read when the kind is
        // uncertain.
        return Kind == T::kKind ? reinterpret_cast<const T*>(Bytes) : nullptr;
    }

    // These accessors can erase data even if the caller only wants to read: Attack() during a dash
    // discards the dash record.
    FighterStateAttackContext& Attack() { return As<FighterStateAttackContext>(); }
    FighterStateHitReactContext& HitReact() { return As<FighterStateHitReactContext>(); }
    FighterStateCinematicContext& Cinematic() { return As<FighterStateCinematicContext>(); }
    FighterStateDashContext& Dash() { return As<FighterStateDashContext>(); }
    FighterStateDodgeContext& Dodge() { return As<FighterStateDodgeContext>(); }
    FighterStateBlockContext& Block() { return As<FighterStateBlockContext>(); }
    FighterStateTagOutContext& TagOut() { return As<FighterStateTagOutContext>(); }
    FighterStateTagInContext& TagIn() { return As<FighterStateTagInContext>(); }
    FighterStateCustomContext& Custom() { return As<FighterStateCustomContext>(); }
    FighterStateDeadIdleContext& DeadIdle() { return As<FighterStateDeadIdleContext>(); }
};

/// The data of a fighter's current state. It is passed in when the state is entered.
struct FighterStateContext {
    EntityRef Owner;
    uint32_t AbilityInstanceID{};        // the ability started by the state, or 0
    uint32_t GlobalAbilityInstanceID{};  // an additional ability started by the state, or 0
    FPVector3 StartPosition;
    FighterStateContextUnion Context;
    FIELDS(FighterStateContext, Owner, AbilityInstanceID, GlobalAbilityInstanceID, StartPosition,
           Context)
};

}  // namespace simulation
