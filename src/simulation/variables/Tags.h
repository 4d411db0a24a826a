#pragma once

#include "simulation/core/Frame.h"
#include "simulation/model/Strings.h"
#include "simulation/model/TrovVariable.h"

namespace simulation {

/// A marker of hits, damage, effects, heroes and arenas. A tag doesn't match its parent or
/// children.
class Tag : public SimString {
public:
    bool IsDamageType = false;
    AssetRef<Tag> Parent;
    OBJECT_FIELDS(Tag, SimString, IsDamageType, Parent)
};

/// Tags as content and players' data carry them. In a frame they are a variable array.
struct SerializedTagArray {
    std::vector<AssetRef<Tag>> Values;
    FIELDS(SerializedTagArray, Values)

    /// Freed with `dataOwner` if that is alive, else unowned. `added` follows the tags.
    VariableArrayPtr Load(Frame& f, EntityRef dataOwner,
                          std::span<const TrovVariable> added = {}) const;
    VariableArrayPtr LoadInvalidParent(Frame& f) const { return Load(f, {}); }
};

/// Tests a set of tags: all of these, none of those, and any of the rest.
class TagFilter : public AssetObject {
public:
    SerializedTagArray AllOfTags;
    SerializedTagArray NoneOfTags;
    SerializedTagArray AnyOfTags;
    OBJECT_FIELDS(TagFilter, AssetObject, AllOfTags, NoneOfTags, AnyOfTags)

    /// False for an invalid array, also without any condition.
    bool Passes(const Frame& f, VariableArrayPtr tags) const;
};

namespace TagUtils {
template <int Count>
bool Contains(const FixedArray<AssetRef<Tag>, Count>& tags, AssetRef<Tag> tag) {
    return std::find(tags.begin(), tags.end(), tag) != tags.end();
}
bool Contains(const Frame& f, VariableArrayPtr tags, AssetRef<Tag> tag);
/// The tag or one up to three levels below it.
bool ContainsDescendant(const Frame& f, VariableArrayPtr tags, AssetRef<Tag> tag);
}  // namespace TagUtils

}  // namespace simulation
