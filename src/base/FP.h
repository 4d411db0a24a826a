#pragma once

#include <compare>
#include <concepts>
#include <cstdint>
#include <string>
#include <vector>

#include "base/Fields.h"

namespace base {

/// A fixed-point number with 16 fraction bits. Operations give bit-identical results on every
/// device: products are rounded to the nearest value with halves up, quotients are truncated, and
/// division by zero returns zero.
///
/// Aligned to 4 bytes, so that records that mix it with 32-bit fields have no hidden padding.
struct [[gnu::packed, gnu::aligned(4)]] FP {
    constexpr FP() = default;
    template <std::integral I>
    requires(!std::same_as<I, bool>) constexpr FP(I whole)
        : _raw(static_cast<int64_t>(static_cast<uint64_t>(whole) << 16)) {}

    static constexpr FP FromRaw(int64_t raw) {
        FP value;
        value._raw = raw;
        return value;
    }
    constexpr int64_t Raw() const { return _raw; }
    /// Truncates toward zero and clamps to the range; NaN becomes zero. Only for content and for
    /// input from the presentation, never inside a simulation tick.
    static constexpr FP FromDouble(double value) {
        const double raw = value * 65536.0;
        if (raw >= 0x1p63) return FromRaw(INT64_MAX);
        if (raw <= -0x1p63) return FromRaw(INT64_MIN);
        return FromRaw(raw == raw ? static_cast<int64_t>(raw) : 0);
    }
    constexpr double ToDouble() const { return static_cast<double>(_raw) / 65536.0; }
    constexpr float ToFloat() const { return static_cast<float>(_raw) / 65536.0f; }
    /// Rounds down to a whole number.
    constexpr int32_t ToInt() const { return static_cast<int32_t>(_raw >> 16); }

    friend constexpr bool operator==(FP a, FP b) { return a.Raw() == b.Raw(); }
    friend constexpr std::strong_ordering operator<=>(FP a, FP b) { return a.Raw() <=> b.Raw(); }

    friend constexpr FP operator+(FP a, FP b) { return Wrapped(a.Bits() + b.Bits()); }
    friend constexpr FP operator-(FP a, FP b) { return Wrapped(a.Bits() - b.Bits()); }
    friend constexpr FP operator-(FP a) { return Wrapped(0 - a.Bits()); }
    friend constexpr FP operator*(FP a, FP b) {
        return FromRaw(static_cast<int64_t>(a.Bits() * b.Bits() + 32768) >> 16);
    }
    friend constexpr FP operator/(FP a, FP b) {
        if (b.Raw() == 0) return {};
        if (b.Raw() == -1) return Wrapped(0 - (a.Bits() << 16));
        return FromRaw(static_cast<int64_t>(a.Bits() << 16) / b.Raw());
    }
    /// The remainder has the sign of `a`. Modulo zero returns `a`.
    friend constexpr FP operator%(FP a, FP b) {
        if (b.Raw() == 0) return a;
        return b.Raw() == -1 ? FP() : FromRaw(a.Raw() % b.Raw());
    }
    constexpr FP& operator+=(FP b) { return *this = *this + b; }
    constexpr FP& operator-=(FP b) { return *this = *this - b; }
    constexpr FP& operator*=(FP b) { return *this = *this * b; }
    constexpr FP& operator/=(FP b) { return *this = *this / b; }

    /// Returns the shortest decimal text that parses back to the same number.
    std::string ToString() const;

private:
    constexpr uint64_t Bits() const { return static_cast<uint64_t>(_raw); }
    static constexpr FP Wrapped(uint64_t bits) { return FromRaw(static_cast<int64_t>(bits)); }

