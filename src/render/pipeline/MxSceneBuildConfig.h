#pragma once

#include "engine/core/Node.h"
#include "engine/graphics/Renderer.h"
#include "render/pipeline/MxMath.h"

namespace render {

/// Data about renderers that was computed when their scene was built.
struct MxRendererInitializer {
    struct RendererEntry {
        std::string name;  ///< informational only
        engine::Ref<engine::MeshRenderer> meshRenderer;
        Vector3 boundsCenter, boundsExtents;
        int lightmapIndex = -1;  ///< of baked light, which no shader uses
        Vector4 lightmapScaleOffset{1, 1, 0, 0};
        FIELDS(RendererEntry, name, meshRenderer, boundsCenter, boundsExtents, lightmapIndex,
               lightmapScaleOffset)
    };
    std::vector<RendererEntry> rendererEntries;
    FIELDS(MxRendererInitializer, rendererEntries)

    void OnSceneInitialize() const;
};

enum class MxMeshBatchingMode { Default, StaticRuntime, Off };
ENUM_NAMES(MxMeshBatchingMode, Default, StaticRuntime, Off)

/// Objects of a scene that are combined into batches.
struct MxRuntimeStaticBatching {
    MxMeshBatchingMode meshBatchingMode = MxMeshBatchingMode::Default;
    std::vector<engine::Ref<engine::Node>> runtimeStaticBatch;
    FIELDS(MxRuntimeStaticBatching, meshBatchingMode, runtimeStaticBatch)

    void OnSceneInitialize(engine::Node& root) const;
};

/// Prepares its scene when the component starts.
class MxSceneBuildConfig final : public engine::Component {
public:
    MxRendererInitializer rendererInitializer;
    MxRuntimeStaticBatching runtimeStaticBatching;
    OBJECT_FIELDS(MxSceneBuildConfig, Component, rendererInitializer, runtimeStaticBatching)

    void OnStart() override {
        rendererInitializer.OnSceneInitialize();
        runtimeStaticBatching.OnSceneInitialize(SceneNode());
    }
};

}  // namespace render
