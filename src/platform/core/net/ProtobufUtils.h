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

/// Calls `visit` for a message and all messages in it, an outer one before its inner ones and these
/// in the order of the fields.
void Walk(const google::protobuf::Message& message,
          const std::function<void(const google::protobuf::Message&)>& visit);

/// Visits the messages of type T.
template <class T, class F>
void WalkProtoMessageType(const google::protobuf::Message& message, F action) {
    Walk(message, [&action](const google::protobuf::Message& inner) {
        if (inner.GetDescriptor() == T::descriptor()) action(static_cast<const T&>(inner));
    });
}

}  // namespace ZEKProtobufUtils

/// Makes the schema-less `Struct` of telemetry out of records.
namespace StructUtils {

/// Texts, truth values, floating-point numbers and signed ones of 32 and 64 bits, or none of these,
/// under the fields' names; fields of other types are left out.
google::protobuf::Struct ConvertToStruct(const base::TypeInfo& type, const void* record);

/// Throws an `ArgumentError` when the name is taken.
void Add(google::protobuf::Struct& result, std::string_view name, const base::TypeInfo& type,
         const void* value);

template <base::HasFields T>
google::protobuf::Struct ConvertToStruct(const T& record) {
    return ConvertToStruct(*base::TypeOf<T>, &record);
}

/// The same with more fields from a map or list of pairs.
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
