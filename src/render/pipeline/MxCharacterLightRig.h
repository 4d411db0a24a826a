#pragma once

#include "engine/graphics/Renderer.h"
#include "render/pipeline/MxBits.h"

namespace render {

enum class MxLightQuality { Default = 0, CheapCharacterDiffuse = 10000 };
ENUM_NAMES(MxLightQuality, Default, CheapCharacterDiffuse)

/// What else a light beside it is.
class MxAdditionalLightData final : public engine::Component {
public:
    float sourceRadius = 0;
    MxLightQuality quality = MxLightQuality::Default;  ///< others don't count for fighters
    OBJECT_FIELDS(MxAdditionalLightData, Component, sourceRadius, quality)
};

/// Marks a light that belongs to a rig and shines on nothing else.
class MxCharacterLightRigLight final : public engine::Component {
public:
    OBJECT_FIELDS(MxCharacterLightRigLight, Component)
};

/// Shines on fighters from behind, from where its node stands.
class MxCharacterRimLight final : public engine::Component {
public:
    engine::Color color{0, 0, 0, 0};
    engine::Vector2 ramp{0, 1};
    float directionAtten = 1, frenselAtten = 1;
    OBJECT_FIELDS(MxCharacterRimLight, Component, color, ramp, directionAtten, frenselAtten)
};

/// The lights of one team's fighters, as if they stood in the middle of the stage.
struct MxCharacterLightRig {
    std::vector<engine::Ref<MxCharacterLightRigLight>> lights;
    engine::Ref<MxCharacterRimLight> rimLight;
    FIELDS(MxCharacterLightRig, lights, rimLight)
};

/// How the right team's rig comes about.
enum class MxLightRigSetup { LeftAndRight, MirrorLeft, CopyLeft };
ENUM_NAMES(MxLightRigSetup, LeftAndRight, MirrorLeft, CopyLeft)

}  // namespace render
