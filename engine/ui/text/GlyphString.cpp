/*
 * Places the glyphs of a piece of text once, so that they can be drawn repeatedly. The constructor
 * moves a pen along the text, makes a quad for each glyph with a picture, bends the line if asked
 * to, and then measures the bounds. Draw goes through the atlas pages, because a batch has one
 * texture, and lets a Painter turn the quads into vertices. Plain text goes to the list as quads;
 * gradients, curves and clipped text become triangles, which are split at gradient stops in the
 * text's own units, then moved to the screen and clipped.
 */
#include "engine/ui/text/GlyphString.h"

#include "engine/ui/text/FontSystem.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
namespace
{
// The corners of a glyph's picture, rotated around its baseline position; clockwise from the top left
std::array<Vector2, 4> CornersOf(Vector2 position, const Rectangle& picture, float angle)
{
    std::array<Vector2, 4> corners = {Vector2{picture.left, picture.top},
                                      {picture.right, picture.top},
                                      {picture.right, picture.bottom},
                                      {picture.left, picture.bottom}};
    const float sine = angle == 0 ? 0 : std::sin(angle);
    const float cosine = angle == 0 ? 1 : std::cos(angle);
    for (Vector2& corner : corners)
        corner = position + Vector2{corner.x * cosine - corner.y * sine, corner.x * sine + corner.y * cosine};
    return corners;
}
}

GlyphString::GlyphString(std::u32string_view text, size_t start, size_t end, const TextFonts& fonts, Settings settings)
    : atlas(FontSystem::GetInstance().GetAtlas()), gradient(std::move(settings.gradient))
{
    quads.reserve(end - start);
    float pen = 0;
    for (size_t i = start; i < end; ++i)
    {
        const Glyph* glyph = fonts.At(i).GetGlyph(text[i], settings.effect);
        // A glyph without a picture, such as a space, makes no quad but still moves the pen.
        if (!glyph->picture.IsEmpty())
        {
            Quad& quad = quads.emplace_back();
            quad.position = {pen + glyph->leftBearing, 0};
            quad.picture = glyph->picture;
            quad.texture = glyph->texture;
            quad.page = FindPage(glyph->page);
            if (settings.colours)
                if (const std::optional<Colour>& colour = settings.colours->At(i).colour)
                {
                    quad.colour = *colour;
                    quad.hasOwnColour = true;
                }
        }
        // With advances of 10 and 12, spacing 1 and kerning -2, the pen goes to 9 and then to 22.
        // The spacing after the last glyph is included, and there is no kerning towards text
        // beyond the end.
        pen += glyph->GetAdvance() + settings.spacing;
        if (i + 1 < end)
            pen += fonts.GetKerning(text, i);
    }
    advance = pen;
    isBent = settings.curveRadius != 0;
    // Needs the whole advance to find the middle, and has to come before the bounds, which follow
    // the bent quads.
    if (isBent)
        ApplyCurve(settings.curveRadius);
    UpdateBounds();
}

uint32_t GlyphString::FindPage(TextureAtlasPage* page)
{
    if (!pages.empty() && pages.back() == page)
        return uint32_t(pages.size() - 1);
    const auto found = std::find(pages.begin(), pages.end(), page);
    if (found == pages.end())
        pages.push_back(page);
    // Searched again because push_back may have moved the pages, which makes the earlier result
    // invalid.
    return uint32_t(std::find(pages.begin(), pages.end(), page) - pages.begin());
}

// Bends the text along a circle around the origin. Its middle is at the top, or with a negative radius at the bottom.
void GlyphString::ApplyCurve(float radius)
{
    for (Quad& quad : quads)
    {
        const float middle = quad.position.x + quad.picture.Centre().x;
        // The place depends on the pen, but the angle on the middle of the picture, so a wide
        // glyph is turned as its centre needs. With an advance of 100 and radius 100, a glyph at
        // 50 lands at (0, -100) and one at 100 at (47.9, -87.8); with radius -100 they land at (0,
        // 100) and (47.9, 87.8).
        const float place = (quad.position.x - advance / 2) / radius;
        quad.angle = (middle - advance / 2) / radius;
        quad.position = {radius * std::sin(place), -radius * std::cos(place)};
    }
}

