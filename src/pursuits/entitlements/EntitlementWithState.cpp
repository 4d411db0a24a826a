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
    // It counts the time that passes: what somebody does to a clock meanwhile moves no edge.
    _timer = base::Timer(*edge - now).Subscribe([this, span, edge] { PassEdge(span, *edge); });
}

void EntitlementWithState::PassEdge(std::optional<Span> span, base::UtcTime edge) {
    Set(span, edge);
    Publish();
}

}  // namespace pursuits
