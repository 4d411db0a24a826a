#pragma once

#include "engine/core/Node.h"
#include "engine/graphics/Renderer.h"
#include "render/pipeline/MxMath.h"

namespace render {

/// What was found out about renderers when their scene was made.
struct MxRendererInitializer {
    struct RendererEntry {
        std::string name;  ///< for people
        engine::Ref<engine::MeshRenderer> meshRenderer;
        Vector3 boundsCenter, boundsExtents;
        int lightmapIndex = -1;  ///< of baked light, which no shader shows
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

/// Things of a scene that are drawn together.
struct MxRuntimeStaticBatching {
    MxMeshBatchingMode meshBatchingMode = MxMeshBatchingMode::Default;
    std::vector<engine::Ref<engine::Node>> runtimeStaticBatch;
    FIELDS(MxRuntimeStaticBatching, meshBatchingMode, runtimeStaticBatch)

    void OnSceneInitialize(engine::Node& root) const;
};

/// Prepares its scene when that starts.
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
