#pragma once

#include "simulation/core/Frame.h"
#include "simulation/model/Strings.h"
#include "simulation/model/TrovVariable.h"

namespace simulation {

/// A label for hits, damage, effects, heroes or arenas. Tags are compared by identity, so a tag
/// matches neither its parent nor its children.
class Tag : public SimString {
public:
    bool IsDamageType = false;
    AssetRef<Tag> Parent;
    OBJECT_FIELDS(Tag, SimString, IsDamageType, Parent)
};

/// A list of tags in content and in players' data. In a frame, tags are stored in a variable array.
struct SerializedTagArray {
    std::vector<AssetRef<Tag>> Values;
    FIELDS(SerializedTagArray, Values)

    /// Creates an array of the tags, followed by the values in `added`. The array is freed together
    /// with `dataOwner`. If that entity doesn't exist, the array has no owner.
    VariableArrayPtr Load(Frame& f, EntityRef dataOwner,
                          std::span<const TrovVariable> added = {}) const;
    VariableArrayPtr LoadInvalidParent(Frame& f) const { return Load(f, {}); }
};

/// A condition on a set of tags. The set must contain all tags of the first list, none of the
/// second, and at least one of the third unless that list is empty.
class TagFilter : public AssetObject {
public:
    SerializedTagArray AllOfTags;
    SerializedTagArray NoneOfTags;
    SerializedTagArray AnyOfTags;
    OBJECT_FIELDS(TagFilter, AssetObject, AllOfTags, NoneOfTags, AnyOfTags)

    /// Returns false if the array is invalid, even if the filter has no conditions.
    bool Passes(const Frame& f, VariableArrayPtr tags) const;
};

namespace TagUtils {
template <int Count>
bool Contains(const FixedArray<AssetRef<Tag>, Count>& tags, AssetRef<Tag> tag) {
    return std::find(tags.begin(), tags.end(), tag) != tags.end();
}
bool Contains(const Frame& f, VariableArrayPtr tags, AssetRef<Tag> tag);
/// Returns whether the array contains the tag or a descendant up to three levels below it.
bool ContainsDescendant(const Frame& f, VariableArrayPtr tags, AssetRef<Tag> tag);
}  // namespace TagUtils

}  // namespace simulation
