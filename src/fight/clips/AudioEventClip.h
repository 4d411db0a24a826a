#pragma once

#include "engine/audio/AudioEngine.h"
#include "fight/timelines/TimelineClip.h"

namespace engine {
ENUM_NAMES(OnStopBehaviour, KeepPlaying, StopPlaying)
}

namespace fight {

/// Plays a sound for whom it is about.
class AudioEventClip final : public TimelineClip {
public:
    std::string AudioEvent;  ///< its path
    engine::OnStopBehaviour OnStopBehaviour = engine::OnStopBehaviour::KeepPlaying;
    OBJECT_FIELDS(AudioEventClip, TimelineClip, AudioEvent, OnStopBehaviour)

protected:
    void OnGraphStart() override { _hasPlayed = false; }
    void OnBehaviourPlay() override;
    void OnBehaviourPause() override;

private:
    engine::Ref<engine::Node> _source;
    bool _hasPlayed = false;  // a fighter who freezes goes back by a moment
};

}  // namespace fight
