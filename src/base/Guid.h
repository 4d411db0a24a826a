#pragma once

#include <string>
#include <string_view>

namespace base {

/// A new random identifier, such as "0b1e9c1c-5d0e-4c5f-9b57-3f3f4be7a1d2".
std::string NewGuid();

/// Always the same one for the same name.
std::string GuidOf(std::string_view name);

}  // namespace base
