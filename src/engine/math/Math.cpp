/*
 * Implements the larger functions of the math types, along with damping, noise and random numbers.
 * Matrices are stored column by column and multiply column vectors, so the right factor of a
 * product acts first; quaternions follow the same order. Angles are passed in degrees and
 * converted to radians inside. Degenerate input, such as a vector without length, mostly gets a
 * neutral result instead of a division by zero. State exists in two places: the velocity that
 * callers of `SmoothDamp` keep between calls, and the generator that the functions of `Random`
 * share.
 */
#include "engine/math/Math.h"

#include <limits>
#include <random>

namespace engine {

// Without an overlap the size becomes 0 instead of negative: the spans 0 to 2 and 5 to 6 give left
// 5 and width max(0, 2 - 5) = 0.
Rect Rect::Intersect(const Rect& r) const {
    const float left = std::max(x, r.x), top = std::max(y, r.y);
    return {left, top, std::max(0.f, std::min(Right(), r.Right()) - left),
            std::max(0.f, std::min(Bottom(), r.Bottom()) - top)};
}

Rect Rect::Unite(const Rect& r) const {
    // An empty rectangle is skipped, as its position would otherwise stretch the result.
    if (IsEmpty()) return r;
    if (r.IsEmpty()) return *this;
    const float left = std::min(x, r.x), top = std::min(y, r.y);
    return {left, top, std::max(Right(), r.Right()) - left, std::max(Bottom(), r.Bottom()) - top};
}

Vector2 Vector2::Normalized() const {
    const float length = Length();
    return length > 1e-5f ? *this / length : Vector2{};
}

// Very short vectors become exactly zero. `LookRotation` relies on this to recognize directions
// that it can't use.
Vector3 Vector3::Normalized() const {
    const float length = Length();
    return length > 1e-5f ? *this / length : Vector3{};
}

float Angle(Vector3 from, Vector3 to) {
    const float lengths = std::sqrt(from.SqrLength() * to.SqrLength());
    if (lengths < 1e-15f) return 0;
    // Rounding can push the cosine slightly beyond 1, where `acos` would return NaN.
    return std::acos(std::clamp(Dot(from, to) / lengths, -1.f, 1.f)) * RadToDeg;
}

// Turns about z first, then x, then y. `EulerAngles` must take rotations apart in the same order.
Quaternion Quaternion::Euler(float x, float y, float z) {
    return AngleAxis(y, Vector3::Up) * AngleAxis(x, Vector3::Right) *
           AngleAxis(z, Vector3::Forward);
}

// The quaternion holds the sine and cosine of half the angle: 90 degrees about (0, 1, 0) give (0,
// 0.707, 0, 0.707). A zero axis gives the default quaternion.
Quaternion Quaternion::AngleAxis(float degrees, Vector3 axis) {
    const float half = degrees * DegToRad / 2;
    const Vector3 v = axis.Normalized() * std::sin(half);
    return v == Vector3::Zero && axis == Vector3::Zero ? Quaternion{}
                                                       : Quaternion{v.x, v.y, v.z, std::cos(half)};
}

Quaternion Quaternion::LookRotation(Vector3 forward, Vector3 up) {
    const Vector3 z = forward.Normalized();
    if (z == Vector3::Zero) return {};
    Vector3 x = Cross(up, z).Normalized();
    // `up` is parallel to the direction and can't determine the roll, so take the shortest turn.
    if (x == Vector3::Zero) return FromToRotation(Vector3::Forward, z);
    const Vector3 y = Cross(z, x);

    // Convert the rotation matrix with the columns x, y and z to a quaternion. Dividing by its
    // largest component keeps the result precise.
    const float trace = x.x + y.y + z.z;
    Quaternion q;
    // In each branch s is four times the component that becomes s / 4. Here the trace equals 4w² -
    // 1, so s = 4w; without any rotation the trace is 3, s is 4 and w is 1. The other branches do
    // the same for x, y or z, whichever has the largest diagonal element.
    if (trace > 0) {
        const float s = std::sqrt(trace + 1) * 2;
        q = {(y.z - z.y) / s, (z.x - x.z) / s, (x.y - y.x) / s, s / 4};
    } else if (x.x > y.y && x.x > z.z) {
        const float s = std::sqrt(1 + x.x - y.y - z.z) * 2;
        q = {s / 4, (y.x + x.y) / s, (z.x + x.z) / s, (y.z - z.y) / s};
    } else if (y.y > z.z) {
        const float s = std::sqrt(1 + y.y - x.x - z.z) * 2;
        q = {(y.x + x.y) / s, s / 4, (z.y + y.z) / s, (z.x - x.z) / s};
    } else {
        const float s = std::sqrt(1 + z.z - x.x - y.y) * 2;
        q = {(z.x + x.z) / s, (z.y + y.z) / s, s / 4, (x.y - y.x) / s};
    }
    return q.Normalized();
}

// The cross product has the length sin(angle) = 2 sin(half) cos(half), and 1 + dot is 2
// cos²(half). Normalizing removes the common factor 2 cos(half), which leaves the quaternion of
// the half angle without trigonometry.
Quaternion Quaternion::FromToRotation(Vector3 from, Vector3 to) {
    const Vector3 a = from.Normalized();
    const Vector3 b = to.Normalized();
    const float dot = Dot(a, b);
    // For opposite directions that factor vanishes. Any axis perpendicular to `a` will do; if `a`
    // lies along `Right`, the first cross product is zero too and `Up` takes over.
    if (dot < -0.999999f) {
        Vector3 axis = Cross(Vector3::Right, a);
        if (axis.SqrLength() < 1e-6f) axis = Cross(Vector3::Up, a);
        return AngleAxis(180, axis);
    }
    const Vector3 axis = Cross(a, b);
    return Quaternion{axis.x, axis.y, axis.z, 1 + dot}.Normalized();
}

Quaternion Quaternion::Normalized() const {
    const float length = std::sqrt(x * x + y * y + z * z + w * w);
    return length > 1e-5f ? Quaternion{x / length, y / length, z / length, w / length}
                          : Quaternion{};
}

Vector3 Quaternion::EulerAngles() const {
    // These are elements of the matrix Ry * Rx * Rz.
    const float sinX = std::clamp(2 * (w * x - y * z), -1.f, 1.f);
    float ax, ay, az;
    // Here y and z turn about the same axis, so assign the whole angle to y.
    if (std::abs(sinX) > 0.999999f) {
        ax = std::copysign(90.f, sinX);
        // With x at ±90 degrees and z at 0, y and w are the sine and cosine of half the y angle,
        // both multiplied by cos(45°), which cancels out.
        ay = 2 * std::atan2(y, w) * RadToDeg;
        az = 0;
    } else {
        ax = std::asin(sinX) * RadToDeg;
        ay = std::atan2(2 * (x * z + w * y), 1 - 2 * (x * x + y * y)) * RadToDeg;
        az = std::atan2(2 * (x * y + w * z), 1 - 2 * (x * x + z * z)) * RadToDeg;
    }
    // Maps angles to 0 up to, but not including, 360: -90 becomes 270. A tiny negative angle can
    // be rounded to 360 itself, hence the second check.
    const auto positive = [](float angle) {
        const float wrapped = Repeat(angle, 360);
        return wrapped >= 360 ? 0 : wrapped;
    };
    return {positive(ax), positive(ay), positive(az)};
}

float Angle(Quaternion a, Quaternion b) {
    const float dot = std::abs(a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w);
    return dot > 0.999999f ? 0 : std::acos(std::min(dot, 1.f)) * 2 * RadToDeg;
}

Quaternion Slerp(Quaternion a, Quaternion b, float t) {
    t = Clamp01(t);
    float dot = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
    // Negating `b` keeps its rotation but takes the shorter way.
    if (dot < 0) {
        b = {-b.x, -b.y, -b.z, -b.w};
        dot = -dot;
    }
    float wa = 1 - t, wb = t;
    // For nearly equal rotations sin(angle) approaches 0, so the linear weights stay in use;
    // normalizing corrects the length.
    if (dot < 0.9995f) {
        const float angle = std::acos(dot);
        wa = std::sin((1 - t) * angle) / std::sin(angle);
        wb = std::sin(t * angle) / std::sin(angle);
    }
    return Quaternion{a.x * wa + b.x * wb, a.y * wa + b.y * wb, a.z * wa + b.z * wb,
                      a.w * wa + b.w * wb}
        .Normalized();
}

// This and the following functions rely on a new matrix being the identity.
Matrix4x4 Matrix4x4::Translate(Vector3 by) {
    Matrix4x4 r;
    r(0, 3) = by.x;
    r(1, 3) = by.y;
    r(2, 3) = by.z;
    return r;
}

Matrix4x4 Matrix4x4::Scale(Vector3 by) {
    Matrix4x4 r;
    r(0, 0) = by.x;
    r(1, 1) = by.y;
    r(2, 2) = by.z;
    return r;
}

// The columns are the rotated and scaled axes, followed by the position. This equals translation *
// rotation * scale, so scaling acts first.
Matrix4x4 Matrix4x4::TRS(Vector3 position, Quaternion q, Vector3 scale) {
    const Vector3 x = q * Vector3{scale.x, 0, 0};
    const Vector3 y = q * Vector3{0, scale.y, 0};
    const Vector3 z = q * Vector3{0, 0, scale.z};
    return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, position.x, position.y,
             position.z, 1}};
}

