#pragma once

#include <string>
#include <vector>

#include "base/UtcTime.h"

namespace render {

/// What is timed, by its name: a literal. One that is begun within two others stands below each.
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
    std::vector<MXPerfReportEntry> Entries;  ///< each before those within it
    int DroppedCount = 0;
    base::Ticks DroppedTimeGap{};

    std::string ToText() const;
};

/// Times a tree of calls. Recording doesn't allocate; once there is no more room, whole scopes are
/// left out, and the report says how many. Main thread.
class MXPerfContext {
public:
    static constexpr size_t DefaultMaxEdges = 65536;

    explicit MXPerfContext(std::string name, size_t maxEdges = DefaultMaxEdges);

    bool Enabled = true;

    /// False where there is no room: then there must be no end.
    bool TryBeginEdge(MXPerfMarker marker);
    void EndEdge();

    void Clear();
    /// Of all since the last one. Scopes that are still open end with the last edge.
    MXPerfReport GenerateReport();
    bool IsEmpty() const { return _edges.empty(); }

private:
    struct Edge {
        base::Ticks At;
        const char* Begun;  // null: an end
    };

    std::string _name;
    size_t _maxEdges;
    std::vector<Edge> _edges;
    size_t _open = 0;
    int _dropped = 0;
    base::Ticks _firstDropped{}, _lastDropped{};
};

/// Times what happens until it ends.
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
