#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <string>
#include <string_view>

#include "base/Files.h"

namespace engine {

/// A file that holds packed files: first the index's size in four bytes, the lowest first, then the
/// index, {"name": [first byte after the index, packed size, size]}, then the files. Any thread.
class Bundle {
public:
    /// Throws `IoError`, and `FormatError` for what isn't a bundle.
    explicit Bundle(const std::filesystem::path& path);

    /// Throws `FormatError` when there is no such file or it is damaged.
    std::string Read(const std::string& name) const;

    static std::string Pack(const std::map<std::string, std::string>& files);
    /// The 32 hexadecimal digits that tell a bundle from its other versions.
    static std::string HashOf(std::string_view bundle);

private:
    struct Entry {
        std::string_view Packed;
        size_t Size;
    };
    const base::MappedFile _file;
    std::map<std::string, Entry> _entries;
};

}  // namespace engine
