#pragma once

#include <vector>

#include "engine/core/DataAsset.h"
#include "engine/core/FieldTypes.h"
#include "fight/figures/Bones.h"

namespace fight {

/// Where on a body things stick that opponents have thrown at it. The first one takes the first
/// place that is free.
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