// The camera looks along -z, and visible depths end up between -1 and 1. With near 1 and far 3,
// the third row is (0, 0, -2, -3): z = -1 gives -1 / 1 = -1, and z = -3 gives 3 / 3 = 1.
// `fieldOfView` is the vertical angle.
Matrix4x4 Matrix4x4::Perspective(float fieldOfView, float aspect, float near, float far) {
    const float f = 1 / std::tan(fieldOfView * DegToRad / 2);
    Matrix4x4 r;
    r(0, 0) = f / aspect;
    r(1, 1) = f;
    r(2, 2) = (far + near) / (near - far);
    r(2, 3) = 2 * far * near / (near - far);
    // Makes w the distance in front of the camera, by which x, y and z are divided later.
    r(3, 2) = -1;
    r(3, 3) = 0;
    return r;
}

// Uses the same depth range as `Perspective`, but w stays 1, so size doesn't depend on distance.
Matrix4x4 Matrix4x4::Ortho(float left, float right, float bottom, float top, float near,
                           float far) {
    Matrix4x4 r;
    r(0, 0) = 2 / (right - left);
    r(1, 1) = 2 / (top - bottom);
    r(2, 2) = 2 / (near - far);
    r(0, 3) = -(right + left) / (right - left);
    r(1, 3) = -(top + bottom) / (top - bottom);
    r(2, 3) = (far + near) / (near - far);
    return r;
}

