#pragma once

#include "platform/data/EmbeddedDataManager.h"

namespace platform {

/// Loads embedded files from the engine's asset catalog.
class EmbeddedAddressableLoader : public IEmbeddedAssetLoader {
public:
    /// Finds only chunks and lists of chunks.
    base::Task<std::optional<std::string>> LoadAssetAsync(std::string path) override;
};

}  // namespace platform
