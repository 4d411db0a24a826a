#pragma once

#include <functional>
#include <string>

#include "base/Fields.h"

namespace render {

/// The code path by which an object came to be drawn.
enum class MxShaderPrewarmCallPath {
    VisualEntity,
    FrontEndPresentation,
    TimelineTeamSide,
    FrontEndTimeline,
    EditorTooling,
    TestRig,
};
ENUM_NAMES(MxShaderPrewarmCallPath, VisualEntity, FrontEndPresentation, TimelineTeamSide,
           FrontEndTimeline, EditorTooling, TestRig)

enum class MxShaderPrewarmViolationKind { None, NeverOpened, AlreadyClosed, WrongKind };
ENUM_NAMES(MxShaderPrewarmViolationKind, None, NeverOpened, AlreadyClosed, WrongKind)

/// Detects objects that are created outside their prewarm window, which the player notices as a
/// stutter. Main thread only.
namespace MxShaderPrewarmViolation {
/// Receives each message in addition to the log.
inline std::function<void(const std::string& message)> NonFatalReporter;

/// Reports each subject once per window.
MxShaderPrewarmViolationKind Check(MxShaderPrewarmCallPath path, const std::string& subject);
void ResetDedup();
}  // namespace MxShaderPrewarmViolation

}  // namespace render
