/*
 * Packs and unpacks gzip data in memory with zlib. Both directions set the input before
 * initializing the stream, so an oversized input throws while there is nothing to free.
 */
#include "base/Gzip.h"

#include <zlib.h>

#include <algorithm>
#include <limits>
#include <new>

#include "base/Exception.h"

namespace base {

namespace {

constexpr int gzipWindow = 15 + 16;  // the largest window (15), with a gzip header (16)

void SetInput(z_stream& stream, std::string_view bytes) {
    // zlib counts the available input in a uInt, which is narrower than size_t on 64-bit systems.
    if (bytes.size() > std::numeric_limits<uInt>::max())
        throw ArgumentError("The data is too large to compress");
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = static_cast<uInt>(bytes.size());
}

}  // namespace

std::string Gzip(std::string_view bytes) {
    z_stream stream{};
    SetInput(stream, bytes);
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, gzipWindow, 8,
                     Z_DEFAULT_STRATEGY) != Z_OK) {
        throw std::bad_alloc();
    }
    // deflateBound gives the worst case, so a single call with Z_FINISH has room for everything.
    std::string packed(deflateBound(&stream, bytes.size()), '\0');
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = static_cast<uInt>(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

std::string Gunzip(std::string_view bytes, size_t maxSize) {
    z_stream stream{};
    SetInput(stream, bytes);
    if (inflateInit2(&stream, gzipWindow) != Z_OK) throw std::bad_alloc();
    std::string unpacked;
    int result = Z_OK;
    // The limit is checked after each block of 32 KiB, so the text exceeds it by at most one block
    // before unpacking stops.
    while (result == Z_OK && unpacked.size() <= maxSize) {
        char block[1 << 15];
        stream.next_out = reinterpret_cast<Bytef*>(block);
        stream.avail_out = sizeof block;
        result = inflate(&stream, Z_NO_FLUSH);
        unpacked.append(block, sizeof block - stream.avail_out);
    }
    inflateEnd(&stream);
    if (unpacked.size() > maxSize) throw FormatError("The gzip data is too large");
    // Input that ends too early makes inflate return Z_BUF_ERROR, which leaves the loop and ends
    // here.
    if (result != Z_STREAM_END) throw FormatError("Damaged gzip data");
    return unpacked;
}

}  // namespace base
