#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "base/Subscription.h"
#include "base/UtcTime.h"
#include "platform/statestore/Staged.h"
#include "platform/statestore/StandardEntityConnector.h"
#include "platform/statestore/WithChanges.h"

namespace pursuits {

/// One of the server's flags for the player, which goes on and off by itself at the ends of its
/// time. There is one of each id, which lives as long as the `EntitlementsManager`. Main thread.
class EntitlementWithState : public platform::IWithChanges<EntitlementWithState>,
                             public std::enable_shared_from_this<EntitlementWithState> {
public:
    /// The time of the flag: from the start on, and no longer at the end, if there is one.
    struct Span {
        base::UtcTime Start;
        std::optional<base::UtcTime> End;

        bool Contains(base::UtcTime time) const { return Start <= time && (!End || time < *End); }
    };

    explicit EntitlementWithState(std::string id) : _id(std::move(id)) {}

    const std::string& ID() const { return _id; }
    bool IsActive() const { return *_isActive; }
    base::Observable<bool> IsActiveAsObservable() const {
        return _isActive.Observe(std::identity()).DistinctUntilChanged();
    }
    base::Observable<std::shared_ptr<const EntitlementWithState>> Changed() const override;

    // For the manager, which sets all that change together before it publishes them.

    /// None for what the player doesn't have.
    void Set(std::optional<Span> span, base::UtcTime now);
    void Publish() { _isActive.Publish(); }

private:
    void PassEdge(std::optional<Span> span, base::UtcTime edge);

    const std::string _id;
    platform::Staged<bool> _isActive;
    base::Subscription _timer;
};

using EntitlementPtr = std::shared_ptr<const EntitlementWithState>;

/// Binds what the manager publishes into a member of a store's state.
template <class TRootState>
class Entitlements : public platform::StandardEntityConnector<TRootState, EntitlementWithState> {
public:
    explicit Entitlements(
        platform::EntityState<std::string, EntitlementWithState> TRootState::*slice)
        : platform::StandardEntityConnector<TRootState, EntitlementWithState>(
              slice, [](const EntitlementWithState& entitlement) { return entitlement.ID(); }) {}
};

}  // namespace pursuits
