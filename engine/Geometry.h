/*
 * Small value types for points, colours, boxes and plane transforms, on which the rest of the
 * engine does its arithmetic. Operators return new values and keep no shared state, so calls need
 * no order; only the compound assignments change their left side. Affine joins the others:
 * GameObject sends points through World().Point to reach the world, and through the inverse to
 * come back. Lengths near zero, flat matrices and boxes that don't meet get a defined result
 * instead of a division by zero or a negative size.
 */
#pragma once
#include <algorithm>
#include <cmath>
#include <cstdint>

// Small values of space and colour. In the world and on screens x grows to the right and y upwards;
// only the painter turns y over.

struct Vec2 {
    float x = 0, y = 0;

    friend Vec2 operator+(Vec2 a, Vec2 b) { return { a.x + b.x, a.y + b.y }; }
    friend Vec2 operator-(Vec2 a, Vec2 b) { return { a.x - b.x, a.y - b.y }; }
    friend Vec2 operator*(Vec2 a, Vec2 b) { return { a.x * b.x, a.y * b.y }; }
    friend Vec2 operator*(Vec2 a, float s) { return { a.x * s, a.y * s }; }
    friend Vec2 operator/(Vec2 a, float s) { return { a.x / s, a.y / s }; }
    Vec2 operator-() const { return { -x, -y }; }
    Vec2& operator+=(Vec2 b) { return *this = *this + b; }
    Vec2& operator-=(Vec2 b) { return *this = *this - b; }
    friend bool operator==(Vec2, Vec2) = default;

    float SqrLength() const { return x * x + y * y; }
    float Length() const { return std::sqrt(SqrLength()); }
    // Of length 1, or zero for a vector too short to have a direction.
    Vec2 Normalized() const
    {
        const float length = Length();
        return length > 0.00001f ? *this / length : Vec2{};
    }
};

struct Vec3 {
    float x = 0, y = 0, z = 0;

    Vec3() = default;
    constexpr Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    // Implicit, so a Vec2 can be passed where a Vec3 is expected, and z then becomes 0:
    // SetPosition with a Vec2 loses the depth the object had. The way back has to be asked for
    // with XY().
    Vec3(Vec2 v, float z = 0) : x(v.x), y(v.y), z(z) {}
    Vec2 XY() const { return { x, y }; }

    friend Vec3 operator+(Vec3 a, Vec3 b) { return { a.x + b.x, a.y + b.y, a.z + b.z }; }
    friend Vec3 operator-(Vec3 a, Vec3 b) { return { a.x - b.x, a.y - b.y, a.z - b.z }; }
    friend Vec3 operator*(Vec3 a, float s) { return { a.x * s, a.y * s, a.z * s }; }
    friend Vec3 operator/(Vec3 a, float s) { return { a.x / s, a.y / s, a.z / s }; }
    Vec3& operator+=(Vec3 b) { return *this = *this + b; }
    friend bool operator==(Vec3, Vec3) = default;

    float SqrLength() const { return x * x + y * y + z * z; }
    float Length() const { return std::sqrt(SqrLength()); }
    Vec3 Normalized() const
    {
        const float length = Length();
        return length > 0.00001f ? *this / length : Vec3{};
    }
};

// Toward a target by at most a distance, never past it.
inline Vec3 MoveTowards(Vec3 from, Vec3 to, float distance)
{
    const Vec3 way = to - from;
    const float length = way.Length();
    // The target itself is returned on arrival, so callers may test for it with ==. From (0,0,0)
    // to (10,0,0) by 4 the factor is 0.4 and the result (4,0,0); by 10 or more it is the target. A
    // negative distance moves away.
    return length <= distance || length < 0.00001f ? to : from + way * (distance / length);
}

template<class T>
T Lerp(T from, T to, float share)
{
    // The share is not limited to 0..1: from 10 to 20, 0.25 gives 12.5 and 1.5 gives 25.
    return from + (to - from) * share;
}

struct Color32 {
    std::uint8_t r = 255, g = 255, b = 255, a = 255;
    friend bool operator==(Color32, Color32) = default;
};

// Each part from 0 to 1.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    Color() = default;
    constexpr Color(float r, float g, float b, float a = 1) : r(r), g(g), b(b), a(a) {}
    Color(Color32 c) : r(c.r / 255.0f), g(c.g / 255.0f), b(c.b / 255.0f), a(c.a / 255.0f) {}
    operator Color32() const { return { Byte(r), Byte(g), Byte(b), Byte(a) }; }
    Color WithAlpha(float alpha) const { return { r, g, b, alpha }; }

    friend Color operator*(Color x, Color y) { return { x.r * y.r, x.g * y.g, x.b * y.b, x.a * y.a }; }
    // Scales alpha along with the colour; WithAlpha changes alpha alone.
    friend Color operator*(Color x, float s) { return { x.r * s, x.g * s, x.b * s, x.a * s }; }
    friend Color operator+(Color x, Color y) { return { x.r + y.r, x.g + y.g, x.b + y.b, x.a + y.a }; }
    friend Color operator-(Color x, Color y) { return { x.r - y.r, x.g - y.g, x.b - y.b, x.a - y.a }; }
    friend bool operator==(Color, Color) = default;

