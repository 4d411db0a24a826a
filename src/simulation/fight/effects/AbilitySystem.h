#pragma once

#include <optional>

#include "simulation/core/System.h"
#include "simulation/fight/effects/EffectData.h"
#include "simulation/model/Signals.h"

namespace simulation {

/// Advances the abilities of entities and applies each ability's effects to its owner as they
/// become due. The abilities of frozen entities are paused.
class AbilitySystem : public FilterSystem<AbilityComponent>,
                      public IOnComponentRemoved<AbilityComponent>,
                      public IOnStartAbility,
                      public IOnStopAbility {
public:
    void Update(Frame& f, EntityRef entity, AbilityComponent& abilities) override;
    void OnRemoved(Frame& f, EntityRef entity, AbilityComponent& abilities) override;
    /// Starts an ability and sets `instanceID` to its ID. Effects that are due immediately are
    /// applied before this call returns. If the ability is already running, it isn't restarted and
    /// `instanceID` is set to 0.
    void StartAbility(Frame& f, AbilityComponent& abilities, EntityRef owner,
                      const AbilityData* data, const FPVector3& target, uint32_t& instanceID,
                      bool loop, bool skipFrameZero) override;
    void StopAbility(Frame& f, AbilityComponent& abilities, uint32_t instanceID) override;

    // Returns the first match that hasn't finished, or null. Starting another ability invalidates
    // the pointer.
    static Ability* GetActiveAbility(const Frame& f, const AbilityComponent& abilities,
                                     uint32_t instanceID);
    static Ability* GetActiveAbility(const Frame& f, const AbilityComponent& abilities,
                                     AssetRef<AbilityData> data);
    /// Returns the time since the ability started, in frames, or nothing if it has finished.
    static std::optional<FP> TryGetAbilityTime(const Frame& f, const AbilityComponent& abilities,
                                               uint32_t instanceID);
};

}  // namespace simulation
