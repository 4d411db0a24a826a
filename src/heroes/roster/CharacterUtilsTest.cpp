/*
 * Checks what the levels of an Oversurge and a special move show, how buffs are grouped by name,
 * when a team is refused, which stats are visited and how a previewed hero reports changes.
 * Templates are written as protobuf text, so a case spells out just the fields that matter to it.
 * Results with many parts are flattened into a string, so that a single comparison covers order,
 * counts and content. The test of the levels needs a client with a `BuffsManager` and registers
 * the provider of its buffs first; the others build their input by hand.
 */
#include "heroes/roster/CharacterUtils.h"

#include <gtest/gtest.h>

#include "base/MainThread.h"

#include "heroes/roster/CharacterBuffProviders.h"
#include "heroes/roster/CharacterProxy.h"
#include "heroes/roster/LivePreviewCharacter.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/testing/Parse.h"
#include "platform/testing/TestClient.h"
#include "trov/services/characters/common/v1/characters_codegen.pb.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"

namespace heroes {
namespace {

using platform::CreateManager;
using platform::Parse;
using trov::assets::characters::common::Template;
using zek::assets::presentables::common::presentables::OrderPresentable;

CharacterTypes::TemplatePtr Hero(const std::string& text) {
    return std::make_shared<const Template>(Parse<Template>(text));
}

/// Lists the levels with "+" if they are unlocked, and how many of their buffs have values.
std::string Tell(const std::vector<AbilityLevel>& levels) {
    std::string text;
    for (const AbilityLevel& level : levels) {
        int resolved = 0;
        for (const auto& buff : level.Buffs) {
            // A buff with values is a `BuffInstancePresentation`. For one that is shown as defined
            // in the config, the cast gives null, which adds 0.
            resolved += dynamic_cast<const platform::BuffInstancePresentation*>(buff.get()) != 0;
        }
        // An unlocked level 3 whose single buff has values becomes "3+1/1 ". The trailing space is
        // part of the expected strings too.
        text += std::to_string(level.Level) + (level.Unlocked ? "+" : "-") +
                std::to_string(resolved) + "/" + std::to_string(level.Buffs.size()) + " ";
    }
    return text;
}

TEST(CharacterUtils, LevelDetailsUseTheHeroIfReachedAndTheConfigOtherwise) {
    platform::TestClient client({CreateManager<platform::BuffsManager>});
    auto& buffs = client.Get<platform::BuffsManager>();
    buffs.TryRegisterBuffProvider("characters:grant_tags",
                                  std::make_shared<CharactersGrantTagsBuffProvider>());
    // The second closing brace ends the `templates` message that the users of this string have to
    // open.
    const std::string data = "buff_data {type: 'characters:grant_tags'}}";
    const std::string granted =  // only the first one is visible
        "{templates {is_visible: true " + data + " templates {" + data + "}";
    // The Oversurge has gates at levels 1, 3 and 5. The move "m" has milestones at 1 and 2 but a
    // `max_level` of 3; the expected strings show that level 3 isn't listed, and that the empty
    // milestone 2 is.
    const auto hero = Hero(
        "i_d: 'a' sig_ability_profile {"
        "sig_ability_level_gates {level: 1 buffs_granted " +
        granted +
        "}"
        "sig_ability_level_gates {level: 3 buffs_granted " +
        granted +
        "}"
        "sig_ability_level_gates {level: 5 buffs_granted " +
        granted +
        "}}"
        "special_moves {special_move_i_d: 'm' ownable: true buff_track {max_level: 3 "
        "milestones {level: 1 buffs " +
        granted +
        "} milestones {level: 2}}}"
        "special_moves {special_move_i_d: 'locked' buff_track {}}"
        "special_moves {special_move_i_d: 'bare' ownable: true}");
    // Both are at hero level 1. The Oversurge goes from 3 to 5 and the move "m" from 1 to 2.
    const CharacterProgression low{1, 3, {{"m", 1}}}, high{1, 5, {{"m", 2}}};
    // Without a hero, no level is unlocked and no buff has values. At `low`, the Oversurge has
    // reached the gates 1 and 3 but not 5. Proposing `high` gives the same strings as `low` alone,
    // because a preview doesn't unlock levels.
    const struct {
        const CharacterProgression *current, *proposed;
        const char *oversurge, *move;
    } cases[] = {
        {nullptr, nullptr, "1-0/1 3-0/1 5-0/1 ", "1-0/1 2-0/0 "},
        {&low, nullptr, "1+1/1 3+1/1 5-0/1 ", "1+1/1 2-0/0 "},
        {&low, &high, "1+1/1 3+1/1 5-0/1 ", "1+1/1 2-0/0 "},
        {&high, nullptr, "1+1/1 3+1/1 5+1/1 ", "1+1/1 2+0/0 "},
    };
    for (const auto& [current, proposed, oversurge, move] : cases) {
        EXPECT_EQ(
            Tell(CharacterUtils::GetOversurgeAbilities(&buffs, hero, current, proposed)->Levels),
            oversurge);
        EXPECT_EQ(
            Tell(CharacterUtils::GetSpecialMove(&buffs, hero, "m", current, proposed)->Levels),
            move);
    }
    // This move has a buff track but isn't ownable; the next one is ownable but has no buff track.
    // Either is enough for a null result.
    EXPECT_FALSE(CharacterUtils::GetSpecialMove(&buffs, hero, "locked"));
    EXPECT_FALSE(CharacterUtils::GetSpecialMove(&buffs, hero, "bare"));
    EXPECT_FALSE(CharacterUtils::GetOversurgeAbilities(&buffs, Hero("i_d: 'b'")));
}

TEST(CharacterUtils, AbilitiesWithTheSameNameAreGrouped) {
    // The order doubles as the template id, so that the ids in the result reveal how the buffs
    // were sorted.
    const auto buff = [](const char* name, int order) {
        zek::assets::buffs::common::BuffTemplate config;
        config.set_template_i_d(std::to_string(order));
        config.mutable_presentable()->mutable_name_localized()->set_translated(name);
        config.mutable_presentable()->set_icon("i");
        // Order 0 stands for a buff that has no `OrderPresentable` at all.
        if (order != 0) {
            OrderPresentable presentable;
            presentable.set_order(order);
            *config.mutable_presentables()->add_sources()->mutable_data() =
                zek::assets::proto2any::common::Pack(presentable);
        }
        return std::make_shared<const platform::BuffTemplatePresentation>(
            std::make_shared<const zek::assets::buffs::common::BuffTemplate>(config));
    };
    std::string seen;
    for (const auto& category :
         CharacterUtils::GroupBuffsInOrder({}, {buff("A", 5), buff("B", 0), buff("A", 1)})) {
        seen += category.Category + std::to_string(category.Icons.size());
        for (const auto& one : category.Buffs) {
            seen += dynamic_cast<const platform::BuffTemplatePresentation&>(*one)
                        .Message()
                        .template_i_d();
        }
        seen += " ";
    }
    // Both buffs of "A" have the icon "i", which is listed once: the name, 1 icon and the ids 1
    // and 5 make "A115". "B" has 1 icon and the id 0, and follows although it has no order.
    EXPECT_EQ(seen, "A115 B10 ");
}

TEST(CharacterUtils, ATeamCannotHaveTwoVariantsOfARareHero) {
    const auto member = [](const std::string& text) -> ICharacterPtr {
        return std::make_shared<const LivePreviewCharacter>(
            Hero(text), CharacterValues().StatProfile, 1, 1,
            platform::StatTypesManager::StatTypeMap());
    };
    // The cases vary one thing at a time against this hero: same name and rarity, then the lowest
    // rarity, then another name.
    const auto rare = member("i_d: 'a' name_key: 'n' rarity: 2");
    const std::pair<const char*, bool> cases[] = {
        {"i_d: 'b' name_key: 'n' rarity: 2", false},
        {"i_d: 'b' name_key: 'n' rarity: 1", true},
        {"i_d: 'b' name_key: 'other' rarity: 2", true},
    };
    for (const auto& [text, isValid] : cases) {
        const std::vector<ICharacterPtr> team{rare, member(text)};
        EXPECT_EQ(CharacterUtils::IsValidTeamComposition(team), isValid) << text;
        // The team includes `rare` itself, so this also checks that a hero doesn't count as its
        // own duplicate.
        EXPECT_EQ(CharacterUtils::IsDuplicateLegendOnTeam(*rare, team), !isValid) << text;
    }
    EXPECT_FALSE(CharacterUtils::IsDuplicateLegendOnTeam(*rare, {rare}));
}

TEST(CharacterUtils, VisitsTheStatsOfAFighter) {
    trov::services::characters::common::v1::Stats stats;
    for (const HeroStat& stat : HeroStats()) {
        // Reflection finds the message field by the stat's id, so an id without a field of that
        // name would break the test here.
        auto& value = static_cast<trov::services::characters::common::v1::Stat&>(
            *stats.GetReflection()->MutableMessage(
                &stats, stats.GetDescriptor()->FindFieldByName(std::string(stat.Id))));
        // The values are raw fixed-point numbers: 65536 is 1 and 32768 is 0.5, which makes a total
        // of 1.5.
        value.mutable_base()->set_value(65536);
        value.mutable_bonus()->set_value(32768);
    }
    std::map<std::string, double> seen;
    CharacterUtils::WalkStats(
        stats, [&](const std::string& key, base::FP value) { seen[key] = value.ToDouble(); });
    // A stat is visited twice, for its base and its total, so 116 entries mean 58 stats.
    EXPECT_EQ(seen.size(), 116);
    EXPECT_EQ(seen["special1DamageBase"], 1);
    EXPECT_EQ(seen["assistDamageTotal"], 1.5);
}

TEST(LivePreviewCharacter, PublishesChangesOncePerFrame) {
    const auto hero =
        std::make_shared<LivePreviewCharacter>(Hero("i_d: 'a'"), CharacterValues().StatProfile, 0,
                                               0, platform::StatTypesManager::StatTypeMap());
    // The constructor was given 0 for both numbers, yet the hero starts at level 1.
    EXPECT_EQ(hero->Level(), 1);
    int changes = 0;
    const auto sub = hero->Changed().Subscribe([&changes] { ++changes; });
    hero->Change([](CharacterValues& now) { now.Rank = 2; });
    hero->Change([](CharacterValues& now) {
        now.LevelXP = {3, 40};
        now.NextLevelXP = 100;
    });
    // Both changes were made before the first frame, so they must share one notification, and the
    // second frame must not add another.
    base::MainThread::RunFrame();
    base::MainThread::RunFrame();
    EXPECT_EQ(changes, 1);
    // 40 of the 100 XP needed are there, hence 0.4.
    EXPECT_EQ(hero->LevelProgress(), 0.4f);
}

}  // namespace
}  // namespace heroes
