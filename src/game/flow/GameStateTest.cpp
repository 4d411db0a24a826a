/*
 * Runs a `GameStateNull` against packed content to check how a state owns its assets. Loads and
 * instances belong to the state: they live until `OnStateExited`, and destroying the state drops
 * its pending callbacks. Tasks finish only while `world` is stepped, so the test drives every wait
 * itself.
 */
#include "game/flow/GameState.h"

#include <gtest/gtest.h>

#include "base/MainThread.h"
#include "base/TestFolder.h"
#include "engine/assets/AssetSystem.h"
#include "engine/assets/ContentTesting.h"
#include "engine/assets/ReadAsset.h"
#include "engine/core/World.h"

namespace game {
namespace {

TEST(GameState, KeepsItsAssetsLoadedUntilItIsLeft) {
    const base::TestFolder folder;
    engine::World world;
    const engine::AssetSystem assets({engine::PackedContent() / "app", "", folder.Path()});
    const auto await = [&](const auto& task) {
        while (!task.IsDone()) world.Step();
        return task.Get();
    };
    await(engine::AddressableManager::Instance().EnsureInitializationStarted());

    auto state = std::make_unique<GameStateNull>();
    const std::string scene = "scenes/empty";
    // Neither load has finished when the other starts, so both requests overlap and must still
    // yield the same asset.
    const auto first = state->LoadAssetAsync<engine::NodeAsset>(scene);
    const auto second = state->LoadAssetAsync<engine::NodeAsset>(scene);
    EXPECT_TRUE(state->IsLoadingAssets());
    const engine::Ref<engine::NodeAsset> asset = await(first);
    ASSERT_TRUE(asset);
    EXPECT_EQ(asset, await(second));
    // The address exists, but asking for it as another asset type gives null.
    EXPECT_EQ(await(state->LoadAssetAsync<engine::BytesAsset>(scene)), nullptr);

    EXPECT_EQ(await(state->LoadAssetAsync<engine::NodeAsset>("none")), nullptr);
    EXPECT_FALSE(state->IsAssetLoaded("none"));
    EXPECT_FALSE(state->IsLoadingAssets());

    engine::Ref<engine::Node> copy;
    state->InstantiateAsset(scene, [&](engine::Node* node) { copy = node; });
    EXPECT_TRUE(copy);
    state->OnStateExited();
    EXPECT_FALSE(copy) << "the instance must be destroyed together with its asset";
    world.Step();
    EXPECT_FALSE(asset);

    bool called = false;
    state->LoadAndInstantiateAsset(scene, [&](engine::Node*) { called = true; });
    // The load is still pending here; the ten steps give it time to finish and call back.
    state = nullptr;
    for (int i = 0; i < 10; ++i) world.Step();
    EXPECT_FALSE(called);
}

}  // namespace
}  // namespace game
