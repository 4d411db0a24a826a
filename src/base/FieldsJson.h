#pragma once

#include <functional>
#include <nlohmann/json_fwd.hpp>

#include "base/Fields.h"

namespace base {

/// Reads a value instead of the default rules. Returns false to leave the value to them.
using JsonHook =
    std::function<bool(const TypeInfo& type, const nlohmann::ordered_json& json, void* value)>;

/// Sets a value from its JSON form. Record members that the JSON doesn't contain keep their values.
/// Numbers are truncated to the precision of `FP`, enumerations are given by name or number, and
/// objects name their class in "class". Throws `FormatError` with the location for unknown members
/// and for values that don't fit.
void ReadJson(const nlohmann::ordered_json& json, const TypeInfo& type, void* value,
              const JsonHook& hook = nullptr);
nlohmann::ordered_json ToJson(const TypeInfo& type, const void* value);

template <class T>
void ReadJson(const nlohmann::ordered_json& json, T& value) {
    ReadJson(json, *TypeOf<T>, &value);
}
}  // namespace base
