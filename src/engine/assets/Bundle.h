#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <string>
#include <string_view>

#include "base/Files.h"

namespace engine {

/// An archive of compressed files. It starts with the size of the index in four bytes, lowest
/// first. The index follows, {"name": [first byte after the index, packed size, size]}, and then
/// the files. Can be used on any thread.
class Bundle {
public:
    /// Throws `IoError` if the file can't be read, and `FormatError` if it isn't a bundle.
    explicit Bundle(const std::filesystem::path& path);

    /// Throws `FormatError` if the bundle has no such file, or if the file is damaged.
    std::string Read(const std::string& name) const;

    static std::string Pack(const std::map<std::string, std::string>& files);
    /// Returns the 32 hexadecimal digits that distinguish a bundle from its other versions.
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