Matrix4x4 Matrix4x4::operator*(const Matrix4x4& b) const {
    Matrix4x4 r;
    for (int column = 0; column < 4; ++column) {
        for (int row = 0; row < 4; ++row) {
            float sum = 0;
            for (int k = 0; k < 4; ++k) sum += (*this)(row, k) * b(k, column);
            r(row, column) = sum;
        }
    }
    return r;
}

Vector4 Matrix4x4::operator*(Vector4 v) const {
    const auto row = [&](int r) {
        return (*this)(r, 0) * v.x + (*this)(r, 1) * v.y + (*this)(r, 2) * v.z +
               (*this)(r, 3) * v.w;
    };
    return {row(0), row(1), row(2), row(3)};
}

// Divides by w, as projections need. `MultiplyPoint3x4` leaves that out and is only equivalent if
// the last row is (0, 0, 0, 1).
Vector3 Matrix4x4::MultiplyPoint(Vector3 p) const {
    const Vector4 v = *this * Vector4{p.x, p.y, p.z, 1};
    return Vector3{v.x, v.y, v.z} / v.w;
}

Vector3 Matrix4x4::MultiplyPoint3x4(Vector3 p) const {
    const Vector4 v = *this * Vector4{p.x, p.y, p.z, 1};
    return {v.x, v.y, v.z};
}

