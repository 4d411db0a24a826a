/*
 * Builds a small set of assets from JSON text and checks which special attacks and basic attacks
 * the loader finds in it, and how it turns their tag paths into short lower-case names.
 */
#include "game/fight/LattixAssetLoader.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(LattixAssetLoader, FindsAssetsByDecimalAndHexadecimalIdentifiers) {
    const auto content = std::make_shared<SimulationContent>();
    content->Assets.AddContent(R"([
        {"class": "Tag", "path": "Tags/Slash"},
        {"class": "Tag", "path": "Tags/Heavy"},
        {"class": "SpecialAttack", "path": "Storm", "id": "00000000000000FF", "TotalHits": 3,
         "Tags": ["Tags/Heavy", "Tags/Slash"]},
        {"class": "SpecialAttack", "path": "Gust", "id": "1234567890123456", "TotalHits": 1},
        {"class": "CharacterAttackInfo", "path": "Attacks", "LightAttacks": [
            {"Tags": ["Tags/Slash"]}, {"Tags": ["Tags/Slash", "Tags/Heavy"]}, {},
            {"Tags": ["Tags/Heavy"]}]},
        {"class": "CombatInfo", "path": "Combat", "AttackInfo": "Attacks"},
        {"class": "EntityPrototype", "path": "Hero", "id": "00000000000000AA",
         "Components": {"CombatComponent": {"Info": "Combat"}}}])");
    LattixAssetLoader loader(content);
    // The id 1234567890123456 consists of digits alone and yet must be found as hexadecimal, so
    // trying decimal first wouldn't do. Zero hits stand for an asset that isn't found.
    const std::pair<const char*, int> cases[] = {
        {"255", 3}, {"00000000000000FF", 3}, {"1234567890123456", 1}, {"0", 0}, {"zz", 0}, {"", 0}};
    for (const auto& [id, hits] : cases) {
        const auto found = loader.FindSpecialAttack(id);
        EXPECT_EQ(found ? found->TotalHits : 0, hits) << id;
    }
    using Tags = std::vector<std::string>;
    EXPECT_EQ(loader.FindSpecialAttack("255")->Tags, (Tags{"heavy", "slash"}));
    // 170 is 0xAA, the id of the hero, whose attacks are reached through its combat component.
    const auto attacks = loader.FindBasicAttackInfo("170");
    ASSERT_TRUE(attacks);
    // Two light attacks name Slash, but it is listed once. The ender is the fourth attack.
    EXPECT_EQ(attacks->LightAttackTags, (Tags{"slash", "heavy"}));
    EXPECT_EQ(attacks->LightAttackEnderTags, Tags{"heavy"});
    EXPECT_EQ(attacks->MediumAttackTags, Tags{});
}

}  // namespace
}  // namespace game
