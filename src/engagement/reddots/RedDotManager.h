#pragma once

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "base/Fields.h"
#include "engagement/reddots/RedDotAcknowledgeable.h"
#include "engagement/reddots/RedDotNode.h"
#include "engagement/reddots/RedDotRegistry.h"
#include "engagement/reddots/RedDotStorePrefStore.h"
#include "platform/core/Manager.h"

namespace engagement {

enum class RedDotMuteScope : int32_t {
    Player,   ///< chosen by the player, and saved
    Remote,   ///< until the logout; also affects dots that the player can't mute
    Session,  ///< until the program ends
};
ENUM_NAMES(RedDotMuteScope, Player, Remote, Session)

/// A group of dots that the player can mute in the settings.
struct RedDotMuteGroup {
    RedDotKeyPattern Pattern;
    std::string LabelLocKey;
    bool Muted = false;

    bool operator==(const RedDotMuteGroup&) const = default;
};

/// The red dots that mark new things. Features register sources for keys, aggregates combine the
/// dots below them, and screens observe the keys. `RedDotKeys` lists the game's keys. Main thread.
///
///     dots.Observe(RedDotKeys::Inbox).Subscribe([](const RedDotState& state) {…});
///     dots.ObserveItem(RedDotKeys::RosterCharactersNew, heroId)  // the dot of a single item
///     dots.Acknowledge(RedDotKeys::RosterCharactersNew, heroId)  // the player has seen it
///
/// A registration ends with its subscription. Observables start with the current value. Empty and
/// malformed keys throw an `ArgumentError`.
class RedDotManager : public platform::Manager, public platform::LoginCallbacks {
public:
    using IDs = std::vector<std::string>;
    using Mutes = std::vector<RedDotKeyPattern>;

    explicit RedDotManager(platform::Root& root);
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    // Registration.
    void ConfigureCategories(std::vector<RedDotCategory> ascendingPrecedence);
    base::Subscription RegisterSource(const RedDotKeyPattern& pattern, RedDotSourceFactory factory,
                                      RedDotSourceOptions options = {});
    /// Combines the dots below the key and those that match the extra patterns.
    base::Subscription RegisterAggregate(const RedDotKey& key,
                                         std::vector<RedDotKeyPattern> extraSources = {});
    /// Registers a dot for the items that the player hasn't acknowledged yet.
    base::Subscription RegisterAcknowledgeable(const RedDotKeyPattern& pattern,
                                               RedDotCandidateFactory candidates,
                                               RedDotAcknowledgeOptions options = {});

    // Current state. Keys without a registration have no dot.
    RedDotState Peek(const RedDotKey& key) { return NodeOf(key).Value(); }
    base::Observable<RedDotState> Observe(const RedDotKey& key) {
        return NodeOf(key).AsObservable();
    }
    base::Observable<bool> ObserveActive(const RedDotKey& key);
    base::Observable<int32_t> ObserveCount(const RedDotKey& key);
    base::Observable<RedDotCategory> ObserveCategory(const RedDotKey& key);
    /// The state of a single item, among the dots of the key and those below it. If several contain
    /// the item, the one with the most important category is returned.
    RedDotItemState Peek(const RedDotKey& key, const std::string& id) {
        return ResolveItem(NodeOf(key), id);
    }
    base::Observable<RedDotItemState> ObserveItem(const RedDotKey& key, const std::string& id);
    base::Observable<bool> ObserveActive(const RedDotKey& key, const std::string& id);
    /// The number of items in each category, starting with the most important category.
    std::vector<RedDotCategoryCount> PeekBreakdown(const RedDotKey& key) {
        return Breakdown(NodeOf(key));
    }
    base::Observable<std::vector<RedDotCategoryCount>> ObserveBreakdown(const RedDotKey& key);
    /// The state of all keys that have been used so far.
    std::map<std::string, RedDotState> Snapshot() const;

    // Acknowledgements: what the player has seen. These functions throw if the key isn't
    // acknowledgeable.
    void Acknowledge(const RedDotKey& key) { MustBeAcknowledgeable(key)->AcknowledgeAll(); }
    void Acknowledge(const RedDotKey& key, const std::string& id) { Acknowledge(key, IDs{id}); }
    void Acknowledge(const RedDotKey& key, const IDs& ids) {
        MustBeAcknowledgeable(key)->Acknowledge(ids);
    }
    void Unacknowledge(const RedDotKey& key, const std::string& id) {
        MustBeAcknowledgeable(key)->Unacknowledge(id);
    }
    void Reset(const RedDotKey& key) { MustBeAcknowledgeable(key)->Reset(); }
    void ResetAll();
    bool IsAcknowledgeable(const RedDotKey& key) const;

