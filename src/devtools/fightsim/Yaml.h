#pragma once

#include <string>
#include <string_view>

#include "base/Fields.h"

namespace devtools {

/// Sets a record from a YAML document. Keys are the fields' names with a small first letter; those
/// that are missing keep what they have, unknown ones are passed over. Throws `FormatError`, which
/// names the line, for what is no YAML and for values that don't fit.
void ReadYaml(std::string_view text, const base::TypeInfo& type, void* value);
std::string WriteYaml(const base::TypeInfo& type, const void* value);

template <class T>
T ReadYaml(std::string_view text) {
    T value;
    ReadYaml(text, *base::TypeOf<T>, &value);
    return value;
}
template <class T>
std::string WriteYaml(const T& value) {
    return WriteYaml(*base::TypeOf<T>, &value);
}

}  // namespace devtools
