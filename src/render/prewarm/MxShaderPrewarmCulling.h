#pragma once

#include <memory>
#include <vector>

#include "engine/graphics/Camera.h"
#include "render/pipeline/MxRenderingConfig.h"

namespace render {

/// Makes the scene's cameras draw all there is, small and beside the picture, while a window is
/// open. Main thread.
class MxShaderPrewarmCulling {
public:
    static MxShaderPrewarmCulling& Instance();

    /// One step of the window.
    struct RendererState {
        bool CullingRelaxed = false;    ///< nothing is left out
        float ViewportScale = 1;        ///< a share of the picture's sides
        float ShadowGatherRadius = 0;   ///< what lies so near to the origin casts shadows
        float CameraLateralOffset = 0;  ///< everything is shifted so far to the side
        std::optional<MxPipelineFlags> PipelineFlags{};
        std::string Label{};  ///< marks the log at its begin and end
    };
    static constexpr float PrewarmCameraLateralOffset = 10000, PrewarmViewportScale = 0.125f;
    static constexpr float ShadowGatherRadius = 10000;

    /// The default one brings back what was before.
    void SetRendererState(const RendererState& state);
    /// A new window counts its steps anew.
    void ResetMarks();

private:
    void OnBeginFrame();
    void RestoreCameras();

    RendererState _state;
    std::vector<engine::Ref<engine::Camera>> _overridden;  // in this frame
    std::optional<MxPipelineFlags> _entryFlags;
    int _marks = 0;
    int _shadowsAsked = 0, _shadowsApplied = 0;  // when the step began
    std::shared_ptr<const void> _callback;
};

}  // namespace render
