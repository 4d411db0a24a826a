/*
 * Works out what one key shows: the state from its own source merged with what its contributors
 * show, or nothing while the manager hides it. Source states and contributor changes both end in
 * Refresh, which publishes the result, so a change climbs from node to node. Bind only sets the
 * registration; the source is not built until EnsureSubscribed is called.
 */
#include "engagement/reddots/RedDotNode.h"

#include <limits>

#include "base/Exception.h"
#include "engagement/reddots/RedDotManager.h"

namespace engagement {

void RedDotNode::Bind(RedDotRegistrationPtr registration) {
    if (registration == _registration) return;
    _registration = std::move(registration);
    Unsubscribe();
}

void RedDotNode::SetContributors(std::vector<RedDotNode*> contributors) {
    if (contributors == _contributors) return;
    _contributors = std::move(contributors);
    _contributorChanges.Clear();
    for (const RedDotNode* const node : _contributors) {
        _contributorChanges.Add(node->Changed().Subscribe([this] { Refresh(); }));
    }
    Refresh();
}

void RedDotNode::EnsureSubscribed() {
    if (_isSubscribed || !_registration) return;
    // Set before the factory runs and left set if it fails, so a broken source is not built again
    // until Unsubscribe clears the flag.
    _isSubscribed = true;
    const RedDotRegistrationPtr registration = _registration;
    try {
        const auto states = registration->Factory(Key);
        if (!states.Source()) throw base::InvalidOperationError("source factory returned null");
        // Subscribing can emit a state immediately, and a subscriber may then change this node.
        auto source =
            states.Subscribe([this](const RedDotState& state) { OnSourceState(state); },
                             [this](const std::exception_ptr& error) { Fault(error, "emitting"); });
        if (_isSubscribed && _registration == registration) _source = std::move(source);
    } catch (...) {
        Fault(std::current_exception(), "building");
    }
}

void RedDotNode::Unsubscribe() {
    _isSubscribed = false;
    _source.End();
    _own = {};
    Refresh();
}

void RedDotNode::Dispose() {
    _source.End();
    _contributorChanges.Clear();
}

void RedDotNode::OnSourceState(const RedDotState& state) {
    const RedDotCategory fallback =
        _registration ? _registration->Options.Category : RedDotCategories::Default;
    _own = state.WithCategory(_manager.ResolveEmittedCategory(Key, state.Category(), fallback));
    Refresh();
}

void RedDotNode::Fault(const std::exception_ptr& error, const char* phase) {
    // The last state is kept, so a source that fails after showing 2 items goes on showing them.
    _source.End();
    _manager.Logger().Logf(platform::LogLevel::Error,
                           "red dot source for \"{0}\" failed while "
                           "{1}: {2}",
                           Key.Value(), phase, error);
}

RedDotState RedDotNode::Merged() const {
    if (_contributors.empty()) return _own;
    bool active = _own.Active();
    int32_t count = _own.Count();
    RedDotCategory category = _own.Category();
    // Any active contributor outranks the minimum, so a node without a state of its own takes over
    // a contributor's category. On equal ranks the earlier one stays, beginning with the node's
    // own.
    int best = active ? _manager.RankOf(category) : std::numeric_limits<int>::min();
    for (const RedDotNode* const node : _contributors) {
        const auto shown = node->_shown.Latest();
        // Contributors count by what they show, so a muted one adds nothing here.
        if (!shown->Active()) continue;
        active = true;
        count += shown->Count();
        const int rank = _manager.RankOf(shown->Category());
        if (rank <= best) continue;
        best = rank;
        category = shown->Category();
    }
    return RedDotState::Rollup(active, count, category);
}

void RedDotNode::Refresh() {
    RedDotState next = Merged();
    if (next.Active() && !_manager.Shows(*this)) next = {};
    _shown.SetValue(std::move(next));
    // Comes after the new state is set, because the aggregates above read it when they hear of the
    // change. It is raised even if the state is equal, since a roll-up can keep its count while
    // its items change.
    _changed.OnNext({});
}

}  // namespace engagement
