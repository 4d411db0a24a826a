#pragma once

#include <optional>
#include <vector>

#include "engine/animation/Animator.h"
#include "fight/effects/SplineConstraint.h"
#include "fight/effects/VFXSampler.h"
#include "fight/timelines/TimelineClip.h"

namespace fight {

class AttachmentTransforms;

/// Where something hangs on a character.
struct TimelineAttachmentSettings {
    std::string AttachmentID;
    engine::Vector3 PositionOffset;
    engine::Vector3 RotationOffset;  ///< in degrees
    engine::Vector3 Scale = engine::Vector3::One;
    float SmoothTime = 0;              ///< seconds by which it lags behind; 0: not at all
    std::string RotationAttachmentID;  ///< whose turns it follows, if that is another point
    FIELDS(TimelineAttachmentSettings, AttachmentID, PositionOffset, RotationOffset, Scale,
           SmoothTime, RotationAttachmentID)
};

/// Holds a node of a timeline at such a point.
class TimelineAttachment {
public:
    void Attach(engine::Node& object, const engine::Node& owner, AttachmentTransforms* points,
                const TimelineAttachmentSettings& settings);
    /// Goes where its target is; to be called in each frame.
    void Follow();
    /// Gives it back to the timeline, where it is now.
    void Detach(engine::Node& owner);

private:
    engine::Ref<engine::Node> _object, _point;
    engine::Vector3 _offset, _place, _velocity;
    float _smoothTime = 0;
};

/// Lets a node of the timeline hang on a character.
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

/// Shows a node below the timeline's own, whose effects go through their time meanwhile. Particles
/// that still fly then die out, and keep it there.
class ShowTrack final : public TimelineClip {
public:
    std::string Node;        ///< its path
    std::uint32_t Seed = 1;  ///< 0: by chance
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
    std::vector<IVFXSampler*> _samplers;  // they live as long as the node
    float _simulated = -1;                // its time when they were last told of it; below 0: never
};

/// Draws nodes along a spline.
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

/// Lets somebody play a clip, above all else that he does.
class ClipTrack final : public TimelineClip {
public:
    ClipTrack() { BindingId = "MainActor"; }

    std::string Clip;
    float ClipTime = 0;  ///< of the clip when it begins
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
