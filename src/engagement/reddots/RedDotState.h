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

/// What kind of news a dot stands for, by an id. The manager knows which matter more.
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
/// What matters most comes last.
inline std::vector<RedDotCategory> DefaultOrder() { return {New, Claim, Action, Urgent}; }

}  // namespace RedDotCategories

struct RedDotCategoryCount {
    RedDotCategory Category;
    int32_t Count = 0;

    bool operator==(const RedDotCategoryCount&) const = default;
};

/// Whether a dot shows, for how many things of which category. Copies share the things' ids.
class RedDotState {
public:
    using IDs = std::set<std::string>;

    /// No dot.
    RedDotState() = default;
    /// One without a number.
    static RedDotState Flag(bool active, RedDotCategory category);
    static RedDotState FromCount(int32_t count, RedDotCategory category);
    /// Ids that come twice count twice.
    static RedDotState FromIDs(const std::vector<std::string>& ids, RedDotCategory category);
    static RedDotState Rollup(bool active, int32_t count, RedDotCategory category);

    bool Active() const { return _active; }
    int32_t Count() const { return _count; }
    /// Unspecified where there is no dot.
    const RedDotCategory& Category() const { return _category; }
    const IDs& ActiveIDs() const;
    bool ContainsID(const std::string& id) const { return ActiveIDs().contains(id); }
    RedDotState WithCategory(RedDotCategory category) const;

    /// "claim:2", "claim" without a number, "none".
    std::string ToString() const;
    bool operator==(const RedDotState& other) const;

private:
    bool _active = false;
    int32_t _count = 0;
    RedDotCategory _category;
    std::shared_ptr<const IDs> _activeIDs;
};

/// Whether one thing has a dot, and by which key.
struct RedDotItemState {
    bool Active = false;
    RedDotCategory Category;
    RedDotKey Key;

    bool operator==(const RedDotItemState&) const = default;
};

/// Makes the stream of a key's state.
using RedDotSourceFactory = std::function<base::Observable<RedDotState>(const RedDotKey& key)>;
/// Makes the stream of the ids of all things that the player should notice.
using RedDotCandidateFactory =
    std::function<base::Observable<std::vector<std::string>>(const RedDotKey& key)>;

struct RedDotSourceOptions {
    /// The category of states that don't say theirs.
    RedDotCategory Category = RedDotCategories::Default;
    /// Whether the player may mute it.
    bool Mutable = true;
};

}  // namespace engagement
