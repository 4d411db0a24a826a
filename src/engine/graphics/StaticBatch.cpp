/*
 * Merges meshes that look alike into one mesh per look, to be drawn by new nodes below a root.
 * `Combine` splits the renderers into pieces, one per material slot, sorts them so that equal
 * `Looks` are adjacent, and drops renderers that have a piece without a partner. `Append` then
 * copies each group into a mesh in the root's space. The `StaticBatch` component on the root owns
 * these meshes, and the original renderers are disabled at the end.
 */
#include "engine/graphics/StaticBatch.h"

#include <algorithm>
#include <set>
#include <tuple>

#include "engine/core/Node.h"

namespace engine {
namespace {

/// The part of a renderer that has a single material.
struct Piece {
    MeshRenderer* From;
    size_t Slot;

    // The key for both sorting and grouping. A value that is added here must also be copied to the
    // new renderer in `Combine`.
    auto Looks() const {
        return std::tuple(From->SharedMaterials[Slot].Get(), From->SceneNode().Layer,
                          From->RenderingLayerMask, From->ShadowMode, From->SortingOrder,
                          From->LightmapIndex);
    }
};

// A merged mesh has a single renderer, so renderers with property values of their own can't take
// part.
bool CanJoin(const MeshRenderer* renderer) {
    if (!renderer || !renderer->IsRunning() || !renderer->Mesh ||
        !renderer->PropertyBlock().IsEmpty()) {
        return false;
    }
    // The shaders of such meshes use the bone data in a way of their own.
    if (!renderer->Mesh->BoneWeights.empty() || !renderer->Mesh->BoneIndices.empty()) return false;
    for (size_t slot = 0; slot < renderer->SharedMaterials.size(); ++slot) {
        const PropertySet* const own = renderer->PropertyBlock(static_cast<int>(slot));
        if (own && !own->IsEmpty()) return false;
    }
    return true;
}

/// Appends a list of attributes, and fills in `none` for meshes that don't have it.
template <class T, class Change>
void Join(std::vector<T>& to, const std::vector<T>& from, size_t before, size_t count, T none,
          Change&& change) {
    if (from.empty() && to.empty()) return;
    // Makes up for earlier meshes that lacked the attribute. If 4 vertices without colors are
    // followed by 3 with colors, the list first grows to 4 times `none` and then to 7, in step
    // with the positions.
    to.resize(before, none);
    for (size_t i = 0; i < count; ++i) to.push_back(from.empty() ? none : change(from[i]));
}

void Append(Mesh& whole, const Piece& piece, const Matrix4x4& toRoot) {
    const Mesh& mesh = *piece.From->Mesh;
    // Must be read before the positions are joined, because that changes the size.
    const size_t before = whole.Positions.size(), count = mesh.Positions.size();
    const Vector4 place = piece.From->LightmapScaleOffset;
    const auto same = [](const auto& value) { return value; };
    const auto way = [&](Vector3 v) { return toRoot.MultiplyVector(v).Normalized(); };
    // This is also correct for non-uniform scales.
    const Matrix4x4 normals = toRoot.Inverse().Transposed();
    Join(whole.Positions, mesh.Positions, before, count, Vector3(),
         [&](Vector3 p) { return toRoot.MultiplyPoint3x4(p); });
    Join(whole.Normals, mesh.Normals, before, count, Vector3(),
         [&](Vector3 n) { return normals.MultiplyVector(n).Normalized(); });
    Join(whole.Tangents, mesh.Tangents, before, count, Vector4(), [&](Vector4 t) {
        const Vector3 v = way({t.x, t.y, t.z});
        return Vector4{v.x, v.y, v.z, t.w};
    });
    Join(whole.Colors, mesh.Colors, before, count, Color::White, same);
    Join(whole.Uv, mesh.Uv, before, count, Vector2(), same);
    // The place in the lightmap becomes part of the coordinates, so pieces with different places
    // can share a mesh. A scale of 0.25 and an offset of 0.5 turn 0.5 into 0.625.
    Join(whole.Uv2, mesh.Uv2, before, count, Vector2(), [&](Vector2 uv) {
        return Vector2{uv.x * place.x + place.z, uv.y * place.y + place.w};
    });
    // All vertices of the mesh were copied above, but only the triangles of this slot follow.
    const Mesh::Range& range = mesh.SubMeshes[piece.Slot];
    const bool isMirrored = toRoot.IsMirroring();
    for (std::uint32_t i = 0; i < range.Count; ++i) {
        // Mirroring reverses the winding of triangles, so their corners are taken backwards: 3, 4,
        // 5 become 5, 4, 3.
        const std::uint32_t corner = isMirrored ? i - i % 3 + 2 - i % 3 : i;
        whole.Indices.push_back(static_cast<std::uint32_t>(before) +
                                mesh.Indices[range.First + corner]);
    }
}

}  // namespace

void StaticBatch::Combine(std::span<Node* const> nodes, Node& root) {
    std::vector<Piece> pieces;
    for (const Node* const node : nodes) {
        auto* const renderer = node ? node->GetComponent<MeshRenderer>() : nullptr;
        if (!CanJoin(renderer)) continue;
        // Slots that lack either a material or a submesh yield no piece.
        const size_t slots =
            std::min(renderer->SharedMaterials.size(), renderer->Mesh->SubMeshes.size());
        for (size_t slot = 0; slot < slots; ++slot) {
            if (renderer->SharedMaterials[slot]) pieces.push_back({renderer, slot});
        }
    }
    std::stable_sort(pieces.begin(), pieces.end(),
                     [](const Piece& a, const Piece& b) { return a.Looks() < b.Looks(); });
    const auto endOf = [&pieces](auto first) {
        return std::find_if(first, pieces.end(),
                            [&](const Piece& piece) { return piece.Looks() != first->Looks(); });
    };
    // A renderer joins with all its parts or with none. If one drops out, the looks of another may
    // become unique, so repeat this until nothing changes.
    std::set<const MeshRenderer*> staying;
    // If A uses the materials m and n and B uses only m, the first round removes A, which is alone
    // with n. The second removes B, now alone with m, and the third finds nothing and ends the
    // loop.
    do {
        staying.clear();
        for (auto first = pieces.begin(), end = first; first != pieces.end(); first = end) {
            end = endOf(first);
            const auto isOfSame = [&](const Piece& piece) { return piece.From == first->From; };
            if (std::all_of(first, end, isOfSame)) staying.insert(first->From);
        }
        // Erasing keeps the order, so equal looks remain adjacent without sorting again.
        std::erase_if(pieces, [&](const Piece& piece) { return staying.contains(piece.From); });
    } while (!staying.empty());

    auto& batch = root.GetOrAddComponent<StaticBatch>();
    const Matrix4x4 toRoot = root.WorldToLocal();
    for (auto first = pieces.begin(); first != pieces.end();) {
        const auto end = endOf(first);
        auto mesh = std::make_unique<Mesh>();
        for (auto piece = first; piece != end; ++piece) {
            // Vertices end up relative to the root, so a batch follows when the root moves, but
            // not when an original node does.
            Append(*mesh, *piece, toRoot * piece->From->SceneNode().LocalToWorld());
        }
        mesh->Apply();
        const MeshRenderer& like = *first->From;
        Node& node = Node::Create("Batch", &root);
        node.Layer = like.SceneNode().Layer;
        auto& renderer = node.AddComponent<MeshRenderer>();
        renderer.Mesh = *mesh;
        renderer.SharedMaterials = {like.SharedMaterials[first->Slot]};
        renderer.RenderingLayerMask = like.RenderingLayerMask;
        renderer.ShadowMode = like.ShadowMode;
        renderer.SortingOrder = like.SortingOrder;
        renderer.LightmapIndex = like.LightmapIndex;
        // The component keeps the mesh alive for the renderer. Moving the pointer doesn't move the
        // mesh itself.
        batch._meshes.push_back(std::move(mesh));
        first = end;
    }
    // Done last, after the groups have taken their settings from these renderers.
    for (const Piece& piece : pieces) piece.From->SetEnabled(false);
}

}  // namespace engine
