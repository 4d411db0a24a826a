#pragma once

#include <memory>
#include <string>
#include <unordered_set>
#include <vector>

#include "engine/graphics/RenderBackend.h"

namespace render {

/// Records the combinations of shader program and render state with which the device draws, and
/// when each is used for the first time. At that moment the device compiles it, which the player
/// may notice as a stutter. The record is divided into spans by the prewarm window: whatever is
/// first used after the window was missed by it. Main thread only.
class MxPsoTrace {
public:
    static MxPsoTrace& Instance();

    /// Starts a new record. The backend must exist until recording stops. Does nothing while
    /// already recording.
    void StartRecording(engine::RenderBackend& backend);
    void StopRecording();
    bool IsRecording() const { return _backend != nullptr; }

    struct State {
        std::string Variant;  ///< shader, pass and keywords
        std::string Numbers;  ///< the fixed-function state of the pipeline
        bool IsContent;       ///< used by objects in scenes, not by the pipeline or the interface
    };
    struct Span {
        std::string Name;
        bool InsidePrewarmWindow = false;
        int StartFrame = 0, EndFrame = 0;
        size_t DistinctStates = 0;
        std::vector<State> FirstSeen;
    };
    const std::vector<Span>& Spans() const { return _spans; }

    /// Returns a report whose first part is suited for comparing two runs, and whose second part is
    /// for reading. Empty if nothing was recorded.
    std::string BuildReport() const;

private:
    void OnBeginFrame();
    void BeginSpan(std::string name);
    void OnDraw(const engine::RenderBackend::DrawState& draw);
    void CheckFence();

    engine::RenderBackend* _backend = nullptr;
    std::vector<Span> _spans;
    std::unordered_set<std::uint64_t> _seen, _seenInSpan;
    std::shared_ptr<const void> _callback;

    // Checks that the device has really finished a span by the time at which the window assumes so.
    std::function<bool()> _fence;
    int _fenceFrame = 0;
    int _fencesPassed = 0, _fencesLate = 0, _mostFrames = 0;
};

/// Called by the game's flow. The trace is recorded only if the config enables it. Main thread
/// only.
namespace MxPsoTraceControl {
void StartIfEnabled(engine::RenderBackend& backend);
/// Writes the report to the prewarm log, once for each record.
void WriteMissReport(std::string_view reason);
}  // namespace MxPsoTraceControl

}  // namespace render
