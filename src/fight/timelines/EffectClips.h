#pragma once

#include <optional>
#include <vector>

#include "engine/animation/Animator.h"
#include "fight/effects/SplineConstraint.h"
#include "fight/effects/VFXSampler.h"
#include "fight/timelines/TimelineClip.h"

namespace fight {

class AttachmentTransforms;

/// Where an object is attached to a character.
struct TimelineAttachmentSettings {
    std::string AttachmentID;
    engine::Vector3 PositionOffset;
    engine::Vector3 RotationOffset;  ///< in degrees
    engine::Vector3 Scale = engine::Vector3::One;
    float SmoothTime = 0;  ///< time in seconds by which the object lags behind; 0 for none
    /// The point whose rotation is followed, if it is another one.
    std::string RotationAttachmentID;
    FIELDS(TimelineAttachmentSettings, AttachmentID, PositionOffset, RotationOffset, Scale,
           SmoothTime, RotationAttachmentID)
};

/// Keeps a node of a timeline at an attachment point.
class TimelineAttachment {
public:
    void Attach(engine::Node& object, const engine::Node& owner, AttachmentTransforms* points,
                const TimelineAttachmentSettings& settings);
    /// Moves the node to its target. Call it in each frame.
    void Follow();
    /// Returns the node to the timeline, without moving it.
    void Detach(engine::Node& owner);

private:
    engine::Ref<engine::Node> _object, _point;
    engine::Vector3 _offset, _place, _velocity;
    float _smoothTime = 0;
};

/// Attaches a node of the timeline to a character.
class AttachToCharacterClip final : public TimelineClip {
public:
    engine::Ref<engine::Node> Object;
    TimelineAttachmentSettings Settings;
    OBJECT_FIELDS(AttachToCharacterClip, TimelineClip, Object, Settings)

protected:
    void OnBehaviourPlay() override;
    void ProcessFrame() override { _attachment.Follow(); }
    void OnBehaviourPause() override { _attachment.Detach(*Run().Owner); }

private:
    TimelineAttachment _attachment;
};

/// Shows a node below the timeline's own and advances the effects on it. Particles that still fly
/// at the end of the clip die out first, and keep the node visible until then.
class ShowTrack final : public TimelineClip {
public:
    std::string Node;        ///< path of the node
    std::uint32_t Seed = 1;  ///< 0 for a random seed
    std::optional<TimelineAttachmentSettings> AttachmentSettings;
    OBJECT_FIELDS(ShowTrack, TimelineClip, Node, Seed, AttachmentSettings)

protected:
    void OnCreate() override;
    void OnBehaviourPlay() override;
    void ProcessFrame() override;
    void OnBehaviourPause() override;
    void OnGraphStop() override { Hide(true); }
    bool OutlastsInterrupt() const override { return true; }

private:
    void Sow();
    void Hide(bool atOnce);

    engine::Ref<engine::Node> _node;
    TimelineAttachment _attachment;
    std::vector<IVFXSampler*> _samplers;  // valid as long as the node exists
    // The clip's time when the effects were last simulated. Negative before that.
    float _simulated = -1;
};

/// Bends a chain of nodes along a spline.
class SplineConstraintClip final : public TimelineClip {
public:
    engine::Ref<SplineConstraint> Constraint;
    float Influence = 1;
    OBJECT_FIELDS(SplineConstraintClip, TimelineClip, Constraint, Influence)
    FORMER_FIELDS({"weight", "Influence"})

protected:
    void OnBehaviourPlay() override;
    void ProcessFrame() override;
    void OnBehaviourPause() override;
};

/// Makes an actor play an animation, which overrides his others.
class ClipTrack final : public TimelineClip {
public:
    ClipTrack() { BindingId = "MainActor"; }

    std::string Clip;
    float ClipTime = 0;  ///< position in the animation at which it starts
    OBJECT_FIELDS(ClipTrack, TimelineClip, Clip, ClipTime)

protected:
    void OnBehaviourPlay() override;
    void ProcessFrame() override;
    void OnBehaviourPause() override;

private:
    engine::Ref<engine::Animator> _animator;
    engine::Animator::ClipId _id = 0;
};

}  // namespace fight
