#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>

/// Vectors, rotations and matrices. Coordinates are left-handed: x points right, y up and z
/// forward. View space looks along -z. Matrices multiply column vectors.
namespace engine {

inline constexpr float Pi = 3.14159265358979f;
inline constexpr float DegToRad = Pi / 180;
inline constexpr float RadToDeg = 180 / Pi;

struct Vector2 {
    float x = 0, y = 0;

    constexpr Vector2 operator+(Vector2 b) const { return {x + b.x, y + b.y}; }
    constexpr Vector2 operator-(Vector2 b) const { return {x - b.x, y - b.y}; }
    constexpr Vector2 operator-() const { return {-x, -y}; }
    constexpr Vector2 operator*(float s) const { return {x * s, y * s}; }
    constexpr Vector2 operator/(float s) const { return {x / s, y / s}; }
    constexpr Vector2& operator+=(Vector2 b) { return *this = *this + b; }
    constexpr Vector2& operator-=(Vector2 b) { return *this = *this - b; }
    constexpr Vector2& operator*=(float s) { return *this = *this * s; }
    /// Vectors count as equal if they are less than 1e-5 apart.
    constexpr bool operator==(Vector2 b) const {
        return (x - b.x) * (x - b.x) + (y - b.y) * (y - b.y) < 1e-10f;
    }
    constexpr float SqrLength() const { return x * x + y * y; }
    float Length() const { return std::sqrt(SqrLength()); }
    /// Returns zero if the length is 1e-5 or less.
    Vector2 Normalized() const;
};

struct Vector3 {
    float x = 0, y = 0, z = 0;

    constexpr Vector3() = default;
    constexpr Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    constexpr Vector3(Vector2 v) : x(v.x), y(v.y) {}
    constexpr explicit operator Vector2() const { return {x, y}; }

    constexpr Vector3 operator+(Vector3 b) const { return {x + b.x, y + b.y, z + b.z}; }
    constexpr Vector3 operator-(Vector3 b) const { return {x - b.x, y - b.y, z - b.z}; }
    constexpr Vector3 operator-() const { return {-x, -y, -z}; }
    constexpr Vector3 operator*(float s) const { return {x * s, y * s, z * s}; }
    constexpr Vector3 operator/(float s) const { return {x / s, y / s, z / s}; }
    constexpr Vector3& operator+=(Vector3 b) { return *this = *this + b; }
    constexpr Vector3& operator-=(Vector3 b) { return *this = *this - b; }
    constexpr Vector3& operator*=(float s) { return *this = *this * s; }
    constexpr bool operator==(Vector3 b) const { return (*this - b).SqrLength() < 1e-10f; }
    constexpr float SqrLength() const { return x * x + y * y + z * z; }
    float Length() const { return std::sqrt(SqrLength()); }
    /// Returns zero if the length is 1e-5 or less.
    Vector3 Normalized() const;

    static const Vector3 Zero, One, Up, Right, Forward;
};
inline constexpr Vector3 Vector3::Zero{0, 0, 0};
inline constexpr Vector3 Vector3::One{1, 1, 1};
inline constexpr Vector3 Vector3::Up{0, 1, 0};
inline constexpr Vector3 Vector3::Right{1, 0, 0};
inline constexpr Vector3 Vector3::Forward{0, 0, 1};

struct Vector4 {
    float x = 0, y = 0, z = 0, w = 0;