void GlyphString::UpdateBounds()
{
    if (quads.empty())
    {
        // Text made of spaces has a width but no height.
        bounds = {0, 0, int(std::ceil(advance)), 0};
        return;
    }
    Rectangle exact{1e9f, 1e9f, -1e9f, -1e9f};
    for (const Quad& quad : quads)
        if (quad.angle == 0)
            exact = exact.Union(quad.picture.Moved(quad.position));
        else
            for (const Vector2 corner : CornersOf(quad.position, quad.picture, quad.angle))
                exact = exact.Union({corner.x, corner.y, corner.x, corner.y});
    bounds = {int(std::floor(exact.left)), int(std::floor(exact.top)), int(std::ceil(exact.right)),
              int(std::ceil(exact.bottom))};
    // Spaces at the end have no picture but belong to the width. With left at -1 and an advance of
    // 20.4, right is at least 19.
    bounds.right = std::max(bounds.right, int(advance + float(bounds.left) + 0.5f));
}

// Converts the quads of a string to screen triangles: coloured, transformed and clipped.
class GlyphString::Painter
{
public:
    Painter(const GlyphString& string, const TextPlacement& placement)
        : string(string), placement(placement), tint(placement.tint.ToFloats() * (1 / 255.0f)),
          origin(placement.transform.TransformPoint(placement.offset)),
          right(placement.transform.TransformDirection({1, 0, 0}).XY()),
          down(placement.transform.TransformDirection({0, 1, 0}).XY())
    {
        // Turned text isn't snapped; deviations below 0.0001 from the screen's axes still count as
        // straight.
        if (placement.snapsToPixels && std::abs(right.y) < 1e-4f && std::abs(down.x) < 1e-4f)
            origin = {std::round(origin.x), std::round(origin.y)};
    }

    // Most texts have one colour, aren't rotated and are fully visible.
    bool IsSimple() const
    {
        if (!string.gradient.empty() || string.isBent)
            return false;
        if (!placement.clip)
            return true;
        const Rectangle& area = placement.clip->GetBounds();
        return placement.clip->IsRectangle() && IsUpright() && GetArea().Union(area) == area;
    }

    // True only if certain: long texts have many lines far outside of the visible area.
    bool IsHidden() const
    {
        return placement.clip && !string.isBent && IsUpright() && !GetArea().Intersects(placement.clip->GetBounds());
    }

    void PaintSimple(const Quad& quad, Vertex* corners) const
    {
        const Rectangle& p = quad.picture;
        const Rectangle& t = quad.texture;
        const Vector2 corner = origin + right * (quad.position.x + p.left) + down * (quad.position.y + p.top);
        const Vector2 across = right * p.Width();
        const Vector2 downwards = down * p.Height();
        // The height doesn't matter here, since text with a gradient is never simple.
        const Vector4 colour = ColourOf(quad, 0);
        const auto set = [&colour](Vertex& vertex, Vector2 place, float u, float v) {
            vertex = {{place.x, place.y, 0}, {u, v}, colour, {0, 0, 1}};
        };
        set(corners[0], corner, t.left, t.top);
        set(corners[1], corner + across, t.right, t.top);
        set(corners[2], corner + across + downwards, t.right, t.bottom);
        set(corners[3], corner + downwards, t.left, t.bottom);
    }