// With w = 0 the translation has no effect, as is right for directions.
Vector3 Matrix4x4::MultiplyVector(Vector3 d) const {
    const Vector4 v = *this * Vector4{d.x, d.y, d.z, 0};
    return {v.x, v.y, v.z};
}

Matrix4x4 Matrix4x4::Transposed() const {
    Matrix4x4 r;
    for (int row = 0; row < 4; ++row) {
        for (int column = 0; column < 4; ++column) r(row, column) = (*this)(column, row);
    }
    return r;
}

// The sign is that of the determinant of the upper 3x3 part. A scale of (-1, 1, 1) mirrors,
// whereas two negative factors cancel out.
bool Matrix4x4::IsMirroring() const {
    const Vector3 x{m[0], m[1], m[2]}, y{m[4], m[5], m[6]}, z{m[8], m[9], m[10]};
    return Dot(Cross(x, y), z) < 0;
}

Matrix4x4 Matrix4x4::Inverse() const {
    // Uses the 2x2 determinants of the upper and the lower two rows.
    const auto& a = *this;
    const auto minor = [&](int r, int i, int j) {
        return a(r, i) * a(r + 1, j) - a(r, j) * a(r + 1, i);
    };
    const float s0 = minor(0, 0, 1), s1 = minor(0, 0, 2), s2 = minor(0, 0, 3);
    const float s3 = minor(0, 1, 2), s4 = minor(0, 1, 3), s5 = minor(0, 2, 3);
    const float c0 = minor(2, 0, 1), c1 = minor(2, 0, 2), c2 = minor(2, 0, 3);
    const float c3 = minor(2, 1, 2), c4 = minor(2, 1, 3), c5 = minor(2, 2, 3);
    // Each determinant of two upper rows is multiplied by the one of the lower rows with the other
    // two columns.
    const float det = s0 * c5 - s1 * c4 + s2 * c3 + s3 * c2 - s4 * c1 + s5 * c0;
    Matrix4x4 r;
    // A matrix that can't be inverted yields all zeros, which callers can check for, rather than
    // infinities.
    if (det == 0) {
        r.m.fill(0);
        return r;
    }
    const float k = 1 / det;
    // These are the cofactors, already transposed, divided by the determinant. For a uniform scale
    // of 2, a(1, 1) is 2, c5 is 2 and the determinant 8, so the first element is 4 / 8 = 0.5.
    r(0, 0) = (a(1, 1) * c5 - a(1, 2) * c4 + a(1, 3) * c3) * k;
    r(0, 1) = (-a(0, 1) * c5 + a(0, 2) * c4 - a(0, 3) * c3) * k;
    r(0, 2) = (a(3, 1) * s5 - a(3, 2) * s4 + a(3, 3) * s3) * k;
    r(0, 3) = (-a(2, 1) * s5 + a(2, 2) * s4 - a(2, 3) * s3) * k;
    r(1, 0) = (-a(1, 0) * c5 + a(1, 2) * c2 - a(1, 3) * c1) * k;
    r(1, 1) = (a(0, 0) * c5 - a(0, 2) * c2 + a(0, 3) * c1) * k;
    r(1, 2) = (-a(3, 0) * s5 + a(3, 2) * s2 - a(3, 3) * s1) * k;
    r(1, 3) = (a(2, 0) * s5 - a(2, 2) * s2 + a(2, 3) * s1) * k;
    r(2, 0) = (a(1, 0) * c4 - a(1, 1) * c2 + a(1, 3) * c0) * k;
    r(2, 1) = (-a(0, 0) * c4 + a(0, 1) * c2 - a(0, 3) * c0) * k;
    r(2, 2) = (a(3, 0) * s4 - a(3, 1) * s2 + a(3, 3) * s0) * k;
    r(2, 3) = (-a(2, 0) * s4 + a(2, 1) * s2 - a(2, 3) * s0) * k;
    r(3, 0) = (-a(1, 0) * c3 + a(1, 1) * c1 - a(1, 2) * c0) * k;
    r(3, 1) = (a(0, 0) * c3 - a(0, 1) * c1 + a(0, 2) * c0) * k;
    r(3, 2) = (-a(3, 0) * s3 + a(3, 1) * s1 - a(3, 2) * s0) * k;
    r(3, 3) = (a(2, 0) * s3 - a(2, 1) * s1 + a(2, 2) * s0) * k;
    return r;
}

