/*
 * Tests how healing items are classified, measured and described, and how a hero's health previews
 * react to pending heals. HeroWithHealth and ItemWith build the inputs: a hero with a chosen
 * maximum health, and an item made of use entries in text format and of presentables. The item
 * tests check the functions with and without a hero, and the last test follows a stream of health
 * values past the hero's lifetime.
 */
#include "modes/fighting/FightingUseUtils.h"

#include <gtest/gtest.h>

#include "economy/assets/inventory/common/presentables/presentables.pb.h"
#include "heroes/roster/LivePreviewCharacter.h"
#include "modes/fighting/CharacterWithHealth.h"
#include "platform/localization/ClientStringsManager.h"
#include "platform/testing/Parse.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/characters/common/characters_codegen.pb.h"
#include "trov/assets/fighting/common/presentables/presentables.pb.h"
#include "zek/assets/client_strings/common/client_strings.pb.h"

namespace modes::FightingUseUtils {
namespace {

using economy::assets::inventory::common::presentables::InventoryUseDescriptionPresentable;
using platform::Parse;
using trov::assets::fighting::common::presentables::CharacterHealPresentable;

// The parameter is the maximum health. The current health is fixed at 0.8 of it, which doesn't
// affect the amounts that items restore.
CharacterWithHealth HeroWithHealth(int most) {
    const auto hero = std::make_shared<heroes::LivePreviewCharacter>(
        std::make_shared<const trov::assets::characters::common::Template>(), nullptr, 1, 1,
        platform::StatTypesManager::StatTypeMap());
    // The template and the map of stat types are empty, so the health is written straight into the
    // hero's stats.
    hero->Change([most](heroes::CharacterValues& now) {
        now.Stats[heroes::CharacterStatId::Health] = base::FP(most);
    });
    return {hero, 0.8f};
}

std::shared_ptr<Item> ItemWith(const std::string& uses,
                               std::initializer_list<const google::protobuf::Message*> shown) {
    // The entries are pasted into a message in text format, which accepts single quotes, so the
    // cases need no escaping.
    auto asset = Parse<economy::InventoryItemKind::Asset>("item {use {" + uses + "}}");
    // Each message becomes a source of its own. With an empty list the item has no presentables
    // and so isn't marked as healing.
    for (const auto* const one : shown) {
        *asset.mutable_presentables()->add_sources()->mutable_data() =
            zek::assets::proto2any::common::Pack(*one);
    }
    const auto item = std::make_shared<Item>("i");
    item->OnAsset(std::make_shared<const economy::InventoryItemKind::Asset>(std::move(asset)));
    return item;
}

TEST(FightingUseUtils, ReturnsTheHealingOfAnItem) {
    // The descriptions are looked up by ID, so the strings have to be added before the cases run.
    // The amount replaces {0}.
    auto& strings = platform::ClientStringsManager::Get();
    strings.AddStringsFromBank(Parse<platform::ClientStringsManager::StringForLookupBank>(R"(
        strings {lookup: 'ID_COMMON_HEALING_BASE_AMOUNT' value {translated: 'Heals {0}'}}
        strings {lookup: 'ID_COMMON_HEALING_BASE_REVIVE' value {translated: 'Revives {0}'}})"));
    const CharacterWithHealth hero = HeroWithHealth(1000);
    enum Kind { None, Heal, Revive };
    const struct {
        const char* Uses;
        Kind IsA;
        // AmountForNobody is the result without a character: 0 for shares, but unchanged for hit
        // points, which don't depend on a hero.
        int AmountForHero, AmountForNobody;
        const char* Text;
    } cases[] = {
        {"entries {type: 'fch' quantity: '0.25'}", Heal, 250, 0, "Heals 250"},
        {"entries {type: 'fmh' quantity: '25'}", Heal, 250, 0, "Heals 250"},
        {"entries {type: 'fch' quantity: '1'}", Heal, 1000, 0, "Heals 1000"},
        {"entries {type: 'fcha' quantity: '150.9'}", Heal, 150, 150, "Heals 150"},
        {"entries {type: 'rss'} entries {type: 'fcra' quantity: '300'}", Revive, 300, 300,
         "Revives 300"},
        {"entries {type: 'rss' quantity: '5'}", None, 0, 0, ""},
    };
    // It marks the items as healing but has no description, so the texts come from the localized
    // strings.
    const CharacterHealPresentable heals;
    // The names are bound by position and must follow the order of the members in the struct
    // above.
    for (const auto& [uses, kind, forHero, forNobody, text] : cases) {
        const auto item = ItemWith(uses, {&heals});
        EXPECT_EQ(IsHealItem(item.get()), kind == Heal) << uses;
        EXPECT_EQ(IsReviveItem(item.get()), kind == Revive) << uses;
        // For the hero with 1000 hit points, '0.25' and '25' both give 250 and '1' gives 1000,
        // while '150.9' hit points lose their fraction.
        EXPECT_EQ(GetHealAmountFromItem(item.get(), &hero).second, forHero) << uses;
        EXPECT_EQ(GetHealAmountFromItem(item.get(), nullptr).second, forNobody) << uses;
        EXPECT_EQ(GetItemUseDescription(item.get(), &hero), text);
        // Not marked as healing.
        EXPECT_FALSE(IsHealOrReviveItem(ItemWith(uses, {}).get())) << uses;
    }
    EXPECT_FALSE(IsHealOrReviveItem(nullptr));
}

TEST(FightingUseUtils, PrefersTheItemsOwnTexts) {
    const auto heals = Parse<CharacterHealPresentable>("use_description {translated: 'heals'}");
    const auto use =
        Parse<InventoryUseDescriptionPresentable>("use_description {translated: 'use'}");
    // Hit points give an amount even without a character, so the localized text would be possible
    // here and the item's own texts must win over it.
    const std::string uses = "entries {type: 'fcha' quantity: '5'}";
    EXPECT_EQ(GetItemUseDescription(ItemWith(uses, {&heals, &use}).get(), nullptr), "use");
    EXPECT_EQ(GetItemUseDescription(ItemWith(uses, {&heals}).get(), nullptr), "heals");
}

TEST(CharacterWithHealth, HealPreviewsMayOutliveTheCharacter) {
    // The health, the seen values and the subscription are declared outside the block, so they
    // outlive the hero created in it.
    const base::BehaviorSubject<float> health(0.8f);
    std::vector<float> seen;
    base::Subscription sub;
    {
        const CharacterWithHealth hero(HeroWithHealth(1000).Character, 0.8f, health, 3,
                                       base::Return(3));
        sub = hero.NormalizeHealthWithPendingHealAsObservable().Subscribe(
            [&](float now) { seen.push_back(now); });
        // With 1000 hit points, 100 adds 0.1 to 0.8, 500 would give 1.3 and is capped at 1, and
        // -50 adds nothing, which leaves 0.8.
        for (const float heal : {100, 500, -50}) hero.SetPendingHeal(heal);
        // The pending heal is still -50, so the health and its preview are both 0.5.
        health.OnNext(0.5f);
        EXPECT_EQ(hero.NormalizedHealth(), 0.5f);
        EXPECT_EQ(hero.NormalizeHealthWithPendingHeal(), 0.5f);
    }
    // The hero is gone by now, but the subscriber still receives this last value.
    health.OnNext(0);
    // The floats are compared exactly. The sum 0.8f + 0.1f is written out because it rounds to a
    // different float than 0.9f.
    EXPECT_EQ(seen, (std::vector<float>{0.8f, 0.8f + 0.1f, 1, 0.8f, 0.5f, 0}));
}

}  // namespace
}  // namespace modes::FightingUseUtils
