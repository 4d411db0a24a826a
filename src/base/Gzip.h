#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace base {

std::string Gzip(std::string_view bytes);

/// Throws `FormatError` if the data isn't complete and valid, or if it decompresses to more than
/// `maxSize` bytes.
std::string Gunzip(std::string_view bytes, size_t maxSize = size_t{256} << 20);

}  // namespace base
