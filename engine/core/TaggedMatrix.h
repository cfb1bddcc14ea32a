#pragma once

#include "engine/core/Matrix44.h"
#include "engine/core/Rectangle.h"
#include "engine/core/Vertex.h"

#include <span>

namespace Tavrel
{
// A transform that knows its kind, so that multiplying simple ones is cheap.
class TaggedMatrix
{
public:
    enum class Kind
    {
        Identity,
        Translation,
        Rotation,
        Scale,
        ScaleOnly,
        General
    };

    TaggedMatrix() = default; // the identity
    explicit TaggedMatrix(const Matrix44& matrix) : matrix(matrix), kind(Kind::General) {}
    static TaggedMatrix Compose(Vector3 translation, Vector3 scale, float degrees); // scales, rotates, then translates

    TaggedMatrix operator*(const TaggedMatrix& after) const;
    const Matrix44& GetMatrix() const { return matrix; }
    Kind GetKind() const { return kind; }

    void SetTranslation(Vector3 translation);
    void SetScale(Vector3 scale);
    Vector3 GetTranslation() const { return {matrix.m[12], matrix.m[13], matrix.m[14]}; }
    Vector3 GetScale() const;
    float GetRotationZ() const;               // in degrees
    bool Invert(TaggedMatrix& inverse) const; // false if it has no inverse

    Vector3 TransformPoint(Vector3 point) const;
    Vector2 TransformPoint(Vector2 point) const { return TransformPoint(Vector3{point.x, point.y, 0}).XY(); }
    Vector3 TransformDirection(Vector3 direction) const;
    Rectangle TransformRect(const Rectangle& rectangle) const; // the bounds of the transformed corners
    void TransformVertices(std::span<Vertex> vertices) const;  // transforms their positions

private:
    Vector3 GetAxis(int row) const { return {matrix.m[4 * row], matrix.m[4 * row + 1], matrix.m[4 * row + 2]}; }
    void SetAxis(int row, Vector3 axis);

    Matrix44 matrix;
    Kind kind = Kind::Identity;
};
}
