#pragma once

#include <google/protobuf/message.h>

#include <optional>

namespace zek::assets::proto2any::common {

class Any;

/// Packs a message under the hash of its type.
Any Pack(const google::protobuf::Message& message);

/// Whether the type is named by its URL or by its hash; either is enough.
bool Is(const Any& any, const google::protobuf::Descriptor& type);

/// Reads the value into `message`, whatever the type; false for malformed bytes.
bool TryRead(const Any& any, google::protobuf::Message& message);
/// Reads the message, or throws a `FormatError`.
void Read(const Any& any, google::protobuf::Message& message);

[[noreturn]] void ThrowWrongType(const google::protobuf::Descriptor& expected);

template <class T>
bool Is(const Any& any) {
    return Is(any, *T::descriptor());
}

/// None for another type and for malformed bytes.
template <class T>
std::optional<T> TryUnpack(const Any& any) {
    std::optional<T> message(std::in_place);
    if (!Is<T>(any) || !TryRead(any, *message)) message.reset();
    return message;
}

/// Throws an `InvalidOperationError` for another type.
template <class T>
T Unpack(const Any& any) {
    if (!Is<T>(any)) ThrowWrongType(*T::descriptor());
    T message;
    Read(any, message);
    return message;
}

}  // namespace zek::assets::proto2any::common
