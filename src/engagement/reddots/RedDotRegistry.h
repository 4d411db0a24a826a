#pragma once

#include <memory>
#include <vector>

#include "engagement/reddots/RedDotState.h"

namespace engagement {

struct RedDotRegistration {
    RedDotKeyPattern Pattern;
    RedDotSourceFactory Factory;
    RedDotSourceOptions Options;
};
using RedDotRegistrationPtr = std::shared_ptr<const RedDotRegistration>;

/// The declarations of sources and aggregates, without their state. A key can't have two sources,
/// and aggregates can't form a cycle. Violations throw and change nothing.
class RedDotRegistry {
public:
    struct Aggregate {
        RedDotKey Key;
        std::vector<RedDotKeyPattern> Links;
    };

    /// Higher for more important categories; -1 if the category is unknown.
    int RankOf(const RedDotCategory& category) const;
    void ConfigureCategories(std::vector<RedDotCategory> ascendingPrecedence);

    RedDotRegistrationPtr Add(RedDotRegistration registration);
    void Remove(const RedDotRegistrationPtr& registration);
    /// Null if there is none.
    RedDotRegistrationPtr TryFind(const RedDotKey& key) const;

    void AddAggregate(Aggregate aggregate);
    void RemoveAggregate(const RedDotKey& key);
    const std::vector<Aggregate>& Aggregates() const { return _aggregates; }
    /// Returns the keys whose dots the aggregate combines: those below it and those that match its
    /// links. Leaves out keys that are already counted by another aggregate in the result, and keys
    /// that are only covered by a wildcard.
    std::vector<RedDotKey> ContributorsOf(const RedDotKey& key) const;

private:
    const Aggregate* FindAggregate(const RedDotKey& key) const;
    std::vector<RedDotKey> ConcreteKeys() const;
    bool HasAggregateBetween(const RedDotKey& ancestor, const RedDotKey& descendant) const;
    /// Searches the contributors recursively. `path` receives the keys on the way to `target`.
    bool Reaches(const RedDotKey& from, const RedDotKey& target, std::vector<RedDotKey>& visited,
                 std::vector<std::string>& path) const;

    std::vector<RedDotRegistrationPtr> _registrations;
    std::vector<Aggregate> _aggregates;
    std::vector<RedDotCategory> _categories = RedDotCategories::DefaultOrder();
};

}  // namespace engagement
