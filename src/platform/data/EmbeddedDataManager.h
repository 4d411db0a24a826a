#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/SingletonWithObservable.h"
#include "base/Task.h"
#include "platform/data/Chunk.h"
#include "zek/assets/data/common/chunker.pb.h"

namespace platform {

/// Reads files that are packed into the app.
class IEmbeddedAssetLoader {
public:
    virtual ~IEmbeddedAssetLoader() = default;
    /// Returns nullopt if there is no such file.
    virtual base::Task<std::optional<std::string>> LoadAssetAsync(std::string path) = 0;
};

/// Provides the config data that is packed into the app for each language, which is needed before a
/// login. Main thread only.
class EmbeddedDataManager
    : public base::SingletonWithObservable<EmbeddedDataManager,
                                           std::shared_ptr<IEmbeddedAssetLoader>>,
      public std::enable_shared_from_this<EmbeddedDataManager> {
public:
    explicit EmbeddedDataManager(std::shared_ptr<IEmbeddedAssetLoader> loader)
        : _loader(std::move(loader)) {}

    /// Reads the list of the language's chunks, which are stored below `assetPrefix`. The chunks of
    /// earlier languages stay listed.
    base::Task<> SetupForLanguage(std::string assetPrefix, std::string language);

    /// Returns nullopt if no chunk contains this type.
    template <class T>
    base::Task<std::optional<std::vector<T>>> LoadAllEmbeddedOfType() {
        const auto chunks = co_await LoadChunks(T::descriptor()->full_name());
        if (!chunks) co_return std::nullopt;
        std::vector<T> all;
        for (const auto& chunk : *chunks) {
            if (auto assets = zek::assets::data::common::LoadForType<T>(*chunk)) {
                std::ranges::move(*assets, std::back_inserter(all));
            }
        }
        co_return all;
    }

private:
    using ChunkPtr = std::shared_ptr<const zek::assets::data::common::Chunk>;

    base::Task<std::optional<std::vector<ChunkPtr>>> LoadChunks(std::string typeId);
    base::Task<ChunkPtr> LoadChunk(std::string chunkId);

    const std::shared_ptr<IEmbeddedAssetLoader> _loader;
    std::string _folder;
    std::map<std::string, std::vector<std::string>> _typeToChunkIds;
    std::map<std::string, ChunkPtr> _loadedChunks;
};

}  // namespace platform
