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

/// A flag that the server sets for the player. It turns on and off by itself at the start and the
/// end of its time span. There is one object for each id, which lives as long as the
/// `EntitlementsManager`. Main thread.
class EntitlementWithState : public platform::IWithChanges<EntitlementWithState>,
                             public std::enable_shared_from_this<EntitlementWithState> {
public:
    /// The time during which the flag is on. Includes the start but not the end, if there is one.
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

    // Used by the manager, which sets all changed flags before it publishes any of them.

    /// Pass no span if the player doesn't have the entitlement.
    void Set(std::optional<Span> span, base::UtcTime now);
    void Publish() { _isActive.Publish(); }

private:
    void PassEdge(std::optional<Span> span, base::UtcTime edge);

    const std::string _id;
    platform::Staged<bool> _isActive;
    base::Subscription _timer;
};

using EntitlementPtr = std::shared_ptr<const EntitlementWithState>;

/// Connects the manager's entitlements to a member of a store's state.
template <class TRootState>
class Entitlements : public platform::StandardEntityConnector<TRootState, EntitlementWithState> {
public:
    explicit Entitlements(
        platform::EntityState<std::string, EntitlementWithState> TRootState::*slice)
        : platform::StandardEntityConnector<TRootState, EntitlementWithState>(
              slice, [](const EntitlementWithState& entitlement) { return entitlement.ID(); }) {}
};

}  // namespace pursuits
