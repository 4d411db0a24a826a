#pragma once

#include <memory>
#include <vector>

#include "engine/graphics/Camera.h"
#include "render/pipeline/MxRenderingConfig.h"

namespace render {

/// Makes the scene's cameras draw everything that exists, in a small viewport and shifted out of
/// sight, while a prewarm window is open. Main thread only.
class MxShaderPrewarmCulling {
public:
    static MxShaderPrewarmCulling& Instance();

    /// The renderer's state during one step of the window.
    struct RendererState {
        bool CullingRelaxed = false;    ///< nothing is culled
        float ViewportScale = 1;        ///< relative to the picture's width and height
        float ShadowGatherRadius = 0;   ///< objects within this distance of the origin cast shadows
        float CameraLateralOffset = 0;  ///< by how much everything is shifted to the side
        std::optional<MxPipelineFlags> PipelineFlags{};
        std::string Label{};  ///< marks the begin and end of the step in the log
    };
    static constexpr float PrewarmCameraLateralOffset = 10000, PrewarmViewportScale = 0.125f;
    static constexpr float ShadowGatherRadius = 10000;

    /// A default-constructed state restores what was there before.
    void SetRendererState(const RendererState& state);
    /// Restarts the numbering of steps for a new window.
    void ResetMarks();

private:
    void OnBeginFrame();
    void RestoreCameras();

    RendererState _state;
    std::vector<engine::Ref<engine::Camera>> _overridden;  // in this frame
    std::optional<MxPipelineFlags> _entryFlags;
    int _marks = 0;
    int _shadowsAsked = 0, _shadowsApplied = 0;  // at the begin of the step
    std::shared_ptr<const void> _callback;
};

}  // namespace render
