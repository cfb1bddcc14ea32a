/*
 * Draws a texture cut into nine cells, so that a window can be resized while its corners keep
 * their size. The cuts come from an XML file, with one set of rectangles for the placement and one
 * for the texture; windows that use the same file share a single cached Cut. Render chooses a
 * scale, and for each cell PlaceOf gives the rectangle in the component and TextureOf the part of
 * the texture. The middle can have a texture of its own, which Update loads after a change of
 * name, file or size has called for it.
 */
#include "engine/ui/components/ComponentWindow.h"

#include "engine/core/XmlFile.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentWindow, ComponentTexture> registration("ComponentWindow");

// Row by row, because PlaceOf takes the column from index % 3 and the row from index / 3: "r" has
// index 5, so column 2 and row 1. The indices also have to agree with the constants of
// Segmentation.
constexpr const char* CellNames[] = {"tl", "t", "tr", "l", "m", "r", "bl", "b", "br"};

void ReadSegmentation(const TiXmlElement& element, Segmentation& segmentation)
{
    for (const TiXmlElement& cell : XmlFile::Children(element))
    {
        IntRectangle rect;
        // An attribute that is absent leaves its edge at the initial value.
        cell.QueryIntAttribute("l", &rect.left);
        cell.QueryIntAttribute("t", &rect.top);
        cell.QueryIntAttribute("r", &rect.right);
        cell.QueryIntAttribute("b", &rect.bottom);
        if (XmlFile::IsNamed(cell, "w"))
            segmentation.whole = rect;
        for (size_t i = 0; i < std::size(CellNames); ++i)
            if (XmlFile::IsNamed(cell, CellNames[i]))
                segmentation.cells[i] = rect;
    }
}
}

// Each file is read once, and the result is kept until the program ends. If a file can't be read, the next user tries
// again.
const ComponentWindow::Cut& ComponentWindow::FindCut(const AsciiString& file)
{
    // Never destroyed, so that the Cut pointers held by components stay valid until the end. Each
    // Cut also keeps its address when more files are added.
    static auto& cuts = *new std::map<AsciiString, std::unique_ptr<Cut>>;
    std::unique_ptr<Cut>& known = cuts[file];
    if (!known)
        known = std::make_unique<Cut>();
    if (!known->isRead)
        ReadCut(file, *known);
    return *known;
}

void ComponentWindow::ReadCut(const AsciiString& file, Cut& cut)
{
    // Clears the old content first, so a failed read leaves isRead false and no cells from an
    // earlier version.
    cut = {};
    TiXmlDocument document;
    if (file.IsEmpty() || !XmlFile::Load(file, document))
        return;
    const TiXmlElement* root = XmlFile::FindChild(*document.RootElement(), "segmentationmeta");
    if (!root)
        root = document.RootElement();
    const TiXmlElement* place = XmlFile::FindChild(*root, "segmentation");
    if (!place)
        return;
    cut.isRead = true;
    ReadSegmentation(*place, cut.place);
    // The texture is cut like the placement unless the file has its own section for it. That
    // section replaces only the rectangles that it names; the others keep their copied values.
    cut.texture = cut.place;
    if (const TiXmlElement* texture = XmlFile::FindChild(*root, "segmentationuv"))
        ReadSegmentation(*texture, cut.texture);
}

void ComponentWindow::OnLoaded()
{
    ComponentTexture::OnLoaded();
    cut = &FindCut(smetaFile);
    middle.SetTextureName(mainBody);
    middle.SetWrap(false);
}

void ComponentWindow::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentTexture::OnPropertyChanged(property);
    // OnLoaded reads both properties itself, so earlier changes need no handling.
    if (!IsLoaded())
        return;
    if (&property == &smetaFile)
        cut = &FindCut(smetaFile);
    else if (&property == &mainBody)
        middle.SetTextureName(mainBody);
}

void ComponentWindow::OnFileChanged(const AsciiString& path)
{
    ComponentTexture::OnFileChanged(path);
    if (middle.ComesFrom(path))
    {
        middle.MarkForReload();
        Wake();
    }
    if (!smetaFile->EqualsNoCase(path))
        return;
    // Overwrites the shared Cut in place, so the pointers of other windows with this file remain
    // valid and see the new cells. The cast is allowed because the cached object itself isn't
    // const.
    ReadCut(smetaFile, const_cast<Cut&>(FindCut(smetaFile)));
    MarkDrawingDirty();
}

void ComponentWindow::OnOutlineChanged()
{
    ComponentTexture::OnOutlineChanged();
    if (!IsLoaded())
        return;
    const Vector3 onScreen = GetWorldTransform().GetScale();
    // The size in screen pixels: 200 wide at a scale of 1.5 gives 300.
    middle.SetDrawingSize({onScreen.x * width, onScreen.y * height});
    if (middle.NeedsReload())
        Wake();
}

void ComponentWindow::Update(float seconds)
{
    ComponentTexture::Update(seconds);
    if (middle.NeedsReload())
    {
        middle.Load(*this);
        MarkDrawingDirty();
    }
}

