#pragma once

#include <string>
#include <typeinfo>

namespace base {

/// As it is written in the code, with its namespace.
std::string ClassName(const std::type_info& type);

}  // namespace base
