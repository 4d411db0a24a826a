/*
 * Holds the table of clip classes that timelines can create by type name. Each entry combines the
 * name, a usual length and a factory function, and is built at compile time from the class alone.
 * Whoever loads timelines gets the table as a span and registers it first.
 */
#include "fight/clips/TimelineClips.h"

#include "fight/clips/AudioEventClip.h"
#include "fight/clips/CameraClips.h"
#include "fight/clips/DataClips.h"
#include "fight/clips/LookClips.h"
#include "fight/clips/PropClips.h"
#include "fight/clips/RenderClips.h"
#include "fight/timelines/EffectClips.h"

namespace fight {
namespace {

// The lambda captures nothing, so an entry holds no state and can be a constant. `T` needs a
// default constructor and must not be abstract, which is why `SetShaderValueClip` itself cannot be
// listed.
template <class T>
constexpr TimelineClipKind Kind(float usualLength) {
    return {T::kTypeName, usualLength,
            []() -> std::unique_ptr<TimelineClip> { return std::make_unique<T>(); }};
}

// The float divisor matters: 10 / 60 in integers would be 0 instead of about 0.167.
constexpr float TenFrames = 10 / 60.f;

// A new clip class must be added here, and its header included, before timelines can contain it.
constexpr TimelineClipKind Kinds[] = {
    Kind<AttachToCharacterClip>(1),
    Kind<AudioEventClip>(0.5f),
    Kind<SplineConstraintClip>(1),

    Kind<ActivateSpecialCameraClip>(1),
    Kind<EnableCameraTargetClip>(1),
    Kind<GameplayCameraModifierClip>(1),
    Kind<GameplayCameraShakeClip>(1),
    Kind<OstrelCameraClip>(1),
    Kind<OstrelShakeClip>(0.5f),

    Kind<SetShaderAlphaCutoffClip>(TenFrames),
    Kind<SetShaderEmissiveColorClip>(TenFrames),
    Kind<SwapMaterialClip>(TenFrames),
    Kind<SwitchMaterialStateClip>(TenFrames),

    Kind<PropAnimationClip>(TenFrames),
    Kind<StackPropStateClip>(TenFrames),
    Kind<SwitchPropStateClip>(TenFrames),
    Kind<SwitchSceneStateClip>(TenFrames),
    Kind<TogglePropClip>(TenFrames),

    Kind<FighterRenderingPriorityClip>(0.2f),
    Kind<PostProcessClip>(1),
    Kind<TeamRenderingPriorityClip>(0.2f),

    Kind<AnimStateControlClip>(0.2f),
    Kind<ApplyAttributeClip>(1),
    Kind<AttackWindowClip>(1),
    Kind<DisableCharacterToCharacterCollisionClip>(1),
    Kind<DisableGravityClip>(1),
    Kind<IndestructibleClip>(1),
    Kind<InvulnerabilityClip>(1),
    Kind<LinkAttachmentsClip>(1),
    Kind<OpponentSpecialsLockClip>(1),
    Kind<SlideControlClip>(1),
    Kind<TechThrowWindowClip>(1),
    Kind<UnstoppableClip>(1),
};

}  // namespace

// The span stays valid for the whole run, since the array is static.
std::span<const TimelineClipKind> TimelineClipKinds() { return Kinds; }

}  // namespace fight
