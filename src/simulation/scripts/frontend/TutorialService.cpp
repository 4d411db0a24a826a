/*
 * Connects scripts to the client's tutorials and screens. A value node asks the query adapter
 * afresh for each output, and its GenerateListeners names the message type that announces a
 * possible change, so the two have to match. Front-end start-up and the lookup of a script's
 * tutorial ID are separate from that path.
 */
#include "simulation/scripts/frontend/TutorialService.h"

#include "simulation/model/FighterComponents.h"
#include "simulation/model/MatchComponents.h"
#include "simulation/model/Strings.h"

namespace simulation {

void FESystem::OnInit(Frame& f) {
    // The flag sits on the entity that holds WorldComponent, so that entity must exist before this
    // system is initialized.
    f.Add<FightStartedFlagComponent>(f.SingletonEntity<WorldComponent>());
}

TrovVariable IsInGameStateNode::GetOutput(ExecutionContext& ctx) const {
    return ctx.F.Service<TutorialService>().Query().IsInGameState(StateName);
}

void IsInGameStateNode::GenerateListeners(ExecutionContext& ctx,
                                          const ListenerGenerationData& data) const {
    // With another message type, a change of game state would not prompt a new evaluation.
    data.GenerateTutorialListener(ctx, *this, TutorialMessageType::GameStateChange);
}

TrovVariable IsTutorialCompleteNode::GetOutput(ExecutionContext& ctx) const {
    return ctx.F.Service<TutorialService>().Query().IsTutorialComplete(TutorialName);
}

void IsTutorialCompleteNode::GenerateListeners(ExecutionContext& ctx,
                                               const ListenerGenerationData& data) const {
    data.GenerateTutorialListener(ctx, *this, TutorialMessageType::TutorialStatus);
}

std::optional<std::string> TutorialScriptVariables::TryGetTutorialID(const Frame& f,
                                                                     EntityRef scriptEntity) {
    // The variable holds a reference to a SimString asset, not the text itself. A missing variable
    // and a missing asset both end in nullopt.
    const auto variable =
        Variables(f).TryGetVariable(f, scriptEntity, VariableConstants::TutorialID);
    const auto* text = variable ? f.FindAsset(AssetRef<SimString>(variable->GetAsset())) : nullptr;
    return text ? std::optional(text->Value) : std::nullopt;
}

}  // namespace simulation
