/*
 * Holds which patterns have a source, which keys are aggregates and how categories rank, and
 * derives from these which dots an aggregate combines. Add keeps patterns from overlapping, so a
 * key resolves to at most one source. AddAggregate checks the links first and then the whole graph
 * for cycles. ContributorsOf builds its answer from the current lists on each call, so a later
 * registration can change the contributors of an aggregate that is already there.
 */
#include "engagement/reddots/RedDotRegistry.h"

#include <algorithm>

#include "base/CompositeFormat.h"
#include "base/Exception.h"
#include "base/Text.h"

namespace engagement {

namespace {

using base::CompositeFormat;

[[noreturn]] void Refuse(const std::string& why) { throw base::InvalidOperationError(why); }

bool Contains(const std::vector<RedDotKey>& keys, const RedDotKey& key) {
    return std::ranges::find(keys, key) != keys.end();
}

// Rejects links that would make an aggregate count itself or count a dot twice. AddAggregate calls
// it before storing anything, so a throw leaves the registry as it was.
void ValidateLink(const RedDotKey& key, const RedDotKeyPattern& link) {
    if (link.IsEmpty()) {
        throw base::ArgumentError(
            CompositeFormat("red dot aggregate \"{0}\" has an empty link", key.Value()));
    }
    // A wildcard link names no single key to compare here. ContributorsOf handles its overlaps
    // instead: it skips the aggregate's own key and keys already in the result.
    if (link.HasWildcards()) return;
    const RedDotKey linked = link.AsKey();
    if (linked == key) {
        Refuse(CompositeFormat("red dot aggregate \"{0}\" may not link itself", key.Value()));
    }
    if (key.IsDescendantOf(linked)) {
        Refuse(
            CompositeFormat("red dot aggregate \"{0}\" may not link its ancestor \"{1}\": the "
                            "ancestor already rolls this key up",
                            key.Value(), linked.Value()));
    }
    if (linked.IsDescendantOf(key)) {
        Refuse(
            CompositeFormat("red dot aggregate \"{0}\" already rolls up its descendant "
                            "\"{1}\"; linking it would count it twice",
                            key.Value(), linked.Value()));
    }
}

}  // namespace

int RedDotRegistry::RankOf(const RedDotCategory& category) const {
    const auto found = std::ranges::find(_categories, category);
    return found == _categories.end() ? -1 : static_cast<int>(found - _categories.begin());
}

void RedDotRegistry::ConfigureCategories(std::vector<RedDotCategory> ascendingPrecedence) {
    if (ascendingPrecedence.empty()) {
        throw base::ArgumentError("at least one red dot category is required");
    }
    for (auto it = ascendingPrecedence.begin(); it != ascendingPrecedence.end(); ++it) {
        if (it->IsUnspecified()) {
            throw base::ArgumentError(
                "the unspecified red dot category may not be given a precedence");
        }
        // Searches only the entries before `it`. Finding nothing returns `it` itself, so another
        // result means an earlier equal entry.
        if (std::find(ascendingPrecedence.begin(), it, *it) != it) {
            throw base::ArgumentError(CompositeFormat(
                "red dot category \"{0}\" appears twice in the precedence order", it->ID));
        }
    }
    // Each registered category must keep a rank, or RankOf would return -1 for it. The order is
    // replaced only after all checks.
    for (const auto& registration : _registrations) {
        const RedDotCategory& used = registration->Options.Category;
        if (std::ranges::find(ascendingPrecedence, used) != ascendingPrecedence.end()) continue;
        Refuse(
            CompositeFormat("red dot key \"{0}\" is registered with category \"{1}\", which "
                            "the new precedence order omits",
                            registration->Pattern.Value(), used.ID));
    }
    _categories = std::move(ascendingPrecedence);
}

RedDotRegistrationPtr RedDotRegistry::Add(RedDotRegistration registration) {
    const std::string& pattern = registration.Pattern.Value();
    if (RankOf(registration.Options.Category) < 0) {
        throw base::ArgumentError(CompositeFormat(
            "red dot category \"{0}\" for key \"{1}\" is not in the configured precedence order",
            registration.Options.Category.ID, pattern));
    }
    // Wildcards are compared too, since two patterns that can match the same key would make
    // TryFind depend on the order of registration.
    for (const auto& other : _registrations) {
        if (!other->Pattern.Overlaps(registration.Pattern)) continue;
        Refuse(CompositeFormat("red dot key \"{0}\" overlaps the already registered \"{1}\"",
                               pattern, other->Pattern.Value()));
    }
    return _registrations.emplace_back(
        std::make_shared<const RedDotRegistration>(std::move(registration)));
}

void RedDotRegistry::Remove(const RedDotRegistrationPtr& registration) {
    std::erase(_registrations, registration);
}

RedDotRegistrationPtr RedDotRegistry::TryFind(const RedDotKey& key) const {
    const auto found = std::ranges::find_if(_registrations, [&](const auto& registration) {
        return registration->Pattern.TryMatch(key);
    });
    return found == _registrations.end() ? nullptr : *found;
}

// The pointer leads into `_aggregates`, so don't use it after an aggregate has been added or
// removed.
const RedDotRegistry::Aggregate* RedDotRegistry::FindAggregate(const RedDotKey& key) const {
    const auto found = std::ranges::find(_aggregates, key, &Aggregate::Key);
    return found == _aggregates.end() ? nullptr : &*found;
}

void RedDotRegistry::AddAggregate(Aggregate aggregate) {
    const RedDotKey key = aggregate.Key;
    if (key.IsEmpty()) throw base::ArgumentError("an aggregate needs a key");
    if (FindAggregate(key)) {
        Refuse(CompositeFormat("red dot key \"{0}\" is already registered as an aggregate",
                               key.Value()));
    }
    for (const auto& link : aggregate.Links) ValidateLink(key, link);
    _aggregates.push_back(std::move(aggregate));
    // The new aggregate must be in the list during the search, because ContributorsOf reads that
    // list. All aggregates are searched, since the new key can also become a contributor of older
    // ones. The new one is the last element, so pop_back restores the previous state.
    for (const Aggregate& each : _aggregates) {
        std::vector<RedDotKey> visited;
        std::vector<std::string> path;
        if (!Reaches(each.Key, each.Key, visited, path)) continue;
        _aggregates.pop_back();
        Refuse(CompositeFormat("red dot aggregate \"{0}\" would create a cycle: {1}", key.Value(),
                               base::Join(path, " -> ")));
    }
}

void RedDotRegistry::RemoveAggregate(const RedDotKey& key) {
    std::erase_if(_aggregates, [&](const Aggregate& aggregate) { return aggregate.Key == key; });
}

// Searches depth first. `from` itself isn't put in `path`: if a links b and b links a, the search
// from a yields "b -> a". After a success the path is left as it is, for the message.
bool RedDotRegistry::Reaches(const RedDotKey& from, const RedDotKey& target,
                             std::vector<RedDotKey>& visited,
                             std::vector<std::string>& path) const {
    for (const RedDotKey& key : ContributorsOf(from)) {
        // A visited key either failed to lead to the target or is being searched already. Skipping
        // it also ends the recursion in cycles that don't contain the target.
        if (Contains(visited, key)) continue;
        visited.push_back(key);
        path.push_back(key.Value());
        if (key == target || Reaches(key, target, visited, path)) return true;
        path.pop_back();
    }
    return false;
}

std::vector<RedDotKey> RedDotRegistry::ConcreteKeys() const {
    std::vector<RedDotKey> keys;
    for (const auto& registration : _registrations) {
        if (!registration->Pattern.HasWildcards()) keys.push_back(registration->Pattern.AsKey());
    }
    for (const Aggregate& aggregate : _aggregates) {
        // An aggregate may have a source under the same key, which must be listed once.
        if (!Contains(keys, aggregate.Key)) keys.push_back(aggregate.Key);
    }
    return keys;
}

bool RedDotRegistry::HasAggregateBetween(const RedDotKey& ancestor,
                                         const RedDotKey& descendant) const {
    return std::ranges::any_of(_aggregates, [&](const Aggregate& aggregate) {
        return aggregate.Key.IsDescendantOf(ancestor) && descendant.IsDescendantOf(aggregate.Key);
    });
}

std::vector<RedDotKey> RedDotRegistry::ContributorsOf(const RedDotKey& key) const {
    const Aggregate* const aggregate = FindAggregate(key);
    if (!aggregate) return {};
    const std::vector<RedDotKey> all = ConcreteKeys();
    std::vector<RedDotKey> result;
    // Keys below another aggregate reach this one through it: with aggregates a and a.b, a.b.c
    // contributes to a.b, and a.b to a.
    for (const RedDotKey& each : all) {
        if (each.IsDescendantOf(key) && !HasAggregateBetween(key, each)) result.push_back(each);
    }
    for (const RedDotKeyPattern& link : aggregate->Links) {
        for (const RedDotKey& each : all) {
            if (each != key && link.TryMatch(each) && !Contains(result, each)) {
                result.push_back(each);
            }
        }
    }
    // Links can bring in an aggregate together with keys below it. If x is an aggregate, x and x.y
    // shrink to x, which already includes x.y. Going backwards keeps the remaining indices valid
    // after an erase.
    for (size_t i = result.size(); i-- > 0;) {
        const bool isCounted = std::ranges::any_of(result, [&](const RedDotKey& other) {
            return result[i].IsDescendantOf(other) && FindAggregate(other);
        });
        if (isCounted) result.erase(result.begin() + static_cast<ptrdiff_t>(i));
    }
    return result;
}

}  // namespace engagement
