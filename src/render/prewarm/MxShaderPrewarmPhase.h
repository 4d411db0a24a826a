#pragma once

#include <functional>
#include <string>

#include "base/Fields.h"
#include "render/prewarm/MxShaderPrewarmInvariants.h"

namespace render {

/// For what the window prepares the graphics device.
enum class MxShaderPrewarmPhaseKind { Fight, FrontEnd };
ENUM_NAMES(MxShaderPrewarmPhaseKind, Fight, FrontEnd)

/// Inactive: open, but scenes or cameras aren't ready. Active: what is drawn counts.
enum class MxShaderPrewarmPhaseState { Closed, Inactive, Active };
ENUM_NAMES(MxShaderPrewarmPhaseState, Closed, Inactive, Active)

struct MxShaderPrewarmPhaseId {
    int Value = 0;  ///< 0: none
    bool IsValid() const { return Value != 0; }
    bool operator==(const MxShaderPrewarmPhaseId&) const = default;
    std::string ToString() const {
        return IsValid() ? "phase#" + std::to_string(Value) : "phase#none";
    }
};

/// The one window of the process in which all is drawn once that a fight will show, so that the
/// device has made its programs before the fight begins. Main thread.
namespace MxShaderPrewarmPhase {

/// The scenes count as settled once `scenesSettled` says so; at once without it. What was still
/// open is closed.
MxShaderPrewarmPhaseId Open(MxShaderPrewarmPhaseKind kind,
                            std::function<bool()> scenesSettled = nullptr);
/// Does nothing for any other window than the present one.
void Close(MxShaderPrewarmPhaseId id);
/// The frames of the window are drawn from now on. Warns where it isn't ready for that.
void BeginDrawing();
/// Which keywords hold for all is known once the scene was drawn.
void SceneDrawn();

/// Activates the window as soon as that can be.
MxShaderPrewarmPhaseState State();
inline bool IsOpen() { return State() != MxShaderPrewarmPhaseState::Closed; }

MxShaderPrewarmPhaseId Id();
MxShaderPrewarmPhaseKind Kind();
/// How the graphics were set when the window became active.
const MxShaderPrewarmInvariants& OpenInvariants();
bool HasEverOpened();
/// −1 before the first one closes, and while one is open.
int CloseFrame();
/// None before the first window.
std::optional<int> FramesSinceOpen();

/// So many frames after its end the device has drawn all of the window.
int DrainFrames();
bool SafeToLeave();

/// Writes into the log how the settings are now, and what has changed since the window is active.
void MarkInvariants(std::string_view label);

}  // namespace MxShaderPrewarmPhase
}  // namespace render
