/*
 * Holds the table of clip kinds, makes clips from it by name, and tells how much of a clip has
 * passed and whether its condition lets it play. `Make` relies on `FindClipKind`, which searches
 * the table from the start, so a kind can be made only if it has a row here.
 */
#include "fight/timelines/TimelineClips.h"

#include <algorithm>

#include "engine/device/Log.h"
#include "fight/session/Frames.h"
#include "fight/timelines/clips/AudioEventClip.h"
#include "fight/timelines/clips/CameraClips.h"
#include "fight/timelines/clips/DataClips.h"
#include "fight/timelines/clips/EffectClips.h"
#include "fight/timelines/clips/LookClips.h"
#include "fight/timelines/clips/PropClips.h"
#include "fight/timelines/clips/RenderClips.h"
#include "fight/visuals/VisualEntityBase.h"
#include "simulation/scripts/variables/DataFlow.h"

namespace fight {
namespace {

// Makes the row for a class, which needs a `kTypeName` and a default constructor. The lambda
// captures nothing, so it converts to the plain function pointer in the row.
template <class T>
constexpr TimelineClipKind Kind(float usualLength) {
    return {T::kTypeName, usualLength,
            []() -> std::unique_ptr<TimelineClip> { return std::make_unique<T>(); }};
}

// At 60 frames per second, about 0.167 seconds. The `f` matters, since 10 / 60 in integers would
// be 0.
constexpr float TenFrames = 10 / 60.f;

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

const TimelineClipKind* FindClipKind(std::string_view name) {
    // Compares the whole name, including case. The result points into the constant table, so it
    // stays valid and nobody has to free it.
    const auto kind = std::ranges::find(Kinds, name, &TimelineClipKind::Name);
    return kind == std::end(Kinds) ? nullptr : &*kind;
}

std::unique_ptr<TimelineClip> TimelineClip::Make(std::string_view className) {
    const TimelineClipKind* const kind = FindClipKind(className);
    return kind ? kind->Make() : nullptr;
}

// For a length of 2, a time of 0.5 gives 0.25 and a time of 3 gives 1. A length of 0 gives 0
// instead of a division by zero.
float TimelineClip::Share() const { return _length > 0 ? engine::Clamp01(_time / _length) : 0; }

bool TimelineClip::MeetsCondition() {
    if (Condition.empty()) return true;
    const simulation::Frame* const f = LattixUtils::GetInterpolatedPredictedFrame();
    const auto* const entity =
        Run().Character ? Run().Character->GetComponent<VisualEntityBase>() : nullptr;
    // A condition that can't be evaluated doesn't hold the clip back.
    if (!f || !entity) return true;
    const simulation::AssetRef<simulation::DataFlow> flow{
        simulation::AssetGuid::FromPath(Condition)};
    if (!f->FindAsset(flow)) {
        engine::Log::Warning("A timeline asks for the data flow " + Condition +
                             ", which there isn't");
        // An empty condition counts as met, so the missing asset is looked up and logged only once
        // for this clip.
        Condition.clear();
        return true;
    }
    return simulation::DataFlow::GetValue(*f, entity->EntityRef(), flow) != simulation::FP(0);
}

}  // namespace fight