// Left and top cells are aligned to the start, right and bottom ones to the end. Stretched cells fill the space
// between, which is never negative.
Rectangle ComponentWindow::PlaceOf(int cell, Vector2 scale) const
{
    const IntRectangle& whole = cut->place.whole;
    const IntRectangle& c = cut->place.cells[size_t(cell)];
    const Vector2 size = {width, height};
    struct Span
    {
        float start, end;
    };
    // Computes one axis; column stands for the row when called for y. With a whole from 0 to 100,
    // a room of 300 and a factor of 1, a first cell 0 to 20 stays at 0 to 20, a last cell 80 to
    // 100 goes to 280 to 300, and a middle cell 20 to 80 stretches to 20 to 280. In a room of 30
    // the middle would run from 20 to 10, so it is cut to the empty span 20 to 20.
    const auto along = [](int column, float low, float high, float wholeLow, float wholeHigh, float room, float factor)
    {
        const float fromStart = factor * (low - wholeLow);
        const float toEnd = room - factor * (wholeHigh - high);
        const float length = factor * (high - low);
        if (column == 0)
            return Span{fromStart, fromStart + length};
        if (column == 2)
            return Span{toEnd - length, toEnd};
        return Span{fromStart, std::max(toEnd, fromStart)};
    };
    const Span x =
        along(cell % 3, float(c.left), float(c.right), float(whole.left), float(whole.right), size.x, scale.x);
    const Span y =
        along(cell / 3, float(c.top), float(c.bottom), float(whole.top), float(whole.bottom), size.y, scale.y);
    // The spans start at the top left corner, while the component's own coordinates have the
    // origin point at (0, 0).
    const Vector2 offset = GetOriginOffset();
    return Rectangle{x.start, y.start, x.end, y.end}.Moved(-offset);
}

Rectangle ComponentWindow::TextureOf(const IntRectangle& cell) const
{
    const Rectangle all = GetTexCoordRect();
    const IntRectangle& whole = cut->texture.whole;
    // At least 1, so that a cut without a whole rectangle causes no division by zero. In a whole
    // from 0 to 64, a cell from 16 to 48 covers 0.25 to 0.75 of the texture's range.
    const float w = float(std::max(whole.Width(), 1));
    const float h = float(std::max(whole.Height(), 1));
    return {all.left + all.Width() * float(cell.left) / w, all.top + all.Height() * float(cell.top) / h,
            all.left + all.Width() * float(cell.right) / w, all.top + all.Height() * float(cell.bottom) / h};
}

void ComponentWindow::Render(DrawList& list)
{
    if (!drawNinePatch)
        return ComponentTexture::Render(list);
    if (!GetHandler().GetTexture() || !cut)
        return;

    const Vector2 whole = {float(cut->place.whole.Width()), float(cut->place.whole.Height())};
    Vector2 scale = {componentScale, componentScale};
    // A whole 100 wide in a component 60 wide gets the scale 0.6 instead of 1. Each axis shrinks
    // on its own, so corners can change their proportions. With a whole of zero width the
    // condition fails for any width that isn't negative, which keeps the division out.
    if (scaleIfTooSmall && width < scale.x * whole.x)
        scale.x = width / whole.x;
    if (scaleIfTooSmall && height < scale.y * whole.y)
        scale.y = height / whole.y;

    // The middle comes first and the corners last, so that where cells overlap in a small window,
    // the corners lie on top. An opaque middle drawn later would cover its neighbours.
    constexpr int DrawOrder[] = {Segmentation::Middle,   Segmentation::Left,       Segmentation::Top,
                                 Segmentation::Right,    Segmentation::Bottom,     Segmentation::TopLeft,
                                 Segmentation::TopRight, Segmentation::BottomLeft, Segmentation::BottomRight};
    for (const int cell : DrawOrder)
    {
        // Fetched anew for each cell, so that the texture and blending of the middle don't carry
        // over to the next ones.
        DrawStyle style = GetDrawStyle();
        const bool hasOwnMiddle = cell == Segmentation::Middle && middle.GetTexture();
        if (hasOwnMiddle)
            style.texture = middle.GetTexture();
        // Blending can be left out only at full alpha, as a fading window has to show what lies
        // behind it. Blend modes other than Alpha are kept.
        if (cell == Segmentation::Middle && opaqueMidSection && GetDerivedColour().Alpha() == 255 &&
            style.blend == BlendMode::Alpha)
            style.blend = BlendMode::Opaque;

        const Rectangle place = PlaceOf(cell, scale);
        const Rectangle texture =
            hasOwnMiddle ? middle.MapTexCoords({0, 0}, {1, 1}) : TextureOf(cut->texture.cells[size_t(cell)]);
        if (!place.IsEmpty())
            RenderShape(list, MakeQuad(place, texture), style);
    }
}

bool ComponentWindow::AcceptsStyleProperty(const AsciiString& name) const
{
    constexpr std::string_view Names[] = {"componentscale", "smetafile", "mainbody", "drawninepatch",
                                          "scaleIfTooSmall"};
    // Compared without regard to case, so the spelling in the list doesn't have to match that of
    // the property.
    return ComponentTexture::AcceptsStyleProperty(name) ||
           std::any_of(std::begin(Names), std::end(Names),
                       [&](std::string_view accepted) { return name.EqualsNoCase(accepted); });
}
}
