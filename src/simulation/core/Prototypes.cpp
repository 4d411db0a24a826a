/*
 * Turns authored JSON into component bytes that can be placed in a frame many times. Reading a
 * `RecordPrototype` stores plain values in a byte buffer and sets entity references and
 * collections aside as links, since their values depend on the frame. `Materialize` copies the
 * buffer and resolves the links, recursing into collection elements. `AddPrototypes` hands whole
 * sets of prototypes to the frame.
 */
#include "simulation/core/Prototypes.h"

#include <algorithm>
#include <cstring>
#include <utility>

#include "base/Exception.h"
#include "base/FieldsJson.h"
#include "base/Json.h"
#include "simulation/core/Frame.h"

namespace simulation {

RecordPrototype::RecordPrototype(const base::TypeInfo& type, const base::Json& json,
                                 const AssetDatabase& assets)
    : _type(&type), _bytes(type.Size) {
    const auto readLink = [&](const base::TypeInfo& inner, const base::Json& part, void* value) {
        // An offset, unlike a pointer, also fits the copies of the bytes that `Materialize` makes.
        const auto offset = static_cast<uint32_t>(static_cast<char*>(value) - _bytes.data());
        if (&inner == base::TypeOf<EntityRef>) {
            if (!part.is_null()) _links.push_back({offset, &inner, part.get<int32_t>()});
            return true;
        }
        if (!IsCollection(inner)) return assets.ReadReference(inner, part, value);
        Link link{offset, &inner};
        // In content, the elements of a set are plain values without a key.
        const bool isSet = inner.Name == kHashSetName;
        for (const base::Json& element : part) {
            link.Elements.emplace_back(*inner.Element,
                                       isSet ? base::Json{{"Value", element}} : element, assets);
        }
        // An empty collection gets no link, so its handle stays zero and nothing is allocated for
        // it.
        if (!link.Elements.empty()) _links.push_back(std::move(link));
        return true;
    };
    base::ReadJson(json, type, _bytes.data(), readLink);
}

std::vector<char> RecordPrototype::Materialize(FrameHeap& heap,
                                               std::span<const EntityRef> entities) const {
    // Work on a copy, so that the prototype stays unchanged and each call creates its own
    // collections.
    std::vector<char> bytes = _bytes;
    for (const Link& link : _links) {
        if (!IsCollection(*link.Type)) {
            // The cast turns a negative index into a huge number, so -1 fails this check just like
            // an index past the end.
            if (static_cast<size_t>(link.Entity) < entities.size()) {
                std::memcpy(&bytes[link.Offset], &entities[link.Entity], sizeof(EntityRef));
            }
            continue;
        }
        const uint32_t handle = Collection::Create(heap);
        std::memcpy(&bytes[link.Offset], &handle, sizeof(handle));
        const uint32_t size = link.Type->Element->Size;
        for (const RecordPrototype& prototype : link.Elements) {
            // Materialize the element first, because it may create nested collections in the same
            // heap. The outer collection is then looked up by its handle.
            const std::vector<char> element = prototype.Materialize(heap, entities);
            auto& collection = *heap.At<Collection>(handle);
            if (link.Type->Name == kListName) {
                std::memcpy(collection.Insert(collection.Count, size), element.data(), size);
                continue;
            }
            const Collection::Layout layout{size, link.Type->Element->Fields()[0].Type->Size};
            const char* key = element.data() + sizeof(Collection::Entry);
            if (collection.Find(key, layout)) Collection::ThrowExists();
            // `Add` returns the new entry, and `+ 1` skips its header. Only the key and what
            // follows it are copied, so the header that `Add` set up isn't overwritten by the
            // prototype's.
            std::memcpy(collection.Add(key, layout) + 1, key, size - sizeof(Collection::Entry));
        }
    }
    return bytes;
}

// Elements keep their bytes in their own prototypes, so their references are found only by
// recursion.
void RecordPrototype::AddReferences(std::vector<AssetGuid>& references) const {
    AssetDatabase::AddReferences(*_type, _bytes.data(), references);
    for (const Link& link : _links) {
        for (const RecordPrototype& element : link.Elements) element.AddReferences(references);
    }
}

void ComponentPrototypes::Read(const base::Json& json, const AssetDatabase& assets) {
    Items.clear();
    for (const auto& [name, component] : json.items()) {
        const uint16_t number = assets.Components().Find(name);
        if (!number) throw base::FormatError("There is no component " + name);
        Items.emplace_back(*assets.Components()[number].Type, component, assets);
    }
}

// Flattens the inheritance. A component of the same type replaces the inherited one as a whole,
// not field by field: with A and B in the base and an own B, the result is the own B, then A.
void EntityPrototype::Loaded(AssetDatabase& assets) {
    // Without the reference, preloading this prototype doesn't load the base's view, too.
    const auto* const base = assets.Find(std::exchange(Base, {}));
    if (!base) return;
    for (const RecordPrototype& inherited : base->Components.Items) {
        const auto isSame = [&](const auto& own) { return &own.Type() == &inherited.Type(); };
        if (std::ranges::none_of(Components.Items, isSame)) Components.Items.push_back(inherited);
    }
}

void AddPrototypes(Frame& f, std::span<const EntityRef> entities,
                   std::span<const ComponentPrototypes> prototypes) {
    for (size_t i = 0; i < prototypes.size(); ++i) {
        for (const RecordPrototype& prototype : prototypes[i].Items) {
            f.PlaceComponent(prototype, entities[i], entities);
        }
    }
    // A separate pass, so that a handler called for the first entity can already use the
    // components of the last one.
    for (size_t i = 0; i < prototypes.size(); ++i) {
        for (const RecordPrototype& prototype : prototypes[i].Items) {
            f.RaiseAdded(prototype.Type(), entities[i]);
        }
    }
}

}  // namespace simulation
