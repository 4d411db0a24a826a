#pragma once

#include <string>
#include <string_view>

#include "base/Fields.h"

namespace devtools {

/// Sets the fields of a record from a YAML document. Keys are the fields' names with a lower-case
/// first letter. Fields without a key keep their value, and unknown keys are ignored. Throws a
/// `FormatError` that names the line if the text isn't valid YAML or a value has the wrong type.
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
