#pragma once

#include "base/DisposableCollection.h"
#include "engagement/reddots/RedDotRegistry.h"

namespace engagement {

class RedDotManager;

/// The dot of one key: the state of its own source, combined with the dots that contribute to it.
/// Lives as long as the manager.
class RedDotNode {
public:
    RedDotNode(RedDotKey key, RedDotManager& manager) : Key(std::move(key)), _manager(manager) {}

    const RedDotKey Key;

    /// The dot as displayed: inactive while it is muted or all dots are hidden.
    RedDotState Value() const { return _shown.Value(); }
    base::Observable<RedDotState> AsObservable() const { return _shown; }
    /// Emits after each change that can affect this node or a node below it.
    base::Observable<base::Unit> Changed() const { return _changed; }
    /// The latest state from the node's own source.
    const RedDotState& OwnState() const { return _own; }
    bool Mutable() const { return !_registration || _registration->Options.Mutable; }
    const std::vector<RedDotNode*>& Contributors() const { return _contributors; }
    const RedDotRegistrationPtr& Registration() const { return _registration; }

    /// Null removes the source.
    void Bind(RedDotRegistrationPtr registration);
    void SetContributors(std::vector<RedDotNode*> contributors);
    /// After an error, the source isn't subscribed to again until `Unsubscribe` has been called.
    /// Its last dot remains.
    void EnsureSubscribed();
    void Unsubscribe();
    void Refresh();
    /// Ends all subscriptions. The displayed state remains.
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
    bool _isSubscribed = false;  // stays true if the source fails
    base::Subscription _source;
    base::DisposableCollection _contributorChanges;
};

}  // namespace engagement
