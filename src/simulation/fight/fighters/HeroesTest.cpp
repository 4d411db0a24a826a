#include <gtest/gtest.h>

#include "simulation/fight/effects/StatusEffects.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fightnodes/StatusEffectNodes.h"
#include "simulation/testing/TestSimulation.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {
namespace {

// Each hero's first special must hit and leave behind the effects that are characteristic of the
// hero.
TEST(Heroes, ApplyTheirCharacteristicEffects) {
    const struct {
        const char* Hero;
        const char* Special;
        const char* Mark;  // status effects, energy lost, and "alone" if the partner can't tag in
    } cases[] = {
        {"Aska", "RisingTide", "Soaked Soaked Soaked 0"},
        {"Nyala", "Downdraft", "4"},
        {"Torv", "HammerFall", "Burning 0"},
        {"Hedda", "Splatter", "Blotted 0"},
        {"Tock", "Discharge", "0 alone"},
    };
    for (const auto& each : cases) {
        const std::string path = "Lattix/DB/Fighters/" + std::string(each.Hero);
        TestFight fight([&](RuntimePlayer& player) {
            player.MainCharacter.CharacterPrototype =
                AssetRef<EntityPrototype>(AssetGuid::FromPath(path));
            player.MainCharacter.Special1.SpecialAttackId =
                AssetRef<SpecialAttack>(AssetGuid::FromPath(path + "/Specials/", each.Special));
        });
        Frame& f = fight.F;
        for (const int team : {1, 2}) {
            Variables(f).SetVariable(f, fight.Team(team), VariableConstants::energy, FP(100));
        }
        FightingUtils::Attack(f, fight.Main(1), AttackType::Special, 0);
        fight.Run(110);

        std::string mark;
        ForEachStatusEffect(f, fight.Main(2), {}, [&](const auto&, const auto& data) {
            mark += data.Path.substr(data.Path.rfind('/') + 1) + " ";
        });
        const FP left = Variables(f).GetFloat(f, fight.Team(2), VariableConstants::energy);
        mark += std::to_string(RoundToInt(100 - left));
        if (Variables(f).GetFloat(f, fight.Team(2), VariableConstants::remaining_tag_team_cd) > 0) {
            mark += " alone";
        }
        EXPECT_EQ(mark, each.Mark) << each.Hero;
        EXPECT_LT(Variables(f).GetFloat(f, fight.Main(2), VariableConstants::hp), 900) << each.Hero;
    }
}

// The last attack of a chain lets the opponent get away. So the chain must not begin anew if the
// player blocks for a moment.
TEST(Heroes, EscapeFromAPlayerWhoAlternatesBetweenAttackingAndBlocking) {
    struct : TestFight {
        void Press(InputButtons buttons, int ticks) {
            _input.Players[0].Buttons = buttons;
            for (int i = 0; i < ticks; ++i) {
                Run();
                const bool canAct =
                    FightingUtils::CanAttack(F, Main(2)) == ActionFailedReason::None;
                Stunned = canAct ? 0 : Stunned + 1;
                Longest = std::max(Longest, Stunned);
            }
        }
        int Stunned = 0, Longest = 0;
    } fight;
    for (int i = 0; i < 20; ++i) {
        fight.Press(InputButtons::LightAttack, 4);
        fight.Press(InputButtons::None, 8);
        fight.Press(InputButtons::Block, 8);
    }
    EXPECT_GT(fight.Longest, 60) << "the attacks must hit";
    EXPECT_LT(fight.Longest, 150);
}

// A wall stops the opponent, so the thrower must move away instead. Otherwise the next attack would
// hit before the opponent can act again, and this would never end.
TEST(Heroes, EscapeFromThrowsAtTheWall) {
    using enum InputButtons;
    for (const auto& attacks : {std::vector{Throw}, {Throw, LightAttack}}) {
        struct Fight : TestFight {
            using TestFight::_input, TestFight::TestFight;
        } fight([](RuntimePlayer& player) {
            player.MainCharacter.CharacterPrototype =
                AssetRef<EntityPrototype>(AssetGuid::FromPath("Lattix/DB/Fighters/Torv"));
        });
        Frame& f = fight.F;
        f.Get<Transform3D>(fight.Main(1)).Position.X = 10.6_fp;
        f.Get<Transform3D>(fight.Main(2)).Position.X = 11.6_fp;
        size_t next = 0;
        int stunned = 0, longest = 0;
        for (int tick = 0; tick < 600; ++tick) {
            const auto canAttack = [&](int team) {
                return FightingUtils::CanAttack(f, fight.Main(team)) == ActionFailedReason::None;
            };
            const bool canHit = canAttack(1) && FightingUtils::InRange(f, fight.Main(1), 1.5_fp);
            fight._input.Players[0].Buttons = canHit ? attacks[next++ % attacks.size()] : None;
            fight._input.Players[1].Buttons = Block;
            fight.Run();
            stunned = canAttack(2) ? 0 : stunned + 1;
            longest = std::max(longest, stunned);
        }
        EXPECT_GT(longest, 50) << "the throws must hit";
        EXPECT_LT(longest, 150) << attacks.size();
    }
}

TEST(Heroes, BurnForTheDurationOfTheEffect) {
    const AssetRef<StatusEffectData> burning(AssetGuid::FromPath("Lattix/DB/Effects/Burning"));
    // The effect has at most three stacks: a fourth one restarts the oldest, which has already
    // dealt two seconds of damage.
    for (const auto& [stacks, loss] : {std::pair(1, 12), {3, 36}, {4, 42}}) {
        TestFight fight;
        Frame& f = fight.F;
        const auto health = [&] {
            return Variables(f).GetFloat(f, fight.Main(2), VariableConstants::hp);
        };
        const FP before = health();
        for (int i = 0; i < stacks; ++i) {
            if (i == 3) fight.Run(150);
            ApplyStatusEffectActionNode::ApplyStatusEffect(f, burning, {4, 12}, fight.Main(1),
                                                           fight.Main(2));
        }
        fight.Run(300);
        EXPECT_EQ(RoundToInt(before - health()), loss) << stacks;
    }
}

}  // namespace
}  // namespace simulation
