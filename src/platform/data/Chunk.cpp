/*
 * Finds serialized assets through a chunk's table of contents and parses them straight from its
 * data block. Bulk loading takes the first table of a type and asks the caller for a message per
 * entry. A bad entry throws, so messages filled before it stay with the caller.
 */
#include "platform/data/Chunk.h"

#include "base/Exception.h"
#include "zek/assets/data/common/chunker.pb.h"

namespace zek::assets::data::common {

const TOCEntries* TOCEntriesForTypeID(const Chunk& chunk, std::string_view typeID) {
    for (const TOCEntries& entries : chunk.t_o_c()) {
        if (entries.type_i_d() == typeID) return &entries;
    }
    return nullptr;
}

void ParseFromTOCEntry(const Chunk& chunk, const TOCEntry& entry,
                       google::protobuf::Message& message) {
    const std::string& data = chunk.data();
    const uint32_t offset = entry.offset();
    const uint32_t size = entry.size();
    // The subtraction comes after the first comparison, so it can't wrap around. With 8 bytes of
    // data, offset 4 and size 5 fail because 5 > 4, while offset 8 and size 0 pass as an empty
    // message.
    if (offset > data.size() || size > data.size() - offset) {
        throw base::FormatError("the asset " + entry.asset_i_d() + " lies outside its chunk");
    }
    if (!message.ParseFromArray(data.data() + offset, static_cast<int>(size))) {
        throw base::FormatError("the asset " + entry.asset_i_d() + " isn't a valid " +
                                message.GetTypeName());
    }
}

bool LoadAll(const Chunk& chunk, std::string_view typeID,
             const std::function<google::protobuf::Message&()>& create) {
    const TOCEntries* const entries = TOCEntriesForTypeID(chunk, typeID);
    if (!entries) return false;
    for (const TOCEntry& entry : entries->entries()) ParseFromTOCEntry(chunk, entry, create());
    return true;
}

}  // namespace zek::assets::data::common
