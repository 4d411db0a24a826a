/*
 * Tests three separate parts of the fighting code: the report resolved from a fight's setup, the
 * offset of a text in a comic panel, and the preloading of assets. The first two are plain calls
 * that take messages parsed from text. The last one needs a TestClient, which creates the manager
 * and holds the asset that is to be loaded.
 */
#include <google/protobuf/util/message_differencer.h>
#include <gtest/gtest.h>

#include "modes/fighting/FightResolveFromSetup.h"
#include "modes/fighting/FightingAssetManager.h"
#include "modes/fighting/Panels.h"
#include "platform/testing/Parse.h"
#include "platform/testing/TestClient.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/assets/fighting/common/panels/panels.pb.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"

namespace modes {
namespace {

using platform::Parse;
using trov::assets::fighting::common::encounters::FightEncounterResolveData;
using trov::services::fighting::common::v1::FightSetup;

TEST(FightResolveFromSetup, HeroesKeepTheirInitialHealth) {
    // The heroes cover three cases: a given health, an empty health message, which counts as 0,
    // and no message at all, which gives full health.
    const auto report = FightResolveFromSetup(Parse<FightSetup>(R"(
        fight_i_d: "f"
        left {
            main { template_i_d: "aska" identifier: "mine" starting_health { value: 16384 } }
            bench { template_i_d: "torv" starting_health {} }
        }
        right { main { template_i_d: "borin" } })"));
    // The raw value is the stat times 65536, so 16384 goes with 0.25 and 65536 with 1.
    const auto hero = [](const std::string& id, int raw, const std::string& health) {
        return "character: '" + id + "' health { value: " + std::to_string(raw) +
               " } stats { fields { key: 'Health' value { number_value: " + health + " } } }";
    };
    const auto expected = Parse<FightEncounterResolveData>(
        "left { main {" + hero("aska", 16384, "0.25") + "} bench {" + hero("torv", 0, "0") +
        "} } right { main {" + hero("borin", 65536, "1") +
        "} } fight_stats { fields { key: 'FightTime' value { number_value: 0 } } }"
        " perf_stats { fields { key: 'CPUTime' value { number_value: 0 } } }");
    // Equals treats an unset message field as different from an empty one, so the health of "torv"
    // must be present in the report although it is 0.
    EXPECT_TRUE(google::protobuf::util::MessageDifferencer::Equals(report, expected))
        << report.DebugString();
}

TEST(FightResolveFromSetup, FailsForATeamWithoutAMainHero) {
    // The right team has a bench but no main hero, while the left team's main hero is present,
    // though empty.
    EXPECT_THROW(FightResolveFromSetup(Parse<FightSetup>("left { main {} } right { bench {} }")),
                 base::ArgumentError);
}

TEST(Panels, ATextsOffsetIsRelativeToItsPanel) {
    using namespace trov::assets::fighting::common::panels;
    const auto panel = Parse<ComicStripPanel>("offset { x: 10 y: 20 }");
    // The offsets are added: 10 + 1.5 is 11.5 and 20 - 4 is 16. These values are exact as floats,
    // so they can be compared with EXPECT_EQ.
    const auto offset = GetOffsetOf(panel, Parse<ComicStripPanelText>("offset { x: 1.5 y: -4 }"));
    EXPECT_EQ(offset.x(), 11.5f);
    EXPECT_EQ(offset.y(), 16);
    // A text without an offset of its own sits at the panel's offset.
    EXPECT_EQ(GetOffsetOf(panel, {}).y(), 20);
}

TEST(FightingAssetManager, KeepsPreloadedAssetsInMemory) {
    platform::TestClient client({platform::CreateManager<FightingAssetManager>});
    auto& manager = client.Get<FightingAssetManager>();
    using Stats = FightingAssetManager::CharacterStats;
    client.Assets.Put("fighting", "stats/aska", Parse<Stats>("health { value: 65536 }"));
    // Declared before the subscription whose callback writes to it, so it is destroyed after it.
    size_t count = 0;
    const auto subscription =
        manager.ObserveAllCharacterStats().Subscribe([&](const auto& all) { count = all.size(); });
    const auto preloaded = manager.PreloadAll();
    client.LoadAssets();
    // The observer has the stats before the result of PreloadAll is taken with Get.
    EXPECT_EQ(count, 1);
    preloaded.Get();
    // ASSERT ends the test if nothing is loaded, before a result is dereferenced below. The path
    // must work with and without its scheme.
    ASSERT_TRUE(manager.Load<Stats>("stats/aska"));
    EXPECT_EQ(manager.Load<Stats>("zek://stats/aska")->health().value(), 65536);
}

}  // namespace
}  // namespace modes
