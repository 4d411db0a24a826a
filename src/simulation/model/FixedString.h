/*
 * Defines a string of fixed size that keeps its bytes inside the object, and describes it to the
 * type information in base. Construction goes through detail::Store, which throws on text that
 * does not fit, and ToString goes back through detail::Load. CanHold applies the same size rule
 * without throwing.
 */
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/Fields.h"

namespace simulation {

enum class Encoding : uint8_t { Utf8, Utf16 };

namespace detail {
int SizeOf(std::string_view text, Encoding form);
uint16_t Store(std::string_view text, char* buffer, int capacity, Encoding form);
std::string Load(const char* buffer, int count, Encoding form);
}  // namespace detail

/// A string inside a record. It occupies `Size` bytes, two of which store the length. Assigning a
/// longer string throws.
template <int Size, Encoding Form>
struct FixedString {
    // Bytes in use, not characters. No terminator is stored, so readers of Buffer must stop here.
    uint16_t ByteCount = 0;
    char Buffer[Size - 2] = {};

    FixedString() = default;
    FixedString(std::string_view text) { ByteCount = detail::Store(text, Buffer, kCapacity, Form); }
    FixedString(const char* text) : FixedString(std::string_view(text)) {}

    // A Size of 64 leaves 62 bytes: 62 UTF-8 bytes or 31 UTF-16 units.
    static constexpr int kCapacity = Size - 2;
    static bool CanHold(std::string_view text) { return detail::SizeOf(text, Form) <= kCapacity; }
    int Length() const { return ByteCount; }
    std::string ToString() const { return detail::Load(Buffer, ByteCount, Form); }
    // Compares the UTF-8 forms even for UTF-16 strings, so the order is by code point: U+1D11E
    // sorts after U+FF21, although its first UTF-16 unit is smaller.
    int CompareOrdinal(const FixedString& other) const {
        return ToString().compare(other.ToString());
    }
    friend bool operator==(const FixedString& a, const FixedString& b) {
        return std::string_view(a.Buffer, a.ByteCount) == std::string_view(b.Buffer, b.ByteCount);
    }
};

using QString64 = FixedString<64, Encoding::Utf16>;
using QStringUtf8_64 = FixedString<64, Encoding::Utf8>;
using QStringUtf8_128 = FixedString<128, Encoding::Utf8>;

}  // namespace simulation

template <int Size, simulation::Encoding Form>
struct base::TypeInfoOf<simulation::FixedString<Size, Form>> {
    using String = simulation::FixedString<Size, Form>;
    static constexpr TypeInfo Value{
        .Kind = TypeInfo::Kinds::Text,
        .IsPlain = true,
        .Size = sizeof(String),
        .GetText = [](const void* value) { return static_cast<const String*>(value)->ToString(); },
        .SetText =
            [](void* value, std::string_view text) {
                // Checked first so that long text yields false and keeps the old value; the
                // constructor would throw.
                if (!String::CanHold(text)) return false;
                *static_cast<String*>(value) = String(text);
                return true;
            }};
};
