#pragma once

#include <google/protobuf/message.h>

#include <functional>
#include <optional>
#include <string_view>
#include <vector>

#include "zek/assets/data/common/chunker.fwd.h"

/// A chunk is a block of serialized assets of several types, with a table of contents that locates
/// each of them.
namespace zek::assets::data::common {

/// Returns the table for one type, given the full name of its message, or null.
const TOCEntries* TOCEntriesForTypeID(const Chunk& chunk, std::string_view typeID);

/// Parses an asset directly from the chunk. Throws a `FormatError` if the asset is malformed or
/// lies outside the chunk.
void ParseFromTOCEntry(const Chunk& chunk, const TOCEntry& entry,
                       google::protobuf::Message& message);

/// Calls `create` for each asset of the type and parses the asset into the returned message.
/// Returns false if the chunk has no table for the type.
bool LoadAll(const Chunk& chunk, std::string_view typeID,
             const std::function<google::protobuf::Message&()>& create);

/// Returns all assets of type T in the order of the table, or nullopt if there is no table for the
/// type.
template <class T>
std::optional<std::vector<T>> LoadForType(const Chunk& chunk) {
    std::vector<T> assets;
    const bool found = LoadAll(chunk, T::descriptor()->full_name(),
                               [&assets]() -> T& { return assets.emplace_back(); });
    return found ? std::optional(std::move(assets)) : std::nullopt;
}

}  // namespace zek::assets::data::common