    int64_t _raw = 0;
};

template <>
struct TypeInfoOf<FP> {
    static constexpr TypeInfo Value{
        .Kind = TypeInfo::Kinds::Fixed, .IsPlain = true, .Size = sizeof(FP)};
};

static_assert(alignof(FP) == 4 && std::is_trivially_copyable_v<FP>);

/// `0.5_fp`, converted at compile time.
consteval FP operator""_fp(long double value) { return FP::FromDouble(static_cast<double>(value)); }
consteval FP operator""_fp(unsigned long long value) { return FP(value); }

// Argument-dependent lookup finds all of these functions without `base::`.
constexpr FP Abs(FP a) { return a < 0 ? -a : a; }
constexpr FP Min(FP a, FP b) { return b < a ? b : a; }
constexpr FP Max(FP a, FP b) { return a < b ? b : a; }
/// Returns `max` if `max` is less than `min`.
constexpr FP Clamp(FP a, FP min, FP max) { return Min(Max(a, min), max); }
constexpr FP Clamp01(FP a) { return Clamp(a, 0, 1); }
/// Returns -1 for negative numbers, otherwise 1.
constexpr FP Sign(FP a) { return a < 0 ? -1 : 1; }
constexpr FP Floor(FP a) { return FP::FromRaw(a.Raw() & ~int64_t{0xFFFF}); }
constexpr FP Ceiling(FP a) { return Floor(a + FP::FromRaw(0xFFFF)); }
constexpr int32_t FloorToInt(FP a) { return a.ToInt(); }
constexpr int32_t CeilToInt(FP a) { return Ceiling(a).ToInt(); }
/// Rounds to the nearest whole number, halves up.
constexpr FP Round(FP a) { return Floor(a + FP::FromRaw(32768)); }
constexpr int32_t RoundToInt(FP a) { return Round(a).ToInt(); }
/// `t` is clamped to the range from 0 to 1.
constexpr FP Lerp(FP a, FP b, FP t) { return a + (b - a) * Clamp01(t); }
constexpr FP InverseLerp(FP a, FP b, FP value) { return Clamp01((value - a) / (b - a)); }
/// Returns zero for negative numbers.
FP Sqrt(FP a);
FP SinDegrees(FP degrees);
FP CosDegrees(FP degrees);

struct FPVector2 {
    FP X, Y;
    FIELDS(FPVector2, X, Y)

    friend constexpr bool operator==(const FPVector2&, const FPVector2&) = default;
    friend constexpr FPVector2 operator+(FPVector2 a, FPVector2 b) {
        return {a.X + b.X, a.Y + b.Y};
    }
    friend constexpr FPVector2 operator-(FPVector2 a, FPVector2 b) {
        return {a.X - b.X, a.Y - b.Y};
    }
    friend constexpr FPVector2 operator-(FPVector2 a) { return {-a.X, -a.Y}; }
    friend constexpr FPVector2 operator*(FPVector2 a, FP b) { return {a.X * b, a.Y * b}; }
    constexpr FPVector2& operator+=(FPVector2 b) { return *this = *this + b; }
    constexpr FPVector2& operator-=(FPVector2 b) { return *this = *this - b; }

    FP Magnitude() const { return Sqrt(X * X + Y * Y); }
};

struct FPVector3 {
    FP X, Y, Z;
    FIELDS(FPVector3, X, Y, Z)

    friend constexpr bool operator==(const FPVector3&, const FPVector3&) = default;
    friend constexpr FPVector3 operator+(FPVector3 a, FPVector3 b) {
        return {a.X + b.X, a.Y + b.Y, a.Z + b.Z};
    }
    friend constexpr FPVector3 operator-(FPVector3 a, FPVector3 b) {
        return {a.X - b.X, a.Y - b.Y, a.Z - b.Z};
    }
    friend constexpr FPVector3 operator-(FPVector3 a) { return {-a.X, -a.Y, -a.Z}; }
    friend constexpr FPVector3 operator*(FPVector3 a, FP b) { return {a.X * b, a.Y * b, a.Z * b}; }
    constexpr FPVector3& operator+=(FPVector3 b) { return *this = *this + b; }
    constexpr FPVector3& operator-=(FPVector3 b) { return *this = *this - b; }

