/*
 * Judges whether an object came to be drawn while a suitable prewarm window was open, and reports
 * it otherwise. The call path is first classified against the current phase, then a set that
 * outlives the call filters out what was reported before. The caller gets the same verdict whether
 * or not a message was written.
 */
#include "render/prewarm/MxShaderPrewarmViolation.h"

#include <set>

#include "base/CompositeFormat.h"
#include "engine/device/Log.h"
#include "render/prewarm/MxShaderPrewarmLog.h"
#include "render/prewarm/MxShaderPrewarmPerf.h"
#include "render/prewarm/MxShaderPrewarmPhase.h"

namespace render {

using Kind = MxShaderPrewarmViolationKind;
using Path = MxShaderPrewarmCallPath;

namespace {

// Path and kind belong to the entry, so "Hero" can be reported once as WrongKind and again as
// AlreadyClosed.
std::set<std::tuple<std::string, Path, Kind>> seen;

bool IsFrontEnd(Path path) {
    return path == Path::FrontEndPresentation || path == Path::FrontEndTimeline;
}

MxShaderPrewarmPhaseKind ExpectedKind(Path path) {
    return IsFrontEnd(path) ? MxShaderPrewarmPhaseKind::FrontEnd : MxShaderPrewarmPhaseKind::Fight;
}

Kind Classify(Path path) {
    // Decided before the phase is looked at, so these two paths aren't reported in any phase.
    if (path == Path::EditorTooling || path == Path::TestRig) return Kind::None;
    if (MxShaderPrewarmPhase::IsOpen()) {
        return MxShaderPrewarmPhase::Kind() == ExpectedKind(path) ? Kind::None : Kind::WrongKind;
    }
    if (IsFrontEnd(path)) return Kind::None;  // menus have no window
    return MxShaderPrewarmPhase::HasEverOpened() ? Kind::AlreadyClosed : Kind::NeverOpened;
}

}  // namespace

Kind MxShaderPrewarmViolation::Check(Path path, const std::string& subject) {
    const MxPerfScope time = MxShaderPrewarmPerf::Time("Prewarm.Violation.Check");
    const Kind kind = Classify(path);
    // Only real violations reach the set. If the entry exists already, `second` is false and the
    // verdict is returned without a message.
    if (kind == Kind::None || !seen.emplace(subject, path, kind).second) return kind;
    const std::string message = base::CompositeFormat(
        "ShaderPrewarm phase violation [{0}] on '{1}' via {2}. Phase is {3} ({4}, kind {5}), "
        "expected kind {6}. Not remediated: the PSO will be created on first draw.",
        base::TextOf(kind), subject, base::TextOf(path),
        base::TextOf(MxShaderPrewarmPhase::State()), MxShaderPrewarmPhase::Id().ToString(),
        base::TextOf(MxShaderPrewarmPhase::Kind()), base::TextOf(ExpectedKind(path)));
    engine::Log::Warning(message);
    MxShaderPrewarmLog::Line("VIOLATION " + message);
    if (NonFatalReporter) NonFatalReporter(message);
    return kind;
}

// Until this is called, a reported combination stays silent, even in a later window.
void MxShaderPrewarmViolation::ResetDedup() { seen.clear(); }

}  // namespace render
