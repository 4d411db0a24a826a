#pragma once

#include <string>
#include <string_view>

namespace base {

/// Returns a new random GUID, such as "0b1e9c1c-5d0e-4c5f-9b57-3f3f4be7a1d2".
std::string NewGuid();

/// Returns a GUID that depends only on the name.
std::string GuidOf(std::string_view name);

}  // namespace base
