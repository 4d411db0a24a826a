#pragma once

#include "engine/core/Curve.h"
#include "fight/camera/CameraController.h"
#include "fight/effects/SplineConstraint.h"
#include "fight/timelines/TimelineClip.h"

namespace fight {

/// Bends the fight's camera. One without settings leads back to the plain picture.
class GameplayCameraModifierClip final : public TimelineClip {
public:
    GameplayCameraModifierSettings Settings;
    std::optional<fight::BlendInfo> BlendInfo;  ///< how it comes and goes over its time
    OBJECT_FIELDS(GameplayCameraModifierClip, TimelineClip, Settings, BlendInfo)

protected:
    void OnBehaviourPlay() override;
    void ProcessFrame() override;
    void OnBehaviourPause() override;

private:
    std::uint32_t _id = 0;
};

/// Shakes the fight's camera, ever less.
class GameplayCameraShakeClip final : public TimelineClip {
public:
    GameplayCameraShakeSettings Settings;
    ShakeDirection Direction = ShakeDirection::Up;
    engine::Curve Decay;  ///< how much is left of it, over its time from 0 to 1, where it has keys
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

/// Pushes whatever camera shows the fight; it swings back within the clip.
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

/// Lets the special and the knock-out camera see a fighter, or not; so it stays afterwards.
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

/// Shows the fight through another camera of its rig, with the character as who attacks.
class ActivateSpecialCameraClip final : public TimelineClip {
public:
    fight::CameraType CameraType = fight::CameraType::SpecialCamera;
    OBJECT_FIELDS(ActivateSpecialCameraClip, TimelineClip, CameraType)

protected:
    void OnBehaviourPlay() override;
    void OnBehaviourPause() override;
};

/// Shows the scene through a camera of the timeline's own, or through one of the rig's. Two that
/// overlap blend from one to the other.
class OstrelCameraClip final : public TimelineClip {
public:
    engine::Ref<engine::VirtualCamera> VirtualCamera;  ///< none for that of the rig
    fight::CameraType CameraType = fight::CameraType::MainCamera;
    OBJECT_FIELDS(OstrelCameraClip, TimelineClip, VirtualCamera, CameraType)

    engine::VirtualCamera* GetCamera() const;
    std::unique_ptr<TimelineMixer> CreateTrackMixer() const override;

protected:
    void OnBehaviourPlay() override;
    void OnBehaviourPause() override;
};

}  // namespace fight
