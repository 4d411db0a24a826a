#pragma once

#include <memory>
#include <string>
#include <unordered_set>
#include <vector>

#include "engine/graphics/RenderBackend.h"

namespace render {

/// Records with which programs and states the device draws, and when each comes for the first time:
/// then the device makes it, and the player may notice. The record is cut into spans by the prewarm
/// window; what first comes after that is a gap in it. Main thread.
class MxPsoTrace {
public:
    static MxPsoTrace& Instance();

    /// A new record from now on, while the backend lives. Does nothing while one is being made.
    void StartRecording(engine::RenderBackend& backend);
    void StopRecording();
    bool IsRecording() const { return _backend != nullptr; }

    struct State {
        std::string Variant;  ///< shader, pass and keywords
        std::string Numbers;  ///< the fixed part of the pipeline
        bool IsContent;  ///< it stands in scenes; the rest is the pipeline's and the interface's
    };
    struct Span {
        std::string Name;
        bool InsidePrewarmWindow = false;
        int StartFrame = 0, EndFrame = 0;
        size_t DistinctStates = 0;
        std::vector<State> FirstSeen;
    };
    const std::vector<Span>& Spans() const { return _spans; }

    /// For one who compares two runs, and then for one who reads it. Empty without a record.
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

    // Whether the device has really drawn a span when the window counts it as drawn.
    std::function<bool()> _fence;
    int _fenceFrame = 0;
    int _fencesPassed = 0, _fencesLate = 0, _mostFrames = 0;
};

/// What the game's flow asks of the trace, which the config switches on. Main thread.
namespace MxPsoTraceControl {
void StartIfEnabled(engine::RenderBackend& backend);
/// Writes the report into the window's log, once for each record.
void WriteMissReport(std::string_view reason);
}  // namespace MxPsoTraceControl

}  // namespace render
