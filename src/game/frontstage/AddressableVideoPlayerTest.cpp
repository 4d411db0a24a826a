/*
 * Plays a real video and a damaged one through the component in an application without output.
 * Errors are counted by listening to the log. It checks that a clip is unloaded after playing
 * once, and that each failure is logged exactly once and leaves the player stopped.
 */
#include "game/frontstage/AddressableVideoPlayer.h"

#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/testing/Waiting.h"
#include "engine/Application.h"
#include "engine/assets/AddressableManager.h"
#include "engine/assets/ContentTesting.h"
#include "engine/device/Log.h"

namespace game {
namespace {

TEST(AddressableVideoPlayer, PlaysAVideoOnceAndEndsIfItCannotBeLoaded) {
    engine::Application application({.Output = engine::ApplicationSettings::Outputs::None});
    const std::string colors = base::ReadFile("src/engine/video/Colors.webm");
    // The broken video is the first 99 bytes of the good one, so its address exists but it can't
    // be loaded as a clip.
    const engine::Content content(
        {{"films/colors.webm", colors}, {"films/broken.webm", colors.substr(0, 99)}});
    const engine::AssetSystem assets(content.Settings());
    base::Await(engine::AddressableManager::Instance().EnsureInitializationStarted());
    int errors = 0;
    const auto logging = engine::Log::Listen([&](const engine::Log::Message& message) {
        if (message.Type == engine::LogType::Error) ++errors;
    });
    const auto runUntil = [&](const std::function<bool()>& condition) {
        base::RunFramesUntil(condition, [&] { application.Run(1); });
    };

    engine::Node& node = engine::Node::Create("screen");
    const auto& player = node.AddComponent<engine::VideoPlayer>();
    auto& videos = node.AddComponent<AddressableVideoPlayer>();
    videos.VideoClipRefs = {"films/colors", "films/broken"};
    videos.PlayVideo(0);
    runUntil([&] { return player.Picture(); });
    // This reference becomes null when the clip is destroyed, so the next wait ends only after the
    // component has released the asset.
    const engine::Ref<engine::VideoClip> clip = player.Clip;
    runUntil([&] { return !clip; });
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_EQ(errors, 0);

    // 1 is the damaged file; 2 and -1 lie just outside the list of two videos.
    for (const int index : {1, 2, -1}) {
        errors = 0;
        videos.PlayVideo(index);
        runUntil([&] { return errors > 0; });
        // A few more frames would reveal a second error or a late start of playback.
        application.Run(3);
        EXPECT_FALSE(player.IsPlaying()) << index;
        EXPECT_EQ(errors, 1) << index;
    }
}

}  // namespace
}  // namespace game