    constexpr FPVector2 XY() const { return {X, Y}; }
    FP Magnitude() const { return Sqrt(X * X + Y * Y + Z * Z); }
};

constexpr FP Dot(FPVector2 a, FPVector2 b) { return a.X * b.X + a.Y * b.Y; }
constexpr FP Dot(FPVector3 a, FPVector3 b) { return a.X * b.X + a.Y * b.Y + a.Z * b.Z; }
constexpr FPVector3 Cross(FPVector3 a, FPVector3 b) {
    return {a.Y * b.Z - a.Z * b.Y, a.Z * b.X - a.X * b.Z, a.X * b.Y - a.Y * b.X};
}
/// Returns zero for a zero vector.
FPVector3 Normalize(FPVector3 a);
constexpr FPVector2 Lerp(FPVector2 a, FPVector2 b, FP t) { return a + (b - a) * Clamp01(t); }
constexpr FPVector3 Lerp(FPVector3 a, FPVector3 b, FP t) { return a + (b - a) * Clamp01(t); }

/// A rotation. The coordinate system is left-handed: x points right, y up and z forward.
struct FPQuaternion {
    FP X, Y, Z, W = 1;
    FIELDS(FPQuaternion, X, Y, Z, W)

    friend constexpr bool operator==(const FPQuaternion&, const FPQuaternion&) = default;
    /// The result rotates by `b` first, then by `a`.
    friend constexpr FPQuaternion operator*(const FPQuaternion& a, const FPQuaternion& b) {
        return {a.W * b.X + a.X * b.W + a.Y * b.Z - a.Z * b.Y,
                a.W * b.Y + a.Y * b.W + a.Z * b.X - a.X * b.Z,
                a.W * b.Z + a.Z * b.W + a.X * b.Y - a.Y * b.X,
                a.W * b.W - a.X * b.X - a.Y * b.Y - a.Z * b.Z};
    }
    friend constexpr FPVector3 operator*(const FPQuaternion& q, FPVector3 v) {
        const FPVector3 axis{q.X, q.Y, q.Z};
        const FPVector3 t = Cross(axis, v) * 2;
        return v + t * q.W + Cross(axis, t);
    }

    /// Creates a rotation about z, then x, then y, by angles in degrees.
    static FPQuaternion Euler(FPVector3 degrees);
};

/// An axis-aligned rectangle. `Extents` is half its size.
struct FPBounds2 {
    FPVector2 Center, Extents;
    FIELDS(FPBounds2, Center, Extents)

    static constexpr FPBounds2 FromMinMax(FPVector2 min, FPVector2 max) {
        const FPVector2 extents = (max - min) * FP::FromRaw(32768);
        return {min + extents, extents};
    }
    constexpr FPVector2 Min() const { return Center - Extents; }
    constexpr FPVector2 Max() const { return Center + Extents; }
    /// Returns true even if the rectangles only touch.
    constexpr bool Intersects(const FPBounds2& other) const {
        return Abs(Center.X - other.Center.X) <= Extents.X + other.Extents.X &&
               Abs(Center.Y - other.Center.Y) <= Extents.Y + other.Extents.Y;
    }

    friend constexpr bool operator==(const FPBounds2&, const FPBounds2&) = default;
};

/// An optional number in a form that records can store.
struct NullableFP {
    int32_t HasValue = 0;
    FP Value;
    FIELDS(NullableFP, HasValue, Value)

    constexpr NullableFP() = default;
    constexpr NullableFP(FP value) : HasValue(1), Value(value) {}

    explicit constexpr operator bool() const { return HasValue != 0; }
    constexpr FP ValueOr(FP other) const { return HasValue ? Value : other; }

    friend constexpr bool operator==(const NullableFP&, const NullableFP&) = default;
};

/// A curve that interpolates smoothly between its keys and is constant before the first and after
/// the last one.
struct FPAnimationCurve {
    struct Key {
        FP Time, Value, InTangent, OutTangent;
        FIELDS(Key, Time, Value, InTangent, OutTangent)
        friend constexpr bool operator==(const Key&, const Key&) = default;
    };

    std::vector<Key> Keys;  // sorted by time
    FIELDS(FPAnimationCurve, Keys)

    /// Returns zero if there are no keys.
    FP Evaluate(FP time) const;
    FP StartTime() const { return Keys.empty() ? FP() : Keys.front().Time; }
    FP EndTime() const { return Keys.empty() ? FP() : Keys.back().Time; }
};

}  // namespace base
