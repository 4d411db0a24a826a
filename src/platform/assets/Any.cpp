/*
 * Stores a protobuf message as its serialized bytes plus a hash that names its type, and reads it
 * back. The type check accepts either a URL or the hash, while the parsing functions look only at
 * the bytes. Callers therefore check the type before they parse, as the unpacking templates do.
 */
#include "platform/assets/Any.h"

#include "base/Exception.h"
#include "base/Fnv1a.h"
#include "zek/assets/proto2any/common/any.pb.h"

namespace zek::assets::proto2any::common {

namespace {

constexpr std::string_view urlPrefix = "type.googleapis.com/";

/// Returns the hash of the type's URL.
uint32_t HashOf(const google::protobuf::Descriptor& type) {
    // The hash of the prefix seeds the second call, which gives the hash of the joined string
    // without building it.
    return base::Fnv1a(type.full_name(), base::Fnv1a(urlPrefix));
}

}  // namespace

Any Pack(const google::protobuf::Message& message) {
    Any any;
    any.set_type_hash(HashOf(*message.GetDescriptor()));
    message.SerializeToString(any.mutable_value());
    return any;
}

bool Is(const Any& any, const google::protobuf::Descriptor& type) {
    const std::string_view url = any.type_url_any();
    // Testing the prefix first keeps substr from starting past the end of a shorter or empty URL,
    // which would throw.
    return (url.starts_with(urlPrefix) && url.substr(urlPrefix.size()) == type.full_name()) ||
           any.type_hash() == HashOf(type);
}

bool TryRead(const Any& any, google::protobuf::Message& message) {
    return message.ParseFromString(any.value());
}

void Read(const Any& any, google::protobuf::Message& message) {
    if (!TryRead(any, message)) throw base::FormatError("malformed " + message.GetTypeName());
}

void ThrowWrongType(const google::protobuf::Descriptor& expected) {
    throw base::InvalidOperationError("any is not of type " + expected.full_name());
}

}  // namespace zek::assets::proto2any::common
