/*
 * Applies the renderer's state for one prewarm step and takes it back when the next step begins.
 * `SetRendererState` changes the global settings at once and stores the state, while the cameras
 * are overridden anew in each frame by `OnBeginFrame`, as long as the stored state relaxes
 * culling. Each step therefore first undoes the camera overrides of the one before. The window
 * must end with a default-constructed state, or the last step stays in force.
 */
#include "render/prewarm/MxShaderPrewarmCulling.h"

#include "base/CompositeFormat.h"
#include "render/metrics/MxCallbacks.h"
#include "render/pipeline/MxCamera.h"
#include "render/pipeline/MxDrawObjectsPass.h"
#include "render/pipeline/MxRendererWorldContext.h"
#include "render/prewarm/MxShaderPrewarmLog.h"
#include "render/prewarm/MxShaderPrewarmPerf.h"
#include "render/prewarm/MxShaderPrewarmPhase.h"

namespace render {

using Context = MxRendererWorldContext;
using engine::Matrix4x4;

MxShaderPrewarmCulling& MxShaderPrewarmCulling::Instance() {
    static MxShaderPrewarmCulling culling;
    return culling;
}

// Clearing the label keeps the next step from writing a "restore" mark for a step of the previous
// window. The rest of the state stays, so it can still be undone.
void MxShaderPrewarmCulling::ResetMarks() {
    _state.Label.clear();
    _marks = 0;
}

void MxShaderPrewarmCulling::SetRendererState(const RendererState& state) {
    if (!_callback) {
        _callback = std::make_shared<int>();
        MxCallbacks::BeginFrame.Register(_callback, [this] { OnBeginFrame(); });
    }
    // If nothing casts shadows, no cascades are set up, and there is nothing to report.
    if (_state.ShadowGatherRadius > 0 && Context::ShadowCascadeAskedCount != _shadowsAsked &&
        Context::ShadowCullingOverrideAppliedCount == _shadowsApplied) {
        MxShaderPrewarmLog::Line(
            "culling: SHADOW PLANES NEVER APPLIED. They were raised for this step and no cull read "
            "them, so its casters were gathered against the closed volume.");
    }
    // Reads `_state` when called, so the same function names the old step before the assignment
    // below and the new one after it. Steps "A" and "B" give "A-open #1", "A-restore #1", "B-open
    // #2".
    const auto mark = [this](const char* what) {
        if (_state.Label.empty()) return;
        MxShaderPrewarmPhase::MarkInvariants(
            base::CompositeFormat("{0}-{1} #{2}", _state.Label, what, _marks));
    };
    mark("restore");
    RestoreCameras();
    _state = state;
    MxDrawObjectsPass::ViewportScale = state.ViewportScale;
    if (state.PipelineFlags) {
        // Saved only by the first of several steps with flags. Otherwise the second would save the
        // flags of the first as the original ones.
        if (!_entryFlags) _entryFlags = Context::pipelineFlags;
        Context::pipelineFlags = *state.PipelineFlags;
    } else if (_entryFlags) {
        Context::pipelineFlags = *std::exchange(_entryFlags, std::nullopt);
    }
    if (!state.Label.empty()) ++_marks;
    mark("open");
    _shadowsAsked = Context::ShadowCascadeAskedCount;
    _shadowsApplied = Context::ShadowCullingOverrideAppliedCount;
    Context::shadowCullingOverride.reset();
    if (state.ShadowGatherRadius > 0) {
        Context::shadowCullingOverride = {{}, state.ShadowGatherRadius};
    }
}

void MxShaderPrewarmCulling::OnBeginFrame() {
    const MxPerfScope time = MxShaderPrewarmPerf::Time("Prewarm.Culling.BeginFrame");
    // Also frees cameras that were overridden in the last frame but no longer qualify in this one.
    RestoreCameras();
    if (!_state.CullingRelaxed) return;
    constexpr float Extent = 100000;
    for (const MxCamera* const each : MxCamera::ActiveComponents()) {
        auto* const camera = each->SceneNode().GetComponent<engine::Camera>();
        if (!camera || !camera->IsRunning()) continue;
        if (MxCamera::GetType(*camera) != MxCameraType::GameSceneBase) continue;
        const Matrix4x4 view = camera->View();
        // The box reaches equally far in front of the camera and behind it. It uses the unshifted
        // view, so the offset below moves the picture but not the culling volume.
        camera->CullingOverride =
            Matrix4x4::Ortho(-Extent, Extent, -Extent, Extent, -Extent, Extent) * view;
        if (_state.CameraLateralOffset != 0) {
            camera->ViewOverride = Matrix4x4::Translate({_state.CameraLateralOffset, 0, 0}) * view;
        }
        _overridden.emplace_back(*camera);
    }
}

void MxShaderPrewarmCulling::RestoreCameras() {
    for (const auto& camera : _overridden) {
        // The camera may have been destroyed since it was overridden.
        if (!camera) continue;
        camera->CullingOverride.reset();
        camera->ViewOverride.reset();
    }
    _overridden.clear();
}

}  // namespace render
