#pragma once

#include <string>
#include <vector>

#include "base/UtcTime.h"

namespace render {

/// Names what is timed. The name must be a string literal. If the same marker is used within two
/// others, it is reported below each of them.
struct MXPerfMarker {
    const char* Name;
};

struct MXPerfReportEntry {
    const char* Name;
    int Depth = 0;
    int CallCount = 0;
    base::Ticks Total{}, Min{}, Max{};
};

struct MXPerfReport {
    std::string ContextName;
    std::vector<MXPerfReportEntry> Entries;  ///< parents before their children
    int DroppedCount = 0;
    base::Ticks DroppedTimeGap{};

    std::string ToText() const;
};

/// Times nested scopes. Recording doesn't allocate. When the buffer is full, further scopes are
/// dropped, and the report tells how many. Main thread only.
class MXPerfContext {
public:
    static constexpr size_t DefaultMaxEdges = 65536;

    explicit MXPerfContext(std::string name, size_t maxEdges = DefaultMaxEdges);

    bool Enabled = true;

    /// Returns false if the buffer is full. `EndEdge` must not be called in that case.
    bool TryBeginEdge(MXPerfMarker marker);
    void EndEdge();

    void Clear();
    /// Reports everything since the last report. Scopes that are still open count up to the last
    /// edge.
    MXPerfReport GenerateReport();
    bool IsEmpty() const { return _edges.empty(); }

private:
    struct Edge {
        base::Ticks At;
        const char* Begun;  // null at the end of a scope
    };

    std::string _name;
    size_t _maxEdges;
    std::vector<Edge> _edges;
    size_t _open = 0;
    int _dropped = 0;
    base::Ticks _firstDropped{}, _lastDropped{};
};

/// Measures the time until the end of its scope.
class MxPerfScope {
public:
    MxPerfScope(MXPerfContext& context, MXPerfMarker marker)
        : _context(context.Enabled && context.TryBeginEdge(marker) ? &context : nullptr) {}
    ~MxPerfScope() {
        if (_context) _context->EndEdge();
    }
    MxPerfScope(const MxPerfScope&) = delete;

private:
    MXPerfContext* _context;
};

}  // namespace render
