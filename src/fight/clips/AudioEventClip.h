#pragma once

#include "engine/audio/AudioEngine.h"
#include "fight/timelines/TimelineClip.h"

namespace engine {
ENUM_NAMES(OnStopBehaviour, KeepPlaying, StopPlaying)
}

namespace fight {

/// Plays a sound at the node that the clip is bound to.
class AudioEventClip final : public TimelineClip {
public:
    std::string AudioEvent;  ///< path of the event
    engine::OnStopBehaviour OnStopBehaviour = engine::OnStopBehaviour::KeepPlaying;
    OBJECT_FIELDS(AudioEventClip, TimelineClip, AudioEvent, OnStopBehaviour)

protected:
    void OnGraphStart() override { _hasPlayed = false; }
    void OnBehaviourPlay() override;
    void OnBehaviourPause() override;

private:
    engine::Ref<engine::Node> _source;
    bool _hasPlayed = false;  // prevents a repetition when a freeze sets the timeline back slightly
};

}  // namespace fight
