/*
 * Turns the properties of a ComponentText into a laid-out text box. BuildSettings gathers the
 * text, style, size and alignment into one value. Bake makes a TextBox from it, at once or in a
 * worker job, and Install swaps it in and lets AutoSize fit the component to it. Two fields tie
 * these steps together: needsRebake tells that something has changed since the last bake, and job
 * identifies the one worker result that may still be installed.
 */
#include "engine/core/Log.h"
#include "engine/core/MathHelpers.h"
#include "engine/ui/components/ComponentText.h"
#include "engine/ui/core/RenderTargetRegion.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/text/FontSystem.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
namespace
{
constexpr int Unlimited = 2048; // box size for texts that determine their own size
}

// Falls back to the default font of the screen's family. Only a name that was set but not found is
// logged, since an empty name is a normal way to get the default.
SmartPtr<Font> ComponentText::GetFont() const
{
    FontSystem& fonts = FontSystem::GetInstance();
    const ComponentScreen* screen = FindParentScreen();
    const AsciiString family = screen ? *screen->fontDisplayGroup : AsciiString();
    const SmartPtr<Font> font = fonts.GetFont(fontName, family);
    if (font)
        return font;
    if (!fontName->IsEmpty())
        LogOnce("{0}: there is no font \"{1}\"", GetFullPath(), *fontName);
    return fonts.GetFont(fonts.GetFamily(family).defaultFont, family);
}

// The nearest size that the screen allows
float ComponentText::GetSnappedFontSize() const
{
    const ComponentScreen* screen = FindParentScreen();
    // Stays as it is without a screen or allowed sizes. Because of `<=`, the later of two equally
    // near sizes wins: for 12 and the list 10, 14, the result is 14.
    float nearest = fontSize;
    float distance = INFINITY;
    if (screen)
        for (const float size : screen->GetResolvedAllowedFontSizes())
            if (std::abs(size - fontSize) <= distance)
            {
                nearest = size;
                distance = std::abs(size - fontSize);
            }
    return nearest;
}

TextAlignment ComponentText::GetAlignment() const
{
    if (!autoSizeWidthToText && !autoSizeHeightToText)
        return TextAlignment::Parse(*alignment);
    TextAlignment words = TextAlignment::ParseParts(*alignment);
    if (autoSizeWidthToText)
    {
        // The layout width is now a limit, not the component's width. Centred or right-aligned
        // text would be placed by that limit, away from the box that AutoSize fits around it.
        words.horizontal = HorizontalAlignment::Left;
        words.isInputField = false;
    }
    if (autoSizeHeightToText)
        words.vertical = VerticalAlignment::Top;
    return words;
}

TextStyle ComponentText::BuildStyle() const
{
    TextStyle style;
    style.font = GetFont();
    style.fontSize = GetSnappedFontSize();
    style.characterSpacing = horizontalSpacing;
    style.curveRadius = IsOnArc() ? *radius : 0;
    // If both gradients are on, the plain one wins. The metallic one passes from its second to its
    // third colour between 0.49 and 0.51, which looks like a hard edge in the middle.
    if (useGradient)
        style.colours = {{0, outsideColour}, {1, insideColour}};
    else if (useMetallicGradient)
        style.colours = {
            {0, metallicColourA}, {0.49f, metallicColourB}, {0.51f, metallicColourC}, {1, metallicColourD}};

    style.strokeSize = strokeSize;
    style.strokeColour = strokeColour;
    style.secondStrokeSize = secondStrokeSize;
    style.secondStrokeColour = secondStrokeColour;
    style.secondStrokeOffset = secondStrokeOffset;
    style.shadowSize = softShadowSize;
    style.shadowColour = softShadowColour;
    style.shadowOffset = softShadowOffset->XY();
    style.shadowStyle = TextStyle::ShadowStyle(*dropShadowStyle);
    style.innerGlowSize = innerGlowSize;
    style.innerGlowColour = innerGlowColour;
    if (bevelEnabled || IsOnArc())
    {
        constexpr float Overhead = 1.570795f;
        style.bevelSize = bevelSize;
        style.bevelDepth = bevelDepth;
        style.bevelAzimuth = bevelAzimuth;
        // Limited to the range from 0 to just below a quarter turn (pi / 2 is about 1.570796).
        style.bevelZenith = std::clamp(*bevelZenith, 0.0f, Overhead);
        style.bevelColourA = bevelColourA;
        style.bevelColourB = bevelColourB;
    }
    return style;
}

