#include "platform/core/net/Metadata.h"

#include <grpc/grpc.h>
#include <grpc/slice.h>

#include <algorithm>
#include <ranges>

#include "base/Exception.h"
#include "base/Text.h"

namespace platform {

namespace {

/// Checks a header, because gRPC aborts the process if it is given one that it can't send.
bool CanSend(const std::string& key, const std::string& value) {
    const auto borrow = [](const std::string& text) {
        return grpc_slice_from_static_buffer(text.data(), text.size());
    };
    return grpc_header_key_is_legal(borrow(key)) &&
           (key.ends_with("-bin") || grpc_header_nonbin_value_is_legal(borrow(value)));
}

}  // namespace

void Metadata::Add(std::string_view key, std::string value) {
    Entry entry{base::ToLowerAscii(key), std::move(value)};
    if (!CanSend(entry.Key, entry.Value)) {
        throw base::ArgumentError("not a valid header: " + entry.Key);
    }
    _entries.push_back(std::move(entry));
}

void Metadata::Set(std::string_view key, std::string value) {
    RemoveAll(base::ToLowerAscii(key));
    Add(key, std::move(value));
}

void Metadata::RemoveAll(std::string_view key) {
    std::erase_if(_entries, [key](const Entry& entry) { return entry.Key == key; });
}

const std::string* Metadata::Find(std::string_view key) const {
    for (const Entry& entry : _entries | std::views::reverse) {
        if (entry.Key == key) return &entry.Value;
    }
    return nullptr;
}

}  // namespace platform
