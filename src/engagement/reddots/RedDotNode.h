#pragma once

#include "base/DisposableCollection.h"
#include "engagement/reddots/RedDotRegistry.h"

namespace engagement {

class RedDotManager;

/// The dot of one key: what its own source says, together with the dots that it sums up. Lives as
/// long as the manager.
class RedDotNode {
public:
    RedDotNode(RedDotKey key, RedDotManager& manager) : Key(std::move(key)), _manager(manager) {}

    const RedDotKey Key;

    /// The dot as it is seen: nothing while it is muted or all dots are hidden.
    RedDotState Value() const { return _shown.Value(); }
    base::Observable<RedDotState> AsObservable() const { return _shown; }
    /// Comes after anything that may have changed what lies below this node.
    base::Observable<base::Unit> Changed() const { return _changed; }
    /// What its own source said last.
    const RedDotState& OwnState() const { return _own; }
    bool Mutable() const { return !_registration || _registration->Options.Mutable; }
    const std::vector<RedDotNode*>& Contributors() const { return _contributors; }
    const RedDotRegistrationPtr& Registration() const { return _registration; }

    /// Null for no source.
    void Bind(RedDotRegistrationPtr registration);
    void SetContributors(std::vector<RedDotNode*> contributors);
    /// A source that has failed isn't asked again before the next login; its last dot stays.
    void EnsureSubscribed();
    void Unsubscribe();
    void Refresh();
    /// Follows nothing any more; what it shows stays.
    void Dispose();

private:
    void OnSourceState(const RedDotState& state);
    void Fault(const std::exception_ptr& error, const char* phase);
    RedDotState Merged() const;

    RedDotManager& _manager;
    const base::BehaviorSubject<RedDotState> _shown;
    const base::Subject<base::Unit> _changed;
    RedDotRegistrationPtr _registration;
    RedDotState _own;
    std::vector<RedDotNode*> _contributors;
    bool _isSubscribed = false;  // or was, until its source failed
    base::Subscription _source;
    base::DisposableCollection _contributorChanges;
};

}  // namespace engagement
