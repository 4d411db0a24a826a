#pragma once

#include <optional>

#include "engagement/reddots/RedDotState.h"
#include "engagement/reddots/RedDotStorePrefStore.h"

namespace engagement {

class RedDotManager;

struct RedDotAcknowledgeOptions {
    RedDotCategory Category = RedDotCategories::Default;
    /// Whether what was seen stays seen after a restart.
    bool Persist = true;
    /// Whether things that are gone are forgotten, and new when they come back.
    bool Prune = true;
    /// How many are remembered, the latest ones; 0 for all.
    int32_t MaxEntries = 256;
    /// How long what was seen counts as seen; none is for ever.
    std::optional<base::Ticks> Ttl;
};

/// A dot for what the player hasn't seen yet of a stream of things.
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
    /// What was seen, in the order of its seeing.
    const RedDotStorePrefStore::Record& Snapshot() const { return _acknowledged; }

    void Start();
    /// Shows no dot until it starts again; what was seen is kept.
    void Stop();
    /// Takes what the player has seen from the store. What isn't stored there ends with its player.
    void Load(bool isAnotherPlayer);

    void AcknowledgeAll() { Acknowledge(_candidates); }
    void Acknowledge(const IDs& ids);
    void Unacknowledge(const std::string& id);
    void Reset();
    /// Forgets what is too old or gone.
    void Prune();

private:
    void OnCandidates(const IDs& ids);
    void Recompute();
    void Changed();
    bool IsExpired(const RedDotAcknowledgement& acknowledgement) const;
    /// Whether there was anything to forget.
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
