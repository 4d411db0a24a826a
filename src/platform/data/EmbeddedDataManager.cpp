/*
 * Maps asset types to the ids of the chunks that contain them and reads those chunks on demand.
 * `SetupForLanguage` has to finish first, since it sets the folder and fills the map that
 * `LoadChunks` searches. Parsed chunks stay in `_loadedChunks`, so a repeated request needs no
 * file.
 */
#include "platform/data/EmbeddedDataManager.h"

namespace platform {

using namespace zek::assets::data::common;

base::Task<> EmbeddedDataManager::SetupForLanguage(std::string assetPrefix, std::string language) {
    // Keeps the manager alive while the coroutine is suspended, even if its other owners let go of
    // it.
    const auto self = shared_from_this();
    _folder = assetPrefix + "/Runtime/chunks/" + language;
    const std::string path = _folder + "/chunks.chunklist";
    const auto bytes = co_await _loader->LoadAssetAsync(path);
    if (!bytes) co_return;
    ChunkList list;
    if (!list.ParseFromString(*bytes)) throw base::FormatError(path + " is damaged");
    for (const ChunkRef& chunk : list.chunks()) {
        for (const AssetList& assets : chunk.assets()) {
            _typeToChunkIds[assets.type_i_d()].push_back(chunk.chunk_i_d());
        }
    }
}

base::Task<std::optional<std::vector<EmbeddedDataManager::ChunkPtr>>>
EmbeddedDataManager::LoadChunks(std::string typeId) {
    const auto self = shared_from_this();
    const auto found = _typeToChunkIds.find(typeId);
    if (found == _typeToChunkIds.end()) co_return std::nullopt;
    std::vector<ChunkPtr> chunks;
    // Iterates over a copy, because a call of `SetupForLanguage` during the wait may append to the
    // list and invalidate its iterators.
    for (const std::string& id : std::vector(found->second)) {
        // A missing file is skipped, so the result can be an empty vector, which differs from
        // nullopt for an unlisted type.
        if (auto chunk = co_await LoadChunk(id)) chunks.push_back(std::move(chunk));
    }
    co_return chunks;
}

base::Task<EmbeddedDataManager::ChunkPtr> EmbeddedDataManager::LoadChunk(std::string chunkId) {
    const auto self = shared_from_this();
    if (const auto found = _loadedChunks.find(chunkId); found != _loadedChunks.end()) {
        co_return found->second;
    }
    const std::string path = _folder + "/" + chunkId + ".chunk";
    const auto bytes = co_await _loader->LoadAssetAsync(path);
    if (!bytes) co_return nullptr;
    const auto chunk = std::make_shared<Chunk>();
    if (!chunk->ParseFromString(*bytes)) throw base::FormatError(path + " is damaged");
    // Reached only after a successful parse, so a missing or damaged file is read again at the
    // next request.
    _loadedChunks[chunkId] = chunk;
    co_return chunk;
}

}  // namespace platform
