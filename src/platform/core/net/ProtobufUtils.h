#pragma once

#include <google/protobuf/message.h>
#include <google/protobuf/struct.pb.h>

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Fields.h"

namespace platform {

template <class T>
std::vector<T> ToVector(const google::protobuf::RepeatedPtrField<T>& items) {
    return {items.begin(), items.end()};
}

namespace ZEKProtobufUtils {

/// Calls `visit` for a message and for all messages nested in it. An outer message comes before its
/// inner ones, which are visited in the order of the fields.
void Walk(const google::protobuf::Message& message,
          const std::function<void(const google::protobuf::Message&)>& visit);

/// Calls `action` for the message and all nested messages that are of type T.
template <class T, class F>
void WalkProtoMessageType(const google::protobuf::Message& message, F action) {
    Walk(message, [&action](const google::protobuf::Message& inner) {
        if (inner.GetDescriptor() == T::descriptor()) action(static_cast<const T&>(inner));
    });
}

}  // namespace ZEKProtobufUtils

/// Converts records to the schemaless `Struct` that telemetry uses.
namespace StructUtils {

/// Converts a record's fields to entries with the same names. Supported are strings, booleans,
/// floating-point numbers, signed 32-bit and 64-bit integers, and optionals of these; other fields
/// are left out.
google::protobuf::Struct ConvertToStruct(const base::TypeInfo& type, const void* record);

/// Adds an entry. Throws an `ArgumentError` if the name is taken.
void Add(google::protobuf::Struct& result, std::string_view name, const base::TypeInfo& type,
         const void* value);

template <base::HasFields T>
google::protobuf::Struct ConvertToStruct(const T& record) {
    return ConvertToStruct(*base::TypeOf<T>, &record);
}

/// Like the function above, with additional fields from a map or a list of pairs.
template <base::HasFields T, class Pairs>
google::protobuf::Struct ConvertToStruct(const T& record, const Pairs& additionalFields) {
    google::protobuf::Struct result = ConvertToStruct(record);
    for (const auto& [name, value] : additionalFields) {
        Add(result, name, *base::TypeOf<std::decay_t<decltype(value)>>, &value);
    }
    return result;
}

}  // namespace StructUtils

}  // namespace platform