    constexpr Vector4 operator+(Vector4 b) const { return {x + b.x, y + b.y, z + b.z, w + b.w}; }
    constexpr Vector4 operator-(Vector4 b) const { return {x - b.x, y - b.y, z - b.z, w - b.w}; }
    constexpr Vector4 operator*(float s) const { return {x * s, y * s, z * s, w * s}; }
    constexpr bool operator==(Vector4 b) const { return Dot(*this - b, *this - b) < 1e-10f; }
    friend constexpr float Dot(Vector4 a, Vector4 b) {
        return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
    }
};

constexpr float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
constexpr float Dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr Vector3 Cross(Vector3 a, Vector3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
constexpr Vector3 Scale(Vector3 a, Vector3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
inline float Distance(Vector2 a, Vector2 b) { return (a - b).Length(); }
inline float Distance(Vector3 a, Vector3 b) { return (a - b).Length(); }
/// Returns the angle between two directions in degrees, from 0 to 180.
float Angle(Vector3 from, Vector3 to);

struct Color {
    float r = 0, g = 0, b = 0, a = 1;

    constexpr Color operator*(float s) const { return {r * s, g * s, b * s, a * s}; }
    constexpr Color operator*(Color c) const { return {r * c.r, g * c.g, b * c.b, a * c.a}; }
    constexpr Color operator+(Color c) const { return {r + c.r, g + c.g, b + c.b, a + c.a}; }
    constexpr Color operator-(Color c) const { return {r - c.r, g - c.g, b - c.b, a - c.a}; }
    constexpr bool operator==(const Color&) const = default;

    static const Color White, Black, Clear;
};
inline constexpr Color Color::White{1, 1, 1, 1};
inline constexpr Color Color::Black{0, 0, 0, 1};
inline constexpr Color Color::Clear{0, 0, 0, 0};

struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    /// The coordinates of the far edges.
    constexpr float Right() const { return x + width; }
    constexpr float Bottom() const { return y + height; }
    constexpr Vector2 Position() const { return {x, y}; }
    constexpr Vector2 Size() const { return {width, height}; }
    constexpr Vector2 Center() const { return {x + width / 2, y + height / 2}; }
    constexpr bool IsEmpty() const { return !(width > 0 && height > 0); }
    constexpr bool Contains(Vector2 p) const {
        return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height;
    }
    constexpr bool Overlaps(const Rect& r) const {
        return x < r.Right() && r.x < Right() && y < r.Bottom() && r.y < Bottom();
    }
    /// Returns the area that both rectangles share; empty if they don't overlap.
    Rect Intersect(const Rect& r) const;
    /// Returns the smallest rectangle around both. An empty one is ignored.
    Rect Unite(const Rect& r) const;
    constexpr bool operator==(const Rect&) const = default;
};

/// A rotation. By default, it turns nothing.
struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;

    /// Returns a rotation about z, followed by x and then y, in degrees.
    static Quaternion Euler(float x, float y, float z);
    static Quaternion Euler(Vector3 degrees) { return Euler(degrees.x, degrees.y, degrees.z); }
    static Quaternion AngleAxis(float degrees, Vector3 axis);
    /// Returns the rotation that turns +z to `forward` and +y as close as possible to `up`.
    static Quaternion LookRotation(Vector3 forward, Vector3 up = Vector3::Up);
    static Quaternion FromToRotation(Vector3 from, Vector3 to);

    /// Returns the angles in degrees, each in [0, 360), from which `Euler` makes the same rotation.
    Vector3 EulerAngles() const;
    constexpr Quaternion Inverse() const { return {-x, -y, -z, w}; }
    Quaternion Normalized() const;

    /// Combines two rotations: `b` is applied first, then this one.
    constexpr Quaternion operator*(Quaternion b) const {
        return {w * b.x + x * b.w + y * b.z - z * b.y, w * b.y + y * b.w + z * b.x - x * b.z,
                w * b.z + z * b.w + x * b.y - y * b.x, w * b.w - x * b.x - y * b.y - z * b.z};
    }
    constexpr Vector3 operator*(Vector3 v) const {
        const Vector3 axis{x, y, z};
        const Vector3 t = Cross(axis, v) * 2;
        return v + t * w + Cross(axis, t);
    }
    /// Rotations count as equal if they differ by less than about 0.2 degrees.
    constexpr bool operator==(Quaternion b) const {
        const float dot = x * b.x + y * b.y + z * b.z + w * b.w;
        return dot > 0.999999f || dot < -0.999999f;
    }
};
/// Returns the angle between two rotations in degrees, from 0 to 180.
float Angle(Quaternion a, Quaternion b);

struct Matrix4x4 {
    /// Column-major, as the graphics device expects it.
    std::array<float, 16> m{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    constexpr float operator()(int row, int column) const { return m[column * 4 + row]; }
    constexpr float& operator()(int row, int column) { return m[column * 4 + row]; }
    constexpr bool operator==(const Matrix4x4&) const = default;

    static Matrix4x4 Translate(Vector3 by);
    static Matrix4x4 Scale(Vector3 by);
    static Matrix4x4 TRS(Vector3 position, Quaternion rotation, Vector3 scale);
    /// Transforms view space to clip space, where depth runs from -1 (near) to 1 (far).
    static Matrix4x4 Perspective(float fieldOfView, float aspect, float near, float far);
    static Matrix4x4 Ortho(float left, float right, float bottom, float top, float near, float far);

    Matrix4x4 operator*(const Matrix4x4& b) const;
    Vector4 operator*(Vector4 v) const;
    /// Transforms a position and divides by w.
    Vector3 MultiplyPoint(Vector3 point) const;
    /// Transforms a position, and assumes that the last row is 0 0 0 1.
    Vector3 MultiplyPoint3x4(Vector3 point) const;
    /// Transforms a direction, without the translation.
    Vector3 MultiplyVector(Vector3 direction) const;
    /// Returns the zero matrix if there is no inverse.
    Matrix4x4 Inverse() const;
    Matrix4x4 Transposed() const;
    /// Returns whether the matrix mirrors, so that it turns a left hand into a right one.
    bool IsMirroring() const;
};

/// An axis-aligned box.
struct Bounds {
    Vector3 center, extents;

