#pragma once

#include <bit>
#include <cstdint>
#include <type_traits>

namespace render {

/// An enum of flags. It declares itself as such with `constexpr bool IsFlags(E) { return true; }`.
template <class E>
concept Flags = requires(E e) {
    IsFlags(e);
};

template <Flags E>
constexpr auto Bits(E e) {
    return static_cast<std::make_unsigned_t<std::underlying_type_t<E>>>(e);
}
template <Flags E>
constexpr E operator|(E a, E b) {
    return static_cast<E>(Bits(a) | Bits(b));
}
template <Flags E>
constexpr E operator&(E a, E b) {
    return static_cast<E>(Bits(a) & Bits(b));
}
template <Flags E>
constexpr E operator~(E a) {
    return static_cast<E>(~Bits(a));
}
template <Flags E>
constexpr E& operator|=(E& a, E b) {
    return a = a | b;
}

namespace MxBits {
/// These return whether `mask` has all of the flags, or at least one of them.
template <Flags E>
constexpr bool All(E mask, E flags) {
    return (mask & flags) == flags;
}
template <Flags E>
constexpr bool Any(E mask, E flags) {
    return Bits(mask & flags) != 0;
}
}  // namespace MxBits

/// Converts between an enum of ids and an enum of flags in which bit i stands for id i. Classes
/// with helpers for such enums derive from it.
template <class Id, Flags Mask>
struct MxBitsEnumUtils {
    static constexpr Mask ToMask(Id id) {
        return static_cast<Mask>(std::uint64_t{1} << (static_cast<std::uint64_t>(id) & 63));
    }
    /// If the mask is empty, sets `id` to −1 and returns false.
    static constexpr bool TryGetHighestBitId(Mask mask, Id& id) {
        id = static_cast<Id>(static_cast<int>(std::bit_width(std::uint64_t{Bits(mask)})) - 1);
        return Bits(mask) != 0;
    }

    /// Iterates over the ids in a mask, from the lowest: `for (Id id : Enumerate(mask))`.
    struct BitIndexEnumerator {
        std::uint64_t Remaining;
        BitIndexEnumerator begin() const { return *this; }
        BitIndexEnumerator end() const { return {0}; }
        Id operator*() const { return static_cast<Id>(std::countr_zero(Remaining)); }
        BitIndexEnumerator& operator++() {
            Remaining &= Remaining - 1;
            return *this;
        }
        bool operator==(const BitIndexEnumerator&) const = default;
    };
    static constexpr BitIndexEnumerator Enumerate(Mask mask) { return {Bits(mask)}; }
};

}  // namespace render
