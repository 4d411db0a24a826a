/*
 * Tests the batch from its YAML text to its saved files. The FightSimConfigs tests need no game:
 * they read text and check the expanded matchups or the error. The FightSims tests write the
 * config file to the device's data folder, run a whole batch in a test game and then look at its
 * status, results and files. PlaysAgain closes the circle by simulating a saved replay and
 * comparing checksums.
 */
#include "devtools/fightsim/FightSim.h"

#include <gtest/gtest.h>

#include "base/Exception.h"
#include "base/FieldsJson.h"
#include "base/Files.h"
#include "base/Json.h"
#include "devtools/fightsim/FightSimTable.h"
#include "devtools/fightsim/GameStateFightSim.h"
#include "devtools/fightsim/Yaml.h"
#include "engine/device/Device.h"
#include "game/fight/SimulationContent.h"
#include "game/startup/GameTesting.h"
#include "game/steps/fight/ReplaySteps.h"

namespace devtools {
namespace {

std::vector<std::string> NamesOf(const std::vector<FightSimMatchup>& matchups) {
    std::vector<std::string> names;
    for (const auto& matchup : matchups) names.push_back(matchup.Name);
    return names;
}

// Covers the order of the matchups, the default level and AI profile, and a bench list whose `~`
// entry stands for no bench fighter. Two left teams against two right teams give four names after
// the single fight.
TEST(FightSimConfigs, ListSingleFightsBeforeTheMatchupsOfTheMatrix) {
    const auto config = ReadYaml<FightSimConfig>(R"(
fights:
  - name: first
    leftTeam: { main: { templateId: aska } }
    rightTeam: { main: { templateId: borin } }
matrix:
  leftTeam: { main: [{ templateId: a, level: 10 }, { templateId: b }] }
  rightTeam: { aiProfileId: easy, main: [{ templateId: c }], bench: [~, { templateId: d }] }
)");
    const std::vector<std::string> names = {"first", "a(L10) vs c(L1)", "a(L10) vs c(L1)+d(L1)",
                                            "b(L1) vs c(L1)", "b(L1) vs c(L1)+d(L1)"};
    const auto matchups = ExpandMatchups(config);
    EXPECT_EQ(NamesOf(matchups), names);
    EXPECT_EQ(matchups[1].LeftTeam.AiProfileId, "proficient");
    EXPECT_EQ(matchups[1].RightTeam.AiProfileId, "easy");
    // Writing the settings as YAML and reading them back must lead to the same matchups.
    EXPECT_EQ(NamesOf(ExpandMatchups(ReadYaml<FightSimConfig>(WriteYaml(config)))), names);
}

TEST(FightSimConfigs, ReportErrorsWithTheirLine) {
    const std::pair<const char*, const char*> cases[] = {
        {"saveLocal: true\nnumFightsPerMatchup: many",
         "line 2: \"numFightsPerMatchup\" is \"many\", but should be a non-negative integer"},
        {"numFightsPerMatchup: -1",
         "line 1: \"numFightsPerMatchup\" is \"-1\", but should be a non-negative integer"},
        {"saveLocal: maybe", "line 1: \"saveLocal\" is \"maybe\", but should be true or false"},
        {"fights:\n  name: x", "line 2: \"fights\" should be a list"},
        {"fights: [", "line 1: "},
        {"fights:\n  - name: x\n    leftTeam: { main: { templateId: aska } }",
         "\"x\": the right team has no \"main\" hero"},
        {"matchups: []", "Neither \"fights\" nor \"matrix\" lists any fights"},
        {"", "\"the document\" should be a map"},
    };
    // Some errors come from the reader and others from ExpandMatchups, so both run for each case.
    for (const auto& [yaml, message] : cases) {
        try {
            ExpandMatchups(ReadYaml<FightSimConfig>(yaml));
            ADD_FAILURE() << yaml;
        } catch (const base::FormatError& error) {
            EXPECT_EQ(std::string(error.what()).substr(0, std::strlen(message)), message);
        }
    }
}

/// Replays the file and returns whether the simulation matches the recording.
bool PlaysAgain(const std::filesystem::path& path,
                const std::shared_ptr<game::SimulationContent>& content) {
    const auto file = std::make_shared<game::TrovReplayFile>();
    base::ReadJson(base::ParseJson(base::ReadFile(path)), *file);
    const auto& record = file->LattixReplay;
    // Separate runners keep the replay apart from `Runners::Instance()`, which the tested fights
    // use.
    simulation::Runners runners;
    int errors = 0;
    // Subscribed before the replay starts, so no mismatch is missed. `errors` is captured by
    // reference and has to outlive the subscription, hence the order of declaration.
    const auto subscription = runners.ChecksumErrors().Subscribe([&](const auto&) { ++errors; });
    auto arguments = game::SimulationContent::ArgumentsFor(content, "replay");
    arguments.Mode = simulation::SessionMode::Replay;
    arguments.RuntimeConfig = record.ReadRuntimeConfig(content->Rules);
    arguments.Settings = record.SessionSettings;
    // `record` is a part of `file`, so both are passed together.
    arguments.Replay = {file, &record};
    const auto replay = runners.Start(std::move(arguments));
    replay->VerifyChecksums(record.Checksums);
    // Advances by the whole recording in one call, plus one tick. With a last tick of 599 and 60
    // ticks per second, that is 10 seconds.
    runners.Update((record.LastTick + 1.0) / record.SessionSettings.UpdateRate);
    // A replay without checksums would have nothing to compare and could never report an error, so
    // it counts as a mismatch. So does one that stops at another tick than the recording.
    return replay->VerifiedFrame()->Number() == record.LastTick && !record.Checksums.empty() &&
           errors == 0;
}

class FightSims : public testing::Test {
protected:
    // Plays a batch to its end. The config has to be in place before the batch is added, and the
    // game has to keep running for the batch to make progress.
    void Play(const char* config) {
        base::WriteFile(engine::Device::Current().DataPath / FightSim::ConfigFile, config);
        Batch = AddFightSim();
        EXPECT_TRUE(Game.RunWhile([this] { return !Batch->IsOver(); }));
    }
    std::string Status() const {
        std::string status;
        // A BehaviorSubject passes its current value to a new subscriber at once, so `status` is
        // filled when Subscribe returns.
        const auto subscription =
            Batch->StatusAsObservable().Subscribe([&](const std::string& line) { status = line; });
        return status;
    }

