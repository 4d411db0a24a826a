#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "platform/data/Asset.h"
#include "zek/services/data/game/v1/assets.pb.h"

namespace platform {

/// The config assets of one system, which belong to the manager of the same name.
struct ProcessedSystem {
    /// The ids of the assets in the order of the index, without duplicates.
    std::vector<AssetId> AssetIds;
    std::unordered_map<std::string, AssetMetadata> ChunksToMetadata;
};

/// The index as it applies at one moment, since some chunks are valid only in certain time windows.
struct ProcessedDataset {
    using GetAssetsResponse = zek::services::data::game::v1::GetAssetsResponse;

    std::shared_ptr<const GetAssetsResponse> Index;
    std::unordered_map<std::string, ProcessedSystem> Systems;
    /// When the index has to be processed again.
    base::UtcTime Expiry;

    /// Returns an empty system if the index doesn't contain the name.
    const ProcessedSystem& GetSystem(const std::string& system) const;
};

/// Throws a `FormatError` if the index lacks its expiry time or refers to a condition that it
/// doesn't define.
ProcessedDataset Process(std::shared_ptr<const ProcessedDataset::GetAssetsResponse> index,
                         base::UtcTime now);

}  // namespace platform
