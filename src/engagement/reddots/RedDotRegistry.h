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

/// What has been declared of the dots, none of their state. No key has two sources, and no
/// aggregate leads back to itself. What breaks a rule throws and changes nothing.
class RedDotRegistry {
public:
    struct Aggregate {
        RedDotKey Key;
        std::vector<RedDotKeyPattern> Links;
    };

    /// Higher for what matters more; -1 for an unknown category.
    int RankOf(const RedDotCategory& category) const;
    void ConfigureCategories(std::vector<RedDotCategory> ascendingPrecedence);

    RedDotRegistrationPtr Add(RedDotRegistration registration);
    void Remove(const RedDotRegistrationPtr& registration);
    /// Null for none.
    RedDotRegistrationPtr TryFind(const RedDotKey& key) const;

    void AddAggregate(Aggregate aggregate);
    void RemoveAggregate(const RedDotKey& key);
    const std::vector<Aggregate>& Aggregates() const { return _aggregates; }
    /// The keys whose dots it shows: those below it and those that it links, but none that is
    /// counted by another aggregate among them already. Keys that only a wildcard names don't
    /// count.
    std::vector<RedDotKey> ContributorsOf(const RedDotKey& key) const;

private:
    const Aggregate* FindAggregate(const RedDotKey& key) const;
    std::vector<RedDotKey> ConcreteKeys() const;
    bool HasAggregateBetween(const RedDotKey& ancestor, const RedDotKey& descendant) const;
    /// Follows the contributors and keeps the way there in `path`.
    bool Reaches(const RedDotKey& from, const RedDotKey& target, std::vector<RedDotKey>& visited,
                 std::vector<std::string>& path) const;

    std::vector<RedDotRegistrationPtr> _registrations;
    std::vector<Aggregate> _aggregates;
    std::vector<RedDotCategory> _categories = RedDotCategories::DefaultOrder();
};

}  // namespace engagement
