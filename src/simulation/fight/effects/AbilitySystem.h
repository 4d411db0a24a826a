#pragma once

#include <optional>

#include "simulation/core/System.h"
#include "simulation/fight/effects/EffectData.h"
#include "simulation/model/Signals.h"

namespace simulation {

/// Runs the abilities of entities: each applies its effects to its owner, one after the other. A
/// frozen owner's stand still.
class AbilitySystem : public FilterSystem<AbilityComponent>,
                      public IOnComponentRemoved<AbilityComponent>,
                      public IOnStartAbility,
                      public IOnStopAbility {
public:
    void Update(Frame& f, EntityRef entity, AbilityComponent& abilities) override;
    void OnRemoved(Frame& f, EntityRef entity, AbilityComponent& abilities) override;
    /// What is due at once is applied within this call. An ability that runs already isn't started
    /// again.
    void StartAbility(Frame& f, AbilityComponent& abilities, EntityRef owner,
                      const AbilityData* data, const FPVector3& target, uint32_t& instanceID,
                      bool loop, bool skipFrameZero) override;
    void StopAbility(Frame& f, AbilityComponent& abilities, uint32_t instanceID) override;

    // The first one that hasn't finished; null if there is none. Starting another one moves it.
    static Ability* GetActiveAbility(const Frame& f, const AbilityComponent& abilities,
                                     uint32_t instanceID);
    static Ability* GetActiveAbility(const Frame& f, const AbilityComponent& abilities,
                                     AssetRef<AbilityData> data);
    /// Since its start, in frames; none once it has finished.
    static std::optional<FP> TryGetAbilityTime(const Frame& f, const AbilityComponent& abilities,
                                               uint32_t instanceID);
};

}  // namespace simulation
