/*
 * Packs files into a single string and reads them back from a mapped file. `Pack` compresses each
 * file separately, so that `Read` can unpack one without the others. The constructor checks the
 * position of every entry once, and `Read` relies on that. The entries are views into the mapping
 * and live only as long as the bundle.
 */
#include "engine/assets/Bundle.h"

#include "base/Crypto.h"
#include "base/Encoding.h"
#include "base/Exception.h"
#include "base/Gzip.h"
#include "base/Json.h"

namespace engine {
namespace {

constexpr size_t SizeBytes = 4;

}  // namespace

Bundle::Bundle(const std::filesystem::path& path) : _file(path) {
    const std::string_view bytes = _file.Bytes();
    const auto check = [&](bool good) {
        if (!good) throw base::FormatError("Not a bundle: " + path.string());
    };
    check(bytes.size() >= SizeBytes);
    size_t size = 0;
    // Starts with the highest byte: 20, 1, 0, 0 gives 256 + 20 = 276. The cast keeps bytes above
    // 127 from becoming negative.
    for (size_t i = SizeBytes; i-- > 0;) size = size << 8 | static_cast<std::uint8_t>(bytes[i]);
    check(size <= bytes.size() - SizeBytes);
    const std::string_view files = bytes.substr(SizeBytes + size);
    try {
        const base::Json index = base::ParseJson(bytes.substr(SizeBytes, size));
        for (const auto& [name, place] : index.items()) {
            const size_t first = base::ReadSize(place.at(0)), packed = base::ReadSize(place.at(1));
            // Subtracts instead of adding, because the sum of two huge numbers could wrap around
            // and pass.
            check(first <= files.size() && packed <= files.size() - first);
            _entries[name] = {files.substr(first, packed), base::ReadSize(place.at(2))};
        }
    } catch (const base::Json::exception&) {
        check(false);
    }
}

std::string Bundle::Read(const std::string& name) const {
    const auto entry = _entries.find(name);
    if (entry == _entries.end()) throw base::FormatError("The bundle has no file " + name);
    return base::Gunzip(entry->second.Packed, entry->second.Size);
}

std::string Bundle::Pack(const std::map<std::string, std::string>& files) {
    base::Json index = base::Json::object();
    std::string packed;
    for (const auto& [name, bytes] : files) {
        const std::string file = base::Gzip(bytes);
        // The offset is the size before this file is appended: after a first file of 30 packed
        // bytes, the second begins at 30.
        index[name] = {packed.size(), file.size(), bytes.size()};
        packed += file;
    }
    const std::string text = base::WriteJson(index);
    std::string bundle;
    for (size_t i = 0; i < SizeBytes; ++i) bundle += static_cast<char>(text.size() >> 8 * i);
    return bundle + text + packed;
}

std::string Bundle::HashOf(std::string_view bundle) {
    return base::ToHex(base::Sha256(bundle).substr(0, 16));
}

}  // namespace engine
