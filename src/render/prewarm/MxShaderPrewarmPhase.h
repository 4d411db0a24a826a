#pragma once

#include <functional>
#include <string>

#include "base/Fields.h"
#include "render/prewarm/MxShaderPrewarmInvariants.h"

namespace render {

/// The part of the game for which the window prepares the graphics device.
enum class MxShaderPrewarmPhaseKind { Fight, FrontEnd };
ENUM_NAMES(MxShaderPrewarmPhaseKind, Fight, FrontEnd)

/// Inactive: the window is open, but scenes or cameras aren't ready. Active: what is drawn counts
/// as prewarmed.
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

/// The prewarm window, of which the process has one at a time. During the window, everything that a
/// fight will show is drawn once, so that the device has compiled its programs before the fight
/// begins. Main thread only.
namespace MxShaderPrewarmPhase {

/// Opens a window, after closing one that is still open. The window waits until `scenesSettled`
/// returns true, if that is given.
MxShaderPrewarmPhaseId Open(MxShaderPrewarmPhaseKind kind,
                            std::function<bool()> scenesSettled = nullptr);
/// Does nothing if `id` isn't the open window.
void Close(MxShaderPrewarmPhaseId id);
/// Called when the window's frames are about to be drawn. Logs a warning if the window can't become
/// active.
void BeginDrawing();
/// Records the global keywords again, since they are known only after the scene was drawn.
void SceneDrawn();

/// Returns the current state. If the window can become active, it does so in this call.
MxShaderPrewarmPhaseState State();
inline bool IsOpen() { return State() != MxShaderPrewarmPhaseState::Closed; }

MxShaderPrewarmPhaseId Id();
MxShaderPrewarmPhaseKind Kind();
/// Returns the graphics settings as they were when the window became active.
const MxShaderPrewarmInvariants& OpenInvariants();
bool HasEverOpened();
/// Returns −1 while a window is open, and before the first one was closed.
int CloseFrame();
/// Returns nothing before the first window.
std::optional<int> FramesSinceOpen();

/// Returns how many frames after the window's end the device has certainly drawn everything.
int DrainFrames();
bool SafeToLeave();

/// Logs the current graphics settings, and what has changed since the window became active.
void MarkInvariants(std::string_view label);

}  // namespace MxShaderPrewarmPhase
}  // namespace render