TextBoxSettings ComponentText::BuildSettings() const
{
    constexpr float Largest = 1e6f; // animations and files may set any size, even none
    TextBoxSettings settings;
    settings.text = BuildDisplayText();
    settings.markup = ParseMarkupMode(colourisation);
    settings.style = BuildStyle();
    // The clamp keeps the conversion to int in range and the box at least 1 wide: a width of 100
    // with margins of 60 and 60 gives -20, which becomes 1.
    settings.width = autoSizeWidthToText ? (maxAutoSizeWidth < 1 ? Unlimited : *maxAutoSizeWidth)
                                         : int(Clamp(width - float(marginsLeft + marginsRight), 1, Largest));
    settings.height =
        autoSizeHeightToText ? Unlimited : int(Clamp(height - float(marginsTop + marginsBottom), 1, Largest));
    settings.maxLines = maxLines;
    settings.lineSpacing = verticalSpacing;
    settings.alignment = GetAlignment();
    settings.wraps = confineToWidth && !settings.alignment.isInputField;
    settings.shrinksToHeight = confineToWidth && confineToHeight && !autoSizeHeightToText;
    const ComponentScreen* screen = FindParentScreen();
    settings.sizes = FontSystem::GetInstance().GetFamily(screen ? *screen->fontDisplayGroup : AsciiString()).sizes;
    settings.alignsByLetters = alignToFontMeshBounds;
    settings.largestArc = maxArcDegrees;
    return settings;
}

void ComponentText::Bake(bool inBackground)
{
    if (inBackground && job)
        return Wake(); // the text has changed again; let the worker finish first
    needsRebake = false;
    // Also disowns a worker that is still running: its callback then finds a different job here,
    // or none, and leaves the newer box alone.
    job.Reset();
    if (!inBackground)
        return Install(MakeSmart<TextBox>(BuildSettings()));

    struct Work : RefCountedBase
    {
        explicit Work(TextBoxSettings textSettings) : settings(std::move(textSettings)) {}
        TextBoxSettings settings;
        SmartPtr<TextBox> result;
    };
    // The properties are read here, before the job is submitted. The worker uses only this object,
    // so the component may change or be removed in the meantime.
    const auto work = MakeSmart<Work>(BuildSettings());
    const GameCore::GameCoreEntityWeakPtr<ComponentText> self(this);
    job = MakeSmart<VelloUI::Async::InvokeJob>(
        [work] { work->result = MakeSmart<TextBox>(std::move(work->settings)); },
        [work, self](VelloUI::Async::InvokeJobEventParameters& parameters)
        {
            ComponentText* component = self.Get();
            if (!component || component->job != parameters.job) // it was removed, or has been baked again since
                return;
            component->job.Reset();
            component->Install(std::exchange(work->result, nullptr));
        });
    WorkerPool::GetInstance().Submit(job);
}

void ComponentText::Install(SmartPtr<TextBox> newBox)
{
    if (newBox->IsOutdated()) // the glyphs were refreshed while the worker was busy
        return MarkTextDirty();
    box = std::move(newBox);
    if (target)
        target->MarkNeedsRedraw();
    MarkDrawingDirty();
    AutoSize();
}

void ComponentText::AutoSize()
{
    if (!autoSizeWidthToText && !autoSizeHeightToText)
        return;
    // Can be true when the text changed while a worker was busy. That request must survive the
    // reset at the end.
    const bool wasDirty = needsRebake;
    const IntRectangle bounds = box->GetBounds();
    if (autoSizeWidthToText)
        width = float(std::max(bounds.Width() + marginsLeft + marginsRight, 1));
    if (autoSizeHeightToText)
        height = float(std::max(bounds.Height() + marginsTop + marginsBottom, 1));
    needsRebake = wasDirty; // the new size depends on the text, so it must not trigger another layout
}
}
