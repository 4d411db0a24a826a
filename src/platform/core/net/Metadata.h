#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace platform {

/// The headers or trailers of a call, in order. Several entries may share a key. Keys are
/// lowercase; values are text, or binary if the key ends in "-bin".
class Metadata {
public:
    struct Entry {
        std::string Key;
        std::string Value;
    };

    Metadata() = default;
    /// Creates metadata from received entries, without validating them.
    explicit Metadata(std::vector<Entry> received) : _entries(std::move(received)) {}

    /// Converts the key to lowercase. Throws an `ArgumentError` if the header can't be sent.
    void Add(std::string_view key, std::string value);
    /// Replaces all entries with this key by a single one.
    void Set(std::string_view key, std::string value);
    void RemoveAll(std::string_view key);

    bool ContainsKey(std::string_view key) const { return Find(key) != nullptr; }
    /// Returns the last value with this key, or null.
    const std::string* Find(std::string_view key) const;

    auto begin() const { return _entries.begin(); }
    auto end() const { return _entries.end(); }

private:
    std::vector<Entry> _entries;
};

}  // namespace platform
