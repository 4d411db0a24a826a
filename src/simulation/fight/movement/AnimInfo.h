#pragma once

#include <optional>
#include <unordered_map>

#include "simulation/model/AssetClasses.h"
#include "simulation/model/Enums.h"

namespace simulation {

/// Where one bone is in each frame of a clip.
struct BoneAnimData {
    std::vector<FPVector3> Positions;
    FIELDS(BoneAnimData, Positions)
};

/// What the simulation knows of a clip: where the root and some bones are in each frame, at 60
/// frames a second. In a clip's space z points forward, y up and x sideways.
class AnimSimData : public AssetObject {
public:
    int32_t Frames = 0;
    bool Looping = false;
    std::vector<FPVector3> Position;     // of the root
    std::vector<BoneAnimData> BoneData;  // by AnimBone
    OBJECT_FIELDS(AnimSimData, AssetObject, Frames, Looping, Position, BoneData)

    /// Null if the clip doesn't have the bone.
    const BoneAnimData* TryGetBoneAnimData(AnimBone bone) const;
    const BoneAnimData* TryGetBoneAnimData(std::string_view bone) const;
    /// Seen from the root; none outside the clip.
    std::optional<FPVector3> TryGetBonePosition(const BoneAnimData& bone, int frame) const;
    std::optional<FPVector3> TryGetBonePosition(AnimBone bone, int frame) const;
    /// The average way of the animation's root in a second.
    FPVector3 GetAverageSpeed() const;
};

struct AnimMapping {
    std::string AnimState;  // the name, for a mapping without a reference
    AssetRef<AnimString> AnimStateAnimString;
    AssetRef<simulation::AnimSimData> AnimSimData;
    FIELDS(AnimMapping, AnimState, AnimStateAnimString, AnimSimData)
};

/// A character's animation set.
class AnimInfo : public AssetObject {
public:
    std::vector<AnimMapping> Mapping;
    OBJECT_FIELDS(AnimInfo, AssetObject, Mapping)

    void Loaded(AssetDatabase& assets) override;

    /// Null if the set has no clip of that name.
    AssetRef<AnimSimData> GetAnimSimData(AssetRef<AnimString> name) const;

private:
    std::unordered_map<int64_t, AssetRef<AnimSimData>> _clips;
};

}  // namespace simulation
