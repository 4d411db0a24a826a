#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace platform {

/// The headers or trailers of a call, in order; several may share a key. Keys are lower case;
/// values are text, or bytes where the key ends in "-bin".
class Metadata {
public:
    struct Entry {
        std::string Key;
        std::string Value;
    };

    Metadata() = default;
    /// For what has been received, which isn't checked.
    explicit Metadata(std::vector<Entry> received) : _entries(std::move(received)) {}

    /// Lowers the key's case. Throws an `ArgumentError` for what cannot be sent.
    void Add(std::string_view key, std::string value);
    /// Puts one entry in place of all that have the key.
    void Set(std::string_view key, std::string value);
    void RemoveAll(std::string_view key);

    bool ContainsKey(std::string_view key) const { return Find(key) != nullptr; }
    /// The last value with this key, or none.
    const std::string* Find(std::string_view key) const;

    auto begin() const { return _entries.begin(); }
    auto end() const { return _entries.end(); }

private:
    std::vector<Entry> _entries;
};

}  // namespace platform
