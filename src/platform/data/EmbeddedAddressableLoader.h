#pragma once

#include "platform/data/EmbeddedDataManager.h"

namespace platform {

/// Takes the files out of the engine's asset catalog.
class EmbeddedAddressableLoader : public IEmbeddedAssetLoader {
public:
    /// Knows chunks and lists of chunks, none else.
    base::Task<std::optional<std::string>> LoadAssetAsync(std::string path) override;
};

}  // namespace platform
