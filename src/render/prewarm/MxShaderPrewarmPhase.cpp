/*
 * Keeps track of the single prewarm window, which goes from Closed to Inactive on `Open`, to
 * Active once the scenes have settled and the cameras are enabled, and back to Closed. No update
 * runs per frame: the step to Active is taken when someone calls `State` or `BeginDrawing`. At
 * that step the graphics settings are captured, and later marks are compared with them. The frame
 * numbers of opening and closing outlive the window, so that the log can count frames and the game
 * can wait for the device.
 */
#include "render/prewarm/MxShaderPrewarmPhase.h"

#include <algorithm>

#include "base/CompositeFormat.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "engine/graphics/QualitySettings.h"
#include "render/pipeline/MxRendererWorldContext.h"
#include "render/prewarm/MxShaderPrewarmCulling.h"
#include "render/prewarm/MxShaderPrewarmLog.h"
#include "render/prewarm/MxShaderPrewarmPerf.h"
#include "render/prewarm/MxShaderPrewarmViolation.h"

namespace render {

using base::CompositeFormat, base::TextOf;
using States = MxShaderPrewarmPhaseState;

namespace {

struct Window {
    MxShaderPrewarmPhaseId Id;
    MxShaderPrewarmPhaseKind Kind = MxShaderPrewarmPhaseKind::Fight;
    States State = States::Closed;
    std::function<bool()> ScenesSettled;
    // Its `Captured` is false until the window becomes Active.
    MxShaderPrewarmInvariants OpenInvariants;
} window;
// Never reset, so an old id can't match a newer window.
int lastId = 0;
// -1 means that no window has been opened yet, or for `closeFrame` also that one is open now.
int openFrame = -1, closeFrame = -1;

bool ScenesSettled() {
    const MxPerfScope time = MxShaderPrewarmPerf::Time("Prewarm.Phase.ScenesSettled");
    // A window without a condition counts as settled.
    return !window.ScenesSettled || window.ScenesSettled();
}

// Messages about the window belong in the prewarm log. Without that log, nobody needs them.
void Tell(const std::string& text) {
    if (MxShaderPrewarmLog::IsOpen()) engine::Log::Information(text);
}

void TryActivate() {
    // The state is tested first, so the caller's condition is no longer evaluated once the window
    // is Active or closed.
    if (window.State != States::Inactive || !ScenesSettled() ||
        !MxRendererWorldContext::CamerasEnabled) {
        return;
    }
    window.State = States::Active;
    window.OpenInvariants = MxShaderPrewarmInvariants::Capture();
    Tell(CompositeFormat("ShaderPrewarm: {0} ({1}) -> Active. invariants=[{2}]",
                         window.Id.ToString(), TextOf(window.Kind),
                         window.OpenInvariants.ToString()));
}

void CloseAny() {
    // Switched off before the report is made, so that the report doesn't measure itself.
    MxShaderPrewarmPerf::Context().Enabled = false;
    if (window.State != States::Closed) {
        MxShaderPrewarmPerf::LogReport();
        Tell(CompositeFormat("ShaderPrewarm: {0} ({1}) closed from {2}.", window.Id.ToString(),
                             TextOf(window.Kind), TextOf(window.State)));
    }
    // Also releases the caller's function and whatever it has captured.
    window = {};
    closeFrame = engine::Time().frame;
}

}  // namespace

MxShaderPrewarmPhaseId MxShaderPrewarmPhase::Open(MxShaderPrewarmPhaseKind kind,
                                                  std::function<bool()> scenesSettled) {
    if (window.State != States::Closed) {
        engine::Log::Warning(CompositeFormat(
            "ShaderPrewarm: opening a {0} phase while {1} ({2}) is still {3}. Discarding the old "
            "one. This means a previous attempt exited without closing its phase.",
            TextOf(kind), window.Id.ToString(), TextOf(window.Kind), TextOf(window.State)));
    }
    // Must come before the new window is set, as it reports the old one and resets the state. It
    // also sets `closeFrame`, which is therefore cleared again below.
    CloseAny();
    window = {{++lastId}, kind, States::Inactive, std::move(scenesSettled), {}};
    closeFrame = -1;
    openFrame = engine::Time().frame;
    // Closing empties the measurements only if the log is open, so clear them here in any case.
    MxShaderPrewarmPerf::Context().Clear();
    MxShaderPrewarmPerf::Context().Enabled = true;
    MxShaderPrewarmViolation::ResetDedup();
    MxShaderPrewarmCulling::Instance().ResetMarks();
    Tell(CompositeFormat("ShaderPrewarm: {0} ({1}) opened. enabled={2}", window.Id.ToString(),
                         TextOf(kind), MxRenderingConfig::Instance.shaderPrewarmEnabled));
    return window.Id;
}

void MxShaderPrewarmPhase::Close(MxShaderPrewarmPhaseId id) {
    // A late call with the id of a window that has been replaced leaves the current one alone.
    if (id.IsValid() && id == window.Id) CloseAny();
}

void MxShaderPrewarmPhase::BeginDrawing() {
    // Last chance to take the snapshot, in case nobody has asked for the state since the
    // conditions were met.
    TryActivate();
    if (window.State == States::Active) return;
    engine::Log::Warning(CompositeFormat(
        "ShaderPrewarm: the window started drawing but the phase did not go Active - it is {0}, "
        "scenes settled {1}, cameras enabled {2}. No invariant snapshot was taken, so this run's "
        "coverage result is void.",
        TextOf(window.State), ScenesSettled(), MxRendererWorldContext::CamerasEnabled));
}

void MxShaderPrewarmPhase::SceneDrawn() {
    if (window.State != States::Active) return;
    // Drawing the scene may switch global keywords by itself, which shouldn't count as drift. The
    // other settings keep their values from activation, so a change in them is still reported.
    window.OpenInvariants.GlobalKeywords = MxShaderPrewarmInvariants::Capture().GlobalKeywords;
}

// Not a pure getter: it may activate the window and capture the settings.
States MxShaderPrewarmPhase::State() {
    const MxPerfScope time = MxShaderPrewarmPerf::Time("Prewarm.Phase.State");
    TryActivate();
    return window.State;
}

MxShaderPrewarmPhaseId MxShaderPrewarmPhase::Id() { return window.Id; }
MxShaderPrewarmPhaseKind MxShaderPrewarmPhase::Kind() { return window.Kind; }
// Refers to the window's own snapshot, which is emptied on closing. Copy it if it is needed for
// longer.
const MxShaderPrewarmInvariants& MxShaderPrewarmPhase::OpenInvariants() {
    return window.OpenInvariants;
}
bool MxShaderPrewarmPhase::HasEverOpened() { return lastId > 0; }
int MxShaderPrewarmPhase::CloseFrame() { return closeFrame; }

// Goes on counting after the window has closed, until another one opens.
std::optional<int> MxShaderPrewarmPhase::FramesSinceOpen() {
    if (openFrame < 0) return std::nullopt;
    return engine::Time().frame - openFrame;
}

int MxShaderPrewarmPhase::DrainFrames() {
    // One frame more than the device may have queued, but at least 2: a queue of 1 gives 2, a
    // queue of 3 gives 4.
    return std::max(2, engine::QualitySettings::Current().QueuedFrames + 1);
}

// With a queue of 2 and a window closed in frame 100, this is true from frame 103 on. It is false
// while a window is open, and also if there never was one, which `HasEverOpened` can tell.
bool MxShaderPrewarmPhase::SafeToLeave() {
    return closeFrame >= 0 && engine::Time().frame - closeFrame >= DrainFrames();
}

// Only reports. The snapshot isn't replaced, so each mark shows the whole difference since
// activation, not since the previous mark.
void MxShaderPrewarmPhase::MarkInvariants(std::string_view label) {
    if (!MxShaderPrewarmLog::IsOpen()) return;
    const MxShaderPrewarmInvariants now = MxShaderPrewarmInvariants::Capture();
    const int frame = engine::Time().frame;
    if (window.OpenInvariants.Captured) {
        const std::string drift = window.OpenInvariants.DescribeDrift(now);
        MxShaderPrewarmLog::Line(
            CompositeFormat("invariant mark {0} f{1}: {2} now=[{3}]", label, frame,
                            drift.empty() ? "unchanged since Active" : drift, now.ToString()));
    } else {
        MxShaderPrewarmLog::Line(CompositeFormat(
            "invariant mark {0} f{1}: phase is {2}, no snapshot to compare against. now=[{3}]",
            label, frame, TextOf(window.State), now.ToString()));
    }
}

}  // namespace render