// Unlike `Rect::Unite`, this doesn't skip boxes without size: a single point also extends the
// result.
void Bounds::Encapsulate(const Bounds& other) {
    const Vector3 min = Min(), max = Max(), otherMin = other.Min(), otherMax = other.Max();
    *this = FromMinMax(
        {std::min(min.x, otherMin.x), std::min(min.y, otherMin.y), std::min(min.z, otherMin.z)},
        {std::max(max.x, otherMax.x), std::max(max.y, otherMax.y), std::max(max.z, otherMax.z)});
}

// Boxes that only touch count as intersecting.
bool Bounds::Intersects(const Bounds& other) const {
    return std::abs(center.x - other.center.x) <= extents.x + other.extents.x &&
           std::abs(center.y - other.center.y) <= extents.y + other.extents.y &&
           std::abs(center.z - other.center.z) <= extents.z + other.extents.z;
}

// Gives the axis-aligned box around the transformed one, which may be larger than the content
// needs. Absolute values add up the farthest reach of the three axes: extents of 1, turned by 45
// degrees about y, reach 0.707 + 0.707 = 1.414 along x. The matrix must not be a projection.
Bounds Bounds::Transformed(const Matrix4x4& m) const {
    const auto reach = [&](int row) {
        return std::abs(m(row, 0)) * extents.x + std::abs(m(row, 1)) * extents.y +
               std::abs(m(row, 2)) * extents.z;
    };
    return {m.MultiplyPoint3x4(center), {reach(0), reach(1), reach(2)}};
}

float MoveTowards(float current, float target, float maxDelta) {
    const float way = target - current;
    // Returning the target itself makes repeated calls end there exactly, without swinging around
    // it.
    return std::abs(way) <= maxDelta ? target : current + std::copysign(maxDelta, way);
}

Vector3 MoveTowards(Vector3 current, Vector3 target, float maxDelta) {
    const Vector3 way = target - current;
    const float length = way.Length();
    return length <= maxDelta || length == 0 ? target : current + way * (maxDelta / length);
}

namespace {

// These overloads let `Damp` treat numbers and vectors alike.
float LengthOf(float v) { return std::abs(v); }
float LengthOf(Vector2 v) { return v.Length(); }
float LengthOf(Vector3 v) { return v.Length(); }
float Product(float a, float b) { return a * b; }
float Product(Vector2 a, Vector2 b) { return Dot(a, b); }
float Product(Vector3 a, Vector3 b) { return Dot(a, b); }

// Follows a critically damped spring, which approaches the target without oscillating. `velocity`
// carries the motion from one call to the next, so callers must keep it and pass it in again.
template <class T>
T Damp(T current, T target, T& velocity, float smoothTime, float maxSpeed, float deltaTime) {
    if (deltaTime <= 0) return current;
    smoothTime = std::max(0.0001f, smoothTime);
    const float omega = 2 / smoothTime;
    const float x = omega * deltaTime;
    // Approximates exp(-x): for x = 1 this is 1 / 2.715 = 0.368.
    const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    T change = current - target;
    const float limit = maxSpeed * smoothTime;
    // Shortening the distance limits the speed. `aim` is then a nearer target in the same
    // direction.
    if (const float length = LengthOf(change); length > limit) change = change * (limit / length);
    const T aim = current - change;
    const T step = (velocity + change * omega) * deltaTime;
    velocity = (velocity - step * omega) * decay;
    T result = aim + (change + step) * decay;
    // The product is positive if the result lies beyond the real target, seen from the start.
    // Clearing the velocity as well keeps the next call from moving on.
    if (Product(target - current, result - target) > 0) {  // it has overshot
        result = target;
        velocity = T{};
    }
    return result;
}

}  // namespace

