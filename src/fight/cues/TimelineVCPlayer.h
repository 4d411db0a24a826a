/*
 * Ties timelines to simulation components, with one run for each pair of target and timeline name.
 */
#pragma once

#include "fight/cues/VisualCuesPlayer.h"
#include "fight/timelines/TimelineBindings.h"
#include "simulation/model/ScriptComponents.h"

namespace fight {

/// Plays timelines for as long as the components that request them exist.
class TimelineVCPlayer final
    : public RefCountedVisualCuePlayer<simulation::ActiveTimelineComponent> {
public:
    using RefCountedVisualCuePlayer::RefCountedVisualCuePlayer;

protected:
    using Component = simulation::ActiveTimelineComponent;

    Key GetKey(const Component& component) const override {
        // The source isn't part of the key, so requests from two sources for the same timeline on
        // one target share a run, which follows the latest request.
        return {component.Target, component.TimelineName.Id};
    }
    void Play(const Frames& frames, const Now& now) override;
    void Follow(const Frames& frames, const Now& now) override;
    void Stop(const Frames& frames, const Component& component) override;

private:
    struct Run {
        Key What;
        TimelineInstanceID Id;
    };
    std::vector<Run> _runs;
};

}  // namespace fight
