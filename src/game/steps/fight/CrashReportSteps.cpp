/*
 * Puts a fight's details into crash reports when it loads and empties them when it is left. The
 * same details go to the reporter as custom keys and to the breadcrumbs as parameters of one
 * event. The work is done once, as each step is initialized.
 */
#include "game/steps/fight/CrashReportSteps.h"

#include "engine/services/CrashReporter.h"
#include "game/diagnostics/CrashBreadcrumbs.h"
#include "game/diagnostics/CrashReportKeys.h"
#include "simulation/core/Prototypes.h"
#include "simulation/session/Runners.h"

namespace game {

Behaviour_InitCrashReportHandlers::Behaviour_InitCrashReportHandlers(FightDataPtr fight,
                                                                     bool isMultiplayer)
    : TrovTimedBehaviour("Behaviour_InitCrashReportHandlers"),
      _fight(std::move(fight)),
      _isMultiplayer(isMultiplayer) {}

void Behaviour_InitCrashReportHandlers::OnInitialize(GameStateContext& context) {
    TrovTimedBehaviour::OnInitialize(context);
    // Without a fight, default data stand in, so the game mode and the event are still recorded.
    const simulation::FightData fight = _fight ? *_fight : simulation::FightData();
    const auto runner = simulation::Runners::Instance().Find(FIGHT_RUNNER);
    // Characters are references to prototypes, which only the fight's runner can resolve. The step
    // therefore has to run after the simulation has started; with no runner or an unknown
    // prototype the path is empty.
    const auto pathOf = [&](const simulation::CharacterSetupData& character) -> std::string {
        const auto* prototype =
            runner ? runner->Arguments().Assets->Find(character.CharacterPrototype) : nullptr;
        return prototype ? prototype->Path : "";
    };
    const std::string mode = _isMultiplayer ? "PvP" : "PvE";
    const struct {
        const char *Key, *Parameter;
        std::string Value;
    } values[] = {
        {CrashReportKeys::Map, "map", fight.Arena},
        {CrashReportKeys::LeftMain, "left_main", pathOf(fight.Left.MainCharacter)},
        {CrashReportKeys::LeftBench, "left_bench", pathOf(fight.Left.BenchCharacter)},
        {CrashReportKeys::RightMain, "right_main", pathOf(fight.Right.MainCharacter)},
        {CrashReportKeys::RightBench, "right_bench", pathOf(fight.Right.BenchCharacter)},
        {CrashReportKeys::FightID, "fight_id", fight.FightID},
    };
    auto& reporter = engine::CrashReporter::Current();
    reporter.SetCustomKey(CrashReportKeys::GameMode, mode);
    std::vector<std::pair<std::string, std::string>> parameters = {{"mode", mode}};
    for (const auto& [key, parameter, value] : values) {
        // Empty values leave their key untouched but still become parameters. A fight without a
        // left bench sets no key for it, while the event lists left_bench as empty, so it has the
        // same seven parameters for each fight.
        if (!value.empty()) reporter.SetCustomKey(key, value);
        parameters.emplace_back(parameter, value);
    }
    CrashBreadcrumbs::LogEvent(CrashBreadcrumbs::FightLoading, parameters);
}

void Behaviour_ClearCrashReportHandlers::OnInitialize(GameStateContext& context) {
    TrovTimedBehaviour::OnInitialize(context);
    // Otherwise a later crash at home would still name this fight. It also matters for the next
    // fight, whose empty values don't overwrite old keys.
    for (const char* key : CrashReportKeys::All) {
        engine::CrashReporter::Current().SetCustomKey(key, "");
    }
    CrashBreadcrumbs::LogEvent(CrashBreadcrumbs::FightExited);
}

}  // namespace game