float SmoothDamp(float current, float target, float& velocity, float smoothTime, float maxSpeed,
                 float deltaTime) {
    return Damp(current, target, velocity, smoothTime, maxSpeed, deltaTime);
}
Vector2 SmoothDamp(Vector2 current, Vector2 target, Vector2& velocity, float smoothTime,
                   float maxSpeed, float deltaTime) {
    return Damp(current, target, velocity, smoothTime, maxSpeed, deltaTime);
}
Vector3 SmoothDamp(Vector3 current, Vector3 target, Vector3& velocity, float smoothTime,
                   float maxSpeed, float deltaTime) {
    return Damp(current, target, velocity, smoothTime, maxSpeed, deltaTime);
}

namespace {

// Shuffles the numbers 0 to 255. The fixed seed makes the noise the same in every run.
std::array<std::uint8_t, 256> Permutation() {
    std::array<std::uint8_t, 256> table;
    for (int i = 0; i < 256; ++i) table[i] = static_cast<std::uint8_t>(i);
    std::minstd_rand random(1);
    for (int i = 255; i > 0; --i) std::swap(table[i], table[random() % (i + 1)]);
    return table;
}

}  // namespace

float PerlinNoise(float x, float y) {
    static const std::array<std::uint8_t, 256> table = Permutation();
    // The noise is constant at the corners of its cells. Shifting it by half a cell makes it vary
    // along the axes.
    x += 0.5f;
    y += 0.5f;
    const float floorX = std::floor(x), floorY = std::floor(y);
    // The mask makes the pattern repeat every 256 units and also suits negative cells: -1 becomes
    // 255.
    const int cellX = static_cast<int>(floorX) & 255, cellY = static_cast<int>(floorY) & 255;
    x -= floorX;
    y -= floorY;
    // The gradient at one corner of the cell, multiplied by the offset from there.
    const auto corner = [&](int cx, int cy) {
        // The lowest two bits choose the signs, the third swaps the offsets. The gradients are
        // thus the four diagonals, each from two of the eight values.
        const int hash = table[(table[(cellX + cx) & 255] + cellY + cy) & 255] & 7;
        const float dx = x - static_cast<float>(cx), dy = y - static_cast<float>(cy);
        const float u = hash < 4 ? dx : dy, v = hash < 4 ? dy : dx;
        return ((hash & 1) ? -u : u) + ((hash & 2) ? -v : v);
    };
    // The slope of this curve is 0 at both ends, so neighboring cells join without visible edges.
    const auto fade = [](float t) { return t * t * t * (t * (t * 6 - 15) + 10); };
    const float u = fade(x), v = fade(y);
    const float sum = LerpUnclamped(LerpUnclamped(corner(0, 0), corner(1, 0), u),
                                    LerpUnclamped(corner(0, 1), corner(1, 1), u), v);
    // The sum lies between -1 and 1 and is moved to 0 to 1.
    return 0.5f + sum * 0.5f;
}

namespace Random {
namespace {
// The functions below share this generator, so each draw also changes what the others return next.
// It starts differently in each run, unless `InitState` sets a seed.
std::mt19937 engineState(std::random_device{}());
}

void InitState(std::uint32_t seed) { engineState.seed(seed); }

// Both 0 and 1 are possible results, so the `Range` for floats can return `max` too.
float Value() {
    return static_cast<float>(engineState() - engineState.min()) /
           static_cast<float>(engineState.max() - engineState.min());
}

float Range(float min, float max) { return min + (max - min) * Value(); }

// `max` itself is excluded: `Range(0, 3)` gives 0, 1 or 2. An empty range gives `min`, because the
// distribution needs its bounds in order.
int Range(int min, int max) {
    return max <= min ? min : std::uniform_int_distribution<int>(min, max - 1)(engineState);
}

// Draws points in a cube until one lies within the sphere, which keeps them evenly spread. About
// 52% do, so it takes two tries on average, and the number of values drawn varies.
Vector3 InsideUnitSphere() {
    for (;;) {
        const Vector3 p{Range(-1.f, 1.f), Range(-1.f, 1.f), Range(-1.f, 1.f)};
        if (p.SqrLength() <= 1) return p;
    }
}

}  // namespace Random
}  // namespace engine
