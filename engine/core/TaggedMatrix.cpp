/*
 * Builds, combines, inverts and applies 4 x 4 transforms, and keeps a kind beside each matrix that
 * allows short cuts. The first three rows are the axes and the fourth holds the translation; a * b
 * applies a first. TransformPoint, TransformRect, GetScale and GetRotationZ skip work on the word
 * of the kind, so a change to the matrix must update it as well. Comparisons such as kind <=
 * Translation depend on the order of the enum.
 */
#include "engine/core/TaggedMatrix.h"

#include "engine/core/MathHelpers.h"

#include <algorithm>
#include <utility>

namespace Tavrel
{
namespace
{
constexpr float Tolerance = 0.0001f;

using Kind = TaggedMatrix::Kind;
constexpr Kind I = Kind::Identity, T = Kind::Translation, R = Kind::Rotation, S = Kind::Scale, O = Kind::ScaleOnly,
               G = Kind::General;

// The kind of a product: the first factor's row, the second one's column
constexpr Kind Products[6][6] = {
    {I, T, R, S, O, G}, {T, T, G, G, G, G}, {R, G, R, G, G, G},
    {S, G, G, S, S, G}, {O, G, G, S, O, G}, {G, G, G, G, G, G},
};

bool IsScaled(Kind kind) { return kind == Kind::Scale || kind == Kind::General; }
}

TaggedMatrix TaggedMatrix::Compose(Vector3 translation, Vector3 scale, float degrees)
{
    // Differences within the tolerance are dropped, so a scale of 1.00001 doesn't cost the matrix
    // its simpler kind.
    const bool isScaled = !NearlyEqual(scale, Vector3::One, Tolerance);
    const bool isTurned = !NearlyZero(degrees, Tolerance);
    const bool isMoved = !NearlyEqual(translation, Vector3::Zero, Tolerance);

    TaggedMatrix result;
    if (isTurned)
        result.matrix = Matrix44::RotationZ(degrees * RadiansPerDegree);
    // The scale stands on the left, so it applies before the turn.
    if (isScaled)
        result.matrix = isTurned ? Matrix44::Scale(scale) * result.matrix : Matrix44::Scale(scale);
    result.kind = isScaled ? (isTurned ? G : S) : isTurned ? R : I;
    if (isMoved)
    {
        result.SetTranslation(translation);
        result.kind = isScaled || isTurned ? G : T;
    }
    return result;
}

TaggedMatrix TaggedMatrix::operator*(const TaggedMatrix& after) const
{
    if (kind == Kind::Identity)
        return after;
    if (after.kind == Kind::Identity)
        return *this;
    // Two translations just add up. Shifts of 5 and -5 cancel out, and SetTranslation then makes
    // the kind Identity.
    if (kind == Kind::Translation && after.kind == Kind::Translation)
    {
        TaggedMatrix moved = after;
        moved.SetTranslation(GetTranslation() + after.GetTranslation());
        return moved;
    }
    TaggedMatrix product(matrix * after.matrix);
    // The constructor has marked the product as general, and the table narrows that where it can:
    // two rotations stay a rotation, but a translation followed by a rotation is general.
    product.kind = Products[int(kind)][int(after.kind)];
    return product;
}

void TaggedMatrix::SetTranslation(Vector3 t)
{
    matrix.m[12] = t.x;
    matrix.m[13] = t.y;
    matrix.m[14] = t.z;
    matrix.m[15] = 1;
    kind = kind > Kind::Translation ? G : NearlyEqual(t, Vector3::Zero, Tolerance) ? I : T;
}

void TaggedMatrix::SetAxis(int row, Vector3 axis)
{
    matrix.m[4 * row] = axis.x;
    matrix.m[4 * row + 1] = axis.y;
    matrix.m[4 * row + 2] = axis.z;
}

void TaggedMatrix::SetScale(Vector3 scale)
{
    // A scale of 1 can be skipped only if there is no earlier scale that it has to replace.
    if (NearlyEqual(scale, Vector3::One, Tolerance) && !IsScaled(kind))
        return;
    // A scaled axis is first brought back to length 1, so the new scale replaces the old one: an
    // axis of length 3 set to 2 gets length 2, not 6.
    for (int row = 0; row < 3; ++row)
        SetAxis(row, (IsScaled(kind) ? GetAxis(row).Normalised() : GetAxis(row)) * scale[row]);
    kind = G;
}

Vector3 TaggedMatrix::GetScale() const
{
    // Lengths have no sign, so a scale of -2 comes back as 2.
    return IsScaled(kind) ? Vector3{GetAxis(0).Length(), GetAxis(1).Length(), GetAxis(2).Length()} : Vector3::One;
}

float TaggedMatrix::GetRotationZ() const
{
    if (kind != Kind::Rotation && kind != Kind::General)
        return 0;
    const Vector3 x = GetAxis(0).Normalised();
    if (NearlyEqual(x, Vector3::UnitX, 0.01f))
        return 0;
    // The arc cosine covers only 0 to 180 degrees, so the sign comes from y: an axis of (0, -1, 0)
    // gives -90. Clamping keeps a rounding error beyond 1 from giving NaN.
    const float degrees = std::acos(Clamp(x.x, -1, 1)) / RadiansPerDegree;
    return x.y < 0 ? -degrees : degrees;
}

bool TaggedMatrix::Invert(TaggedMatrix& inverse) const
{
    if (kind <= Kind::Translation)
    {
        // Read before inverse is reset, since inverse may be this very object.
        const Vector3 back = -GetTranslation();
        const Kind same = kind;
        inverse = TaggedMatrix();
        inverse.SetTranslation(back);
        // SetTranslation would choose Identity for a tiny shift; the inverse keeps the kind of the
        // original.
        inverse.kind = same;
        return true;
    }

    // Gauss-Jordan elimination with the largest pivot of each column
    Matrix44 work = matrix;
    // Starts as the identity and goes through the same row operations as work. Once work has
    // become the identity, this is the inverse.
    Matrix44 result;
    const auto swapRows = [](Matrix44& m, int a, int b)
    { std::swap_ranges(m.m + 4 * a, m.m + 4 * a + 4, m.m + 4 * b); };
    const auto addRow = [](Matrix44& m, int to, int from, float factor)
    {
        for (int i = 0; i < 4; ++i)
            m.m[4 * to + i] += factor * m.m[4 * from + i];
    };
    for (int column = 0; column < 4; ++column)
    {
        int pivot = column;
        for (int row = column + 1; row < 4; ++row)
            if (std::abs(work.m[4 * row + column]) > std::abs(work.m[4 * pivot + column]))
                pivot = row;
        const float value = work.m[4 * pivot + column];
        // If even the largest entry is 0, the matrix has no inverse, and the caller's object is
        // still unchanged.
        if (value == 0)
            return false;
        if (pivot != column)
        {
            swapRows(work, pivot, column);
            swapRows(result, pivot, column);
        }
        for (Matrix44* m : {&work, &result})
            for (int i = 0; i < 4; ++i)
                m->m[4 * column + i] /= value;
        // Clears the column above and below the pivot, which is 1 by now: a row with 3 there gets
        // -3 times the pivot's row.
        for (int row = 0; row < 4; ++row)
            if (const float factor = -work.m[4 * row + column]; row != column && factor != 0)
            {
                addRow(work, row, column, factor);
                addRow(result, row, column, factor);
            }
    }
    inverse = TaggedMatrix(result);
    return true;
}

Vector3 TaggedMatrix::TransformPoint(Vector3 p) const
{
    if (kind == Kind::Identity)
        return p;
    if (kind == Kind::Translation)
        return p + GetTranslation();
    const Vector4 q = matrix.Transform({p.x, p.y, p.z, 1});
    // A w of 0 would divide by zero, so the coordinates are then left as they are.
    return Vector3{q.x, q.y, q.z} / (q.w == 0 ? 1 : q.w);
}

Vector3 TaggedMatrix::TransformDirection(Vector3 v) const
{
    // With 0 as the fourth component, the translation row adds nothing.
    const Vector4 q = matrix.Transform({v.x, v.y, v.z, 0});
    return {q.x, q.y, q.z};
}

Rectangle TaggedMatrix::TransformRect(const Rectangle& r) const
{
    if (kind <= Kind::Translation)
        return r.Moved({matrix.m[12], matrix.m[13]});
    // A turn can make any corner the outermost one, so all four are needed: a 10 by 4 rectangle
    // turned by 90 degrees has bounds of 4 by 10.
    const Vector2 first = TransformPoint(Vector2{r.left, r.top});
    Rectangle bounds{first.x, first.y, first.x, first.y};
    for (const Vector2 corner : {Vector2{r.right, r.bottom}, {r.right, r.top}, {r.left, r.bottom}})
    {
        const Vector2 p = TransformPoint(corner);
        bounds = bounds.Union({p.x, p.y, p.x, p.y});
    }
    return bounds;
}

void TaggedMatrix::TransformVertices(std::span<Vertex> vertices) const
{
    if (kind != Kind::Identity)
        for (Vertex& vertex : vertices)
            vertex.position = TransformPoint(vertex.position);
}
}
