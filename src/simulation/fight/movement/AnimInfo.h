#pragma once

#include <optional>
#include <unordered_map>

#include "simulation/model/AssetClasses.h"
#include "simulation/model/Enums.h"

namespace simulation {

/// The position of one bone in each frame of a clip.
struct BoneAnimData {
    std::vector<FPVector3> Positions;
    FIELDS(BoneAnimData, Positions)
};

/// The part of an animation clip that the simulation needs: the positions of the root and of some
/// bones in each frame, at 60 frames per second. In clip space, z points forward, y up and x
/// sideways.
class AnimSimData : public AssetObject {
public:
    int32_t Frames = 0;
    bool Looping = false;
    std::vector<FPVector3> Position;     // of the root, by frame
    std::vector<BoneAnimData> BoneData;  // indexed by `AnimBone`
    OBJECT_FIELDS(AnimSimData, AssetObject, Frames, Looping, Position, BoneData)

    /// These return null if the clip doesn't have the bone.
    const BoneAnimData* TryGetBoneAnimData(AnimBone bone) const;
    const BoneAnimData* TryGetBoneAnimData(std::string_view bone) const;
    /// These return the position relative to the root, or nothing if the frame is outside the clip.
    std::optional<FPVector3> TryGetBonePosition(const BoneAnimData& bone, int frame) const;
    std::optional<FPVector3> TryGetBonePosition(AnimBone bone, int frame) const;
    /// Returns the average velocity of the animation's root, per second.
    FPVector3 GetAverageSpeed() const;
};

struct AnimMapping {
    std::string AnimState;  // the animation's name, if `AnimStateAnimString` isn't set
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

    /// Returns null if the set has no clip of that name.
    AssetRef<AnimSimData> GetAnimSimData(AssetRef<AnimString> name) const;

private:
    std::unordered_map<int64_t, AssetRef<AnimSimData>> _clips;
};

}  // namespace simulation
