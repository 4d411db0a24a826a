#pragma once

#include <cmath>
#include <limits>

namespace toolkit {

struct Vec2 {
    float X = 0, Y = 0;

    friend bool operator==(const Vec2&, const Vec2&) = default;
    friend Vec2 operator+(Vec2 a, Vec2 b) { return {a.X + b.X, a.Y + b.Y}; }
    friend Vec2 operator-(Vec2 a, Vec2 b) { return {a.X - b.X, a.Y - b.Y}; }
    friend Vec2 operator*(Vec2 a, float f) { return {a.X * f, a.Y * f}; }
    float Length() const { return std::hypot(X, Y); }
};

struct Vec3 {
    float X = 0, Y = 0, Z = 0;

    friend bool operator==(const Vec3&, const Vec3&) = default;
};

struct Rect {
    float X = 0, Y = 0, Width = 0, Height = 0;

    /// What an element that wasn't laid out yet reads.
    static Rect None() {
        const float nan = std::numeric_limits<float>::quiet_NaN();
        return {nan, nan, nan, nan};
    }

    friend bool operator==(const Rect&, const Rect&) = default;
    float Right() const { return X + Width; }
    float Bottom() const { return Y + Height; }
    Vec2 Position() const { return {X, Y}; }
    Vec2 Size() const { return {Width, Height}; }
    Vec2 Center() const { return {X + Width / 2, Y + Height / 2}; }
    bool IsNone() const { return std::isnan(Width); }
    bool IsEmpty() const { return !(Width > 0 && Height > 0); }
    bool Contains(Vec2 p) const {
        return p.X >= X && p.Y >= Y && p.X < X + Width && p.Y < Y + Height;
    }
    bool Overlaps(const Rect& r) const {
        return X < r.Right() && r.X < Right() && Y < r.Bottom() && r.Y < Bottom();
    }
    Rect Intersect(const Rect& r) const;
    Rect Unite(const Rect& r) const;
};

/// Red, green, blue and alpha from 0 to 1, not premultiplied.
struct Color {
    float R = 0, G = 0, B = 0, A = 0;

    static constexpr Color White() { return {1, 1, 1, 1}; }
    static constexpr Color Black() { return {0, 0, 0, 1}; }
    static constexpr Color Clear() { return {}; }

    friend bool operator==(const Color&, const Color&) = default;
    friend Color operator*(Color a, Color b) {
        return {a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A};
    }
};

/// A transform of the plane: x' = A x + C y + X, y' = B x + D y + Y.
struct Affine {
    float A = 1, B = 0, C = 0, D = 1, X = 0, Y = 0;

    static Affine Move(Vec2 by) { return {1, 0, 0, 1, by.X, by.Y}; }

    friend bool operator==(const Affine&, const Affine&) = default;
    /// Applies `b` first, then `a`.
    friend Affine operator*(const Affine& a, const Affine& b);
    Vec2 Apply(Vec2 p) const { return {A * p.X + C * p.Y + X, B * p.X + D * p.Y + Y}; }
    /// The smallest upright rectangle around the transformed one.
    Rect Apply(const Rect& r) const;
    /// A transform that flattens the plane has none; every point then comes back as NaN.
    Affine Inverse() const;
};

}  // namespace toolkit
