#include "render/prewarm/MxShaderPrewarmRun.h"

#include "base/CompositeFormat.h"
#include "base/ScopeGuard.h"
#include "engine/device/Log.h"
#include "render/pipeline/MxRendererWorldContext.h"
#include "render/prewarm/MxPsoTrace.h"
#include "render/prewarm/MxShaderPrewarmCensus.h"
#include "render/prewarm/MxShaderPrewarmContentStage.h"
#include "render/prewarm/MxShaderPrewarmCulling.h"
#include "render/prewarm/MxShaderPrewarmLog.h"
#include "render/prewarm/MxShaderPrewarmTemplateStage.h"

namespace render {

using base::CompositeFormat;
using Context = MxRendererWorldContext;
using Culling = MxShaderPrewarmCulling;

namespace {

Culling::RendererState Drawing(std::string label) {
    return {.CullingRelaxed = true,
            .ViewportScale = Culling::PrewarmViewportScale,
            .ShadowGatherRadius = Culling::ShadowGatherRadius,
            .CameraLateralOffset = Culling::PrewarmCameraLateralOffset,
            .PipelineFlags = MxShaderPrewarmRegistry::GetRequiredPassFlags(),
            .Label = std::move(label)};
}

/// Called after a frame. Logs `done`, or a failure if no scene camera has drawn.
void Verify(const std::string& label, int rendersBefore, const std::string& done) {
    // The caller has to read the counter before it yields. An unchanged count means that the frame
    // passed without a scene camera drawing, so `done` would be untrue.
    MxShaderPrewarmLog::Line(Context::SceneCameraRenderCount > rendersBefore
                                 ? done
                                 : label +
                                       ": FAILED - no scene camera rendered. Nothing was "
                                       "warmed.");
}

void BuildTemplates(MxShaderPrewarmTemplateStage& stage) {
    // This request triggers the registry's expansion, so it has to come after the objects to be
    // covered were added.
    const auto& templates = MxShaderPrewarmRegistry::Instance().Templates();
    if (stage.Build(templates) == 0) {
        MxShaderPrewarmLog::Line("templates: STAGE BUILT NOTHING. Nothing to draw.");
    }
    if (MxShaderPrewarmLog::IsOpen()) {
        MxShaderPrewarmLog::Block("template stage", stage.BuildReport(templates.size()));
    }
    if (stage.ShortfallCount() > 0) {
        engine::Log::Warning(CompositeFormat(
            "Behaviour_EndShaderPrewarm: {0} of {1} template(s) produced no stand-in in a kind "
            "this stage builds. That much of the population is uncovered - see the template stage "
            "block for which.",
            stage.ShortfallCount(), templates.size()));
    }
}

void CloseWindow() {
    // The reports are costly to build and go only to the log, so they are skipped without one.
    // They are made while the window is still open.
    if (MxShaderPrewarmLog::IsOpen()) {
        const MxShaderPrewarmRegistry& registry = MxShaderPrewarmRegistry::Instance();
        MxShaderPrewarmLog::Block("registry at window close", registry.BuildReport());
        MxShaderPrewarmLog::Block("pso trace at window close",
                                  MxPsoTrace::Instance().BuildReport());
        MxShaderPrewarmLog::Block(
            "census - what prewarm knew about, in the terms a miss is described in",
            MxShaderPrewarmCensus::Build(registry.AllRoots(), "registry"));
    }
    MxShaderPrewarmLog::Line("phase closing.");
    MxShaderPrewarmPhase::Close(MxShaderPrewarmPhase::Id());
}

}  // namespace

void MxShaderPrewarmRun::Begin(engine::RenderBackend& backend, MxShaderPrewarmPhaseKind kind,
                               std::function<bool()> scenesSettled) {
    // Tracing starts before the window opens, so the line below can tell whether it is recording.
    MxPsoTraceControl::StartIfEnabled(backend);
    MxShaderPrewarmLog::BeginRun(MxRenderingConfig::Instance.shaderPrewarmEnabled
                                     ? "prewarm ENABLED"
                                     : "prewarm DISABLED (requests logged, no draws)");
    MxShaderPrewarmLog::Line(
        CompositeFormat("phase opening, kind {0}, trace {1}", base::TextOf(kind),
                        MxPsoTrace::Instance().IsRecording() ? "recording" : "off"));
    // The window opens even if prewarming is disabled. Objects are then still registered and
    // logged, and Draw closes the window without drawing for it.
    MxShaderPrewarmPhase::Open(kind, std::move(scenesSettled));
}

engine::Routine MxShaderPrewarmRun::Draw(std::function<std::vector<engine::Node*>()> extraRoots) {
    Culling& culling = Culling::Instance();
    MxShaderPrewarmInvariants invariants;
    {
        // Runs however the block is left, also when the routine is destroyed while it waits for a
        // frame. The cameras' setting is captured here, before it is changed below, and the
        // invariants are copied before the window closes because they are compared after it. The
        // stages live in the inner block, so they are gone before the window closes.
        const base::ScopeGuard close([&, cameras = Context::CamerasEnabled] {
            culling.SetRendererState({});
            Context::CamerasEnabled = cameras;
            invariants = MxShaderPrewarmPhase::OpenInvariants();
            CloseWindow();
        });
        if (MxRenderingConfig::Instance.shaderPrewarmEnabled) {
            Context::CamerasEnabled = true;
            MxShaderPrewarmPhase::BeginDrawing();
            int renders = Context::SceneCameraRenderCount;
            culling.SetRendererState(Drawing("scene"));
            co_yield nullptr;
            // Has to follow the yield, because the global keywords are known only once the scene
            // frame was drawn.
            MxShaderPrewarmPhase::SceneDrawn();
            Verify("scene", renders, "scene: drew 1 frame(s), all passes, no culling.");

            // Asked for only now, after the scene frame, so the callback can include what came
            // into being during that frame.
            const std::vector<engine::Node*> extra = extraRoots();
            MxShaderPrewarmContentStage content;
            content.AddExternalRoots(extra);
            if (content.Build() == 0) {
                MxShaderPrewarmLog::Line(
                    "vfx: nothing to stage. No switched-off content was found.");
            }
            MxShaderPrewarmTemplateStage templates;
            BuildTemplates(templates);
            // Counted anew, so that Verify and the message below cover this step without the scene
            // frame.
            renders = Context::SceneCameraRenderCount;
            culling.SetRendererState(Drawing("prewarm"));
            // The content is built above but shown only after the relaxed state is set. It stays
            // shown while ShowMore brings on the templates, with one frame for each call that
            // returns true.
            content.Show();
            co_yield nullptr;
            while (templates.ShowMore()) co_yield nullptr;
            templates.LogFrame("after   ");
            // The placeholders refer to the arguments by position: {6}, which comes first in the
            // text, is the last argument, the number of scene camera renders in this step.
            Verify("prewarm", renders,
                   CompositeFormat(
                       "prewarm: drew {6} frame(s), no culling, shadow planes open. vfx: "
                       "staged {0} roots ({1} outside fighter init) in {2:F1} ms, {3}. "
                       "templates: built {4} stand-in(s) in {5:F1} ms.",
                       content.ClonedCount(), extra.size(), content.BuildMilliseconds(),
                       content.Primed().ToString(), templates.TemplateCount(),
                       templates.BuildMilliseconds(), Context::SceneCameraRenderCount - renders));
            content.Primed().ReportIfIncomplete("the vfx step");
        }
    }
    {
        const base::ScopeGuard restore([&culling] { culling.SetRendererState({}); });
        // The window is closed, but the device may still be working through the frames. Until
        // SafeToLeave agrees, only the skybox and the screen-space passes are requested, which
        // keeps these waiting frames light.
        culling.SetRendererState({.ViewportScale = Culling::PrewarmViewportScale,
                                  .PipelineFlags = MxPipelineFlags::Skybox |
                                                   MxPipelineFlags::ScreenSpaceUi |
                                                   MxPipelineFlags::ScreenSpaceOverlay});
        while (!MxShaderPrewarmPhase::SafeToLeave()) co_yield nullptr;
    }
    // The guard above has reset the renderer state, so one more frame passes with the default
    // state before the settings are compared.
    co_yield nullptr;
    // Compares the settings from when the window became active with the current ones. An empty
    // text means no difference; otherwise, what was compiled may not match what the fight will
    // request.
    if (const std::string drift = invariants.CheckAgainstNow(); !drift.empty()) {
        engine::Log::Warning(drift);
        MxShaderPrewarmLog::Line("INVARIANT DRIFT - coverage from this run is void: " + drift);
    }
}

void MxShaderPrewarmRun::End() {
    // After a completed Draw the window is closed already and this does nothing. It matters when
    // Begin was called but Draw never ran.
    MxShaderPrewarmPhase::Close(MxShaderPrewarmPhase::Id());
    MxPsoTraceControl::WriteMissReport("gameplay ended");
    MxShaderPrewarmLog::Close();
}

}  // namespace render
