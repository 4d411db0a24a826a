/*
 * Records the begins and ends of scopes as a flat list of timestamps, and works out the statistics
 * only when a report is requested. `GenerateReport` replays the list into a tree with one node for
 * each name below the same parent, flattens it and clears the recording.
 */
#include "render/metrics/MXPerfContext.h"

#include <algorithm>
#include <functional>

#include "base/Clock.h"
#include "base/CompositeFormat.h"

namespace render {
namespace {

double Milliseconds(base::Ticks ticks) {
    return std::chrono::duration<double, std::milli>(ticks).count();
}

struct Node {
    MXPerfReportEntry Entry;
    Node* Parent = nullptr;
    std::vector<std::unique_ptr<Node>> Children{};

    // Compares the pointers of the names, not their characters. Children are held by `unique_ptr`,
    // so the `Parent` pointers stay valid while the list grows.
    Node* Child(const char* name) {
        for (const auto& child : Children) {
            if (child->Entry.Name == name) return child.get();
        }
        return Children.emplace_back(new Node{{.Name = name, .Depth = Entry.Depth + 1}, this})
            .get();
    }
    void Close(base::Ticks duration) {
        // `Min` starts at zero, which would win against any duration, so the first call sets it.
        Entry.Min = Entry.CallCount ? std::min(Entry.Min, duration) : duration;
        Entry.Max = std::max(Entry.Max, duration);
        Entry.Total += duration;
        ++Entry.CallCount;
    }
    void AppendTo(std::vector<MXPerfReportEntry>& entries) const {
        for (const auto& child : Children) {
            entries.push_back(child->Entry);
            child->AppendTo(entries);
        }
    }
};

}  // namespace

MXPerfContext::MXPerfContext(std::string name, size_t maxEdges)
    : _name(std::move(name)), _maxEdges(maxEdges) {
    _edges.reserve(maxEdges);
}

bool MXPerfContext::TryBeginEdge(MXPerfMarker marker) {
    // The 2 stands for this scope's own begin and end. With room for 4 edges, two nested scopes
    // fit, and a third is refused because 2 + 2 + 2 > 4.
    const base::Ticks now = base::Clock::Uptime();
    // Keep room for the ends of all open scopes.
    if (_edges.size() + _open + 2 > _maxEdges) {
        if (_dropped++ == 0) _firstDropped = now;
        _lastDropped = now;
        return false;
    }
    _edges.push_back({now, marker.Name});
    ++_open;
    return true;
}

void MXPerfContext::EndEdge() {
    if (_open == 0) return;  // begun before the last report
    _edges.push_back({base::Clock::Uptime(), nullptr});
    --_open;
}

void MXPerfContext::Clear() {
    _edges.clear();
    _open = 0;
    _dropped = 0;
    _firstDropped = _lastDropped = {};
}

MXPerfReport MXPerfContext::GenerateReport() {
    // The root's depth of -1 puts the outermost scopes at 0, without indentation. The root itself
    // isn't reported.
    Node root{{.Name = nullptr, .Depth = -1}};
    Node* current = &root;
    std::vector<base::Ticks> begun;
    // Ends the innermost scope, so `begun` and `current` always move together.
    const auto close = [&](base::Ticks at) {
        current->Close(at - begun.back());
        begun.pop_back();
        current = current->Parent;
    };
    for (const Edge& edge : _edges) {
        if (edge.Begun) {
            current = current->Child(edge.Begun);
            begun.push_back(edge.At);
        } else {
            close(edge.At);
        }
    }
    while (!begun.empty()) close(_edges.back().At);
    // The counters must be read before `Clear` resets them.
    MXPerfReport report{_name, {}, _dropped, _lastDropped - _firstDropped};
    root.AppendTo(report.Entries);
    Clear();
    return report;
}

std::string MXPerfReport::ToText() const {
    std::string text = "Perf Report: " + (ContextName.empty() ? "(unnamed)" : ContextName) + "\n";
    if (DroppedCount > 0) {
        text += base::CompositeFormat("  [dropped={0}  gap={1:F3}ms]\n", DroppedCount,
                                      Milliseconds(DroppedTimeGap));
    }
    for (const MXPerfReportEntry& entry : Entries) {
        const double total = Milliseconds(entry.Total);
        // The division by `CallCount` is valid because each node in the tree was closed at least
        // once.
        text += std::string(static_cast<size_t>(entry.Depth) * 2, ' ') +
                base::CompositeFormat(
                    "{0}  calls={1}  total={2:F3}ms  avg={3:F3}ms  min={4:F3}ms  max={5:F3}ms\n",
                    entry.Name, entry.CallCount, total, total / entry.CallCount,
                    Milliseconds(entry.Min), Milliseconds(entry.Max));
    }
    return text;
}

}  // namespace render