    void Paint(const Quad& quad, std::vector<Vertex>& triangles)
    {
        const auto corners = CornersOf(quad.position, quad.picture, quad.angle);
        const Rectangle& t = quad.texture;
        const Vector2 coordinates[] = {{t.left, t.top}, {t.right, t.top}, {t.right, t.bottom}, {t.left, t.bottom}};
        fan.resize(4);
        for (size_t i = 0; i < 4; ++i)
        {
            fan[i].position = {corners[i].x, corners[i].y, 0};
            fan[i].texCoords = coordinates[i];
            fan[i].colour = ColourOf(quad, corners[i].y);
        }
        // Glyphs with their own colour must stay out of PaintBands, which takes its colours from
        // the gradient.
        if (string.gradient.size() > 2 && !quad.hasOwnColour)
            PaintBands(triangles);
        else
            Finish(fan, triangles);
    }

private:
    // Exactly zero, unlike the tolerance for snapping, because GetArea builds its rectangle from
    // two opposite corners, which is right only for unturned text.
    bool IsUpright() const { return right.y == 0 && down.x == 0; }

    Rectangle GetArea() const // of an upright line
    {
        const IntRectangle& b = string.bounds;
        const Vector2 corner = origin + right * float(b.left) + down * float(b.top);
        const Vector2 opposite = origin + right * float(b.right) + down * float(b.bottom);
        // A mirroring transform can swap the corners, so they are sorted.
        return {std::min(corner.x, opposite.x), std::min(corner.y, opposite.y), std::max(corner.x, opposite.x),
                std::max(corner.y, opposite.y)};
    }

    Vector4 ColourOf(const Quad& quad, float y) const
    {
        if (quad.hasOwnColour) // the tint doesn't apply to colours from markup
        {
            const Vector4 own = quad.colour.ToFloats();
            return {own.x, own.y, own.z, own.w * tint.w};
        }
        const Vector4 colour = GradientAt(y);
        return {colour.x * tint.x, colour.y * tint.y, colour.z * tint.z, colour.w * tint.w};
    }

    float PositionOf(const GradientStop& stop) const
    {
        const auto height = float(std::max(string.bounds.Height(), 1));
        return float(string.bounds.top) + stop.position * height;
    }

    Vector4 GradientAt(float y) const
    {
        const std::vector<GradientStop>& stops = string.gradient;
        if (stops.empty())
            return ColourWhite.ToFloats();
        // Finds the first stop at or below y. Above the first stop and below the last one, the end
        // colours continue. Between stops at 0 and 20, a y of 5 gives a part of 0.25.
        size_t after = 0;
        while (after < stops.size() && PositionOf(stops[after]) < y)
            ++after;
        if (after == 0 || after == stops.size())
            return stops[after == 0 ? 0 : after - 1].colour.ToFloats();
        const float from = PositionOf(stops[after - 1]);
        const float part = (y - from) / std::max(PositionOf(stops[after]) - from, 1e-4f);
        const Vector4 start = stops[after - 1].colour.ToFloats();
        return start + (stops[after].colour.ToFloats() - start) * part;
    }

    // Vertex colours are interpolated linearly, so a glyph must be split at each gradient stop.
    void PaintBands(std::vector<Vertex>& triangles)
    {
        // Finish moves and clips the fan in place, so each band starts again from the untouched
        // glyph.
        const std::vector<Vertex> whole = fan;
        for (size_t i = 0; i + 1 < string.gradient.size(); ++i)
        {
            // The outer bands reach far beyond the first and last stop, so no part of a glyph is
            // lost. Three stops make two bands that meet at the middle one.
            const float top = i == 0 ? -1e6f : PositionOf(string.gradient[i]);
            const float bottom = i + 2 == string.gradient.size() ? 1e6f : PositionOf(string.gradient[i + 1]);
            fan = whole;
            ClipRegion({-1e6f, top, 1e6f, bottom}).ClipFan(fan);
            for (Vertex& vertex : fan)
            {
                const float inside = std::clamp(vertex.position.y, top + 1e-3f, bottom - 1e-3f);
                const Vector4 colour = GradientAt(inside);
                vertex.colour = {colour.x * tint.x, colour.y * tint.y, colour.z * tint.z, colour.w * tint.w};
            }
            Finish(fan, triangles);
        }
    }

