/*
 * Looks up assets by type and id and parses them on demand. The first request for a type indexes
 * its table, and the first request for an asset fills its `Value`, which later calls share.
 * `LoadAsset` holds the lock throughout, and `EntriesOf` relies on that.
 */
#include "platform/data/ProcessedChunk.h"

#include "platform/data/Chunk.h"

namespace platform {

std::shared_ptr<const google::protobuf::Message> ProcessedChunk::LoadAsset(
    const AssetId& assetId, const google::protobuf::Message& parser) {
    const std::lock_guard lock(_lock);
    Entries& entries = EntriesOf(assetId.TypeId());
    const auto found = entries.find(assetId.Id());
    if (found == entries.end()) return nullptr;
    Entry& entry = found->second;
    if (!entry.Value) {
        const std::shared_ptr<google::protobuf::Message> value(parser.New());
        try {
            zek::assets::data::common::ParseFromTOCEntry(Chunk, *entry.Place, *value);
        } catch (...) {
            // The type's index stays cached and isn't rebuilt, so the erased asset counts as
            // absent from now on.
            entries.erase(found);
            throw;
        }
        entry.Value = value;
    }
    return entry.Value;
}

ProcessedChunk::Entries& ProcessedChunk::EntriesOf(const std::string& typeId) {
    if (const auto found = _assetCache.find(typeId); found != _assetCache.end()) {
        return found->second;
    }
    const auto* const table = zek::assets::data::common::TOCEntriesForTypeID(Chunk, typeId);
    if (!table) return _none;
    // The key is a view, so it must point into `Chunk`, which lives as long as the cache, and not
    // into the caller's `typeId`.
    Entries& entries = _assetCache[table->type_i_d()];
    entries.reserve(table->entries_size());
    for (const auto& place : table->entries()) {
        // If an id occurs twice, the first place wins.
        entries.try_emplace(place.asset_i_d(), Entry{&place, nullptr});
    }
    return entries;
}

}  // namespace platform