    static Bounds FromMinMax(Vector3 min, Vector3 max) {
        return {(min + max) * 0.5f, (max - min) * 0.5f};
    }
    constexpr Vector3 Min() const { return center - extents; }
    constexpr Vector3 Max() const { return center + extents; }
    constexpr Vector3 Size() const { return extents * 2; }
    void Encapsulate(const Bounds& other);
    bool Intersects(const Bounds& other) const;
    bool Contains(Vector3 point) const { return Intersects({point, {}}); }
    /// Returns the smallest axis-aligned box around this one after the transformation.
    Bounds Transformed(const Matrix4x4& matrix) const;
    bool operator==(const Bounds&) const = default;
};

constexpr float Clamp01(float t) { return t < 0 ? 0 : t > 1 ? 1 : t; }

/// `Lerp` clamps `t` to [0, 1]; `LerpUnclamped` doesn't.
template <class T>
constexpr T LerpUnclamped(T a, T b, float t) {
    return a + (b - a) * t;
}
template <class T>
constexpr T Lerp(T a, T b, float t) {
    return LerpUnclamped(a, b, Clamp01(t));
}
Quaternion Slerp(Quaternion a, Quaternion b, float t);
/// Returns where `value` lies between `a` and `b`, from 0 to 1, or 0 if these are equal.
constexpr float InverseLerp(float a, float b, float value) {
    return a == b ? 0 : Clamp01((value - a) / (b - a));
}
/// Returns `value` wrapped into [0, length).
inline float Repeat(float value, float length) {
    return std::clamp(value - std::floor(value / length) * length, 0.f, length);
}
inline float PingPong(float value, float length) {
    return length - std::abs(Repeat(value, length * 2) - length);
}
float MoveTowards(float current, float target, float maxDelta);
Vector3 MoveTowards(Vector3 current, Vector3 target, float maxDelta);

/// Moves a value towards the target like a critically damped spring that takes about `smoothTime`
/// seconds, without overshooting. The caller keeps `velocity` between calls.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float maxSpeed,
                 float deltaTime);
Vector2 SmoothDamp(Vector2 current, Vector2 target, Vector2& velocity, float smoothTime,
                   float maxSpeed, float deltaTime);
Vector3 SmoothDamp(Vector3 current, Vector3 target, Vector3& velocity, float smoothTime,
                   float maxSpeed, float deltaTime);

/// Returns smooth noise from 0 to 1 for a point on the plane. It also varies along the axes.
float PerlinNoise(float x, float y);

/// The random source for everything that is only visual. The simulation has its own.
namespace Random {
void InitState(std::uint32_t seed);
/// Returns a number from 0 to 1, both inclusive.
float Value();
/// Returns a number from `min` to `max`, both inclusive.
float Range(float min, float max);
/// Returns a number from `min` (inclusive) to `max` (exclusive).
int Range(int min, int max);
Vector3 InsideUnitSphere();
}  // namespace Random

}  // namespace engine
