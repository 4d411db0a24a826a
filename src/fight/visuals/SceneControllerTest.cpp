/*
 * Checks that a scene that can't be loaded neither keeps the controller from becoming ready nor
 * breaks switching between the scenes that did load.
 */
#include "fight/visuals/SceneController.h"

#include <gtest/gtest.h>

#include "engine/Application.h"
#include "engine/assets/ContentTesting.h"
#include "engine/core/World.h"

namespace fight {
namespace {

TEST(SceneController, GoesOnWithoutScenesThatCannotBeLoaded) {
    engine::Application application({.Output = engine::ApplicationSettings::Outputs::None});
    // Only yard and roof have content. "lost" is requested below without any, so its load must
    // fail.
    const engine::Content content({{"scenes/yard.scene.json", R"({"name": "yard"})"},
                                   {"scenes/roof.scene.json", R"({"name": "roof"})"}});
    engine::AssetSystem assets(content.Settings());
    engine::Await(assets.Initialize());
    engine::World& world = application.World();
    auto& controller = engine::Node::Create("Map").AddComponent<SceneController>();
    EXPECT_TRUE(controller.IsReady());

    controller.Scenes = {{"yard", "scenes/yard"}, {"lost", "scenes/lost"}, {"roof", "scenes/roof"}};
    controller.LoadScenes();
    EXPECT_FALSE(controller.IsReady());
    // Loading needs application frames to progress. The limit of 1000 makes a load that never ends
    // fail at the next assertion instead of hanging.
    for (int i = 0; i < 1000 && !controller.IsReady(); ++i) application.Run(1);
    ASSERT_TRUE(controller.IsReady());
    EXPECT_EQ(world.ActiveScene().Name(), "yard");
    // The rows share one controller, so their order matters: "lost" and "unknown" expect the roof
    // that the first row activated.
    for (const auto& [key, active] :
         {std::pair{"roof", "roof"}, {"lost", "roof"}, {"unknown", "roof"}, {"yard", "yard"}}) {
        controller.SetActiveScene(key);
        EXPECT_EQ(world.ActiveScene().Name(), active) << key;
    }
    controller.UnloadScenes();
    EXPECT_FALSE(controller.IsReady());
    EXPECT_FALSE(world.FindScene("yard") || world.FindScene("roof"));
}

}  // namespace
}  // namespace fight
