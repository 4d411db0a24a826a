#pragma once

#include "engine/graphics/ScenePass.h"
#include "render/pipeline/MxRenderingLayerMask.h"

namespace render {

class MxScriptableRendererData;

/// The layers in which a scene is drawn: the fighters by priority, the backgrounds of special
/// moves, and the scene itself.
enum class MxDrawPassId {
    Priority0,
    Priority1,
    Priority2,
    Priority3,
    Priority4,
    PriorityHighest,
    AbilityBackground,
    Default,
};
enum class MxRenderingPriorityOffset { Low, High, Count };

/// Draws a scene in layers. Each layer writes its priority to the stencil buffer, so that the
/// fighter with the highest priority is in front, whatever the distance. Cameras that don't show
/// the scene draw everything at once.
class MxDrawObjectsPass : public engine::DrawObjectsPass {
public:
    MxDrawObjectsPass(MxScriptableRendererData& data, bool isOpaque);

    void Execute(engine::CameraView& view) final;

    /// Size of the viewport relative to the camera's picture. It is less than 1 only while shaders
    /// are prewarmed.
    static inline float ViewportScale = 1;

protected:
    virtual void DrawScene(engine::CameraView& view) = 0;
    virtual void DrawOther(engine::CameraView& view) = 0;

    /// Begins the layer with that priority. Returns false if no rendering layer has it.
    bool BeginLayer(engine::CameraView& view, MxDrawPassId pass);
    void BeginLayer(engine::CameraView& view, MxRenderingLayerType type,
                    MxRenderingLayerIndex highest, bool isScene);
    void DrawList(engine::CameraView& view, std::span<const engine::PropertyId> tags,
                  MxRenderingPriorityOffset offset,
                  std::optional<engine::StencilState> stencil = {}) const;

    MxScriptableRendererData& _data;
    MxDrawPassId _pass = MxDrawPassId::Default;  // of the current layer
    MxRenderingLayerType _type = MxRenderingLayerType::None;
};

class MxDrawOpaqueObjectsPass final : public MxDrawObjectsPass {
public:
    explicit MxDrawOpaqueObjectsPass(MxScriptableRendererData& data)
        : MxDrawObjectsPass(data, true) {}

private:
    void DrawScene(engine::CameraView& view) override;
    void DrawOther(engine::CameraView& view) override;
};

class MxDrawTransparentObjectsPass final : public MxDrawObjectsPass {
public:
    explicit MxDrawTransparentObjectsPass(MxScriptableRendererData& data)
        : MxDrawObjectsPass(data, false) {}

private:
    void DrawScene(engine::CameraView& view) override;
    void DrawOther(engine::CameraView& view) override;
};

}  // namespace render
