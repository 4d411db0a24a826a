#pragma once

#include <string>
#include <vector>

#include "engine/assets/AssetHandle.h"
#include "engine/video/VideoPlayer.h"

namespace game {

/// Plays videos out of the content with the player on its node, each once: the first one as soon as
/// it is there. They are as loud as the game's effects. Main thread.
class AddressableVideoPlayer final : public engine::Component {
public:
    std::vector<std::string> VideoClipRefs;  ///< addresses
    OBJECT_FIELDS(AddressableVideoPlayer, Component, VideoClipRefs)

    /// Plays one of them, in place of the one that plays.
    void PlayVideo(int index);

    void OnCreate() override;
    void Update() override;

private:
    engine::Ref<engine::VideoPlayer> _videoPlayer;
    engine::DisposableOperationHandleWrapper<engine::VideoClip> _clip;
};

}  // namespace game
