/*
 * Turns a frame into readable text: either one entity with its component names, or the whole state
 * with field values. `Dump` goes through the entity slots by index and then through the component
 * types by number. A component holds only handles to its collections, so their items are looked up
 * and printed below it.
 */
#include <string>

#include "simulation/core/Frame.h"
#include "simulation/core/System.h"

namespace simulation {

std::string Frame::DescribeEntity(EntityRef entity) const {
    std::string text = std::to_string(entity.Index) + "." + std::to_string(entity.Version);
    if (!Exists(entity)) return text + " (gone)";
    text += " (";
    const char* comma = "";
    for (int type = 1; type < _context.Components.Count(); ++type) {
        // Only presence matters here, so the size is 0; `Dump` passes the real size because it
        // reads the component.
        if (!FindComponent(static_cast<uint16_t>(type), 0, entity)) continue;
        text.append(comma).append(_context.Components[type].Type->Name);
        comma = ", ";
    }
    return text + ")";
}

std::string Frame::Dump() const {
    std::string text = "Globals " + base::TextOf(_state->Globals) + "\n";
    for (int index = 0; index < kMaxChunks * kChunkSize; ++index) {
        const EntityChunk* chunk = ChunkAt(index / kChunkSize);
        // Relies on chunks having no gaps: the first missing one ends the dump.
        if (!chunk) break;
        // Index 130 is slot 2 of chunk 2. A free slot holds a negated version, so `Exists` rejects
        // the handle made from it.
        const EntityRef entity{index, chunk->Versions[index % kChunkSize]};
        if (!Exists(entity)) continue;
        text += "Entity " + std::to_string(index) + "." + std::to_string(entity.Version) +
                (IsDestroyPending(entity) ? " (pending)\n" : "\n");
        for (int type = 1; type < _context.Components.Count(); ++type) {
            const ComponentInfo& info = _context.Components[type];
            void* component = FindComponent(static_cast<uint16_t>(type), info.Size, entity);
            if (!component) continue;
            text.append("  ").append(info.Type->Name).append(" ");
            text += base::TextOf(*info.Type, component) + "\n";
            base::ForEachField(*info.Type, [&](const base::Field& field) {
                if (!IsCollection(*field.Type)) return;
                const auto handle =
                    static_cast<uint32_t>(field.Type->GetInteger(field.In(component)));
                if (handle) text += DumpCollection(field, *CollectionAt(handle));
            });
        }
    }
    return text;
}

std::string Frame::DumpCollection(const base::Field& field, Collection& collection) const {
    std::string text;
    const base::TypeInfo& element = *field.Type->Element;
    const bool isList = field.Type->Name == kListName;
    // In dictionaries and sets, `Used` also covers removed entries, which are skipped below. That
    // check tests `isList` first because list items have no `Entry` header to read.
    const int count = isList ? collection.Count : collection.Used;
    for (int i = 0; i < count; ++i) {
        char* item = collection.At<char>(0) + i * element.Size;
        const bool isRemoved = !isList && reinterpret_cast<Collection::Entry*>(item)->Next ==
                                              Collection::Entry::kRemoved;
        if (isRemoved) continue;
        text.append("    ").append(field.Name).append(": ") += base::TextOf(element, item) + "\n";
    }
    return text;
}

}  // namespace simulation