private:
    // Clamped first, because converting a float outside the byte's range is undefined. The added
    // half rounds to nearest: 0.5 becomes 128, and 1 becomes 255.5, cut to 255.
    static std::uint8_t Byte(float part) { return static_cast<std::uint8_t>(std::clamp(part, 0.0f, 1.0f) * 255.0f + 0.5f); }
};

// An upright rectangle by its lower left corner and its size.
struct Box {
    // Width and height must not be negative: the circle test below hands the edges to std::clamp,
    // which requires low <= high.
    float x = 0, y = 0, width = 0, height = 0;

    static Box Around(Vec2 middle, Vec2 size) { return { middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y }; }
    Vec2 Min() const { return { x, y }; }
    Vec2 Max() const { return { x + width, y + height }; }
    Vec2 Size() const { return { width, height }; }
    Vec2 Middle() const { return { x + width / 2, y + height / 2 }; }
    // All four edges belong to the box, so a point on the border of two neighbours is in both.
    bool Contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x <= x + width && p.y <= y + height; }
    // Touching counts.
    bool Overlaps(const Box& o) const { return x <= o.x + o.width && o.x <= x + width && y <= o.y + o.height && o.y <= y + height; }
    bool Overlaps(Vec2 middle, float radius) const // a circle
    {
        // Clamping the centre gives the box's nearest point, the centre itself when it lies
        // inside. For a box from (0,0) to (10,10) and a circle at (13,14) of radius 5 that is
        // (10,10); 9 + 16 <= 25, so they touch.
        return (middle - Vec2{ std::clamp(middle.x, x, x + width), std::clamp(middle.y, y, y + height) }).SqrLength() <= radius * radius;
    }
    Box Common(const Box& o) const
    {
        // Boxes apart give size 0, not a negative one: spans 0..10 and 20..25 give left 20 and
        // width max(0, 10 - 20) = 0.
        const float left = std::max(x, o.x), low = std::max(y, o.y);
        return { left, low, std::max(0.0f, std::min(x + width, o.x + o.width) - left), std::max(0.0f, std::min(y + height, o.y + o.height) - low) };
    }
    friend bool operator==(const Box&, const Box&) = default;
};

// Position, rotation, scale and mirroring of the plane in one. a * b applies b first.
struct Affine {
    // (xx, xy) is where the unit step along x lands, (yx, yy) the one along y. A quarter turn to
    // the left is 0, 1, -1, 0 and takes (1,0) to (0,1).
    float xx = 1, xy = 0, yx = 0, yy = 1, x = 0, y = 0; // (x axis), (y axis), origin

    static Affine Move(Vec2 by) { return { 1, 0, 0, 1, by.x, by.y }; }
    static Affine Scale(Vec2 by) { return { by.x, 0, 0, by.y, 0, 0 }; }
    Vec2 Point(Vec2 p) const { return { xx * p.x + yx * p.y + x, xy * p.x + yy * p.y + y }; }
    // Leaves out the origin, as directions and sizes must not be moved.
    Vec2 Vector(Vec2 v) const { return { xx * v.x + yx * v.y, xy * v.x + yy * v.y }; }
    // The factor by which areas grow; negative when the space is mirrored.
    float Determinant() const { return xx * yy - xy * yx; }
    // A flattened space has none and gives itself moved to zero.
    Affine Inverse() const
    {
        const float d = Determinant();
        // The default matrix is the identity, so points then pass through unchanged. The test is
        // exact; a nearly flat matrix is still inverted.
        if (d == 0)
            return {};
        const Affine i{ yy / d, -xy / d, -yx / d, xx / d, 0, 0 };
        // The move has to be undone in the unscaled space. Scale 2 and origin 10 give 0.5 and -5:
        // 14 goes to 7 - 5 = 2, and 2 * 2 + 10 is 14 again.
        const Vec2 origin = i.Vector({ -x, -y });
        return { i.xx, i.xy, i.yx, i.yy, origin.x, origin.y };
    }
    friend Affine operator*(const Affine& a, const Affine& b)
    {
        // The axes of b are directions and go through Vector, its origin is a place and goes
        // through Point. Move(5,0) * Scale(2,2) takes (1,1) to (7,2); the other order gives
        // (12,2).
        const Vec2 right = a.Vector({ b.xx, b.xy }), up = a.Vector({ b.yx, b.yy }), origin = a.Point({ b.x, b.y });
        return { right.x, right.y, up.x, up.y, origin.x, origin.y };
    }
};
