#pragma once

#include <optional>

#include "simulation/core/Frame.h"
#include "simulation/model/MovementComponents.h"

/// What entities with an `AnimComponent` play. A clip that starts while another one is being
/// blended in takes its place at once.
namespace simulation::Anim {

struct PlayOptions {
    FP RootMotionScalar = 1;
    bool BypassRootMotionBlendOnEnter = false;
    bool HoldEndFrame = false;
    bool SnapToFirstFrame = false;
    bool SkipFrameZero = false;
};

/// These do nothing for an entity without animation and for a name that its set doesn't have.
void Play(Frame& f, EntityRef entity, AssetRef<AnimString> name, const PlayOptions& options = {});
/// A clip from the animation set of `source`.
void PlayFrom(Frame& f, EntityRef entity, EntityRef source, AssetRef<AnimString> name,
              const PlayOptions& options = {});
/// `transitionTime` is in seconds.
void CrossFade(Frame& f, EntityRef entity, AssetRef<AnimString> name, FP transitionTime,
               const PlayOptions& options = {});

/// Null if the set has no such clip.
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
/// Never for a clip that loops or holds its end.
bool IsCurrentStateFinished(const AnimComponent& anim);

/// The whole part; a fraction of at least `threshold` / 65536 counts as one more.
constexpr int FloorToInt(FP value, int threshold) {
    return value.ToInt() + ((value.Raw() & 0xFFFF) >= threshold ? 1 : 0);
}
/// The clip's frame that shows.
int GetFrameIndex(const RuntimeAnimState& state);

/// Where the bone is, seen from the entity's root: none if nothing plays; the root itself for an
/// entity without animation and for a bone that the clip lacks.
std::optional<FPVector3> TryGetBonePosition(const Frame& f, EntityRef entity, AnimBone bone);

/// For developers: what plays, and how far it is.
std::string GetDebugString(const Frame& f, const AnimComponent& anim);

}  // namespace simulation::Anim
