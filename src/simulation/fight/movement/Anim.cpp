/*
 * Starts clips on entities and answers questions about the clip that is playing. The three play
 * functions all go through Start, which finds the clip in an animation set, writes it to NextState
 * and sets a transition component with the blend length. The queries prefer NextState while it
 * holds a clip, so they describe the incoming clip from the moment it starts. Start changes
 * nothing until the clip has been found.
 */
#include "simulation/fight/movement/Anim.h"

#include "simulation/fight/movement/AnimInfo.h"
#include "simulation/model/Strings.h"

namespace simulation::Anim {

namespace {

// `entity` plays the clip and `source` supplies the animation set, and both need an AnimComponent.
// Even with a transition time of 0 the clip goes into NextState, so IsInTransition is true right
// after Play.
void Start(Frame& f, EntityRef entity, EntityRef source, AssetRef<AnimString> name,
           FP transitionTime, const PlayOptions& options) {
    auto* anim = f.TryGet<AnimComponent>(entity);
    const auto* owner = f.TryGet<AnimComponent>(source);
    if (!anim || !owner) return;
    const AssetRef<AnimSimData> clip = GetAnimDataAssetRef(f, *owner, name);
    const AnimSimData* data = f.FindAsset(clip);
    if (!data) return;

    // NextState is about to be overwritten, so the clip being blended in becomes the one to blend
    // from. If B is fading in over A when C starts, A is dropped and the blend runs from B to C.
    if (IsInTransition(*anim)) anim->CurrentState = anim->NextState;
    // The whole state is replaced, so no progress carries over from an earlier clip. ElapsedFrames
    // begins at 1 rather than 0 when frame zero is skipped.
    anim->NextState = {.StartFrame = f.Number(),
                       .BypassRootMotionBlendOnEnter = options.BypassRootMotionBlendOnEnter,
                       .HoldEndFrame = options.HoldEndFrame,
                       .IsLooping = data->Looping,
                       .SnapToFirstFrame = options.SnapToFirstFrame,
                       .Data = clip,
                       .Name = name,
                       .ClipOwner = source,
                       .ElapsedFrames = options.SkipFrameZero ? 1 : 0,
                       .RootMotionScalar = options.RootMotionScalar};
    // Converts seconds to ticks: 0.2 seconds at 60 updates per second gives 12 frames. Play and
    // PlayFrom pass 0, which gives a duration of 0 frames.
    f.Set(entity,
          AnimTransitionComponent{.StartFrame = f.Number(),
                                  .DurationFrames = Round(transitionTime * f.UpdateRate())});
}

}  // namespace

void Play(Frame& f, EntityRef entity, AssetRef<AnimString> name, const PlayOptions& options) {
    Start(f, entity, entity, name, 0, options);
}

void PlayFrom(Frame& f, EntityRef entity, EntityRef source, AssetRef<AnimString> name,
              const PlayOptions& options) {
    Start(f, entity, source, name, 0, options);
}

void CrossFade(Frame& f, EntityRef entity, AssetRef<AnimString> name, FP transitionTime,
               const PlayOptions& options) {
    Start(f, entity, entity, name, transitionTime, options);
}

// Also returns null if the component's animation set itself can't be found.
AssetRef<AnimSimData> GetAnimDataAssetRef(const Frame& f, const AnimComponent& anim,
                                          AssetRef<AnimString> name) {
    const AnimInfo* info = f.FindAsset(anim.Info);
    return info ? info->GetAnimSimData(name) : AssetRef<AnimSimData>();
}

// During a blend this judges the incoming clip, so an outgoing clip that has reached its end
// doesn't count.
bool IsCurrentStateFinished(const AnimComponent& anim) {
    const RuntimeAnimState& state = GetNextOrCurrentState(anim);
    return !state.HoldEndFrame && !state.IsLooping && state.NormalizedTime >= 1;
}

// Elapsed time is fixed point with 16 fraction bits, so small rounding errors could otherwise show
// the previous frame. A raw value of 327614 is 4 * 65536 + 65470 and gives frame 5, while 327613
// gives frame 4.
int GetFrameIndex(const RuntimeAnimState& state) {
    constexpr int kSnap = 65470;  // times this close to the next frame count as that frame
    return FloorToInt(state.ElapsedFrames, kSnap);
}

// The order of the checks decides the result: an entity without a Transform3D gives nothing, even
// if it also lacks an animation. A zero vector stands for the root, so callers can't tell a
// missing bone from one located at the root.
std::optional<FPVector3> TryGetBonePosition(const Frame& f, EntityRef entity, AnimBone bone) {
    if (!f.Has<Transform3D>(entity)) return {};
    const auto* anim = f.TryGet<AnimComponent>(entity);
    if (!anim) return FPVector3();
    const RuntimeAnimState& state = GetNextOrCurrentState(*anim);
    const AnimSimData* data = f.FindAsset(state.Data);
    if (!data) return {};
    return data->TryGetBonePosition(bone, GetFrameIndex(state)).value_or(FPVector3());
}

// The first line describes CurrentState. During a blend the second line describes NextState,
// otherwise it shows the root motion delta and whether root motion is enabled.
std::string GetDebugString(const Frame& f, const AnimComponent& anim) {
    const auto line = [&](const char* title, const RuntimeAnimState& state, const char* weight) {
        const AnimString* name = f.FindAsset(state.Name);
        return title + (name ? name->Value : "") + " [t:" + state.ElapsedFrames.ToString() +
               "|f:" + std::to_string(GetFrameIndex(state)) + weight + state.Weight.ToString() +
               "]\n";
    };
    std::string text = line("Curr Anim: ", anim.CurrentState, "] [W:");
    if (IsInTransition(anim)) return text + line("Next Anim: ", anim.NextState, "]  [W:");
    const FPVector3& moved = anim.DeltaPosition;
    return text + "DP: (" + moved.X.ToString() + ", " + moved.Y.ToString() + ", " +
           moved.Z.ToString() + ") RM: " + (anim.EnableRootMotion ? "True" : "False") + "\n";
}

}  // namespace simulation::Anim
