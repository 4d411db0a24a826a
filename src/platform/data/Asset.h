#pragma once

#include <google/protobuf/message.h>

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/CompositeFormat.h"
#include "base/UtcTime.h"

namespace platform {

/// Identifies an asset of the config data and the chunk that contains it. Two ids are equal if
/// their id and type are equal. The strings belong to the index from which the id was read. The id
/// keeps the index alive, so copies are cheap.
class AssetId {
public:
    static AssetId Create(std::string id, std::string typeId, std::string chunkId);
    AssetId(std::shared_ptr<const void> owner, const std::string& id, const std::string& typeId,
            const std::string& chunkId)
        : _owner(std::move(owner)), _id(&id), _typeId(&typeId), _chunkId(&chunkId) {}

    /// Unique within its type.
    const std::string& Id() const { return *_id; }
    /// The full name of the asset's message type.
    const std::string& TypeId() const { return *_typeId; }
    const std::string& ChunkId() const { return *_chunkId; }

    bool operator==(const AssetId& other) const {
        return *_id == *other._id && (_typeId == other._typeId || *_typeId == *other._typeId);
    }

private:
    std::shared_ptr<const void> _owner;
    const std::string* _id;
    const std::string* _typeId;
    const std::string* _chunkId;
};

std::string FormatValue(const AssetId& id, std::string_view format, const base::Culture& culture);

struct AssetMetadata {
    /// When the asset expires, or nullopt if it doesn't.
    std::optional<base::UtcTime> EndDate;
};

/// An asset of the config data. Its value never changes: new data brings new assets.
template <class T>
struct TypedAsset {
    AssetId Id;
    std::shared_ptr<const T> Value;
    AssetMetadata Metadata;
};

using Asset = TypedAsset<google::protobuf::Message>;

/// Base class for objects that represent a single config asset.
template <class T>
class WrappedAsset {
public:
    explicit WrappedAsset(std::shared_ptr<const T> asset) : Asset(std::move(asset)) {}

    const std::shared_ptr<const T> Asset;
};

/// Returns the assets whose value is a T.
template <class T>
std::vector<TypedAsset<T>> OfType(const std::vector<Asset>& assets) {
    std::vector<TypedAsset<T>> typed;
    typed.reserve(assets.size());
    for (const auto& [id, value, metadata] : assets) {
        if (value->GetDescriptor() == T::descriptor()) {
            typed.push_back({id, std::static_pointer_cast<const T>(value), metadata});
        }
    }
    return typed;
}

}  // namespace platform

template <>
struct std::hash<platform::AssetId> {
    size_t operator()(const platform::AssetId& id) const {
        return std::hash<std::string>()(id.Id()) ^ std::hash<std::string>()(id.TypeId());
    }
};
