/*
 * Checks when scripts start and end. Each graph adds a number to a variable of its owner when it
 * starts, so the total shows which scripts have run and how often. The first test gives scripts to
 * fighters through the player's setup, while the second creates them directly and moves them
 * through intro, fight, deaths and game end.
 */
#include <gtest/gtest.h>

#include "simulation/model/FighterComponents.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/model/Signals.h"
#include "simulation/scripts/runtime/ScriptSystems.h"
#include "simulation/testing/TestSimulation.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {
namespace {

/// Adds the script's `TeamID` to its owner's `Mission_Map_Category` when it starts.
std::string Graph(const std::string& path, const std::string& lifetime) {
    // `lifetime` goes between the braces as it is, so an empty text leaves all settings at their
    // defaults. The node `Owner` sets no option and relies on the default of `GetEntityNode` being
    // the script's owner, where `Total` looks for the sum.
    return R"({"class": "TrovGraph", "path": ")" + path + R"(", "LifetimeSettings": {)" + lifetime +
           R"(}, "Nodes": [
        {"class": "OnStartNode", "ReadableName": "Start", "Out": ["Add.In"]},
        {"class": "ModifyResourceNode", "ReadableName": "Add", "Entity": "Owner.Output",
         "Amount": "Given.Output", "Variable": "Lattix/DB/Strings/Variables/FTE/Mission_Map_Category"},
        {"class": "GetVariableNode", "ReadableName": "Given", "Entity": "Script.Output",
         "VariableName": "Lattix/DB/Strings/Variables/TeamID"},
        {"class": "GetEntityNode", "ReadableName": "Owner"},
        {"class": "GetEntityNode", "ReadableName": "Script", "Option": "Script"}]})";
}

// Each graph differs from `Plain` in one setting at most, so a different outcome can be traced to
// that setting.
const std::string kGraphs = "[" + Graph("Plain", "") + "," +
                            Graph("Early", R"("RunDuringIntro": true)") + "," +
                            Graph("Mortal", R"("ShutdownOnOwnerKO": true)") + "," +
                            Graph("Lasting", R"("RunAfterFightEnd": true)") + "]";

AssetRef<TrovGraph> Ref(const char* path) { return AssetRef<TrovGraph>(AssetGuid::FromPath(path)); }

FP Total(Frame& f, EntityRef entity) {
    return Variables(f).GetFloat(f, entity, VariableConstants::Mission_Map_Category);
}

ServerScript Give(const char* path, FP amount) {
    InitialVariableAssignment variable;
    variable.Name = VariableConstants::TeamID;
    variable.Value = amount;
    return {.Script = Ref(path), .Variables = {variable}};
}

TEST(ScriptLifetimes, FightersStartTheirScriptsAndSetTheirVariables) {
    TestFight fight(
        [](RuntimePlayer& player) {
            // The amounts use different digits to keep the scripts apart: 1 + 10 gives the
            // expected 11. `Nowhere` has no graph and must be skipped without an error; if it
            // counted, the total would be 111.
            player.MainCharacter.Scripts = {Give("Plain", 1), Give("Nowhere", 100),
                                            Give("Early", 10)};
            player.BenchCharacter.Scripts = {Give("Plain", 2)};
            // Scripts of a special attack must run on the fighter as well, hence 2 + 40 = 42 for
            // the bench.
            player.BenchCharacter.Special1 = {
                .SpecialAttackId = AssetRef<SpecialAttack>(
                    AssetGuid::FromPath("Lattix/DB/Fighters/Borin/Specials/Landslide")),
                .Scripts = {Give("Plain", 40)}};
        },
        kGraphs);
    fight.Run();
    EXPECT_EQ(Total(fight.F, fight.Main(1)), 11);
    EXPECT_EQ(Total(fight.F, fight.Bench(1)), 42);
}

TEST(ScriptLifetimes, FollowTheirSettings) {
    TestSimulation simulation(kGraphs);
    Frame& f = simulation.F;
    const char* const paths[] = {"Plain", "Early", "Mortal", "Lasting"};
    const EntityRef owner = f.Create();
    std::vector<EntityRef> scripts;
    for (const char* path : paths)
        scripts.push_back(TrovScriptSystem::InitScript(f, owner, Ref(path)));
    // Setting the variables after `InitScript` is early enough, because the start nodes only run
    // in the next update.
    for (const EntityRef script : scripts) {
        Variables(f).SetVariable(f, script, VariableConstants::TeamID, FP(1));
    }
    // Lists the names in the order of `paths`, each followed by a space. An empty text means that
    // no script is left.
    const auto living = [&] {
        std::string names;
        for (size_t i = 0; i < scripts.size(); ++i) {
            if (f.Exists(scripts[i])) names += std::string(paths[i]) + " ";
        }
        return names;
    };
    simulation.Run();
    EXPECT_EQ(Total(f, owner), 1) << "only one runs during the intro";
    f.Add<FightStartedFlagComponent>(simulation.World());
    // `Early` has already added 1, and the other three now add 1 each, which makes 4. The second
    // tick would push the total higher if a start node ran again.
    simulation.Run(2);
    EXPECT_EQ(Total(f, owner), 4) << "each script must start only once";

    // The death of an entity that isn't the owner must not end any script, not even `Mortal`.
    f.Signal(&IOnDeath::OnDeath, EntityRef(), simulation.World());
    simulation.Run();
    EXPECT_EQ(living(), "Plain Early Mortal Lasting ");
    f.Signal(&IOnDeath::OnDeath, EntityRef(), owner);
    simulation.Run();
    EXPECT_EQ(living(), "Plain Early Lasting ");
    // `Plain` and `Early` leave `RunAfterFightEnd` at its default and end here.
    f.Signal(&IOnGameEnd::OnGameEnd);
    simulation.Run();
    EXPECT_EQ(living(), "Lasting ");
    // Neither signal ends `Lasting`, so only the loss of its owner can. The second tick leaves
    // time for what the script owned to follow it.
    f.Destroy(owner);
    simulation.Run(2);
    EXPECT_EQ(living(), "");
    EXPECT_EQ(f.Count<NodeStateComponent>(), 0);
}

}  // namespace
}  // namespace simulation
