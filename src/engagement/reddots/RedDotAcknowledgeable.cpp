/*
 * Publishes the candidate IDs that have not been acknowledged yet as the state of a dot.
 * Candidates arrive through the subscription that `Start` makes, acknowledgements come from the
 * store or from callers, and both paths end in `Recompute`. Edits to the acknowledgements go
 * through `Changed`, which also marks a persistent record for saving, whereas `Load` only
 * recomputes.
 */
#include "engagement/reddots/RedDotAcknowledgeable.h"

#include <algorithm>
#include <unordered_set>

#include "base/Exception.h"
#include "engagement/reddots/RedDotManager.h"

namespace engagement {

namespace {

// The views point into the strings of the record, so the set may only be used while the record
// stays unchanged.
std::unordered_set<std::string_view> SetOf(const RedDotStorePrefStore::Record& record) {
    std::unordered_set<std::string_view> ids;
    for (const auto& acknowledgement : record) ids.insert(acknowledgement.ID);
    return ids;
}

}  // namespace

void RedDotAcknowledgeable::Start() {
    if (_isStarted) return;
    _isStarted = true;
    const auto log = [this](const char* format, const std::exception_ptr& error) {
        _manager.Logger().Logf(platform::LogLevel::Error, format, Key.Value(), error);
    };
    try {
        const auto candidates = _factory(Key);
        if (!candidates.Source()) {
            _isStarted = false;
            return _manager.Logger().Logf(platform::LogLevel::Error,
                                          "red dot candidate factory for \"{0}\" returned null",
                                          Key.Value());
        }
        // Subscribing can emit candidates immediately, and a subscriber may then call `Stop`.
        auto source =
            candidates.Subscribe([this](const IDs& ids) { OnCandidates(ids); },
                                 [log](const std::exception_ptr& error) {
                                     log("red dot candidates for \"{0}\" failed: {1}", error);
                                 });
        // If `Stop` ran during `Subscribe`, it could not end this subscription, because `_source`
        // did not hold it yet. The flag, set before subscribing, reveals that here.
        if (_isStarted) _source = std::move(source);
    } catch (...) {
        _isStarted = false;
        log("red dot candidates for \"{0}\" could not be built: {1}", std::current_exception());
    }
}

void RedDotAcknowledgeable::Stop() {
    // `_hasCandidates` must go as well. Otherwise `ForgetGone` would take the emptied list to mean
    // that all items are gone, and drop every acknowledgement.
    _isStarted = _hasCandidates = false;
    _source.End();
    _candidates.clear();
    Recompute();
}

void RedDotAcknowledgeable::Load(bool isAnotherPlayer) {
    if (_options.Persist) {
        _acknowledged = _manager.LoadAcknowledgements(Key);
        std::erase_if(_acknowledged, [this](const auto& each) { return IsExpired(each); });
    } else if (isAnotherPlayer) {
        _acknowledged.clear();
    }
    Recompute();
}

void RedDotAcknowledgeable::OnCandidates(const IDs& ids) {
    _candidates = ids;
    _hasCandidates = true;
    // `ForgetGone` compares with the candidates stored just above. With pruning on,
    // acknowledgements {a, b} and candidates {b, c}, it drops a, and the dot then shows c.
    ForgetGone() ? Changed() : Recompute();
}

void RedDotAcknowledgeable::Recompute() {
    const auto acknowledged = SetOf(_acknowledged);
    IDs unseen;
    std::ranges::copy_if(_candidates, std::back_inserter(unseen),
                         [&](const std::string& id) { return !acknowledged.contains(id); });
    _states.SetValue(RedDotState::FromIDs(unseen, _options.Category));
}

void RedDotAcknowledgeable::Changed() {
    if (_options.Persist) _manager.MarkAcknowledgementsDirty(Key);
    Recompute();
}

void RedDotAcknowledgeable::Acknowledge(const IDs& ids) {
    const int64_t now = _manager.NowUnix();
    const size_t count = _acknowledged.size();
    // Owns copies rather than views, because `push_back` below can move the strings in
    // `_acknowledged`. Inserting each new ID also filters out duplicates within `ids`.
    std::unordered_set<std::string> known;
    for (const auto& acknowledgement : _acknowledged) known.insert(acknowledgement.ID);
    for (const std::string& id : ids) {
        if (!id.empty() && known.insert(id).second) _acknowledged.push_back({id, now});
    }
    if (_acknowledged.size() == count) return;
    // With a limit of 3 and entries from 10, 20, 30 and 40, the one from 10 goes. Among equal
    // times, `min_element` picks the entry that comes first in the list.
    while (_options.MaxEntries > 0 && std::ssize(_acknowledged) > _options.MaxEntries) {
        _acknowledged.erase(std::ranges::min_element(_acknowledged, {},
                                                     &RedDotAcknowledgement::AcknowledgedAtUnix));
    }
    Changed();
}

void RedDotAcknowledgeable::Unacknowledge(const std::string& id) {
    if (std::erase_if(_acknowledged, [&](const auto& each) { return each.ID == id; })) Changed();
}

void RedDotAcknowledgeable::Reset() {
    if (_acknowledged.empty()) return;
    _acknowledged.clear();
    Changed();
}

void RedDotAcknowledgeable::Prune() {
    const auto expired =
        std::erase_if(_acknowledged, [this](const auto& each) { return IsExpired(each); });
    // Called on its own line, since `||` would skip it whenever something had expired.
    const bool anyGone = ForgetGone();
    if (expired || anyGone) Changed();
}

bool RedDotAcknowledgeable::IsExpired(const RedDotAcknowledgement& acknowledgement) const {
    if (!_options.Ttl) return false;
    const auto ttl = std::chrono::duration_cast<std::chrono::seconds>(*_options.Ttl);
    // With a lifetime of 60 seconds and the time at 1000, an entry from 939 has expired, while one
    // from 940 is still valid.
    return acknowledgement.AcknowledgedAtUnix < _manager.NowUnix() - ttl.count();
}

bool RedDotAcknowledgeable::ForgetGone() {
    // Until the source has emitted, nothing is known about which items are gone.
    if (!_options.Prune || !_hasCandidates) return false;
    const std::unordered_set<std::string_view> there(_candidates.begin(), _candidates.end());
    return std::erase_if(_acknowledged, [&](const auto& each) { return !there.contains(each.ID); });
}

}  // namespace engagement
