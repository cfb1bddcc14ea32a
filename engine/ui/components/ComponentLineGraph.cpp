/*
 * Parses a text property into numbers and draws them as a strip of quads. ReadValues fills the
 * values from the text, WriteValues puts them back in a uniform format and marks the triangles
 * dirty, and BuildTriangles turns them into geometry. Changes to range, colour, thickness or size
 * leave the values alone and just rebuild the triangles.
 */
#include "engine/ui/components/ComponentLineGraph.h"

#include <algorithm>
#include <string>

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentLineGraph, ComponentTriangleList> registration("ComponentLineGraph");

// From the corner between two lines to the edge of both, for lines with a width of 2
Vector2 GetMitre(Vector2 before, Vector2 after)
{
    constexpr float Straight = 1e-5f;

    const Vector2 from = before.Normalised();
    const Vector2 to = after.Normalised();
    const Vector2 normal = {to.y, -to.x};
    const float turn = from.Cross(to);
    return std::abs(turn) < Straight ? normal : normal - to * ((1 - from.Dot(to)) / turn);
}
}

void ComponentLineGraph::OnLoaded()
{
    ComponentTriangleList::OnLoaded();
    ReadValues();
    WriteValues();
}

void ComponentLineGraph::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentTriangleList::OnPropertyChanged(property);
    if (!IsLoaded())
        return; // the number of points isn't known yet
    if (&property == &dataPointsCsv && !isWritingValues)
    {
        ReadValues();
        WriteValues();
    }
    else if (&property == &graphRangePoints)
    {
        // Cuts values off the end and never adds any; a larger number doesn't bring them back. A
        // negative number has to become 0 before the cast, or it would turn into a huge size.
        values.resize(std::min(values.size(), size_t(std::max(*graphRangePoints, 0))));
        WriteValues();
    }
    else if (&property == &graphRangeBottom || &property == &graphRangeTop || &property == &graphColour ||
             &property == &graphThickness || &property == &width || &property == &height || &property == &origin ||
             &property == &originFromCenter)
        MarkTrianglesDirty();
}

void ComponentLineGraph::ReadValues()
{
    constexpr std::string_view Separators = "\t\n\r ,;";

    values.clear();
    const std::string_view text = dataPointsCsv->View();
    size_t start = text.find_first_not_of(Separators);
    // Adjoining separators count as one, so "1,,2" yields two values. Text beyond graphRangePoints
    // values is ignored, and WriteValues then drops it from the property too.
    while (start != text.npos && int(values.size()) < graphRangePoints)
    {
        const size_t end = text.find_first_of(Separators, start);
        values.push_back(AsciiString(text.substr(start, end - start)).ToFloat());
        start = text.find_first_not_of(Separators, end);
    }
}

// Updates the property from the values that are drawn.
void ComponentLineGraph::WriteValues()
{
    std::string text;
    for (const float value : values)
        text += (text.empty() ? "" : ", ") + std::to_string(value);
    // Assigning the property reports a change. The flag keeps OnPropertyChanged from parsing the
    // text again, which would start an endless exchange and round the values to the six decimals
    // of to_string.
    isWritingValues = true;
    dataPointsCsv = AsciiString(text);
    isWritingValues = false;
    MarkTrianglesDirty();
}

void ComponentLineGraph::BuildTriangles(std::vector<Vertex>& triangles)
{
    const Rectangle rect = GetLocalRect();
    const float range = graphRangeBottom - graphRangeTop;
    // Having two values also means that graphRangePoints is at least 2, since the values are
    // limited to it, so the division for the step is sound.
    if (values.size() < 2 || rect.IsEmpty() || range == 0)
        return;

    const float step = rect.Width() / float(graphRangePoints - 1);
    const auto getPoint = [&](size_t i) // after the last value, the line stays level
    {
        const float value = values[std::min(i, values.size() - 1)];
        // Counts back from the right edge: with a step of 10 and three values, the first is 20 to
        // the left of it. Vertically, a range of 0 at the bottom and 1 at the top puts the value 1
        // at rect.top and 0 a full height below.
        return Vector2{rect.right + step * (float(i) - float(values.size() - 1)),
                       rect.top + rect.Height() * (value - graphRangeTop) / range};
    };
    const auto makeVertex = [colour = graphColour->ToFloats()](Vector2 point) {
        return Vertex{.position = {point.x, point.y, 0}, .texCoords = {}, .colour = colour};
    };

    Vector2 from = getPoint(0);
    Vector2 fromEdge; // zero, because the line starts as a point
    for (size_t i = 1; i < values.size(); ++i)
    {
        const Vector2 to = getPoint(i);
        const Vector2 toEdge = GetMitre(to - from, getPoint(i + 1) - to) * (graphThickness / 2);
        AddQuad(triangles, makeVertex(from - fromEdge), makeVertex(from + fromEdge), makeVertex(to + toEdge),
                makeVertex(to - toEdge));
        from = to;
        fromEdge = toEdge;
    }
}
}
