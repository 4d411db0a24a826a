/*
 * Applies data stored with a scene once its component starts: saved bounds and lightmap settings
 * go back onto the renderers, then the listed nodes are combined into static batches. `OnStart`
 * calls the two steps in that order, so the renderers have their stored bounds before they are
 * combined. Batching needs both the scene's own mode, `StaticRuntime`, and the shared setting
 * `allowRuntimeStaticBatching`, which is read through `Config`.
 */
#include "render/pipeline/MxSceneBuildConfig.h"

#include <chrono>
#include <map>

#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "engine/graphics/StaticBatch.h"
#include "render/pipeline/MxRenderingConfig.h"
#include "render/pipeline/MxValkMesh.h"

namespace render {

using engine::Node;

namespace {

const MxRuntimeStaticBatchingConfig& Config() {
    return MxRenderingConfig::Instance.sceneBuildConfig.staticBatching;
}

/// Logs how often each mesh is used.
void PrintMeshAssignments(const std::vector<Node*>& nodes) {
    if (!Config().verboseLog) return;
    std::vector<std::pair<const engine::Mesh*, int>> meshes;
    for (const Node* const node : nodes) {
        const engine::Mesh* mesh = nullptr;
        const auto* const renderer = node->GetComponent<engine::Renderer>();
        if (!renderer || !MxValkMesh::TryGetMesh(*renderer, mesh)) continue;
        // A linear search keeps the meshes in the order of their first use, so the log follows the
        // order of the nodes.
        auto place = std::find_if(meshes.begin(), meshes.end(),
                                  [&](const auto& entry) { return entry.first == mesh; });
        if (place == meshes.end()) place = meshes.insert(place, {mesh, 0});
        ++place->second;
    }
    unsigned total = 0;
    std::string lines;
    for (const auto& [mesh, count] : meshes) {
        const unsigned triangles = MxValkMesh::CountTriangles(*mesh);
        // Added once per mesh, not per use: a mesh of 100 triangles on three nodes adds 100 here
        // and shows count 3.
        total += triangles;
        lines += "\n isReadable:True, " + mesh->Name() + ", tris:" + std::to_string(triangles) +
                 ", count:" + std::to_string(count);
    }
    engine::Log::Information(
        "MxSceneBuildConfig.PrintMeshAssignments totalUniqueTris:" + std::to_string(total) + lines);
}

}  // namespace

void MxRendererInitializer::OnSceneInitialize() const {
    for (const RendererEntry& entry : rendererEntries) {
        engine::MeshRenderer* const renderer = entry.meshRenderer.Get();
        // An entry whose renderer is gone is skipped, and the rest still apply.
        if (!renderer) continue;
        renderer->LocalBounds = {entry.boundsCenter, entry.boundsExtents};
        renderer->LightmapIndex = entry.lightmapIndex;
        renderer->LightmapScaleOffset = entry.lightmapScaleOffset;
    }
}

void MxRuntimeStaticBatching::OnSceneInitialize(Node& root) const {
    if (meshBatchingMode != MxMeshBatchingMode::StaticRuntime) return;
    using Clock = std::chrono::steady_clock;
    // Stays zero if the shared setting forbids batching. The line below is logged even then, with
    // "took 0ms".
    Clock::duration took{};
    if (Config().allowRuntimeStaticBatching) {
        std::vector<Node*> nodes;
        for (const auto& node : runtimeStaticBatch) {
            if (node) nodes.push_back(node.Get());
        }
        PrintMeshAssignments(nodes);
        // The clock starts after the first report, so only the combining is timed. The second
        // report covers the same nodes and shows the meshes they use afterwards.
        const Clock::time_point begin = Clock::now();
        engine::StaticBatch::Combine(nodes, root);
        took = Clock::now() - begin;
        PrintMeshAssignments(nodes);
    }
    const auto milliseconds = std::chrono::duration_cast<std::chrono::milliseconds>(took).count();
    engine::Log::Information("MxSceneBuildConfig.Start:" + root.Scene()->Name() +
                             " meshBatchMode:" + base::TextOf(meshBatchingMode) + " took " +
                             std::to_string(milliseconds) + "ms");
}

}  // namespace render
