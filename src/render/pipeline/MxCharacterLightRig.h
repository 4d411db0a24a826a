#pragma once

#include "engine/graphics/Renderer.h"
#include "render/pipeline/MxBits.h"

namespace render {

enum class MxLightQuality { Default = 0, CheapCharacterDiffuse = 10000 };
ENUM_NAMES(MxLightQuality, Default, CheapCharacterDiffuse)

/// Additional properties of the light on the same node.
class MxAdditionalLightData final : public engine::Component {
public:
    float sourceRadius = 0;
    MxLightQuality quality = MxLightQuality::Default;  ///< fighters ignore all others
    OBJECT_FIELDS(MxAdditionalLightData, Component, sourceRadius, quality)
};

/// Marks a light that belongs to a light rig. It illuminates only the rig's fighters.
class MxCharacterLightRigLight final : public engine::Component {
public:
    OBJECT_FIELDS(MxCharacterLightRigLight, Component)
};

/// Illuminates fighters from behind, from the position of its node.
class MxCharacterRimLight final : public engine::Component {
public:
    engine::Color color{0, 0, 0, 0};
    engine::Vector2 ramp{0, 1};
    float directionAtten = 1, frenselAtten = 1;
    OBJECT_FIELDS(MxCharacterRimLight, Component, color, ramp, directionAtten, frenselAtten)
};

/// The lights of one team's fighters. They shine on each fighter as if he stood in the middle of
/// the stage.
struct MxCharacterLightRig {
    std::vector<engine::Ref<MxCharacterLightRigLight>> lights;
    engine::Ref<MxCharacterRimLight> rimLight;
    FIELDS(MxCharacterLightRig, lights, rimLight)
};

/// How the right team's light rig is obtained.
enum class MxLightRigSetup { LeftAndRight, MirrorLeft, CopyLeft };
ENUM_NAMES(MxLightRigSetup, LeftAndRight, MirrorLeft, CopyLeft)

}  // namespace render
