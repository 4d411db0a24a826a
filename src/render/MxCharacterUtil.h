#pragma once

#include "engine/graphics/SkinnedMeshRenderer.h"
#include "render/characters/MxTextureRequests.h"
#include "render/prewarm/MxShaderPrewarmViolation.h"

namespace render::MxCharacterUtil {

/// Assigns every renderer and layer component below `root` to the rendering layer of its character,
/// submits requests for pose textures, and registers the tree for shader prewarming. Renderers that
/// were authored without a layer get `byDefault`. `poses` are the character's, or null.
void InitGraphicsObjectTemplate(engine::Node& root, MxFighterRenderingLayerIndex byDefault,
                                MxFighterRenderingLayerIndex fighter,
                                const MxCharacterPosesComponent* poses, bool isMirrored,
                                MxShaderPrewarmCallPath callPath);

/// Makes the renderer follow the bone of the active root bone config, if its body has that bone.
void PrepareSkinnedMeshRenderer(engine::SkinnedMeshRenderer& renderer);

}  // namespace render::MxCharacterUtil
