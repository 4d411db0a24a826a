#pragma once

#include <optional>

#include "engagement/reddots/RedDotState.h"
#include "engagement/reddots/RedDotStorePrefStore.h"

namespace engagement {

class RedDotManager;

struct RedDotAcknowledgeOptions {
    RedDotCategory Category = RedDotCategories::Default;
    /// Whether to save acknowledgements, so that they persist after a restart.
    bool Persist = true;
    /// Whether to drop the acknowledgements of items that are gone, so that these items count as
    /// new if they return.
    bool Prune = true;
    /// The maximum number of acknowledgements to keep; the oldest are dropped first. 0 for no
    /// limit.
    int32_t MaxEntries = 256;
    /// How long an acknowledgement is valid. Not set if it doesn't expire.
    std::optional<base::Ticks> Ttl;
};

/// A dot for the items of an observable list that the player hasn't acknowledged yet.
class RedDotAcknowledgeable {
public:
    using IDs = std::vector<std::string>;

    RedDotAcknowledgeable(RedDotKey key, RedDotCandidateFactory candidates,
                          RedDotAcknowledgeOptions options, RedDotManager& manager)
        : Key(std::move(key)),
          _factory(std::move(candidates)),
          _options(std::move(options)),
          _manager(manager) {}

    const RedDotKey Key;

    base::Observable<RedDotState> States() const { return _states; }
    /// The acknowledgements, oldest first.
    const RedDotStorePrefStore::Record& Snapshot() const { return _acknowledged; }

    void Start();
    /// Hides the dot until the next `Start`. Acknowledgements are kept.
    void Stop();
    /// Loads the player's acknowledgements from the store. If they aren't saved there, clears them
    /// if `isAnotherPlayer` is set.
    void Load(bool isAnotherPlayer);

    void AcknowledgeAll() { Acknowledge(_candidates); }
    void Acknowledge(const IDs& ids);
    void Unacknowledge(const std::string& id);
    void Reset();
    /// Drops acknowledgements that have expired, and those of items that are gone.
    void Prune();

private:
    void OnCandidates(const IDs& ids);
    void Recompute();
    void Changed();
    bool IsExpired(const RedDotAcknowledgement& acknowledgement) const;
    /// Drops the acknowledgements of items that are gone. Returns whether there were any.
    bool ForgetGone();

    const RedDotCandidateFactory _factory;
    const RedDotAcknowledgeOptions _options;
    RedDotManager& _manager;
    const base::BehaviorSubject<RedDotState> _states;
    RedDotStorePrefStore::Record _acknowledged;
    IDs _candidates;
    bool _hasCandidates = false;
    bool _isStarted = false;
    base::Subscription _source;
};

}  // namespace engagement
