/*
 * Tests how variable names are parsed and which variables the queries return. Read builds the
 * variables from bare names, so the cases differ only in their keys. Both tests flatten the result
 * into a short string, which checks the content, the number and the order of the variables in one
 * comparison.
 */
#include "modes/fighting/FightingMissionVars.h"

#include <gtest/gtest.h>

#include "base/Exception.h"
#include "base/Text.h"
#include "zek/assets/fixedpoint/common/q4816.pb.h"

namespace modes {
namespace {

FightingMissionVars Read(std::initializer_list<const char*> keys) {
    FightingMissionVars::Vars vars;
    for (const char* const key : keys) vars[key].set_value(65536);
    return FightingMissionVars(vars);
}

TEST(FightingMissionVars, ParsesVariablesForFights) {
    // The expected text is the encounter, or "all" for a global variable, then the variable and
    // the numbers of its type, side and position: "2 3 2" is Character, All, Bench. An empty text
    // means that the name is skipped.
    const std::pair<const char*, const char*> cases[] = {
        {"fighting:fight:global:rage", "all rage 0 0 0"},
        {"fighting:fight:e:Right:rage", "e rage 1 2 0"},
        {"fighting:fight:e:left:main:rage", "e rage 2 1 1"},
        {"fighting:fight:e:all:Bench:rage", "e rage 2 3 2"},
        {"fighting:fight:rage", ""},
        {"fighting:fight:e:left:main:a:rage", ""},
        {"fighting:team:e:rage", ""},
        {"Fighting:fight:e:rage", ""},
    };
    for (const auto& [key, expected] : cases) {
        const FightingMissionVars vars = Read({key});
        std::string text;
        for (const auto& one : vars.Variables()) {
            text += one.EncounterID.value_or("all") + " " + one.VariableID;
            for (const int value :
                 {int(one.Type), int(one.TeamPosition), int(one.CharacterPosition)}) {
                text += " " + std::to_string(value);
            }
        }
        EXPECT_EQ(text, expected) << key;
    }
    // A name with the right shape but an unknown side or position throws instead of being skipped.
    EXPECT_THROW(Read({"fighting:fight:e:middle:rage"}), base::FormatError);
    EXPECT_THROW(Read({"fighting:fight:e:left:second:rage"}), base::FormatError);
}

TEST(FightingMissionVars, FindsTheVariablesOfAnEncounter) {
    const FightingMissionVars vars =
        Read({"fighting:fight:e:left:a", "fighting:fight:e:left:main:b", "fighting:fight:e:all:c",
              "fighting:fight:e:d", "fighting:fight:f:left:e", "fighting:fight:global:left:f",
              "fighting:fight:global:g"});
    // The variables have one-letter IDs, so the joined text shows the order too.
    const auto names = [](const FightingMissionVars::List& list) {
        std::string text;
        for (const auto& one : list) text += one.VariableID;
        return text;
    };
    constexpr auto all = CharacterPosition::All;
    // The variable c is missing because its side is stored as All, not Left; d and g have no side.
    EXPECT_EQ(
        names(vars.GetEncounterVariables("e", VariableType::All, TeamPosition::Left, all, true)),
        "abf");
    // The text is "ca" because "all" sorts before "left" in the full names.
    EXPECT_EQ(
        names(vars.GetEncounterVariables("e", VariableType::Team, TeamPosition::All, all, false)),
        "ca");
    EXPECT_EQ(names(vars.GetGlobalVariables(VariableType::All, TeamPosition::All, all)), "gf");
}

}  // namespace
}  // namespace modes
