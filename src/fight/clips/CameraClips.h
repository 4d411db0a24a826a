#pragma once

#include "engine/core/Curve.h"
#include "fight/camera/CameraController.h"
#include "fight/effects/SplineConstraint.h"
#include "fight/timelines/TimelineClip.h"

namespace fight {

/// Modifies the gameplay camera. A clip with default settings brings back the unmodified view.
class GameplayCameraModifierClip final : public TimelineClip {
public:
    GameplayCameraModifierSettings Settings;
    /// Fades the modifier in and out over the clip's duration.
    std::optional<fight::BlendInfo> BlendInfo;
    OBJECT_FIELDS(GameplayCameraModifierClip, TimelineClip, Settings, BlendInfo)

protected:
    void OnBehaviourPlay() override;
    void ProcessFrame() override;
    void OnBehaviourPause() override;

private:
    std::uint32_t _id = 0;
};

/// Shakes the gameplay camera with decreasing strength.
class GameplayCameraShakeClip final : public TimelineClip {
public:
    GameplayCameraShakeSettings Settings;
    ShakeDirection Direction = ShakeDirection::Up;
    /// Strength over the clip's normalized time. Without keys, the shake fades out linearly.
    engine::Curve Decay;
    OBJECT_FIELDS(GameplayCameraShakeClip, TimelineClip, Settings, Direction, Decay)

protected:
    void OnBehaviourPlay() override;
    void ProcessFrame() override;
    void OnBehaviourPause() override;

private:
    GameplayCameraShake _cameraShake;
    std::uint32_t _shakeId = 0;
};

enum class ImpulseIntensity { VerySmall, Small, Medium, Big };
ENUM_NAMES(ImpulseIntensity, VerySmall, Small, Medium, Big)

/// Gives the fight's camera a push, from which it swings back by the end of the clip.
class OstrelShakeClip final : public TimelineClip {
public:
    ShakeDirection ImpulseDirection = ShakeDirection::Up;
    fight::ImpulseIntensity ImpulseIntensity = fight::ImpulseIntensity::Medium;
    OBJECT_FIELDS(OstrelShakeClip, TimelineClip, ImpulseDirection, ImpulseIntensity)

protected:
    void OnBehaviourPlay() override;
    void ProcessFrame() override;
    void OnBehaviourPause() override;

private:
    std::uint32_t _shakeId = 0;
};

/// Includes a fighter in the special and KO cameras, or excludes him. This remains in effect after
/// the clip.
class EnableCameraTargetClip final : public TimelineClip {
public:
    enum class TargetType { Self, Teammate };

    bool Enable = true;
    TargetType Target = TargetType::Self;
    OBJECT_FIELDS(EnableCameraTargetClip, TimelineClip, Enable, Target)

protected:
    void OnBehaviourPlay() override { EnableTarget(Enable); }
    void OnBehaviourPause() override;

private:
    void EnableTarget(bool enabled) const;
};
ENUM_NAMES(EnableCameraTargetClip::TargetType, Self, Teammate)

/// Activates the special or KO camera for the duration of the clip. The special camera frames the
/// timeline's character.
class ActivateSpecialCameraClip final : public TimelineClip {
public:
    fight::CameraType CameraType = fight::CameraType::SpecialCamera;
    OBJECT_FIELDS(ActivateSpecialCameraClip, TimelineClip, CameraType)

protected:
    void OnBehaviourPlay() override;
    void OnBehaviourPause() override;
};

/// Shows the scene through a camera of the timeline or of the fight's rig. While two clips overlap,
/// the view blends from one camera to the other.
class OstrelCameraClip final : public TimelineClip {
public:
    /// Null for the rig's camera of type `CameraType`.
    engine::Ref<engine::VirtualCamera> VirtualCamera;
    fight::CameraType CameraType = fight::CameraType::MainCamera;
    OBJECT_FIELDS(OstrelCameraClip, TimelineClip, VirtualCamera, CameraType)

    engine::VirtualCamera* GetCamera() const;
    std::unique_ptr<TimelineMixer> CreateTrackMixer() const override;

protected:
    void OnBehaviourPlay() override;
    void OnBehaviourPause() override;
};

}  // namespace fight
