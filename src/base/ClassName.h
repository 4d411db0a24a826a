#pragma once

#include <string>
#include <typeinfo>

namespace base {

/// The type's name as it is written in the code, with its namespace.
std::string ClassName(const std::type_info& type);

}  // namespace base
