#pragma once

#include "engine/sound/AudioSource.h"

namespace engine {

/// Takes what all events sound like to the filters of its node, before it is heard: they may record
/// or change it. The node needs a source without a clip, which plays. One at a time.
class SonvexToNorvuAudioBridge final : public AudioFilter, public AudioTail {
public:
    bool MuteSonvexDeviceOutput = true;  ///< it is heard from here only
    OBJECT_FIELDS(SonvexToNorvuAudioBridge, AudioFilter, MuteSonvexDeviceOutput)

    void ProcessEvents(std::span<float> samples, int channels) override;
    void Process(std::span<float> samples, int channels) override;

    void OnEnable() override;
    void OnDisable() override;

private:
    std::vector<float> _captured;  // of this block; both are called under the mixer's lock
    size_t _count = 0;
};

/// Exchanges left and right of what its node's sources play.
class StereoSwitcherAudioFilter final : public AudioFilter {
public:
    bool StereoSwitch = false;
    OBJECT_FIELDS(StereoSwitcherAudioFilter, AudioFilter, StereoSwitch)

    void Process(std::span<float> samples, int channels) override;
};

}  // namespace engine
