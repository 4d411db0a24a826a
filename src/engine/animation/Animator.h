#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Component.h"

namespace engine {

/// Shows a body in the clips that it is told to, by their names. There are two layers: in the lower
/// one a state plays or blends into the next one; above it lie the clips of timelines, the newest
/// on top.
///
/// Nothing goes on by itself: whoever plays something sets its time in each frame. So freezes, slow
/// motion and ways back in time need nothing of their own.
class Animator : public Component {
public:
    static const std::vector<Animator*>& All();
    OBJECT_FIELDS(Animator, Component)

    /// A clip at a time in seconds.
    struct Moment {
        std::string Clip;
        float Time = 0;
    };

    // The lower layer.
    void Play(std::string_view state, float time);
    /// `share` of the way from what fades out, 0 to 1.
    void Blend(std::string_view from, float fromTime, std::string_view to, float time, float share);

    // The upper layer.
    using ClipId = int;
    ClipId AddClip(std::string_view clip);
    void SetClipTime(ClipId id, float time);
    void RemoveClip(ClipId id);

    /// By its number in the body, of which the hips are 0; null for one that it doesn't have.
    virtual Node* FindBone(int) const { return nullptr; }

    /// 0 for a clip that it doesn't have.
    virtual float LengthOf(std::string_view clip) const = 0;
    /// Shows the layers now. Each frame does so in its entry for animators.
    virtual void Evaluate() = 0;

    void OnEnable() override;
    void OnDisable() override;

protected:
    struct Shown {
        Moment From, To;
        float Share = 1;  ///< of `To`
    };
    /// The clip on top, or the states below. None while nothing has been played.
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
