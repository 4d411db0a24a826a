/*
 * Prepares the node tree of a character for rendering. `InitGraphicsObjectTemplate` first replaces
 * unset layers, then walks the tree to assign layers, adjust skinned meshes and submit pose
 * textures, and finally registers the tree for shader prewarming. The steps share the same fighter
 * layer, so the substitution has to come first.
 */
#include "render/MxCharacterUtil.h"

#include "base/CompositeFormat.h"
#include "engine/animation/Animator.h"
#include "engine/core/Node.h"
#include "engine/device/Log.h"
#include "render/pipeline/MxRendererWorldContext.h"
#include "render/pipeline/MxShaderIds.h"
#include "render/prewarm/MxShaderPrewarmRegistry.h"

namespace render {

using engine::Node;
using FighterLayer = MxFighterRenderingLayerIndex;

namespace {

// Handles the node's components, then its children recursively. A component is treated as the
// first matching type in the chain. Without poses, texture requests are skipped and the rest is
// still done.
void Init(Node& node, FighterLayer byDefault, FighterLayer fighter,
          const MxCharacterPosesComponent* poses) {
    const auto layer = static_cast<MxRenderingLayerIndex>(fighter);
    for (const auto& component : node.Components()) {
        if (auto* const renderer = dynamic_cast<engine::Renderer*>(component.get())) {
            MxRenderingLayerMask::AssignRenderingLayer(*renderer, byDefault, fighter);
            // Set only on nodes that carry a renderer; the others keep their layer.
            node.Layer = MxSceneNodeLayers::RealtimeReflection();
            if (auto* const skinned = dynamic_cast<engine::SkinnedMeshRenderer*>(renderer)) {
                MxCharacterUtil::PrepareSkinnedMeshRenderer(*skinned);
            }
        } else if (auto* const follows =
                       dynamic_cast<IMxRenderingLayerComponent*>(component.get())) {
            follows->RenderingLayerIndex = layer;
        } else if (auto* const request = dynamic_cast<MxPoseTextureRequest*>(component.get())) {
            if (poses) MxTextureRequestManager::SubmitRequest(*request, *poses, layer);
        }
    }
    for (const auto& child : node.Children()) Init(*child, byDefault, fighter, poses);
}

}  // namespace

void MxCharacterUtil::InitGraphicsObjectTemplate(Node& root, FighterLayer byDefault,
                                                 FighterLayer fighter,
                                                 const MxCharacterPosesComponent* poses,
                                                 bool isMirrored,
                                                 MxShaderPrewarmCallPath callPath) {
    if (MxRenderingLayerMask::IsUnset(byDefault) || MxRenderingLayerMask::IsUnset(fighter)) {
        // Logged before the substitution, so that the message shows the layers as they were
        // passed.
        engine::Log::Error(base::CompositeFormat(
            "InitGraphicsObjectTemplate: unset rendering layer on '{0}' (default={1}, "
            "defaultFighter={2}). Substituting DefaultFighter. A renderer on Default is a "
            "draw-order bug and an unwarmed layer, both silent.",
            root.Name(), static_cast<int>(byDefault), static_cast<int>(fighter)));
        if (MxRenderingLayerMask::IsUnset(byDefault))
            byDefault = MxRenderingLayerMask::UnsetFallback;
        if (MxRenderingLayerMask::IsUnset(fighter)) fighter = MxRenderingLayerMask::UnsetFallback;
    }
    Init(root, byDefault, fighter, poses);
    // Uses the layer after the substitution, the same one that `Init` has just assigned.
    MxShaderPrewarmRegistry::Instance().Add(
        root, callPath, static_cast<MxRenderingLayerIndex>(fighter), isMirrored);
}

// Moves the renderer to the configured root bone and converts its bounds so that they cover the
// same place in the world.
void MxCharacterUtil::PrepareSkinnedMeshRenderer(engine::SkinnedMeshRenderer& renderer) {
    const auto* const body = renderer.SceneNode().GetComponentInParent<engine::Animator>(true);
    Node* const bone =
        body ? body->FindBone(MxRendererWorldContext::GetActiveRootBoneConfig().boneId) : nullptr;
    // Without a root bone, the bounds are relative to the renderer's own node.
    const Node& now = renderer.RootBone ? *renderer.RootBone : renderer.SceneNode();
    // Nothing changes without an animator above or without such a bone. A renderer already on the
    // bone is left alone too, so a repeated call doesn't convert the bounds twice.
    if (!bone || bone == &now) return;
    if (const engine::Mesh* const mesh = renderer.Mesh.Get()) {
        // Applied from right to left: from the old node to the world, then into the bone. With the
        // old node at x = 1 and the bone at x = 3, both unrotated and unscaled, a center at 0
        // moves to 1 and then to -2. Bounds that were never set start from those of the mesh.
        renderer.LocalBounds = renderer.LocalBounds.value_or(mesh->Bounds)
                                   .Transformed(bone->WorldToLocal() * now.LocalToWorld());
    }
    // Also done if there is no mesh; the bounds then stay as they are.
    renderer.RootBone = *bone;
}

}  // namespace render
