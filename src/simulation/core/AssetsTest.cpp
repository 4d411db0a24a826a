/*
 * Checks how an asset database finds assets, keeps additions to a copy out of the original, and
 * reports bad content. The lookups go by reference, by path and by class. The loop over faulty
 * members makes a new `Toy` for each case, because every case adds an asset at the same path.
 */
#include "simulation/core/Assets.h"

#include <gtest/gtest.h>

#include "base/Exception.h"
#include "simulation/core/ToySimulation.h"

namespace simulation::toy {
namespace {

TEST(AssetDatabase, FindsByReferencePathAndClass) {
    Toy toy;
    const auto* config = toy.Assets.FindByPath<ToyConfig>("Toy/Config");
    ASSERT_TRUE(config);
    EXPECT_EQ(toy.Assets.Find(AssetRef<SimulationConfigBase>(config)), config);
    EXPECT_EQ(toy.Assets.Find(config->Ball), toy.Assets.FindByPath("Toy/Ball"));
    // The GUID exists but belongs to a config, so asking for a `Map` yields null.
    EXPECT_EQ(toy.Assets.Find(AssetRef<Map>(config->Guid)), nullptr);
    EXPECT_EQ(toy.Assets.Find(AssetRef<Map>(AssetGuid{1})), nullptr);
    EXPECT_EQ(toy.Assets.Find(AssetRef<>()), nullptr);
}

TEST(AssetDatabase, AssetsOfASimulationAreNotShared) {
    Toy toy;
    AssetDatabase own(toy.Assets);
    Map& map = own.Add(std::make_unique<Map>(), "Dynamic/Map");
    EXPECT_EQ(own.FindByPath("Dynamic/Map"), &map);
    EXPECT_TRUE(own.FindByPath("Toy/Ball"));
    EXPECT_FALSE(toy.Assets.FindByPath("Dynamic/Map"));
    EXPECT_THROW(own.Add(std::make_unique<Map>(), "Toy/Ball"), base::ArgumentError);
}

TEST(AssetDatabase, ErrorsContainTheAssetAndTheMember) {
    const std::pair<const char*, const char*> cases[] = {
        {R"({"Chance": "high"})", "Asset A: Chance: expected a number"},
        {R"({"Chanse": 1})", "Asset A: Chanse: unknown member"},
        {R"({"Ball": "Toy/Nothing"})", R"(Asset A: Ball: unknown value "Toy/Nothing")"},
        {R"({"Ball": "A"})", ""}};
    for (const auto& [fields, message] : cases) {
        Toy toy;
        // `fields + 1` skips the opening brace, so the members continue the object begun here: the
        // first case becomes `[{"class": "ToyConfig", "path": "A", "Chance": "high"}]`.
        toy.Assets.AddContent(R"([{"class": "ToyConfig", "path": "A", )" + std::string(fields + 1) +
                              "]");
        try {
            EXPECT_TRUE(toy.Assets.FindByPath("A"));
            // Reached only if nothing was thrown, so a case that expects an error fails here.
            EXPECT_STREQ(message, "");
        } catch (const base::FormatError& error) {
            EXPECT_STREQ(error.what(), message);
        }
    }
}

}  // namespace
}  // namespace simulation::toy
