/*
 * Keeps what the player has acknowledged and muted, and brings it to and from the store. Changes
 * take effect in memory at once and only mark a record as dirty; Flush writes the dirty records
 * later, on a timer or when called. Acknowledgments live in one object per concrete key, made when
 * the key's source is first built, while mutes are lists of patterns, one for each scope. Store
 * keys are composed from the current player, so pending changes have to be flushed before the
 * player changes.
 */
#include <algorithm>

#include "base/Exception.h"
#include "base/Operators.h"
#include "engagement/reddots/RedDotManager.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"

namespace engagement {

using platform::LogLevel;

base::Subscription RedDotManager::RegisterAcknowledgeable(const RedDotKeyPattern& pattern,
                                                          RedDotCandidateFactory candidates,
                                                          RedDotAcknowledgeOptions options) {
    // Copied out first, because options is moved into the factory within the call that also needs
    // the category.
    const RedDotCategory category = options.Category;
    const auto registration =
        Register(pattern,
                 [this, candidates = std::move(candidates),
                  options = std::move(options)](const RedDotKey& key) {
                     AcknowledgeablePtr& place = _acknowledgeables[key.Value()];
                     // The factory runs again whenever the node subscribes anew. It must then
                     // return the existing object, or acknowledgments not yet saved would be lost.
                     if (place) return place->States();
                     const auto made = place =
                         std::make_shared<RedDotAcknowledgeable>(key, candidates, options, *this);
                     // Loading comes before starting, so that the stored acknowledgments are known
                     // when the first candidates arrive. The local pointer keeps the object alive
                     // even if a subscriber ends the registration during Start.
                     made->Load(false);
                     made->Start();
                     return made->States();
                 },
                 {category});
    _acknowledgeablePatterns.push_back(pattern);
    return Undoing([this, pattern, registration] {
        Unregister(registration);
        std::erase(_acknowledgeablePatterns, pattern);
        std::erase_if(_acknowledgeables,
                      [&](const auto& each) { return pattern.TryMatch(each.second->Key); });
    });
}

RedDotManager::AcknowledgeablePtr RedDotManager::FindAcknowledgeable(const RedDotKey& key) const {
    const auto found = _acknowledgeables.find(key.Value());
    return found == _acknowledgeables.end() ? nullptr : found->second;
}

// A key can match a registered pattern and still have no object, since nobody has looked at it
// yet. Its node is then made first; only a key that matches no pattern is refused.
RedDotManager::AcknowledgeablePtr RedDotManager::MustBeAcknowledgeable(const RedDotKey& key) {
    auto found = FindAcknowledgeable(key);
    if (!found && IsAcknowledgeable(key)) {
        NodeOf(key);  // creates the acknowledgeable
        found = FindAcknowledgeable(key);
    }
    if (found) return found;
    throw base::InvalidOperationError(base::CompositeFormat(
        "red dot key \"{0}\" is not acknowledgeable; only a client-driven key has acknowledgements",
        key.Value()));
}

bool RedDotManager::IsAcknowledgeable(const RedDotKey& key) const {
    return std::ranges::any_of(_acknowledgeablePatterns,
                               [&](const auto& pattern) { return pattern.TryMatch(key); });
}

void RedDotManager::ResetAll() {
    // A copy, because a reset can notify subscribers, and these may add or remove entries while
    // the loop runs.
    const auto all = _acknowledgeables;
    for (const auto& [key, each] : all) each->Reset();
}

void RedDotManager::Mute(const RedDotKeyPattern& pattern, RedDotMuteScope scope) {
    if (pattern.IsEmpty()) throw base::ArgumentError("a mute needs a key pattern");
    Mutes& mutes = _mutes[static_cast<size_t>(scope)];
    if (std::ranges::find(mutes, pattern) != mutes.end()) return;
    mutes.push_back(pattern);
    OnMutesChanged(scope);
    Logger().Logf(LogLevel::Debug, "red dots muted: \"{0}\" ({1})", pattern.Value(),
                  base::TextOf(scope));
}

// Removes only an equal pattern. After muting "inbox", unmuting "inbox.mails" changes nothing.
void RedDotManager::Unmute(const RedDotKeyPattern& pattern, RedDotMuteScope scope) {
    if (std::erase(_mutes[static_cast<size_t>(scope)], pattern)) OnMutesChanged(scope);
}

void RedDotManager::ClearMutes(RedDotMuteScope scope) {
    if (!std::exchange(_mutes[static_cast<size_t>(scope)], {}).empty()) OnMutesChanged(scope);
}

bool RedDotManager::IsMuted(const RedDotKey& key) const {
    const auto registration = _registry.TryFind(key);
    // A key without a registration, such as a pure aggregate, counts as mutable.
    return IsMuted(key, !registration || registration->Options.Mutable);
}

bool RedDotManager::IsMuted(const RedDotKey& key, bool isMutable) const {
    const auto matches = [&](RedDotMuteScope scope) {
        return std::ranges::any_of(MutesOf(scope), [&](const RedDotKeyPattern& pattern) {
            // A mute also covers everything below it, so the key and then its ancestors are tried.
            // With "inbox" muted, "inbox.mails" does not match itself, but its parent does;
            // reaching the empty key means that no mute applies.
            RedDotKey each = key;
            while (!each.IsEmpty() && !pattern.TryMatch(each)) each = each.Parent();
            return !each.IsEmpty();
        });
    };
    return matches(RedDotMuteScope::Remote) ||
           (isMutable && (matches(RedDotMuteScope::Player) || matches(RedDotMuteScope::Session)));
}

void RedDotManager::OnMutesChanged(RedDotMuteScope scope) {
    // The dots change at once in every scope, but only the player's own mutes are stored. Session
    // and remote mutes are gone after a restart.
    ShowMutes();
    if (scope != RedDotMuteScope::Player) return;
    _areMutesDirty = true;
    ScheduleFlush();
}

void RedDotManager::ShowMutes() {
    RefreshNodes();
    auto groups = _muteGroups.Value();
    const Mutes& mutes = MutesOf(RedDotMuteScope::Player);
    for (RedDotMuteGroup& group : groups) {
        group.Muted = std::ranges::find(mutes, group.Pattern) != mutes.end();
    }
    _muteGroups.SetValue(std::move(groups));
}

void RedDotManager::DeclareMuteGroup(const RedDotKeyPattern& pattern,
                                     const std::string& labelLocKey) {
    if (pattern.IsEmpty()) throw base::ArgumentError("a mute group needs a key pattern");
    auto groups = _muteGroups.Value();
    if (std::ranges::find(groups, pattern, &RedDotMuteGroup::Pattern) != groups.end()) {
        throw base::InvalidOperationError(base::CompositeFormat(
            "red dot mute group \"{0}\" is already declared", pattern.Value()));
    }
    groups.push_back({pattern, labelLocKey});
    _muteGroups.OnNext(std::move(groups));
    // The pattern may have been muted before its group was declared, so the flag is worked out
    // again.
    ShowMutes();
}

// Replaces the mutes in memory and does not merge them, so those of a previous player cannot
// remain. Nothing is marked dirty, as the list has just come from the store.
void RedDotManager::LoadMutes() {
    Mutes mutes;
    for (const auto& [pattern, time] : _store.Load(StoreKeyFor(RedDotStoreKeys::MutesRecord))) {
        try {
            // The stored text becomes a pattern here, which throws if it is malformed. Catching
            // this inside the loop costs one entry and not the whole list.
            mutes.push_back(pattern);
        } catch (const base::ArgumentError&) {
            Logger().Logf(LogLevel::Warn, "red dot store: discarding unreadable mute \"{0}\"",
                          pattern);
        }
    }
    _mutes[static_cast<size_t>(RedDotMuteScope::Player)] = std::move(mutes);
    ShowMutes();
}

int64_t RedDotManager::NowUnix() const {
    return Root().MustGetManagerOfType<platform::ClockManager>().ServerNowUnix();
}

std::string RedDotManager::StoreKeyFor(const std::string& record) const {
    return RedDotStoreKeys::Compose(_player, record);
}

RedDotStorePrefStore::Record RedDotManager::LoadAcknowledgements(const RedDotKey& key) const {
    return _store.Load(StoreKeyFor(key.Value()));
}

void RedDotManager::MarkAcknowledgementsDirty(const RedDotKey& key) {
    _dirty.insert(key.Value());
    ScheduleFlush();
}

void RedDotManager::ScheduleFlush() {
    // A running timer is left alone, so the delay counts from the first unsaved change and steady
    // changes cannot put off the write forever. Without a delay, nothing is saved until Flush is
    // called.
    if (_flushTimer || !AutoFlushDelay) return;
    _flushTimer = base::Timer(*AutoFlushDelay).Subscribe([this] { Flush(); });
}

void RedDotManager::Flush() {
    // Ends the timer first, so that an early flush cancels the planned one and the next change can
    // start a new delay.
    _flushTimer.End();
    if (std::exchange(_areMutesDirty, false)) {
        RedDotStorePrefStore::Record record;
        for (const auto& pattern : MutesOf(RedDotMuteScope::Player)) {
            record.push_back({pattern.Value(), NowUnix()});
        }
        _store.Save(StoreKeyFor(RedDotStoreKeys::MutesRecord), record);
    }
    for (const std::string& key : std::exchange(_dirty, {})) {
        const auto found = _acknowledgeables.find(key);
        // The registration may have ended since the key was marked, and then there is nothing left
        // to save.
        if (found != _acknowledgeables.end()) {
            _store.Save(StoreKeyFor(key), found->second->Snapshot());
        }
    }
    _store.Flush();
}

// Flush comes last, so that it writes the records that pruning has just changed.
void RedDotManager::Prune() {
    const auto all = _acknowledgeables;
    for (const auto& [key, each] : all) each->Prune();
    DropStaleStoreKeys();
    Flush();
}

// Deletes the records of other players and of keys that are no longer acknowledgeable. That is
// judged by the patterns registered now, so a key has to be registered before this runs, or its
// record is lost. Reserved records, such as the mutes, match no pattern and are exempt.
void RedDotManager::DropStaleStoreKeys() {
    const auto isStale = [this](const std::string& storeKey) {
        const auto parsed = RedDotStoreKeys::TryParse(storeKey);
        if (!parsed || parsed->PlayerID != RedDotStoreKeys::PlayerSegment(_player)) return true;
        if (RedDotStoreKeys::IsReserved(parsed->Record)) return false;
        try {
            return !IsAcknowledgeable(parsed->Record);
        } catch (const base::ArgumentError&) {
            return true;  // not a valid key
        }
    };
    int dropped = 0;
    for (const std::string& storeKey : _store.Keys()) {
        if (!RedDotStoreKeys::IsOurs(storeKey) || !isStale(storeKey)) continue;
        _store.Delete(storeKey);
        ++dropped;
    }
    if (dropped == 0) return;
    Logger().Logf(LogLevel::Debug, "red dot store: dropped {0} stale entries", dropped);
}

}  // namespace engagement
