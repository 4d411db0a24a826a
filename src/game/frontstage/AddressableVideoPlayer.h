#pragma once

#include <string>
#include <vector>

#include "engine/assets/AssetHandle.h"
#include "engine/video/VideoPlayer.h"

namespace game {

/// Plays videos from the content on the `VideoPlayer` of its node. Each video plays once, the first
/// one as soon as it is loaded. The volume is that of the sound effects. Main thread only.
class AddressableVideoPlayer final : public engine::Component {
public:
    std::vector<std::string> VideoClipRefs;  ///< content addresses
    OBJECT_FIELDS(AddressableVideoPlayer, Component, VideoClipRefs)

    /// Plays a video of `VideoClipRefs` in place of the current one.
    void PlayVideo(int index);

    void OnCreate() override;
    void Update() override;

private:
    engine::Ref<engine::VideoPlayer> _videoPlayer;
    engine::DisposableOperationHandleWrapper<engine::VideoClip> _clip;
};

}  // namespace game
