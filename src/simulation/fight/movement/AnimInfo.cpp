/*
 * Looks up clip data for the simulation: a bone's position relative to the root in a given frame,
 * a clip's average root speed, and the clip that belongs to an animation's name. `Loaded` fills
 * the map that `GetAnimSimData` searches, so the lookup finds nothing before it has run.
 */
#include "simulation/fight/movement/AnimInfo.h"

#include "simulation/fight/movement/AnimConstants.h"

namespace simulation {

const BoneAnimData* AnimSimData::TryGetBoneAnimData(AnimBone bone) const {
    const auto index = static_cast<size_t>(bone);
    return index < BoneData.size() ? &BoneData[index] : nullptr;
}

const BoneAnimData* AnimSimData::TryGetBoneAnimData(std::string_view bone) const {
    for (const auto& [name, value] : EnumNamesOf(AnimBone())) {
        if (name == bone) return TryGetBoneAnimData(static_cast<AnimBone>(value));
    }
    return nullptr;
}

std::optional<FPVector3> AnimSimData::TryGetBonePosition(const BoneAnimData& bone,
                                                         int frame) const {
    const auto count = static_cast<int>(Position.size());
    // A looping clip of 30 frames reads frame 31 as frame 1. The check of `count` avoids a
    // remainder by zero.
    if (Looping && count > 0) frame %= count;
    if (frame < 0 || frame >= count || frame >= static_cast<int>(bone.Positions.size())) {
        return {};
    }
    return bone.Positions[frame] - Position[frame];
}

std::optional<FPVector3> AnimSimData::TryGetBonePosition(AnimBone bone, int frame) const {
    const BoneAnimData* data = TryGetBoneAnimData(bone);
    return data ? TryGetBonePosition(*data, frame) : std::nullopt;
}

FPVector3 AnimSimData::GetAverageSpeed() const {
    if (Frames <= 0 || Position.empty()) return {};
    const FPVector3 way = Position.back() - Position.front();
    // The way per frame times 60 frames per second: 1.5 units in 30 frames give about 3 per
    // second.
    return FPVector3{way.X / Frames, way.Y / Frames, way.Z / Frames} * 60;
}

void AnimInfo::Loaded(AssetDatabase&) {
    for (const AnimMapping& mapping : Mapping) {
        const AssetRef<AnimString> name = mapping.AnimStateAnimString
                                              ? mapping.AnimStateAnimString
                                              : AnimConstants::StringToAssetRef(mapping.AnimState);
        // Entries without a name are skipped, and of two entries with the same name the later one
        // wins.
        if (name) _clips[name.Id.Value] = mapping.AnimSimData;
    }
}

AssetRef<AnimSimData> AnimInfo::GetAnimSimData(AssetRef<AnimString> name) const {
    const auto clip = _clips.find(name.Id.Value);
    return clip == _clips.end() ? AssetRef<simulation::AnimSimData>() : clip->second;
}

}  // namespace simulation