    void Finish(std::vector<Vertex>& polygon, std::vector<Vertex>& triangles) const
    {
        if (polygon.size() < 3)
            return;
        for (Vertex& vertex : polygon)
        {
            // Up to here the corners are in the text's units, as the gradient needs; the clip
            // region works on the screen, so it comes after this.
            const Vector2 place = origin + right * vertex.position.x + down * vertex.position.y;
            vertex.position = {place.x, place.y, 0};
        }
        const auto isVisible = [this](const Vertex& vertex) { return IsVisible(vertex.position.XY()); };
        // If all corners are inside the rectangle, so is the whole polygon, and clipping can be
        // left out. The test for a clip must come first, since IsVisible relies on one.
        if (placement.clip && !std::all_of(polygon.begin(), polygon.end(), isVisible))
            Clip(polygon);
        // Five corners make three triangles: 0 1 2, 0 2 3 and 0 3 4.
        for (size_t i = 2; i < polygon.size(); ++i)
            triangles.insert(triangles.end(), {polygon[0], polygon[i - 1], polygon[i]});
    }

    // A letter that is gone leaves a point on the border. By that, ComponentDrawing knows that the text was cut off
    // there, and has to be drawn again when it comes back into view.
    void Clip(std::vector<Vertex>& polygon) const
    {
        // Kept before clipping, which may leave no corner to take it from.
        Vertex point = polygon.front();
        placement.clip->ClipFan(polygon);
        if (polygon.size() >= 3)
            return;
        const Rectangle& area = placement.clip->GetBounds();
        point.position.x = std::clamp(point.position.x, area.left, area.right);
        point.position.y = std::clamp(point.position.y, area.top, area.bottom);
        // Three equal corners form a triangle without area, which Finish passes on although
        // nothing of it can be seen.
        polygon.assign(3, point);
    }

    // True only if certain. Regions that aren't rectangles are handled when the glyph is clipped.
    bool IsVisible(Vector2 point) const
    {
        const Rectangle& area = placement.clip->GetBounds();
        return placement.clip->IsRectangle() && point.x >= area.left && point.x <= area.right && point.y >= area.top &&
               point.y <= area.bottom;
    }

    const GlyphString& string;
    const TextPlacement& placement;
    Vector4 tint;
    Vector2 origin;
    Vector2 right;
    Vector2 down;
    std::vector<Vertex> fan;
};

void GlyphString::Draw(DrawList& list, const TextPlacement& placement) const
{
    static std::vector<Vertex> triangles; // only used on the main thread

    Painter painter(*this, placement);
    const bool isSimple = painter.IsSimple();
    const bool isHidden = painter.IsHidden();
    for (uint32_t page = 0; page < pages.size(); ++page)
    {
        const DrawStyle style{pages[page]->GetTexture(), BlendMode::Alpha, placement.effect};
        const auto isOnPage = [page](const Quad& quad) { return quad.page == page; };
        if (isSimple)
        {
            // Counted first, because AddQuads is asked for the exact room, four vertices for each
            // quad, which the loop then fills.
            const auto count = size_t(std::count_if(quads.begin(), quads.end(), isOnPage));
            Vertex* next = list.AddQuads(count, style).data();
            for (const Quad& quad : quads)
                if (isOnPage(quad))
                {
                    painter.PaintSimple(quad, next);
                    next += 4;
                }
            continue;
        }
        // The memory is kept from draw to draw, but the content must go before the next page, or
        // its triangles would be drawn with the wrong texture.
        triangles.clear();
        for (const Quad& quad : quads)
            if (isOnPage(quad))
            {
                painter.Paint(quad, triangles);
                if (isHidden)
                    break; // one point on the border says enough
            }
        list.AddTriangles(triangles, style);
    }
}
}
