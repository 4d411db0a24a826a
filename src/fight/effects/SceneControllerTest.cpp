#include "fight/effects/SceneController.h"

#include <gtest/gtest.h>

#include "base/testing/Waiting.h"
#include "engine/Application.h"
#include "engine/assets/ContentTesting.h"
#include "engine/core/World.h"
#include "fight/Components.h"
#include "fight/effects/PropsController.h"

namespace fight {
namespace {

TEST(SceneController, ShowsThePropsOfTheActiveSceneAndSkipsMissingScenes) {
    engine::Application application({.Output = engine::ApplicationSettings::Outputs::None});
    RegisterComponents();
    const auto scene = [](const std::string& name) {
        return R"({"name": ")" + name + R"(", "children": [{"name": ")" + name + R"( props",
            "components": [{"class": "PropsController",
                "Props": [{"Name": "lamp", "RelativeTransformPath": "lamp",
                           "EnabledByDefault": true}],
                "States": [{"Name": "Off", "Settings": [{"PropName": "lamp"}]}]}],
            "children": [{"name": "lamp"}]}]})";
    };
    const engine::Content content(
        {{"scenes/yard.scene.json", scene("yard")}, {"scenes/roof.scene.json", scene("roof")}});
    engine::AssetSystem assets(content.Settings());
    base::Await(assets.Initialize());
    engine::World& world = application.World();
    auto& controller = engine::Node::Create("Map").AddComponent<SceneController>();
    EXPECT_TRUE(controller.IsReady());

    controller.Scenes = {{"yard", "scenes/yard"}, {"lost", "scenes/lost"}, {"roof", "scenes/roof"}};
    std::vector<std::string> failed;
    const auto onFailed = [&](const std::string& address, const std::exception_ptr& error) {
        EXPECT_TRUE(error);
        failed.push_back(address);
    };
    controller.LoadScenes(onFailed);
    EXPECT_FALSE(controller.IsReady());
    while (!controller.IsReady()) application.Run(1);
    EXPECT_EQ(failed, std::vector<std::string>{"scenes/lost"});
    const auto isLit = [&](const char* name) {
        return world.FindScene(name)->Roots().front()->Children().front()->ActiveSelf();
    };
    EXPECT_EQ(world.ActiveScene().Name(), "yard");
    EXPECT_TRUE(isLit("yard") && !isLit("roof"));
    for (const auto& [key, active] :
         {std::pair{"roof", "roof"}, {"lost", "roof"}, {"unknown", "roof"}, {"yard", "yard"}}) {
        controller.SetActiveScene(key);
        EXPECT_EQ(world.ActiveScene().Name(), active) << key;
        for (const char* const name : {"yard", "roof"}) {
            EXPECT_EQ(isLit(name), name == std::string_view(active)) << name << " after " << key;
        }
    }
    controller.UnloadScenes();
    EXPECT_FALSE(controller.IsReady());
    EXPECT_FALSE(world.FindScene("yard") || world.FindScene("roof"));

    // On a device that can't handle the full workload.
    render::MxRenderingConfig::Instance.desiredSceneWorkload = {.enabled = true,
                                                                .triangleCount = 1000};
    controller.Scenes = {{"yard", "scenes/yard", "scenes/roof"},
                         {"roof", "scenes/yard"},
                         {"lost", "scenes/roof", "scenes/lost_lod3"}};
    controller.LoadScenes(onFailed);
    render::MxRenderingConfig::Instance = {};
    while (!controller.IsReady()) application.Run(1);
    EXPECT_EQ(world.ActiveScene().Name(), "roof");
    EXPECT_TRUE(world.FindScene("yard"));
    EXPECT_EQ(failed.back(), "scenes/lost_lod3");
}

}  // namespace
}  // namespace fight
