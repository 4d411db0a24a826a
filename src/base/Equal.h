#pragma once

#include <concepts>
#include <iterator>
#include <memory>
#include <optional>
#include <tuple>
#include <type_traits>
#include <utility>

namespace google::protobuf {
class MessageLite;
}

namespace base {

/// Returns whether both messages have the same type and contents.
bool SameMessage(const google::protobuf::MessageLite& a, const google::protobuf::MessageLite& b);

/// Returns whether two values are equal, so that a repeated value isn't mistaken for a change.
/// Compares values with `==`, protobuf messages by their contents, even behind pointers, and all
/// other objects by identity. Containers, tuples and optionals are compared element by element.
template <class T>
bool Equal(const T& a, const T& b) {
    if constexpr (std::derived_from<T, google::protobuf::MessageLite>) {
        return SameMessage(a, b);
    } else if constexpr (requires { a.get(), *a; } || std::is_pointer_v<T>) {
        using Target = std::remove_cvref_t<decltype(*a)>;
        if constexpr (std::derived_from<Target, google::protobuf::MessageLite>) {
            return a == b || (a && b && SameMessage(*a, *b));
        } else {
            return a == b;
        }
    } else if constexpr (requires { a.has_value(), *a; }) {
        return a.has_value() == b.has_value() && (!a || Equal(*a, *b));
    } else if constexpr (requires { std::tuple_size<T>::value; }) {
        return [&]<size_t... I>(std::index_sequence<I...>) {
            return (Equal(std::get<I>(a), std::get<I>(b)) && ...);
        }
        (std::make_index_sequence<std::tuple_size_v<T>>());
    } else if constexpr (requires(typename T::hasher hash) { a.find(a.begin()->first)->second; }) {
        if (a.size() != b.size()) {
            return false;
        }
        for (const auto& [key, value] : a) {
            const auto other = b.find(key);
            if (other == b.end() || !Equal(value, other->second)) {
                return false;
            }
        }
        return true;
    } else if constexpr (
        requires { std::size(a), std::begin(a); } && !requires { a.c_str(); } &&
        !requires(typename T::hasher hash) { hash; }) {
        if (std::size(a) != std::size(b)) {
            return false;
        }
        auto other = std::begin(b);
        for (const auto& item : a) {
            if (!Equal(item, *other++)) {
                return false;
            }
        }
        return true;
    } else if constexpr (std::equality_comparable<T>) {
        return a == b;
    } else {
        return &a == &b;
    }
}

}  // namespace base
