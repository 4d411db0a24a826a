#pragma once

#include "simulation/core/System.h"
#include "simulation/fight/opponent/AIDifficultyBase.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/Signals.h"
#include "simulation/model/StatisticsComponents.h"

namespace simulation {

/// Controls the fighters that the computer plays.
class AISystem : public System, public IOnHitResult {
public:
    void Update(Frame& f) override;
    void OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown& damage) override;

    /// Lets the computer control the fighter. `difficulty` ranges from 0 to 1.
    static void InitializeAI(Frame& f, EntityRef fighter, FP difficulty);
    static void InitializeAIForTeam(Frame& f, EntityRef team, FP difficulty);
    static void CleanupAndRemoveAI(Frame& f, EntityRef fighter);
    static void CleanupAndRemoveAIForTeam(Frame& f, EntityRef team);

    /// Picks one of the currently possible actions at random, according to their weights. Returns
    /// null if there is none.
    const AIActionWeight* SelectActionFromWeights(Frame& f, EntityRef fighter,
                                                  const std::vector<AIActionWeight>& weights,
                                                  bool canAttack);

private:
    void UpdateFight(Frame& f);
    void UpdateKO(Frame& f);
    void SwitchState(Frame& f, EntityRef fighter, AIComponent& ai, AIState state);
    void ChooseCombo(Frame& f, EntityRef fighter, const ComboGeneratorTuning& tuning);
    /// Returns true if the fighter responded to one of its reactions.
    bool ProcessReactions(Frame& f, EntityRef fighter, AIComponent& ai, bool canAttack);
    void HandleNeutral(Frame& f, EntityRef fighter, AIComponent& ai);
    void HandleCombo(Frame& f, EntityRef fighter, AIComponent& ai);
    void HandleDefense(Frame& f, EntityRef fighter, AIComponent& ai, bool canAttack);

    struct Choice {
        const AIActionWeight* Action;
        FP Weight;
    };
    std::vector<Choice> _choices;  // a scratch list, kept to reuse its memory
};

/// Updates how threatened each computer-controlled team feels, from -1 to 1. The threat changes the
/// weights of the team's actions.
class AIThreatSystem : public FilterSystem<AIComponent, TeamMember, IsActiveComponent>,
                       public IOnHitResult {
public:
    void Update(Frame& f, EntityRef fighter, AIComponent& ai, TeamMember& member,
                IsActiveComponent& active) override;
    void OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown& damage) override;
};

}  // namespace simulation
