/*
 * Builds asset ids that own their texts, and formats ids for messages.
 */
#include "platform/data/Asset.h"

#include <array>

namespace platform {

AssetId AssetId::Create(std::string id, std::string typeId, std::string chunkId) {
    // The id stores plain pointers to these strings, so the shared array must be its owner.
    const auto texts = std::make_shared<const std::array<std::string, 3>>(
        std::array{std::move(id), std::move(typeId), std::move(chunkId)});
    return {texts, (*texts)[0], (*texts)[1], (*texts)[2]};
}

std::string FormatValue(const AssetId& id, std::string_view, const base::Culture&) {
    return base::CompositeFormat("Type: {0}, Id: {1}, ChunkId: {2}", id.TypeId(), id.Id(),
                                 id.ChunkId());
}

}  // namespace platform
