#include "pursuits/entitlements/EntitlementWithState.h"

namespace pursuits {

base::Observable<EntitlementPtr> EntitlementWithState::Changed() const {
    return IsActiveAsObservable().Select([self = shared_from_this()](bool) { return self; });
}

void EntitlementWithState::Set(std::optional<Span> span, base::UtcTime now) {
    _isActive.Set(span && span->Contains(now));
    _timer.End();
    if (!span) return;
    const auto edge = now < span->Start ? span->Start : span->End;
    if (!edge || *edge <= now) return;
    // The timer measures elapsed time, so that a changed clock doesn't shift the edge.
    _timer = base::Timer(*edge - now).Subscribe([this, span, edge] { PassEdge(span, *edge); });
}

void EntitlementWithState::PassEdge(std::optional<Span> span, base::UtcTime edge) {
    Set(span, edge);
    Publish();
}

}  // namespace pursuits
