#pragma once

#include "engine/sound/AudioSource.h"

namespace engine {

/// Passes the mix of all events through the filters of its node before it is heard, so that they
/// can record or change it. The node needs a playing source without a clip. There can be only one
/// such component.
class SonvexToNorvuAudioBridge final : public AudioFilter, public AudioTail {
public:
    bool MuteSonvexDeviceOutput = true;  ///< events are only heard through this node
    OBJECT_FIELDS(SonvexToNorvuAudioBridge, AudioFilter, MuteSonvexDeviceOutput)

    void ProcessEvents(std::span<float> samples, int channels) override;
    void Process(std::span<float> samples, int channels) override;

    void OnEnable() override;
    void OnDisable() override;

private:
    std::vector<float> _captured;  // from this block; both functions run while the mixer is locked
    size_t _count = 0;
};

/// Swaps left and right in everything that its node's sources play.
class StereoSwitcherAudioFilter final : public AudioFilter {
public:
    bool StereoSwitch = false;
    OBJECT_FIELDS(StereoSwitcherAudioFilter, AudioFilter, StereoSwitch)

    void Process(std::span<float> samples, int channels) override;
};

}  // namespace engine
