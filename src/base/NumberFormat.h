#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/Culture.h"

namespace base {

/// Formats a number with a standard format or a digit pattern; see `FormatOne`.
std::string FormatNumber(int32_t value, std::string_view format, const Culture& culture);
std::string FormatNumber(int64_t value, std::string_view format, const Culture& culture);
std::string FormatNumber(uint32_t value, std::string_view format, const Culture& culture);
std::string FormatNumber(uint64_t value, std::string_view format, const Culture& culture);
std::string FormatNumber(float value, std::string_view format, const Culture& culture);
std::string FormatNumber(double value, std::string_view format, const Culture& culture);

}  // namespace base
