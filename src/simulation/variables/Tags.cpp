/*
 * Copies tag lists from content into variable arrays of the frame and tests such arrays for tags.
 * TagFilter uses the exact comparison of TagUtils::Contains, while ContainsDescendant also follows
 * parents.
 */
#include "simulation/variables/Tags.h"

#include "simulation/variables/VariableArray.h"

namespace simulation {

VariableArrayPtr SerializedTagArray::Load(Frame& f, EntityRef dataOwner,
                                          std::span<const TrovVariable> added) const {
    const VariableArrayPtr array = f.Exists(dataOwner) ? VariableArray::Create(f, dataOwner)
                                                       : VariableArray::CreateUnparented(f);
    const QList<TrovVariable> list = VariableArray::Resolve(f, array);
    // Duplicates are kept, and the order is that of the content.
    for (const AssetRef<Tag> tag : Values) list.Add(tag);
    for (const TrovVariable& value : added) list.Add(value);
    return array;
}

bool TagFilter::Passes(const Frame& f, VariableArrayPtr tags) const {
    if (!tags.IsValid()) return false;
    const auto contained = [&](AssetRef<Tag> tag) { return TagUtils::Contains(f, tags, tag); };
    return std::ranges::all_of(AllOfTags.Values, contained) &&
           std::ranges::none_of(NoneOfTags.Values, contained) &&
           (AnyOfTags.Values.empty() || std::ranges::any_of(AnyOfTags.Values, contained));
}

bool TagUtils::Contains(const Frame& f, VariableArrayPtr tags, AssetRef<Tag> tag) {
    return VariableArray::Resolve(f, tags).Contains(tag);
}

bool TagUtils::ContainsDescendant(const Frame& f, VariableArrayPtr tags, AssetRef<Tag> tag) {
    constexpr int kLevels = 3;
    for (const TrovVariable& element : VariableArray::Resolve(f, tags)) {
        // Arrays can hold values of other types, which are no tags.
        if (element.Type != VariableType::Asset_Ref) continue;
        AssetRef<Tag> each(element.GetAsset());
        // Level 0 is the element itself, so up to three parents are checked. The limit also ends a
        // cycle of parents.
        for (int level = 0; each && level <= kLevels; ++level) {
            if (each == tag) return true;
            const Tag* asset = f.FindAsset(each);
            each = asset ? asset->Parent : AssetRef<Tag>();
        }
    }
    return false;
}

}  // namespace simulation
