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
    Player,   ///< his own choice, which is stored
    Remote,   ///< until the logout; also for dots that the player can't mute
    Session,  ///< until the program ends
};
ENUM_NAMES(RedDotMuteScope, Player, Remote, Session)

/// What the player can mute, as the settings list it.
struct RedDotMuteGroup {
    RedDotKeyPattern Pattern;
    std::string LabelLocKey;
    bool Muted = false;

    bool operator==(const RedDotMuteGroup&) const = default;
};

/// The dots that mark what is new. Features register sources for keys; aggregates sum up the dots
/// below them; screens follow the keys. `RedDotKeys` has those of the game. Main thread.
///
///     dots.Observe(RedDotKeys::Inbox).Subscribe([](const RedDotState& state) {…});
///     dots.ObserveItem(RedDotKeys::RosterCharactersNew, heroId)  // one thing's own dot
///     dots.Acknowledge(RedDotKeys::RosterCharactersNew, heroId)  // the player has seen it
///
/// Dropping a registration undoes it. Streams begin with the present value. An empty or malformed
/// key throws `ArgumentError`.
class RedDotManager : public platform::Manager, public platform::LoginCallbacks {
public:
    using IDs = std::vector<std::string>;
    using Mutes = std::vector<RedDotKeyPattern>;

    explicit RedDotManager(platform::Root& root);
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    // What there is.
    void ConfigureCategories(std::vector<RedDotCategory> ascendingPrecedence);
    base::Subscription RegisterSource(const RedDotKeyPattern& pattern, RedDotSourceFactory factory,
                                      RedDotSourceOptions options = {});
    /// Sums up what lies below the key, and what the extra patterns name.
    base::Subscription RegisterAggregate(const RedDotKey& key,
                                         std::vector<RedDotKeyPattern> extraSources = {});
    /// A dot for what the player hasn't acknowledged yet.
    base::Subscription RegisterAcknowledgeable(const RedDotKeyPattern& pattern,
                                               RedDotCandidateFactory candidates,
                                               RedDotAcknowledgeOptions options = {});

    // What shows. A key that nobody has registered has no dot.
    RedDotState Peek(const RedDotKey& key) { return NodeOf(key).Value(); }
    base::Observable<RedDotState> Observe(const RedDotKey& key) {
        return NodeOf(key).AsObservable();
    }
    base::Observable<bool> ObserveActive(const RedDotKey& key);
    base::Observable<int32_t> ObserveCount(const RedDotKey& key);
    base::Observable<RedDotCategory> ObserveCategory(const RedDotKey& key);
    /// One thing under the key or below it, by what matters most of it.
    RedDotItemState Peek(const RedDotKey& key, const std::string& id) {
        return ResolveItem(NodeOf(key), id);
    }
    base::Observable<RedDotItemState> ObserveItem(const RedDotKey& key, const std::string& id);
    base::Observable<bool> ObserveActive(const RedDotKey& key, const std::string& id);
    /// How many there are of each category; what matters most comes first.
    std::vector<RedDotCategoryCount> PeekBreakdown(const RedDotKey& key) {
        return Breakdown(NodeOf(key));
    }
    base::Observable<std::vector<RedDotCategoryCount>> ObserveBreakdown(const RedDotKey& key);
    /// All that anybody has asked for.
    std::map<std::string, RedDotState> Snapshot() const;

    // What the player has seen. Throws for a key that isn't acknowledgeable.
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

    // All dots at once.
    bool IsVisible() const { return _visible.Value(); }
    base::Observable<bool> ObserveVisible() const { return _visible; }
    /// Lets a stream say whether dots are shown, in the place of an earlier one. They are hidden
    /// until it says otherwise; without a binding they show.
    base::Subscription BindVisibility(const base::Observable<bool>& visible);

    // A mute silences the keys that it names and all below them.
    void Mute(const RedDotKeyPattern& pattern, RedDotMuteScope scope = RedDotMuteScope::Player);
    void Unmute(const RedDotKeyPattern& pattern, RedDotMuteScope scope = RedDotMuteScope::Player);
    void ClearMutes(RedDotMuteScope scope);
    const Mutes& MutesOf(RedDotMuteScope scope) const { return _mutes[static_cast<size_t>(scope)]; }
    bool IsMuted(const RedDotKey& key) const;
    base::Observable<bool> ObserveMuted(const RedDotKey& key);
    void DeclareMuteGroup(const RedDotKeyPattern& pattern, const std::string& labelLocKey);
    base::Observable<std::vector<RedDotMuteGroup>> ObserveMuteGroups() const { return _muteGroups; }

    // What is stored follows by itself, `AutoFlushDelay` after the first change; none leaves it to
    // `Flush`, which each login and logout calls.
    std::optional<base::Ticks> AutoFlushDelay = std::chrono::seconds(2);
    void Flush();
    /// Forgets what was seen and is too old or gone.
    void Prune();

    // For the dots.
    int RankOf(const RedDotCategory& category) const { return _registry.RankOf(category); }
    /// The category itself, or `fallback` for an unknown one.
    RedDotCategory ResolveEmittedCategory(const RedDotKey& key, const RedDotCategory& emitted,
                                          const RedDotCategory& fallback);
    bool Shows(const RedDotNode& node) const;
    int64_t NowUnix() const;
    RedDotStorePrefStore::Record LoadAcknowledgements(const RedDotKey& key) const;
    void MarkAcknowledgementsDirty(const RedDotKey& key);

private:
    using AcknowledgeablePtr = std::shared_ptr<RedDotAcknowledgeable>;

    /// Made on first use; follows its source while somebody is logged in.
    RedDotNode& NodeOf(const RedDotKey& key);
    void RefreshAggregates();
    void RefreshNodes();
    /// The nodes under this one that have a dot of their own, each once.
    std::vector<const RedDotNode*> ContributionsOf(const RedDotNode& node) const;
    RedDotItemState ResolveItem(const RedDotNode& node, const std::string& id) const;
    std::vector<RedDotCategoryCount> Breakdown(const RedDotNode& node) const;
    RedDotRegistrationPtr Register(const RedDotKeyPattern& pattern, RedDotSourceFactory factory,
                                   RedDotSourceOptions options);
    void Unregister(const RedDotRegistrationPtr& registration);
    /// Ends with this manager at the latest.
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
    /// Records of other players, and of keys that are no longer acknowledgeable.
    void DropStaleStoreKeys();
    std::string StoreKeyFor(const std::string& record) const;

    RedDotStorePrefStore _store;
    /// Whose records are here: at a logout the login has forgotten already.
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
