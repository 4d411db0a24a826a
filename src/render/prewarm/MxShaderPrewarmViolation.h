#pragma once

#include <functional>
#include <string>

#include "base/Fields.h"

namespace render {

/// By which way something came to be drawn.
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

/// Finds what is made too late or too early for its window, which the player will notice as a
/// stutter. Main thread.
namespace MxShaderPrewarmViolation {
/// Gets each message too.
inline std::function<void(const std::string& message)> NonFatalReporter;

/// Reports each subject once a window.
MxShaderPrewarmViolationKind Check(MxShaderPrewarmCallPath path, const std::string& subject);
void ResetDedup();
}  // namespace MxShaderPrewarmViolation

}  // namespace render
