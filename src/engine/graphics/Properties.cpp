/*
 * Gives each distinct name a number, and stores property values in a list sorted by these numbers.
 * Lookups are binary searches over integers, so names are hashed only when they are turned into
 * ids.
 */
#include "engine/graphics/Properties.h"

#include <algorithm>
#include <deque>
#include <unordered_map>

namespace engine {
namespace {

struct Names {
    // The keys of `Ids` are views of these strings. A deque leaves its elements in place when it
    // grows at the end, whereas a vector would move them and invalidate the views.
    std::deque<std::string> ById;
    std::unordered_map<std::string_view, PropertyId> Ids;
};
Names& All() {
    // Never deleted, so names stay usable while other static objects are destroyed.
    static auto& names = *new Names;
    return names;
}

constexpr auto IsBefore = [](const auto& entry, PropertyId id) { return entry.Id < id; };

}  // namespace

PropertyId ToPropertyId(std::string_view name) {
    Names& names = All();
    if (const auto found = names.Ids.find(name); found != names.Ids.end()) return found->second;
    const auto id = static_cast<PropertyId>(names.ById.size());
    names.Ids.emplace(names.ById.emplace_back(name), id);
    return id;
}

const std::string& NameOf(PropertyId id) { return All().ById.at(static_cast<size_t>(id)); }

void PropertySet::Set(PropertyId id, PropertyValue value) {
    const auto place = std::lower_bound(_entries.begin(), _entries.end(), id, IsBefore);
    if (place != _entries.end() && place->Id == id) {
        place->Value = std::move(value);
    } else {
        _entries.insert(place, {id, std::move(value)});
    }
}

std::vector<Vector4>& PropertySet::List(PropertyId id) {
    const PropertyValue* value = Find(id);
    // A value of another type is replaced by an empty list.
    if (!value || !std::holds_alternative<std::vector<Vector4>>(*value)) {
        Set(id, std::vector<Vector4>());
        // `Set` may have moved the entries, so the value is looked up again. For the same reason,
        // the returned reference shouldn't be kept across changes to the set.
        value = Find(id);
    }
    return std::get<std::vector<Vector4>>(const_cast<PropertyValue&>(*value));
}

const PropertyValue* PropertySet::Find(PropertyId id) const {
    const auto place = std::lower_bound(_entries.begin(), _entries.end(), id, IsBefore);
    return place != _entries.end() && place->Id == id ? &place->Value : nullptr;
}

void PropertySet::Remove(PropertyId id) {
    std::erase_if(_entries, [&](const Entry& entry) { return entry.Id == id; });
}

}  // namespace engine
