#pragma once

#include "engine/render/svg/VectorRenderer.h"

#include <vector>

namespace Tavrel
{
// Records a path, replays it into other sinks, and knows its bounds.
class PathCommandQueue final : public SvgPathSink
{
public:
    void MoveTo(Vector2 point) override;
    void LineTo(Vector2 point) override;
    void QuadTo(Vector2 control, Vector2 end) override;
    void CubicTo(Vector2 control1, Vector2 control2, Vector2 end) override;
    void ArcTo(Vector2 radii, bool isLarge, bool isSweeping, Vector2 end, float rotation) override;
    void ClosePath() override;
    void EndPath() override;

    void Replay(SvgPathSink& sink) const;
    const Rectangle& GetBounds() const { return bounds; }

private:
    enum class Command : uint8_t
    {
        Move,
        Line,
        Quad,
        Cubic,
        Arc,
        Close,
        End
    };

    void Record(Command command, std::initializer_list<float> numbers);
    Vector2 GetLastPoint() const;
    void Include(const Rectangle& box);

    std::vector<Command> commands;
    std::vector<float> values; // parameters of all commands, in order
    Rectangle bounds;          // all 0: nothing yet
};
}
