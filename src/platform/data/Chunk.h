#pragma once

#include <google/protobuf/message.h>

#include <functional>
#include <optional>
#include <string_view>
#include <vector>

#include "zek/assets/data/common/chunker.fwd.h"

/// A chunk is a block of serialised assets of several types and a table of where each of them lies.
namespace zek::assets::data::common {

/// The table of one type, by the full name of its message, or null.
const TOCEntries* TOCEntriesForTypeID(const Chunk& chunk, std::string_view typeID);

/// Reads the asset in place. Throws a `FormatError` when it lies outside the chunk or is malformed.
void ParseFromTOCEntry(const Chunk& chunk, const TOCEntry& entry,
                       google::protobuf::Message& message);

/// Calls `create` for each asset of the type and reads the asset into the result. False when the
/// chunk has no table for the type.
bool LoadAll(const Chunk& chunk, std::string_view typeID,
             const std::function<google::protobuf::Message&()>& create);

/// All assets of the type `T`, in the order of the table; none when there is no table for it.
template <class T>
std::optional<std::vector<T>> LoadForType(const Chunk& chunk) {
    std::vector<T> assets;
    const bool found = LoadAll(chunk, T::descriptor()->full_name(),
                               [&assets]() -> T& { return assets.emplace_back(); });
    return found ? std::optional(std::move(assets)) : std::nullopt;
}

}  // namespace zek::assets::data::common
