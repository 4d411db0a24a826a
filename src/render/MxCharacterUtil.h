#pragma once

#include "engine/graphics/SkinnedMeshRenderer.h"
#include "render/characters/MxTextureRequests.h"
#include "render/prewarm/MxShaderPrewarmViolation.h"

namespace render::MxCharacterUtil {

/// Puts all below a node on the layer of the character that it belongs to, and has it warmed up.
/// What was made for no layer goes to `byDefault`. `poses` are the character's, or null.
void InitGraphicsObjectTemplate(engine::Node& root, MxFighterRenderingLayerIndex byDefault,
                                MxFighterRenderingLayerIndex fighter,
                                const MxCharacterPosesComponent* poses, bool isMirrored,
                                MxShaderPrewarmCallPath callPath);

/// Lets it follow the bone of the present root-bone config, if its body has that.
void PrepareSkinnedMeshRenderer(engine::SkinnedMeshRenderer& renderer);

}  // namespace render::MxCharacterUtil
