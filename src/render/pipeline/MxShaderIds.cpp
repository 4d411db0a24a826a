/*
 * Defines the ids that the header declares, by expanding its lists with macros that turn each name
 * into a string. They are set up at program start, so a global in another source file shouldn't
 * read them in its own initializer.
 */
#include "render/pipeline/MxShaderIds.h"

#include "engine/core/Curve.h"

namespace render {

using engine::PropertyId, engine::ToPropertyId;

// `MX_DEFINE(BaseMap)` yields an id for "_BaseMap". The header's `extern` gives these constants
// external linkage, which `const` alone would not.
#define MX_DEFINE(name) const PropertyId name = ToPropertyId("_" #name);
#define MX_DEFINE_PLAIN(name) const PropertyId name = ToPropertyId(#name);

namespace MxShaderIds {
MX_SHADER_IDS(MX_DEFINE)
MX_PLAIN_SHADER_IDS(MX_DEFINE_PLAIN)
}  // namespace MxShaderIds

namespace MxLocalKeywords {
MX_LOCAL_KEYWORDS(MX_DEFINE)
MX_PLAIN_LOCAL_KEYWORDS(MX_DEFINE_PLAIN)
}  // namespace MxLocalKeywords

namespace MxGlobalKeywords {
// Written by hand, so each name here must also stand in the header.
MX_DEFINE(ENVIRONMENT)
MX_DEFINE(LIGHT_COOKIES)
MX_DEFINE_PLAIN(MX_CAMERA_BAKED_REFLECTION)
MX_DEFINE_PLAIN(MX_CHARACTER_RIGHT_SIDE)
MX_DEFINE_PLAIN(MX_ENV_COLOR_GRADING)
MX_DEFINE_PLAIN(MX_SS_MASK)
MX_DEFINE_PLAIN(EVALUATE_SH_MIXED)
MX_DEFINE_PLAIN(EVALUATE_SH_VERTEX)
MX_DEFINE_PLAIN(SCREEN_COORD_OVERRIDE)
}  // namespace MxGlobalKeywords

namespace MxShaderTagIds {
MX_DEFINE_PLAIN(MxReflections)
MX_DEFINE_PLAIN(LightMode)
MX_DEFINE_PLAIN(PerCharacterProperties)
MX_DEFINE_PLAIN(SRPDefaultUnlit)
MX_DEFINE_PLAIN(TextureRequest)
}  // namespace MxShaderTagIds

int MxSceneNodeLayers::Default() { return MemberToLayer("Default"); }
int MxSceneNodeLayers::BakedReflection() { return MemberToLayer("BakedReflection"); }
int MxSceneNodeLayers::RealtimeReflection() { return MemberToLayer("RealtimeReflection"); }
int MxSceneNodeLayers::MemberToLayer(std::string_view name) { return engine::LayerByName(name); }

}  // namespace render
