#pragma once

#include <string>
#include <typeinfo>

namespace base {

/// Returns the type's name as written in the source code, including the namespace.
std::string ClassName(const std::type_info& type);

}  // namespace base
