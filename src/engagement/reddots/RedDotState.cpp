/*
 * Builds and compares dot states. The factories all end in Rollup, which returns the default state
 * when inactive, so states without a dot are equal whatever count or category was passed in. A
 * count of 0 in an active state means a dot without a number.
 */
#include "engagement/reddots/RedDotState.h"

namespace engagement {

RedDotState RedDotState::Flag(bool active, RedDotCategory category) {
    return Rollup(active, 0, std::move(category));
}

RedDotState RedDotState::FromCount(int32_t count, RedDotCategory category) {
    return Rollup(count > 0, count, std::move(category));
}

RedDotState RedDotState::FromIDs(const std::vector<std::string>& ids, RedDotCategory category) {
    // The count comes from the list, but the ids go into a set: {"a", "a"} gives a count of 2 and
    // one id.
    RedDotState state = FromCount(static_cast<int32_t>(ids.size()), std::move(category));
    if (state._active) state._activeIDs = std::make_shared<const IDs>(ids.begin(), ids.end());
    return state;
}

RedDotState RedDotState::Rollup(bool active, int32_t count, RedDotCategory category) {
    RedDotState state;
    if (!active) return state;
    state._active = true;
    state._count = count;
    state._category = std::move(category);
    return state;
}

const RedDotState::IDs& RedDotState::ActiveIDs() const {
    static const IDs none;
    return _activeIDs ? *_activeIDs : none;
}

RedDotState RedDotState::WithCategory(RedDotCategory category) const {
    RedDotState state = *this;
    if (_active) state._category = std::move(category);
    return state;
}

std::string RedDotState::ToString() const {
    if (!_active) return "none";
    return _count < 1 ? _category.ID : _category.ID + ":" + std::to_string(_count);
}

bool RedDotState::operator==(const RedDotState& other) const {
    // Copies share the set, so comparing the pointers first can spare comparing the ids.
    return _active == other._active && _count == other._count && _category == other._category &&
           (_activeIDs == other._activeIDs || ActiveIDs() == other.ActiveIDs());
}

}  // namespace engagement
