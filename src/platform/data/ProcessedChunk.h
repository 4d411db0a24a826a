#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/data/Asset.h"
#include "zek/assets/data/common/chunker.pb.h"

namespace platform {

/// A chunk in memory. Assets are parsed on first access and then cached. Thread-safe.
class ProcessedChunk {
public:
    ProcessedChunk(std::string chunkId, zek::assets::data::common::Chunk chunk)
        : ChunkId(std::move(chunkId)), Chunk(std::move(chunk)) {}

    const std::string ChunkId;
    const zek::assets::data::common::Chunk Chunk;

    /// Returns null if the chunk doesn't contain the asset. Throws a `FormatError` if the asset is
    /// damaged; further calls for that asset return null.
    std::shared_ptr<const google::protobuf::Message> LoadAsset(
        const AssetId& assetId, const google::protobuf::Message& parser);

private:
    struct Entry {
        const zek::assets::data::common::TOCEntry* Place;
        std::shared_ptr<const google::protobuf::Message> Value;
    };
    using Entries = std::unordered_map<std::string_view, Entry>;

    Entries& EntriesOf(const std::string& typeId);

    std::mutex _lock;
    /// Contains only types that have been requested.
    std::unordered_map<std::string_view, Entries> _assetCache;
    Entries _none;
};

}  // namespace platform