    // Declared before `Batch`, so that the test lets go of the batch before the game is destroyed.
    game::TestGame Game{{{"FirstGameState", GameStateFightSim::StateName}}};
    std::shared_ptr<const FightSim> Batch;
};

// The alias `*fight` repeats the first matchup with the same name, which has to yield separate
// results and files. The name's slash tests the replacement in file names. Level 20 against the
// default of 1 makes the left side the expected winner, even with random moves.
TEST_F(FightSims, PlayEachMatchupAndSaveTheResults) {
    Play(R"(
numFightsPerMatchup: 1
saveLocal: true
randomizeSpecials: true
fights:
  - &fight
    name: aska/borin
    leftTeam: { main: { templateId: aska, level: 20 } }
    rightTeam: { main: { templateId: borin } }
  - *fight
)");
    EXPECT_EQ(Status(), "Complete! 2 fights across 2 matchup(s).");
    EXPECT_FALSE(Batch->HasFailed());
    ASSERT_EQ(Batch->Results().size(), 2);
    for (const FightSim::MatchupResult& result : Batch->Results()) {
        EXPECT_EQ(result.LeftWins, 1);
        EXPECT_GT(result.TotalLeftHealth, result.TotalRightHealth);
    }

    const auto runs = engine::Device::Current().DataPath / FightSim::OutputFolder;
    // Takes the first entry, which relies on this run's folder being the only one there.
    const std::filesystem::path folder = std::filesystem::directory_iterator(runs)->path();
    std::vector<std::string> files;
    for (const auto& file : base::ListFiles(folder)) files.push_back(file.Path.filename());
    std::ranges::sort(files);
    // A blank sorts before an underscore, so the files of the second matchup, "(2)", come first.
    // The final 0 is the index of the fight.
    EXPECT_EQ(files,
              (std::vector<std::string>{
                  "combatlog_aska_borin (2)_0.json", "combatlog_aska_borin_0.json", "config.yaml",
                  "replay_aska_borin (2)_0.json", "replay_aska_borin_0.json"}));
    const auto log = base::ParseJson(base::ReadFile(folder / "combatlog_aska_borin_0.json"));
    EXPECT_GT(log["events"].size(), 10);
    const auto content = game::SimulationContent::Load();
    ASSERT_TRUE(Game.RunWhile([&] { return !content.IsDone(); }));
    // Random moves were drawn for this fight, so it only plays the same again if the replay holds
    // the moves that were used.
    EXPECT_TRUE(PlaysAgain(folder / "replay_aska_borin (2)_0.json", content.Get()));
}

// The misspelled move passes ExpandMatchups, which doesn't look up ids. The error comes later,
// ends the run and becomes its status.
TEST_F(FightSims, FailIfTheConfigNamesAnUnknownMove) {
    Play(R"(
numFightsPerMatchup: 1
fights:
  - name: mistyped
    leftTeam: { main: { templateId: aska, specialMove2: avalanche } }
    rightTeam: { main: { templateId: borin } }
)");
    EXPECT_TRUE(Batch->HasFailed());
    EXPECT_EQ(Status(), "ERROR: aska has no such special move: avalanche");
}

TEST_F(FightSims, FailIfAFightEndsWithAnError) {
    // Throws at tick 9 of each fight while the subscription lives, so `breaking` has to stay in
    // scope until the batch is over.
    const auto breaking = simulation::Runners::Instance().Simulated().Subscribe([](auto& fight) {
        if (fight.Of->Id() == simulation::FIGHT_RUNNER && fight.Tick == 9)
            throw base::Exception("");
    });
    Play(R"(
numFightsPerMatchup: 2
fights:
  - name: broken
    leftTeam: { main: { templateId: aska } }
    rightTeam: { main: { templateId: borin } }
)");
    EXPECT_TRUE(Batch->HasFailed());
    // Aborted fights don't end the run: it still completes and includes them in its total. They
    // show in `Failures` and HasFailed, but not in Fights().
    EXPECT_EQ(Status(), "Complete! 2 fights across 1 matchup(s).");
    ASSERT_EQ(Batch->Results().size(), 1);
    EXPECT_EQ(Batch->Results().front().Failures, 2);
    EXPECT_EQ(Batch->Results().front().Fights(), 0);
}

}  // namespace
}  // namespace devtools
