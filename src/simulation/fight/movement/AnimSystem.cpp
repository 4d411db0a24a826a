/*
 * Steps the clips of active fighters once per tick and leaves the root's movement in
 * `DeltaPosition`. The blend is updated first, because a finished blend turns the next state into
 * the current one and so decides which clip is advanced. During a blend, only the next state's
 * clip advances.
 */
#include "simulation/fight/movement/AnimSystem.h"

#include "simulation/fight/movement/Anim.h"
#include "simulation/fight/movement/AnimInfo.h"
#include "simulation/model/FighterComponents.h"

namespace simulation {

namespace {

/// Advances a clip and returns the distance that its root moves in this tick.
FPVector3 UpdateAnimState(Frame& f, bool enableRootMotion, RuntimeAnimState& state, FP frameDelta) {
    const AnimSimData* data = f.FindAsset(state.Data);
    if (!data) return {};
    const bool isFirstTick = state.StartFrame == f.Number();
    // The tick in which a clip starts shows its first position, so time begins to count one tick
    // later.
    const FP step = isFirstTick ? 0 : frameDelta;
    state.ElapsedFrames += step;
    int frame = Anim::GetFrameIndex(state);
    // Taken before the index is wrapped, so index 45 of a looping clip with 30 frames gives 1.5.
    state.NormalizedTime = data->Frames < 1 ? 0 : FP(frame) / data->Frames;
    if (state.IsLooping && data->Frames > 0 && frame > 0) {
        // With 30 frames, index 30 stays 30, 31 becomes 1 and 60 becomes 30. Index 0 occurs only
        // before the first step.
        frame = (frame - 1) % data->Frames + 1;  // a completed loop shows the last frame
    }
    const std::vector<FPVector3>& root = data->Position;
    if (frame > data->Frames || !enableRootMotion || frame < 0 ||
        frame >= static_cast<int>(root.size())) {
        return {};
    }
    if (isFirstTick && state.SnapToFirstFrame) return root[frame];
    if (step <= 0) return {};
    // Without snapping, the offset of the first root position still has to be travelled, so it
    // counts from zero. With snapping, the first tick has already applied it.
    const FPVector3 previous = frame > 0                ? root[frame - 1]
                               : state.SnapToFirstFrame ? root[0]
                                                        : FPVector3();
    return (root[frame] - previous) * (f.TimeModifier() * state.RootMotionScalar);
}

/// Advances the blend to the next clip and returns the weight of that clip.
FP UpdateTransition(Frame& f, EntityRef entity, AnimComponent& anim, FP frameDelta) {
    auto* transition = f.TryGet<AnimTransitionComponent>(entity);
    if (!transition) return 1;
    if (transition->StartFrame != f.Number()) transition->ElapsedFrames += frameDelta;
    // A blend without duration has full weight at once, which also avoids a division by zero.
    const FP weight = transition->DurationFrames > 0
                          ? Clamp01(transition->ElapsedFrames / transition->DurationFrames)
                          : FP(1);
    anim.NextState.Weight = weight;
    anim.CurrentState.Weight = 1 - weight;
    if (transition->ElapsedFrames >= transition->DurationFrames) {
        f.Remove<AnimTransitionComponent>(entity);
        // The weight is 1 by now, so the copied state carries full weight. The copy must come
        // before the next state is cleared.
        anim.CurrentState = anim.NextState;
        anim.NextState.Weight = 0;
        anim.NextState.Data = {};
    }
    return weight;
}

}  // namespace

void AnimSystem::Update(Frame& f) {
    for (auto [entity, fighter, anim, active] :
         f.Filter<FighterComponent, AnimComponent, IsActiveComponent>()) {
        // A frozen fighter's clip and blend both stand still.
        const FP frameDelta = f.Has<FreezeComponent>(entity) ? 0 : f.TimeModifier();
        anim.DeltaPosition = {};
        const FP weight = UpdateTransition(f, entity, anim, frameDelta);
        if (!Anim::IsActive(anim.CurrentState)) continue;
        if (Anim::IsInTransition(anim)) {
            const FPVector3 moved =
                UpdateAnimState(f, anim.EnableRootMotion, anim.NextState, frameDelta);
            // One frame into a blend of four, the weight is 0.25 and the fighter moves a quarter
            // of the clip's way, unless the state bypasses this.
            anim.DeltaPosition =
                anim.NextState.BypassRootMotionBlendOnEnter ? moved : moved * weight;
        } else {
            anim.DeltaPosition =
                UpdateAnimState(f, anim.EnableRootMotion, anim.CurrentState, frameDelta);
        }
    }
}

void AnimSystem::OnAdded(Frame&, EntityRef entity, AnimComponent& anim) {
    anim.Entity = entity;
    anim.EnableRootMotion = true;
}

}  // namespace simulation
