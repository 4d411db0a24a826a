/*
 * Draws pictures of character poses into textures and shows them on the renderers of the nodes
 * that asked for them. Submitted requests wait in a queue outside the class, since submitting is
 * static. Processing empties it: a request joins the entry for its template and layer, an entry
 * without a texture is drawn, and the texture goes into the property block of the request's
 * renderer. An entry is dropped when the check at the end of a frame finds it without living
 * requests or template.
 */
#include "render/characters/MxTextureRequests.h"

#include <algorithm>

#include "engine/core/Node.h"
#include "engine/graphics/CameraGlobals.h"
#include "render/pipeline/MxShaderIds.h"

namespace render {

using engine::Bounds, engine::CommandList, engine::Matrix4x4, engine::Vector3, engine::Vector4;

namespace {

struct Pending {
    Ref<engine::NodeAsset> Template;
    MxRenderingLayerIndex Layer;
    Ref<MxPoseTextureRequest> Request;
};
std::vector<Pending> pending;

constexpr int Copies = 5;
constexpr float CopiesApart = 0.15f;  // in meters

/// Sets up a distant camera with little perspective. An object that fills a box with sides of 1
/// around the origin fills the picture.
void SetUpCamera(CommandList& commands) {
    constexpr float Far = 40, Away = 20;
    constexpr auto Size = static_cast<float>(MxTextureRequestManager::Size);
    // The view matrix first moves the origin 20 units away from the camera, then flips z. With a
    // field of view of 3 degrees, half the visible height there is 20 * tan(1.5°) ≈ 0.52, just
    // above the 0.5 of the box.
    AddCameraGlobals(commands,
                     {.View = Matrix4x4::Scale({1, 1, -1}) * Matrix4x4::Translate({0, 0, Away}),
                      .Projection = Matrix4x4::Perspective(3, 1, 1, Far),
                      .Position = {0, 0, -Away},
                      .NearClip = 1,
                      .FarClip = Far,
                      .Size = {Size, Size},
                      .ScaledSize = {Size, Size}});
    engine::AddTimeGlobals(commands, 0, 0, 0);
}

/// Returns the indices of the opaque materials, followed by those of the transparent ones in
/// reverse order.
std::vector<size_t> DrawingOrder(const std::vector<Ref<engine::Material>>& materials) {
    std::vector<size_t> order(materials.size());
    size_t front = 0, back = materials.size();
    // Filling from both ends takes a single pass. Queues 2000, 3000, 2450 and 3100 give the order
    // 0, 2, 3, 1. A missing material counts as opaque here, and `Draw` skips it.
    for (size_t i = 0; i < materials.size(); ++i) {
        const bool isOpaque = !materials[i] || materials[i]->RenderQueue() < 3000;
        order[isOpaque ? front++ : --back] = i;
    }
    return order;
}

}  // namespace

void MxTextureRequestManager::SubmitRequest(MxPoseTextureRequest& request,
                                            const MxCharacterPosesComponent& poses,
                                            MxRenderingLayerIndex layer) {
    const auto pose =
        std::ranges::find(poses.poses, request.GetPoseType(), &MxCharacterPose::poseType);
    if (pose != poses.poses.end()) pending.push_back({pose->objectTemplate, layer, request});
}

MxTextureRequestManager::Entry& MxTextureRequestManager::EntryFor(engine::NodeAsset& pose,
                                                                  MxRenderingLayerIndex layer) {
    // The layer is part of the key because the lighting in the picture depends on it. Adding an
    // entry may move the others in memory, so a returned reference holds only until the next call
    // or `EndFrame`.
    const auto known = std::ranges::find_if(_entries, [&](const Entry& entry) {
        return entry.Template == &pose && entry.Layer == layer;
    });
    return known == _entries.end() ? _entries.emplace_back(pose, layer) : *known;
}

bool MxTextureRequestManager::ProcessPending(CommandList& commands,
                                             const SetLighting& setLighting) {
    bool hasDrawn = false;
    while (!pending.empty()) {
        const Pending next = std::move(pending.back());
        pending.pop_back();
        if (!next.Template || !next.Request) continue;
        Entry& entry = EntryFor(*next.Template, next.Layer);
        if (std::ranges::find(entry.Requests, next.Request) == entry.Requests.end()) {
            entry.Requests.push_back(next.Request);
        }
        if (!entry.Texture) {
            hasDrawn = true;
            setLighting(next.Layer);
            Draw(commands, entry);
        }
        auto* const renderer = next.Request->SceneNode().GetComponent<engine::Renderer>();
        // Without a renderer there is nothing to assign, but the request still keeps the texture
        // alive.
        if (!renderer) continue;
        // Starting from the current block preserves the renderer's other overrides.
        engine::PropertySet properties = renderer->PropertyBlock();
        properties.SetTexture(MxShaderIds::MainTex, entry.Texture.get());
        properties.SetVector(MxShaderIds::MainTex_ST, {1, 1, 0, 0});
        renderer->SetPropertyBlock(properties);
    }
    return hasDrawn;
}

void MxTextureRequestManager::Draw(CommandList& commands, Entry& entry) {
    entry.Texture = std::make_unique<engine::Texture>(
        engine::TextureSettings{.Width = Size,
                                .Height = Size,
                                .Format = engine::TextureFormat::SRGBA8,
                                .IsTarget = true,
                                .DepthBits = 24});
    entry.Texture->SetName("Dash Texture: " + entry.Template->Name());
    commands.Add(CommandList::SetTarget{entry.Texture.get()});
    commands.Add(CommandList::Clear{Color::Clear, true});
    SetUpCamera(commands);

    const auto renderers = entry.Template->Tree().GetComponentsInChildren<engine::MeshRenderer>();
    // The texture exists by now and stays cleared, so later requests for an empty template don't
    // draw it again.
    if (renderers.empty()) return;
    Bounds all = renderers.front()->WorldBounds();
    for (const auto* const renderer : renderers) all.Encapsulate(renderer->WorldBounds());
    // Leave room for the copies.
    all = Bounds::FromMinMax(all.Min() - Vector3{(Copies - 1) * CopiesApart, 0, 0}, all.Max());
    const Vector3 size = all.Size();
    // Width and height are stretched separately to fill the square, and depth takes the mean of
    // both factors. A pose 1 m wide and 2 m high becomes 1.6 m wide with the room for copies,
    // which gives 0.625, 0.5 and 0.5625.
    const Vector3 scale{1 / size.x, 1 / size.y, (1 / size.x + 1 / size.y) / 2};
    const Matrix4x4 fit = Matrix4x4::Scale(scale) * Matrix4x4::Translate(-all.center);
    for (engine::MeshRenderer* const renderer : renderers) {
        if (!renderer->Mesh) continue;
        const std::vector<size_t> order = DrawingOrder(renderer->SharedMaterials);
        Matrix4x4 place = fit * renderer->SceneNode().LocalToWorld();
        for (int copy = 0; copy < Copies; ++copy) {
            // The alpha falls from 1 for the pose itself through 0.8, 0.6 and 0.4 to 0.2.
            commands.AddGlobal(MxShaderIds::TextureRequestOutAlpha,
                               1 - static_cast<float>(copy) / Copies);
            for (const size_t slot : order) {
                const engine::Material* const material = renderer->SharedMaterials[slot].Get();
                // A material's slot is also its submesh index, so surplus materials have nothing
                // to draw.
                if (!material || !material->Shader() || slot >= renderer->Mesh->SubMeshes.size()) {
                    continue;
                }
                const engine::ShaderPass* const pass =
                    material->Shader()->FindPass(MxShaderTagIds::LightMode, "TextureRequest");
                if (!pass) continue;
                commands.Add(CommandList::Draw{.Mesh = renderer->Mesh.Get(),
                                               .SubMesh = static_cast<int>(slot),
                                               .Material = material,
                                               .Pass = pass,
                                               .ObjectToWorld = place,
                                               .Overrides = nullptr,
                                               .MoreOverrides = nullptr});
            }
            // Multiplying from the left moves the copy in the fitted space, hence the factor
            // `scale.x` for a distance in meters. The positive z puts each copy farther from the
            // camera than the one before.
            place = Matrix4x4::Translate({-CopiesApart * scale.x, 0, 0.3f}) * place;
        }
    }
}

void MxTextureRequestManager::EndFrame() {
    if (_entries.empty()) return;
    // One entry is examined per call to spread the work over frames. The early return above also
    // prevents a modulo by 0. After an erasure the positions shift, so an entry may have to wait
    // for a later round.
    const auto entry =
        _entries.begin() + static_cast<std::ptrdiff_t>(_examined++ % _entries.size());
    std::erase_if(entry->Requests, [](const auto& request) { return !request; });
    if (entry->Requests.empty() || !entry->Template) _entries.erase(entry);
}

}  // namespace render
