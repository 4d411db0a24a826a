#pragma once

#include <optional>

#include "simulation/core/Frame.h"
#include "simulation/model/MovementComponents.h"

/// Playback of animations on entities with an `AnimComponent`. A clip that starts during a blend
/// immediately replaces the clip that is being blended in.
namespace simulation::Anim {

struct PlayOptions {
    FP RootMotionScalar = 1;
    bool BypassRootMotionBlendOnEnter = false;
    bool HoldEndFrame = false;
    bool SnapToFirstFrame = false;
    bool SkipFrameZero = false;
};

/// These do nothing if the entity has no animation set, or if the set has no clip of that name.
void Play(Frame& f, EntityRef entity, AssetRef<AnimString> name, const PlayOptions& options = {});
/// Plays a clip from the animation set of `source`.
void PlayFrom(Frame& f, EntityRef entity, EntityRef source, AssetRef<AnimString> name,
              const PlayOptions& options = {});
/// `transitionTime` is in seconds.
void CrossFade(Frame& f, EntityRef entity, AssetRef<AnimString> name, FP transitionTime,
               const PlayOptions& options = {});

/// Returns null if the set has no such clip.
AssetRef<AnimSimData> GetAnimDataAssetRef(const Frame& f, const AnimComponent& anim,
                                          AssetRef<AnimString> name);

inline bool IsActive(const RuntimeAnimState& state) { return static_cast<bool>(state.Data); }
inline bool IsInTransition(const AnimComponent& anim) { return IsActive(anim.NextState); }
inline const RuntimeAnimState& GetNextOrCurrentState(const AnimComponent& anim) {
    return IsInTransition(anim) ? anim.NextState : anim.CurrentState;
}
inline FP GetCurrentStateNormalizedTime(const AnimComponent& anim) {
    return anim.CurrentState.NormalizedTime;
}
/// Never true for a clip that loops or holds its last frame.
bool IsCurrentStateFinished(const AnimComponent& anim);

/// Rounds down, except that a fraction of at least `threshold` / 65536 rounds up.
constexpr int FloorToInt(FP value, int threshold) {
    return value.ToInt() + ((value.Raw() & 0xFFFF) >= threshold ? 1 : 0);
}
/// Returns the frame of the clip that is currently shown.
int GetFrameIndex(const RuntimeAnimState& state);

/// Returns the position of the bone relative to the entity's root, or nothing if no clip is
/// playing. Returns the root itself if the entity has no animation or the clip lacks the bone.
std::optional<FPVector3> TryGetBonePosition(const Frame& f, EntityRef entity, AnimBone bone);

/// Describes the current clips and their progress, for debugging.
std::string GetDebugString(const Frame& f, const AnimComponent& anim);

}  // namespace simulation::Anim