    // Visibility of all dots.
    bool IsVisible() const { return _visible.Value(); }
    base::Observable<bool> ObserveVisible() const { return _visible; }
    /// Lets an observable control the visibility, instead of an earlier one. Dots are hidden until
    /// it emits true. Without a binding they are visible.
    base::Subscription BindVisibility(const base::Observable<bool>& visible);

    // Muting a pattern hides the dots that match it and all dots below them.
    void Mute(const RedDotKeyPattern& pattern, RedDotMuteScope scope = RedDotMuteScope::Player);
    void Unmute(const RedDotKeyPattern& pattern, RedDotMuteScope scope = RedDotMuteScope::Player);
    void ClearMutes(RedDotMuteScope scope);
    const Mutes& MutesOf(RedDotMuteScope scope) const { return _mutes[static_cast<size_t>(scope)]; }
    bool IsMuted(const RedDotKey& key) const;
    base::Observable<bool> ObserveMuted(const RedDotKey& key);
    void DeclareMuteGroup(const RedDotKeyPattern& pattern, const std::string& labelLocKey);
    base::Observable<std::vector<RedDotMuteGroup>> ObserveMuteGroups() const { return _muteGroups; }

    // Changes are saved automatically, `AutoFlushDelay` after the first one. If the delay isn't
    // set, only `Flush` saves them. Each login and logout calls it.
    std::optional<base::Ticks> AutoFlushDelay = std::chrono::seconds(2);
    void Flush();
    /// Drops acknowledgements that have expired, and those of items that are gone.
    void Prune();

    // Used by the dots.
    int RankOf(const RedDotCategory& category) const { return _registry.RankOf(category); }
    /// Returns the emitted category, or `fallback` if it is unspecified or unknown.
    RedDotCategory ResolveEmittedCategory(const RedDotKey& key, const RedDotCategory& emitted,
                                          const RedDotCategory& fallback);
    bool Shows(const RedDotNode& node) const;
    int64_t NowUnix() const;
    RedDotStorePrefStore::Record LoadAcknowledgements(const RedDotKey& key) const;
    void MarkAcknowledgementsDirty(const RedDotKey& key);

private:
    using AcknowledgeablePtr = std::shared_ptr<RedDotAcknowledgeable>;

    /// Returns the key's node, which is created on first use. Subscribes it to its source, unless
    /// the player has logged out.
    RedDotNode& NodeOf(const RedDotKey& key);
    void RefreshAggregates();
    void RefreshNodes();
    /// Returns the visible nodes with an active dot of their own, among this node and all nodes
    /// that contribute to it. Each is listed once.
    std::vector<const RedDotNode*> ContributionsOf(const RedDotNode& node) const;
    RedDotItemState ResolveItem(const RedDotNode& node, const std::string& id) const;
    std::vector<RedDotCategoryCount> Breakdown(const RedDotNode& node) const;
    RedDotRegistrationPtr Register(const RedDotKeyPattern& pattern, RedDotSourceFactory factory,
                                   RedDotSourceOptions options);
    void Unregister(const RedDotRegistrationPtr& registration);
    /// Returns a subscription that calls `undo` at its end, unless this manager no longer exists.
    base::Subscription Undoing(std::function<void()> undo);

    AcknowledgeablePtr FindAcknowledgeable(const RedDotKey& key) const;
    AcknowledgeablePtr MustBeAcknowledgeable(const RedDotKey& key);

    void SetVisible(bool visible);
    bool IsMuted(const RedDotKey& key, bool isMutable) const;
    void OnMutesChanged(RedDotMuteScope scope);
    void ShowMutes();

    void EndSession();
    void LoadMutes();
    void ScheduleFlush();
    /// Deletes the records of other players, and of keys that are no longer acknowledgeable.
    void DropStaleStoreKeys();
    std::string StoreKeyFor(const std::string& record) const;

    RedDotStorePrefStore _store;
    /// The player whose records are loaded. Stored here, because the login manager has already
    /// cleared its player when a logout is handled.
    std::string _player;
    bool _isActive = true;

    RedDotRegistry _registry;
    std::set<std::string> _reportedCategories;
    std::vector<RedDotKeyPattern> _acknowledgeablePatterns;
    const base::BehaviorSubject<bool> _visible{true};
    int _visibilityBindings = 0;
    std::array<Mutes, 3> _mutes;
    const base::BehaviorSubject<std::vector<RedDotMuteGroup>> _muteGroups;

    std::set<std::string> _dirty;
    bool _areMutesDirty = false;

    std::map<std::string, AcknowledgeablePtr> _acknowledgeables;
    std::map<std::string, std::unique_ptr<RedDotNode>> _nodes;
    base::Subscription _visibilityBinding;
    base::Subscription _flushTimer;
};

}  // namespace engagement
