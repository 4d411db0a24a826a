/*
 * Owns one node for each key in use, binds nodes to registered sources, and answers questions
 * about items and categories by walking the nodes that contribute to a dot. Adding or removing a
 * source or an aggregate ends in `RefreshAggregates`, which links the nodes anew. A login loads
 * the mutes and acknowledgements before it starts the sources; a logout stops the sources but
 * keeps nodes and registrations for the next login. `_isActive` tells `NodeOf` and `Register`
 * whether they may subscribe nodes in between.
 */
#include "engagement/reddots/RedDotManager.h"

#include <algorithm>
#include <limits>

#include "base/Exception.h"
#include "platform/core/Root.h"

namespace engagement {

using platform::LogLevel;

namespace {

/// Emits what `read` returns for the dot, now and after each change.
template <class F>
auto Follow(const RedDotNode& node, F read) {
    // `StartWith` triggers the first read on subscription. The node may change in ways that don't
    // affect the result, so equal results in a row are dropped.
    return node.Changed()
        .StartWith({})
        .Select([read = std::move(read)](base::Unit) { return read(); })
        .DistinctUntilChanged();
}

}  // namespace

RedDotManager::RedDotManager(platform::Root& root) : Manager(root, "reddot"), _store(Logger()) {
    // Covers the time before the first login. `OnLogin` loads the mutes again once the player is
    // known.
    LoadMutes();
}

base::Task<> RedDotManager::Shut() {
    // Saving comes first, while the acknowledgeables still exist. Clearing `_isActive` next keeps
    // `NodeOf` from subscribing nodes during the teardown.
    Flush();
    _isActive = false;
    _visibilityBinding.End();
    for (const auto& [key, node] : _nodes) node->Dispose();
    _acknowledgeables.clear();
    co_return;
}

base::Task<> RedDotManager::OnLogin() {
    // Pending changes belong to the player still stored in `_player`, so they are saved before it
    // is replaced.
    Flush();
    const std::string player =
        Root().MustGetManagerOfType<platform::ILocalEntityProvider>().LocalEntityID();
    const bool isAnother = player != _player;
    if (isAnother) EndSession();
    _player = player;
    _isActive = true;
    LoadMutes();
    // The loops use a copy, since loading and starting publish states, and an observer that adds
    // or removes an acknowledgeable in response would change the map during the iteration. The
    // shared pointers keep removed ones alive until the end.
    const auto acknowledgeables = _acknowledgeables;
    // Loading has to come before `Start`. Candidates that arrived earlier would be compared with
    // the wrong acknowledgements, and items already seen would show up as new.
    for (const auto& [key, each] : acknowledgeables) each->Load(isAnother);
    for (const auto& [key, node] : _nodes) node->EnsureSubscribed();
    for (const auto& [key, each] : acknowledgeables) each->Start();
    DropStaleStoreKeys();
    Flush();
    co_return;
}

base::Task<> RedDotManager::OnLogout() {
    Flush();
    EndSession();
    co_return;
}

void RedDotManager::EndSession() {
    // Cleared first, so that observers reacting to the steps below can't get a node subscribed
    // again through `NodeOf`.
    _isActive = false;
    ClearMutes(RedDotMuteScope::Remote);
    const auto acknowledgeables = _acknowledgeables;
    for (const auto& [key, each] : acknowledgeables) each->Stop();
    for (const auto& [key, node] : _nodes) node->Unsubscribe();
}

base::Subscription RedDotManager::Undoing(std::function<void()> undo) {
    // The subscription can outlive the manager, and the undo functions capture a plain `this`. The
    // weak pointer is empty unless a `shared_ptr` owns the manager, so registering in the
    // constructor would give a subscription that undoes nothing.
    return base::Subscription([weak = weak_from_this(), undo = std::move(undo)] {
        if (weak.lock()) undo();
    });
}

void RedDotManager::ConfigureCategories(std::vector<RedDotCategory> ascendingPrecedence) {
    _registry.ConfigureCategories(std::move(ascendingPrecedence));
}

base::Subscription RedDotManager::RegisterSource(const RedDotKeyPattern& pattern,
                                                 RedDotSourceFactory factory,
                                                 RedDotSourceOptions options) {
    const auto registration = Register(pattern, std::move(factory), std::move(options));
    return Undoing([this, registration] { Unregister(registration); });
}

RedDotRegistrationPtr RedDotManager::Register(const RedDotKeyPattern& pattern,
                                              RedDotSourceFactory factory,
                                              RedDotSourceOptions options) {
    if (pattern.IsEmpty()) {
        throw base::ArgumentError("a red dot registration needs a key pattern");
    }
    const auto registration = _registry.Add({pattern, std::move(factory), std::move(options)});
    // Only nodes that exist already are bound here. Later ones look up their registration when
    // `NodeOf` creates them.
    for (const auto& [key, node] : _nodes) {
        if (!pattern.TryMatch(node->Key)) continue;
        node->Bind(registration);
        if (_isActive) node->EnsureSubscribed();
    }
    // A concrete key gets its node at once and so appears in `Snapshot`. A pattern with wildcards
    // names no single key, so its nodes are created as their keys are used.
    if (!pattern.HasWildcards()) NodeOf(pattern.AsKey());
    RefreshAggregates();
    Logger().Logf(LogLevel::Debug, "red dot source registered: \"{0}\" ({1})", pattern.Value(),
                  registration->Options.Category.ID);
    return registration;
}

void RedDotManager::Unregister(const RedDotRegistrationPtr& registration) {
    _registry.Remove(registration);
    for (const auto& [key, node] : _nodes) {
        // A node may have been bound to a later registration in the meantime, and that one must
        // stay.
        if (node->Registration() == registration) node->Bind(nullptr);
    }
    RefreshAggregates();
}

base::Subscription RedDotManager::RegisterAggregate(const RedDotKey& key,
                                                    std::vector<RedDotKeyPattern> extraSources) {
    // Counted before the vector is moved from on the next line.
    const size_t links = extraSources.size();
    _registry.AddAggregate({key, std::move(extraSources)});
    RefreshAggregates();
    Logger().Logf(LogLevel::Debug, "red dot aggregate registered: \"{0}\" (+{1} links)",
                  key.Value(), links);
    return Undoing([this, key] {
        _registry.RemoveAggregate(key);
        // `RefreshAggregates` visits only the aggregates that are still registered, so the links
        // of this one have to be removed explicitly.
        NodeOf(key).SetContributors({});
        RefreshAggregates();
    });
}

RedDotNode& RedDotManager::NodeOf(const RedDotKey& key) {
    if (key.IsEmpty()) throw base::ArgumentError("a red dot key is required");
    // `operator[]` inserts a null pointer for a new key, which the branch below replaces. The node
    // is bound before it is subscribed, so that it has a source to subscribe to.
    auto& node = _nodes[key.Value()];
    if (!node) {
        node = std::make_unique<RedDotNode>(key, *this);
        node->Bind(_registry.TryFind(key));
    }
    if (_isActive) node->EnsureSubscribed();
    return *node;
}

void RedDotManager::RefreshAggregates() {
    const auto aggregates = _registry.Aggregates();
    for (const auto& aggregate : aggregates) {
        std::vector<RedDotNode*> contributors;
        for (const RedDotKey& key : _registry.ContributorsOf(aggregate.Key)) {
            // `NodeOf` creates missing nodes, so an aggregate can be linked to keys that nobody
            // has used yet.
            contributors.push_back(&NodeOf(key));
        }
        NodeOf(aggregate.Key).SetContributors(std::move(contributors));
    }
}

void RedDotManager::RefreshNodes() {
    for (const auto& [key, node] : _nodes) node->Refresh();
}

RedDotCategory RedDotManager::ResolveEmittedCategory(const RedDotKey& key,
                                                     const RedDotCategory& emitted,
                                                     const RedDotCategory& fallback) {
    if (emitted.IsUnspecified()) return fallback;
    // A negative rank marks a category that isn't configured.
    if (RankOf(emitted) >= 0) return emitted;
    // `insert` succeeds only the first time, so each unknown category is logged once, even if
    // several keys emit it.
    if (_reportedCategories.insert(emitted.ID).second) {
        Logger().Logf(LogLevel::Warn,
                      "red dot key \"{0}\" emitted unknown category \"{1}\"; using \"{2}\". Add it "
                      "to ConfigureCategories.",
                      key.Value(), emitted.ID, fallback.ID);
    }
    return fallback;
}

bool RedDotManager::Shows(const RedDotNode& node) const {
    return IsVisible() && !IsMuted(node.Key, node.Mutable());
}

std::vector<const RedDotNode*> RedDotManager::ContributionsOf(const RedDotNode& node) const {
    std::vector<const RedDotNode*> visited, found;
    const auto visit = [&](const auto& self, const RedDotNode& each) -> void {
        // Dots can be reachable by several paths. If A combines B and C, and both combine D, D is
        // counted once; the check also ends the recursion if links form a circle.
        if (std::ranges::find(visited, &each) != visited.end()) return;
        visited.push_back(&each);
        // A hidden node also cuts off what lies below it on this path. The nodes below aren't
        // marked as visited, so they still count if a visible node leads to them.
        if (!Shows(each)) return;
        if (each.OwnState().Active()) found.push_back(&each);
        for (const RedDotNode* const below : each.Contributors()) self(self, *below);
    };
    visit(visit, node);
    return found;
}

RedDotItemState RedDotManager::ResolveItem(const RedDotNode& node, const std::string& id) const {
    RedDotItemState result;
    int best = std::numeric_limits<int>::min();
    for (const RedDotNode* const each : ContributionsOf(node)) {
        const RedDotState& state = each->OwnState();
        const int rank = RankOf(state.Category());
        // The rank must be strictly higher, so the node found first wins a tie. Comparing ranks
        // first also saves the search for the ID where it couldn't change the result.
        if (rank <= best || !state.ContainsID(id)) continue;
        best = rank;
        result = {true, state.Category(), each->Key};
    }
    return result;
}

std::vector<RedDotCategoryCount> RedDotManager::Breakdown(const RedDotNode& node) const {
    std::vector<RedDotCategoryCount> result;
    for (const RedDotNode* const each : ContributionsOf(node)) {
        const RedDotState& state = each->OwnState();
        auto entry = std::ranges::find(result, state.Category(), &RedDotCategoryCount::Category);
        // Inserting can move the elements, so `entry` is set to the returned iterator. Dots with 2
        // items in X, 1 in Y and 3 in X give 5 for X and 1 for Y.
        if (entry == result.end()) entry = result.insert(entry, {state.Category(), 0});
        entry->Count += state.Count();
    }
    std::ranges::sort(result, std::greater(),
                      [this](const auto& entry) { return RankOf(entry.Category); });
    return result;
}

base::Observable<bool> RedDotManager::ObserveActive(const RedDotKey& key) {
    // A state can change while this part of it stays the same, for example when the count goes
    // from 2 to 3, so repeated values are dropped.
    return Observe(key).Select(std::mem_fn(&RedDotState::Active)).DistinctUntilChanged();
}

base::Observable<int32_t> RedDotManager::ObserveCount(const RedDotKey& key) {
    return Observe(key).Select(std::mem_fn(&RedDotState::Count)).DistinctUntilChanged();
}

base::Observable<RedDotCategory> RedDotManager::ObserveCategory(const RedDotKey& key) {
    return Observe(key).Select(std::mem_fn(&RedDotState::Category)).DistinctUntilChanged();
}

base::Observable<RedDotItemState> RedDotManager::ObserveItem(const RedDotKey& key,
                                                             const std::string& id) {
    const RedDotNode& node = NodeOf(key);
    // The node can be captured by reference, because `_nodes` holds it through a `unique_ptr` and
    // adding other keys doesn't move it.
    return Follow(node, [this, &node, id] { return ResolveItem(node, id); });
}

base::Observable<bool> RedDotManager::ObserveActive(const RedDotKey& key, const std::string& id) {
    return ObserveItem(key, id)
        .Select([](const RedDotItemState& state) { return state.Active; })
        .DistinctUntilChanged();
}

base::Observable<std::vector<RedDotCategoryCount>> RedDotManager::ObserveBreakdown(
    const RedDotKey& key) {
    const RedDotNode& node = NodeOf(key);
    return Follow(node, [this, &node] { return Breakdown(node); });
}

base::Observable<bool> RedDotManager::ObserveMuted(const RedDotKey& key) {
    return Follow(NodeOf(key), [this, key] { return IsMuted(key); });
}

std::map<std::string, RedDotState> RedDotManager::Snapshot() const {
    std::map<std::string, RedDotState> all;
    for (const auto& [key, node] : _nodes) all.emplace(key, node->Value());
    return all;
}

void RedDotManager::SetVisible(bool visible) {
    if (visible == IsVisible()) return;
    // The new value has to be set before the nodes are refreshed, because `Shows` reads it.
    _visible.OnNext(visible);
    RefreshNodes();
    Logger().Logf(LogLevel::Debug, "red dots are now {0}", visible ? "visible" : "hidden");
}

base::Subscription RedDotManager::BindVisibility(const base::Observable<bool>& visible) {
    _visibilityBinding.End();
    // Identifies this binding, so that its subscription can later tell whether a newer one has
    // taken over.
    const int binding = ++_visibilityBindings;
    const auto hasAnswered = std::make_shared<bool>(false);
    _visibilityBinding = visible.Subscribe(
        [this, hasAnswered](bool isVisible) {
            *hasAnswered = true;
            SetVisible(isVisible);
        },
        [this](const std::exception_ptr& error) {
            // A failure leaves the visibility as it is, so dots stay hidden if the source fails
            // before its first value.
            Logger().Logf(LogLevel::Error, "red dot visibility source failed: {0}", error);
        });
    // A source that emits during `Subscribe` has set the visibility by now. Hiding the dots only
    // afterwards, and only without an answer, keeps them from briefly disappearing when it says
    // true at once.
    if (!*hasAnswered) SetVisible(false);
    return Undoing([this, binding] {
        // If binding 2 has replaced binding 1, ending the subscription of 1 does nothing. Ending
        // that of 2 makes the dots visible again.
        if (binding != _visibilityBindings) return;
        _visibilityBinding.End();
        SetVisible(true);
    });
}

}  // namespace engagement
