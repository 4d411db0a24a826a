/*
 * Evaluates an index of config data for one moment. `Process` goes through the chunks of each
 * system, drops those whose condition doesn't hold now and collects the asset ids of the rest.
 * Meanwhile `IsValid` lowers the shared expiry to the earliest moment at which a chunk may start
 * or stop being valid. The result therefore holds until `Expiry`, unless the index itself is
 * replaced.
 */
#include "platform/data/ProcessedDataset.h"

#include <algorithm>
#include <unordered_set>

#include "base/Exception.h"

namespace platform {

using zek::assets::data::common::ChunkRef;

namespace {

base::UtcTime ToTime(bool isSet, const google::protobuf::Timestamp& time) {
    if (!isSet) throw base::FormatError("a time is missing in the index of the config data");
    return base::ToUtcTime(time);
}

/// Returns nullopt if the chunk isn't valid now. Lowers `expiry` to the next moment at which that
/// changes.
std::optional<AssetMetadata> IsValid(const ProcessedDataset::GetAssetsResponse& index,
                                     const std::string& conditionHash, base::UtcTime now,
                                     base::UtcTime& expiry) {
    // A chunk without a condition is valid and leaves the expiry alone.
    if (conditionHash.empty()) return AssetMetadata();
    const auto& conditions = index.condition_valid_time_windows();
    const auto condition =
        std::ranges::find(conditions, conditionHash,
                          &zek::assets::data::common::ConditionWithTimeRange::condition_hash);
    if (condition == conditions.end()) {
        throw base::FormatError("the index of the config data lacks the condition " +
                                conditionHash);
    }
    if (condition->valid_forever()) return AssetMetadata();
    // With windows 10 to 20 and 30 to 40 and an expiry of 100, the time 15 is valid and lowers the
    // expiry to 20. The time 25 isn't valid and lowers it to 30, when the next window opens. At 45
    // both windows are past, and the expiry stays 100.
    for (const auto& window : condition->valid_windows()) {
        const base::UtcTime start = ToTime(window.has_start(), window.start());
        const base::UtcTime end = ToTime(window.has_end(), window.end());
        // The end is exclusive: at 20 sharp, the window from 10 to 20 is already over.
        if (start <= now && now < end) {
            expiry = std::min(expiry, end);
            return AssetMetadata{end};
        }
        if (start > now) expiry = std::min(expiry, start);
    }
    return std::nullopt;
}

}  // namespace

const ProcessedSystem& ProcessedDataset::GetSystem(const std::string& system) const {
    // Static because the function returns a reference, which must stay valid after the call.
    static const ProcessedSystem emptySystem;
    const auto found = Systems.find(system);
    return found == Systems.end() ? emptySystem : found->second;
}

ProcessedDataset Process(std::shared_ptr<const ProcessedDataset::GetAssetsResponse> index,
                         base::UtcTime now) {
    ProcessedDataset dataset;
    // Has to be set before the loop, since `IsValid` only ever lowers it.
    dataset.Expiry = ToTime(index->has_expires_at(), index->expires_at());
    for (const auto& list : index->chunk_lists()) {
        ProcessedSystem system;
        // Starts anew for each list, so duplicates are dropped within a system but not across
        // systems.
        std::unordered_set<AssetId> known;
        for (const ChunkRef& chunk : list.chunks()) {
            const auto metadata = IsValid(*index, chunk.condition_hash(), now, dataset.Expiry);
            // Skipping here also keeps the chunk's ids out of `known`, so a later valid chunk can
            // still contribute the same asset.
            if (!metadata) continue;
            system.ChunksToMetadata[chunk.chunk_i_d()] = *metadata;
            for (const auto& assets : chunk.assets()) {
                for (const std::string& id : assets.asset_i_ds()) {
                    AssetId assetId(index, id, assets.type_i_d(), chunk.chunk_i_d());
                    // The set stores a copy, so the id can still be moved into the list.
                    if (known.insert(assetId).second) system.AssetIds.push_back(std::move(assetId));
                }
            }
        }
        dataset.Systems[list.system()] = std::move(system);
    }
    // Moved last, because the loops above read through `index`.
    dataset.Index = std::move(index);
    return dataset;
}

}  // namespace platform
