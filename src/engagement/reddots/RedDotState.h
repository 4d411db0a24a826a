#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "base/Observable.h"
#include "engagement/reddots/RedDotKey.h"

namespace engagement {

/// The kind of news that a dot stands for. The manager defines which categories are more important.
struct RedDotCategory {
    RedDotCategory() = default;
    RedDotCategory(std::string id) : ID(std::move(id)) {}
    RedDotCategory(const char* id) : ID(id) {}

    bool IsUnspecified() const { return ID.empty(); }
    bool operator==(const RedDotCategory&) const = default;

    std::string ID;
};

namespace RedDotCategories {

inline constexpr const char *New = "new", *Claim = "claim", *Action = "action", *Urgent = "urgent";
inline const RedDotCategory Default = New;
/// From the least to the most important.
inline std::vector<RedDotCategory> DefaultOrder() { return {New, Claim, Action, Urgent}; }

}  // namespace RedDotCategories

struct RedDotCategoryCount {
    RedDotCategory Category;
    int32_t Count = 0;

    bool operator==(const RedDotCategoryCount&) const = default;
};

/// The state of a dot: whether it is active, the number of items, and their category. Copies share
/// the items' ids.
class RedDotState {
public:
    using IDs = std::set<std::string>;

    /// No dot.
    RedDotState() = default;
    /// A dot without a number.
    static RedDotState Flag(bool active, RedDotCategory category);
    static RedDotState FromCount(int32_t count, RedDotCategory category);
    /// Repeated ids count repeatedly.
    static RedDotState FromIDs(const std::vector<std::string>& ids, RedDotCategory category);
    static RedDotState Rollup(bool active, int32_t count, RedDotCategory category);

    bool Active() const { return _active; }
    int32_t Count() const { return _count; }
    /// Unspecified if there is no dot.
    const RedDotCategory& Category() const { return _category; }
    const IDs& ActiveIDs() const;
    bool ContainsID(const std::string& id) const { return ActiveIDs().contains(id); }
    RedDotState WithCategory(RedDotCategory category) const;

    /// Returns "claim:2", "claim" if there is no number, or "none".
    std::string ToString() const;
    bool operator==(const RedDotState& other) const;

private:
    bool _active = false;
    int32_t _count = 0;
    RedDotCategory _category;
    std::shared_ptr<const IDs> _activeIDs;
};

/// Whether a single item has a dot, and the key to which that dot belongs.
struct RedDotItemState {
    bool Active = false;
    RedDotCategory Category;
    RedDotKey Key;

    bool operator==(const RedDotItemState&) const = default;
};

/// Creates the observable state of a key.
using RedDotSourceFactory = std::function<base::Observable<RedDotState>(const RedDotKey& key)>;
/// Creates an observable with the ids of all items that the player should notice.
using RedDotCandidateFactory =
    std::function<base::Observable<std::vector<std::string>>(const RedDotKey& key)>;

struct RedDotSourceOptions {
    /// The category of states that don't specify one.
    RedDotCategory Category = RedDotCategories::Default;
    /// Whether the player can mute the dot.
    bool Mutable = true;
};

}  // namespace engagement
