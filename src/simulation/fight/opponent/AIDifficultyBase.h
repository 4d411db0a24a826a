#pragma once

#include <functional>
#include <unordered_map>
#include <vector>

#include "simulation/core/Frame.h"
#include "simulation/model/AssetClasses.h"
#include "simulation/model/Enums.h"

namespace simulation {

class Reaction;

enum class AIRangeCondition : int32_t { Any, InRange, OutOfRange };
ENUM_NAMES(AIRangeCondition, Any, InRange, OutOfRange)

/// A number that depends on the difficulty. Each fighter keeps its own value in a variable, so that
/// scripts can change it.
struct AITuningVar {
    base::FPAnimationCurve ValueByDifficulty;
    FP Scale;
    AssetRef<VariableDef> Variable;
    FIELDS(AITuningVar, ValueByDifficulty, Scale, Variable)

    FP Get(Frame& f, EntityRef fighter) const;
};

struct AIActionConditions {
    AIRangeCondition RangeCondition{};
    AssetRef<VariableDef> TrueRequirement;
    AssetRef<VariableDef> FalseRequirement;
    FIELDS(AIActionConditions, RangeCondition, TrueRequirement, FalseRequirement)
};

struct AIActionWeight {
    AIAction Action{};
    AITuningVar Weight;
    FP ThreatEffect;
    AIActionConditions Conditions;
    FIELDS(AIActionWeight, Action, Weight, ThreatEffect, Conditions)
};

struct AIMetaParameters {
    AITuningVar ThreatScale;
    AITuningVar ThreatDecayRate;  // per second
    AITuningVar HitsToMaxThreat;
    AITuningVar BlockedHitThreatMultiplier;
    AITuningVar GainMod;
    AITuningVar LossMod;
    FIELDS(AIMetaParameters, ThreatScale, ThreatDecayRate, HitsToMaxThreat,
           BlockedHitThreatMultiplier, GainMod, LossMod)
};

/// The weights for the length of a combo and for the attack that ends it.
struct ComboGeneratorTuning {
    AITuningVar NoFillerWeight;
    AITuningVar SomeFillerWeight;
    AITuningVar MaxFillerWeight;
    std::vector<AIActionWeight> EnderWeights;
    FIELDS(ComboGeneratorTuning, NoFillerWeight, SomeFillerWeight, MaxFillerWeight, EnderWeights)
};

struct AIReactionDelay {
    base::FPAnimationCurve MinFramesByDifficulty;
    base::FPAnimationCurve MaxFramesByDifficulty;
    FIELDS(AIReactionDelay, MinFramesByDifficulty, MaxFramesByDifficulty)
};

struct AIReactionHandler {
    AssetRef<simulation::Reaction> Reaction;
    FP DisableBelowDifficulty;
    AIReactionDelay Delay;
    std::vector<AIActionWeight> Responses;
    FIELDS(AIReactionHandler, Reaction, DisableBelowDifficulty, Delay, Responses)
};

/// Defines how the computer opponent plays, for difficulties from 0 to 1.
class AIDifficultyBase : public AssetObject {
public:
    std::vector<AIActionWeight> NeutralActions;
    AIMetaParameters MetaParameters;
    ComboGeneratorTuning ComboParameters;
    ComboGeneratorTuning OffenseParameters;
    std::vector<AIReactionHandler> Reactions;
    OBJECT_FIELDS(AIDifficultyBase, AssetObject, NeutralActions, MetaParameters, ComboParameters,
                  OffenseParameters, Reactions)

    /// Throws if two handlers are for the same reaction.
    void Loaded(AssetDatabase& assets) override;

    /// Returns null if the simulation has none.
    static const AIDifficultyBase* Get(const Frame& f);
    /// Returns null if the reaction is ignored.
    const AIReactionHandler* TryGetReactionHandler(AssetRef<Reaction> reaction) const;
    void ForEachVariable(const std::function<void(const AITuningVar&)>& visit) const;

private:
    std::unordered_map<int64_t, const AIReactionHandler*> _handlers;
};

}  // namespace simulation
