#pragma once

#include <functional>
#include <nlohmann/json_fwd.hpp>

#include "base/Fields.h"

namespace base {

/// Takes over the reading of a value; false leaves it to the usual rules.
using JsonHook =
    std::function<bool(const TypeInfo& type, const nlohmann::ordered_json& json, void* value)>;

/// Sets a value from its JSON form; a record's members that are missing keep what they have.
/// Numbers for FP are cut to its precision, enumerations go by name or number, objects name their
/// class in "class". Throws `FormatError`, which names the place, for unknown members and for
/// values that don't fit.
void ReadJson(const nlohmann::ordered_json& json, const TypeInfo& type, void* value,
              const JsonHook& hook = nullptr);
nlohmann::ordered_json ToJson(const TypeInfo& type, const void* value);

template <class T>
void ReadJson(const nlohmann::ordered_json& json, T& value) {
    ReadJson(json, *TypeOf<T>, &value);
}
}  // namespace base
