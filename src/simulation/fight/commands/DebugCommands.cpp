/*
 * Carries out debug commands on a team: setting its energy, toggling its AI and killing its main
 * fighter. Each command checks its entity first and does nothing if the check fails.
 */
#include "simulation/fight/commands/DebugCommands.h"

#include "simulation/fight/combat/Health.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/fight/opponent/AISystem.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

void CommandDebugSetEnergy::Execute(Frame& f) const {
    if (f.Has<TeamComponent>(Team)) FighterVariableUtils::SetEnergy(f, Team, Energy);
}

void CommandDebugToggleAI::Execute(Frame& f) const {
    const EntityRef main = TeamUtils::GetMainFighter(f, Team);
    if (!f.Exists(main)) return;
    if (f.Has<AIComponent>(main)) return AISystem::CleanupAndRemoveAIForTeam(f, Team);
    // Serves as the fallback when the command's difficulty is 0 or less. Toggling with 0 after an
    // AI at 0.5 brings back 0.5.
    const FP before = Variables(f).GetFloat(f, main, VariableConstants::Difficulty);
    AISystem::InitializeAIForTeam(f, Team, Difficulty > 0 ? Difficulty : before);
}

void CommandDebugKillMainCharacter::Execute(Frame& f) const {
    const EntityRef main = TeamUtils::GetMainFighter(f, Team);
    if (f.Exists(main)) {
        FighterVariableUtils::Kill(f, TeamUtils::GetEnemyTeamMainFighter(f, Team), main);
    }
}

}  // namespace simulation
