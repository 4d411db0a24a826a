#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "platform/data/Asset.h"
#include "zek/services/data/game/v1/assets.pb.h"

namespace platform {

/// The config assets of one manager.
struct ProcessedSystem {
    /// The assets' ids in the order of the index, each one once.
    std::vector<AssetId> AssetIds;
    std::unordered_map<std::string, AssetMetadata> ChunksToMetadata;
};

/// What the index says at one moment: some chunks are valid only in certain windows of time.
struct ProcessedDataset {
    using GetAssetsResponse = zek::services::data::game::v1::GetAssetsResponse;

    std::shared_ptr<const GetAssetsResponse> Index;
    std::unordered_map<std::string, ProcessedSystem> Systems;
    /// When the dataset is no longer right.
    base::UtcTime Expiry;

    /// An empty one for a name that isn't in the index.
    const ProcessedSystem& GetSystem(const std::string& system) const;
};

/// Throws a `FormatError` for an index without its end or with a condition that it doesn't explain.
ProcessedDataset Process(std::shared_ptr<const ProcessedDataset::GetAssetsResponse> index,
                         base::UtcTime now);

}  // namespace platform
