/*
 * Reads protobuf messages through reflection and turns described records into `Struct` entries.
 * `Walk` recurses through message fields, and the typed walk in the header filters what it visits.
 * `ConvertToStruct` passes each field to `Add`, which lets `ToValue` choose the value's form by
 * the kind of type and then inserts it. Nothing here keeps state between calls.
 */
#include "platform/core/net/ProtobufUtils.h"

#include "base/Exception.h"

namespace platform {

namespace ZEKProtobufUtils {

void Walk(const google::protobuf::Message& message,
          const std::function<void(const google::protobuf::Message&)>& visit) {
    visit(message);
    const google::protobuf::Descriptor& type = *message.GetDescriptor();
    const google::protobuf::Reflection& reflection = *message.GetReflection();
    for (int i = 0; i < type.field_count(); ++i) {
        const google::protobuf::FieldDescriptor* const field = type.field(i);
        if (field->cpp_type() != field->CPPTYPE_MESSAGE) continue;
        if (field->is_repeated()) {  // includes maps, whose entries are messages
            for (int item = 0; item < reflection.FieldSize(message, field); ++item) {
                Walk(reflection.GetRepeatedMessage(message, field, item), visit);
            }
        } else if (reflection.HasField(message, field)) {
            // Reflection returns a default instance for an unset field. Without the `HasField`
            // check, a message type that contains itself would be followed without end.
            Walk(reflection.GetMessage(message, field), visit);
        }
    }
}

}  // namespace ZEKProtobufUtils

namespace StructUtils {

using base::TypeInfo;
using google::protobuf::Value;

/// Returns false for types that a `Struct` can't represent.
static bool ToValue(const TypeInfo& type, const void* value, Value& result) {
    switch (type.Kind) {
        case TypeInfo::Kinds::Bool:
            result.set_bool_value(*static_cast<const bool*>(value));
            return true;
        case TypeInfo::Kinds::Integer:
            // Unsigned integers and those narrower than 32 bits are left out.
            if (!type.IsSigned || type.Size < sizeof(int32_t)) return false;
            // A `Struct` stores numbers as doubles, so integers beyond 2^53 can lose their last
            // digits.
            result.set_number_value(static_cast<double>(type.GetInteger(value)));
            return true;
        case TypeInfo::Kinds::Real:
            result.set_number_value(type.Size == sizeof(float)
                                        ? *static_cast<const float*>(value)
                                        : *static_cast<const double*>(value));
            return true;
        case TypeInfo::Kinds::Text:
            // Other types of the kind `Text` are turned away by comparing the address of the type
            // description.
            if (&type != base::TypeOf<std::string>) return false;
            result.set_string_value(type.GetText(value));
            return true;
        case TypeInfo::Kinds::Optional:
            if (type.Count(value)) {
                // The contained value decides: an optional string becomes a string, while an
                // optional holding an unsupported type is left out. The cast only satisfies `At`;
                // the value is just read.
                return ToValue(*type.Element, type.At(const_cast<void*>(value), 0), result);
            }
            result.set_null_value({});
            return true;
        default:
            return false;
    }
}

void Add(google::protobuf::Struct& result, std::string_view name, const TypeInfo& type,
         const void* value) {
    Value converted;
    // This comes before the name check, so an unsupported value is skipped even if its name is
    // taken.
    if (!ToValue(type, value, converted)) return;
    // `insert` keeps an existing entry instead of overwriting it, and its `second` is then false.
    if (!result.mutable_fields()->insert({std::string(name), std::move(converted)}).second) {
        throw base::ArgumentError("the field already exists: " + std::string(name));
    }
}

google::protobuf::Struct ConvertToStruct(const TypeInfo& type, const void* record) {
    google::protobuf::Struct result;
    base::ForEachField(type, [&](const base::Field& field) {
        Add(result, field.Name, *field.Type, field.In(record));
    });
    return result;
}

}  // namespace StructUtils

}  // namespace platform
