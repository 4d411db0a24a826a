/*
 * Gives access to the tuning of the computer opponent: the asset named by the simulation's
 * configuration, its handler for a reaction and the current value of its numbers. Loaded must run
 * before handlers are looked up, because it builds the index for them. AISystem::InitializeAI uses
 * ForEachVariable to write the variables that AITuningVar::Get reads later.
 */
#include "simulation/fight/opponent/AIDifficultyBase.h"

#include "base/Exception.h"
#include "simulation/model/SimulationConfig.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

FP AITuningVar::Get(Frame& f, EntityRef fighter) const {
    return Variables(f).GetFloat(f, fighter, Variable);
}

void AIDifficultyBase::Loaded(AssetDatabase&) {
    for (const AIReactionHandler& handler : Reactions) {
        // The index points into Reactions, so that vector must not be changed after loading.
        if (!_handlers.emplace(handler.Reaction.Id.Value, &handler).second) {
            throw base::InvalidOperationError("The computer opponent has two handlers for " +
                                              handler.Reaction.ToString());
        }
    }
}

const AIDifficultyBase* AIDifficultyBase::Get(const Frame& f) {
    return f.FindAsset(f.Context().SimulationConfig<SimulationConfig>().AIBaseTuning);
}

const AIReactionHandler* AIDifficultyBase::TryGetReactionHandler(
    AssetRef<Reaction> reaction) const {
    const auto found = _handlers.find(reaction.Id.Value);
    return found == _handlers.end() ? nullptr : found->second;
}

// An AITuningVar that is added to the asset must be visited here as well, or InitializeAI gives
// its variable no value for the difficulty.
void AIDifficultyBase::ForEachVariable(const std::function<void(const AITuningVar&)>& visit) const {
    const auto visitWeights = [&visit](const std::vector<AIActionWeight>& weights) {
        for (const AIActionWeight& each : weights) visit(each.Weight);
    };
    visitWeights(NeutralActions);
    for (const ComboGeneratorTuning* combo : {&ComboParameters, &OffenseParameters}) {
        visit(combo->NoFillerWeight);
        visit(combo->SomeFillerWeight);
        visit(combo->MaxFillerWeight);
        visitWeights(combo->EnderWeights);
    }
    for (const AIReactionHandler& handler : Reactions) visitWeights(handler.Responses);
    const AIMetaParameters& meta = MetaParameters;
    for (const AITuningVar* each :
         {&meta.ThreatDecayRate, &meta.ThreatScale, &meta.HitsToMaxThreat,
          &meta.BlockedHitThreatMultiplier, &meta.LossMod, &meta.GainMod}) {
        visit(*each);
    }
}

}  // namespace simulation
