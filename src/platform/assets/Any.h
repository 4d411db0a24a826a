#pragma once

#include <google/protobuf/message.h>

#include <optional>

namespace zek::assets::proto2any::common {

class Any;

/// Packs a message and identifies its type by a hash.
Any Pack(const google::protobuf::Message& message);

/// True if the type is named by its URL or by its hash. Either is enough.
bool Is(const Any& any, const google::protobuf::Descriptor& type);

/// Parses the value into `message` without checking its type. Returns false if the bytes are
/// malformed.
bool TryRead(const Any& any, google::protobuf::Message& message);
/// Like `TryRead`, but throws a `FormatError` if the bytes are malformed.
void Read(const Any& any, google::protobuf::Message& message);

[[noreturn]] void ThrowWrongType(const google::protobuf::Descriptor& expected);

template <class T>
bool Is(const Any& any) {
    return Is(any, *T::descriptor());
}

/// Returns nullopt if the value has another type or is malformed.
template <class T>
std::optional<T> TryUnpack(const Any& any) {
    std::optional<T> message(std::in_place);
    if (!Is<T>(any) || !TryRead(any, *message)) message.reset();
    return message;
}

/// Throws an `InvalidOperationError` if the value has another type.
template <class T>
T Unpack(const Any& any) {
    if (!Is<T>(any)) ThrowWrongType(*T::descriptor());
    T message;
    Read(any, message);
    return message;
}

}  // namespace zek::assets::proto2any::common
