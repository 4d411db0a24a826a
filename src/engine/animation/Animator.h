#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Component.h"

namespace engine {

/// Base class of components that animate a body with clips, which are identified by name. There are
/// two layers: the lower one plays a state or blends from one state into the next; above it are the
/// clips of timelines, the newest on top.
///
/// Clips don't advance by themselves: the caller sets their times in each frame. Freezes, slow
/// motion and rewinding therefore need no special support.
class Animator : public Component {
public:
    static const std::vector<Animator*>& All();
    OBJECT_FIELDS(Animator, Component)

    /// A clip and the time within it, in seconds.
    struct Moment {
        std::string Clip;
        float Time = 0;
    };

    // The lower layer.
    void Play(std::string_view state, float time);
    /// `share` is the weight of `to`, from 0 to 1.
    void Blend(std::string_view from, float fromTime, std::string_view to, float time, float share);

    // The upper layer.
    using ClipId = int;
    ClipId AddClip(std::string_view clip);
    void SetClipTime(ClipId id, float time);
    void RemoveClip(ClipId id);

    /// Returns a bone of the body by its number, which is 0 for the hips, or null if there is no
    /// such bone.
    virtual Node* FindBone(int) const { return nullptr; }

    /// Returns the clip's length in seconds, or 0 if there is no such clip.
    virtual float LengthOf(std::string_view clip) const = 0;
    /// Applies the layers to the body. The frame's `Animators` entry calls this once per frame.
    virtual void Evaluate() = 0;

    void OnEnable() override;
    void OnDisable() override;

protected:
    struct Shown {
        Moment From, To;
        float Share = 1;  ///< weight of `To`
    };
    /// Returns the topmost clip, or the states if there is none. Null if nothing has been played
    /// yet.
    const Shown* Current() const;

private:
    struct Clip {
        ClipId Id;
        Shown What;
    };
    Shown _states;
    std::vector<Clip> _clips;
    ClipId _lastClip = 0;
};

}  // namespace engine
