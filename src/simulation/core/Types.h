#pragma once

#include <bit>
#include <cstdint>
#include <initializer_list>

#include "base/FP.h"
#include "base/Fields.h"

/// The value types that a frame stores. They consist of plain bytes without hidden padding and are
/// aligned to at most 4 bytes, so that a frame can be copied and hashed as one block.
namespace simulation {

using base::FP;
using base::FPBounds2;
using base::FPQuaternion;
using base::FPVector2;
using base::FPVector3;
using base::NullableFP;
using base::operator""_fp;

/// A handle of an entity. It stays safe to use after the entity is destroyed, because every
/// operation checks it. A handle of all zeros is null.
struct EntityRef {
    int32_t Index = 0;
    int32_t Version = 0;
    FIELDS(EntityRef, Index, Version)

    explicit constexpr operator bool() const { return Version != 0; }
    friend constexpr auto operator<=>(const EntityRef&, const EntityRef&) = default;
};

/// A player's slot, starting at 0.
using PlayerRef = int32_t;

/// A boolean stored in 32 bits.
struct QBoolean {
    int32_t Value = 0;

    constexpr QBoolean() = default;
    constexpr QBoolean(bool value) : Value(value) {}
    constexpr operator bool() const { return Value != 0; }
};

/// An array of `Count` values inside a record.
template <class T, int Count>
struct FixedArray {
    T Items[Count] = {};
    FIELDS(FixedArray, Items)

    static constexpr int Length = Count;
    constexpr T& operator[](int index) { return Items[index]; }
    constexpr const T& operator[](int index) const { return Items[index]; }
    constexpr T* begin() { return Items; }
    constexpr T* end() { return Items + Count; }
    constexpr const T* begin() const { return Items; }
    constexpr const T* end() const { return Items + Count; }
};

/// A set of numbers from 0 to `Size` - 1. The caller must not pass numbers outside this range.
template <int Size>
struct [[gnu::packed, gnu::aligned(4)]] BitSet {
    uint64_t Words[(Size + 63) / 64] = {};
    FIELDS(BitSet, Words)

    static constexpr int Length = Size;
    static constexpr BitSet FromArray(std::initializer_list<uint64_t> words) {
        BitSet set;
        int i = 0;
        for (const uint64_t word : words) set.Words[i++] = word;
        return set;
    }

    constexpr void Set(int bit) { Words[bit / 64] |= uint64_t{1} << (bit % 64); }
    constexpr void Clear(int bit) { Words[bit / 64] &= ~(uint64_t{1} << (bit % 64)); }
    constexpr bool IsSet(int bit) const { return Words[bit / 64] >> (bit % 64) & 1; }
    constexpr void ClearAll() { *this = {}; }
    constexpr bool IsAnySet() const { return GetSetCount() != 0; }
    constexpr int GetSetCount() const {
        int count = 0;
        for (int i = 0; i < (Size + 63) / 64; ++i) count += std::popcount(Words[i]);
        return count;
    }
};
using BitSet2 = BitSet<2>;
using BitSet32 = BitSet<32>;

}  // namespace simulation

template <>
struct base::TypeInfoOf<simulation::QBoolean> {
    static constexpr TypeInfo Value{
        .Kind = TypeInfo::Kinds::Bool, .IsPlain = true, .Size = sizeof(simulation::QBoolean)};
};
