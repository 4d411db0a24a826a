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

/// A chunk in memory. Parses an asset when it is first asked for, and keeps it. Any thread.
class ProcessedChunk {
public:
    ProcessedChunk(std::string chunkId, zek::assets::data::common::Chunk chunk)
        : ChunkId(std::move(chunkId)), Chunk(std::move(chunk)) {}

    const std::string ChunkId;
    const zek::assets::data::common::Chunk Chunk;

    /// None when the chunk doesn't hold the asset. Throws a `FormatError` for a damaged one, which
    /// from then on isn't held.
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
    std::unordered_map<std::string_view, Entries> _assetCache;  ///< of the types asked for so far
    Entries _none;
};

}  // namespace platform
