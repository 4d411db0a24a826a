#pragma once

#include <vector>

#include "engine/core/DataAsset.h"
#include "engine/core/FieldTypes.h"
#include "fight/figures/Bones.h"

namespace fight {

/// The places on a body where objects stick that opponents throw. Each object takes the first free
/// place.
class StickyAttachmentSettings final : public engine::DataAsset {
public:
    struct AttachmentPoint {
        Bones::Bone Bone = Bones::Chest;
        engine::Vector3 PositionOffset;
        engine::Vector3 RotationOffset;  ///< in degrees
        FIELDS(AttachmentPoint, Bone, PositionOffset, RotationOffset)
    };
    std::vector<AttachmentPoint> Slots;
    OBJECT_FIELDS(StickyAttachmentSettings, DataAsset, Slots)
};

}  // namespace fight
