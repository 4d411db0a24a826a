#pragma once

#include "engine/graphics/ScenePass.h"
#include "render/pipeline/MxRenderingLayerMask.h"

namespace render {

class MxScriptableRendererData;

/// The priorities in which a scene's things are drawn: the scene, what lies behind special moves,
/// then the fighters from one to the next.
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

/// Draws a scene in layers. Each leaves its priority as a stencil value, so that the fighter with
/// priority stands in front whatever the distance. Other cameras draw everything at once.
class MxDrawObjectsPass : public engine::DrawObjectsPass {
public:
    MxDrawObjectsPass(MxScriptableRendererData& data, bool isOpaque);

    void Execute(engine::CameraView& view) final;

    /// A share of the camera's sides in which it draws. Less than 1 only while shaders are warmed
    /// up.
    static inline float ViewportScale = 1;

protected:
    virtual void DrawScene(engine::CameraView& view) = 0;
    virtual void DrawOther(engine::CameraView& view) = 0;

    /// A layer by its priority. False when there is nothing on it.
    bool BeginLayer(engine::CameraView& view, MxDrawPassId pass);
    void BeginLayer(engine::CameraView& view, MxRenderingLayerType type,
                    MxRenderingLayerIndex highest, bool isScene);
    void DrawList(engine::CameraView& view, std::span<const engine::PropertyId> tags,
                  MxRenderingPriorityOffset offset,
                  std::optional<engine::StencilState> stencil = {}) const;

    MxScriptableRendererData& _data;
    MxDrawPassId _pass = MxDrawPassId::Default;  // of the present layer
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
