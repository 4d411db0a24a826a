/*
 * Loads every asset listed in the simulation content files and checks that each reference in it
 * leads to an existing asset. The paths are relative, so the test has to run from the directory
 * that holds the content.
 */
#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/Json.h"
#include "simulation/testing/TestSimulation.h"

namespace simulation {
namespace {

TEST(Content, IsValidAndHasNoMissingReferences) {
    TestContent content;
    for (const auto& file : std::filesystem::directory_iterator("content/simulation")) {
        for (const base::Json& each : base::ParseJson(base::ReadFile(file.path()))) {
            const auto path = each["path"].get<std::string>();
            const AssetObject* asset = nullptr;
            // An asset that fails to load ends the test here, whereas missing references below are
            // collected and all reported.
            ASSERT_NO_THROW(asset = content.Assets.FindByPath(path)) << path;
            ASSERT_TRUE(asset) << path;
            std::vector<AssetGuid> references;
            AssetDatabase::AddReferences(asset->Class(), asset, references);
            for (const AssetGuid reference : references) {
                EXPECT_TRUE(content.Assets.Find(AssetRef<>(reference)))
                    << path << " refers to " << reference.ToString();
            }
        }
    }
}

}  // namespace
}  // namespace simulation
