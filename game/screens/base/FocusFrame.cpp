#include "game/screens/base/FocusFrame.h"

#include "engine/core/Timing.h"
#include "engine/ui/components/ComponentButton.h"
#include "engine/ui/components/ComponentScreen.h"
#include "engine/ui/components/ComponentSlideBar.h"
#include "engine/ui/components/ComponentText.h"
#include "engine/ui/components/ComponentTexture.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/input/DpadFocusManager.h"
#include "game/screens/base/CanvasManager.h"
#include "game/screens/base/ScreenFlow.h"
#include "game/screens/base/ScreenTable.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Tavrel
{
namespace
{
// The frame breathes, so that nobody takes it for one of the frames that mark the current card of a list.
float GetMargin()
{
    constexpr double Seconds = 1.2;
    static double time = 0;
    time = std::fmod(time + Timing::GetInstance().GetLastFrameSeconds(), Seconds);
    return 5 + 1.5f * float(std::sin(time / Seconds * 2 * std::numbers::pi));
}

ComponentVisual* Find(const char* handle)
{
    return GameCore::Cast<ComponentVisual>(ScreenFlow::GetInstance().FindElement(BarEffects, handle));
}

// Some screens vanish at once, and keep the focus until the next one has arrived.
bool IsGone(const ComponentVisual& chosen)
{
    const Component* screen = chosen.FindParentScreen();
    const auto isItsRow = [screen](const ScreenRow& row)
    { return row.isSudden && ScreenFlow::GetInstance().GetLayout(row.id) == screen; };
    const auto row = std::ranges::find_if(GetScreenTable(), isItsRow);
    return screen && row != std::end(GetScreenTable()) && !CanvasManager::GetInstance().IsOpenOrPending(row->id);
}

// The frame comes and goes with the screen, whose parts fade for a moment.
float GetFading(ComponentVisual& chosen)
{
    float shown = 1;
    for (Component* part = &chosen; part; part = part->GetUIParent())
        if (const auto* visual = GameCore::Cast<ComponentVisual>(part))
            if (const uint8_t own = visual->colour.GetLoadedValue().Alpha(); own > 0)
                shown *= float(visual->colour->Alpha()) / float(own);
    return shown;
}

// Some cards have a tag "New" on their upper edge. The frame goes around it.
Rectangle GetFramedRect(const ComponentVisual& chosen)
{
    const Rectangle card = chosen.GetScreenRect();
    const auto* tag = GameCore::Cast<ComponentVisual>(chosen.FindDescendant("new"));
    return tag && tag->IsShown() ? card.Union(tag->GetScreenRect()) : card;
}

Rectangle ToLocal(const Component& component, const Rectangle& onScreen)
{
    const Vector2 topLeft = component.ScreenToLocal({onScreen.left, onScreen.top});
    const Vector2 bottomRight = component.ScreenToLocal({onScreen.right, onScreen.bottom});
    return {topLeft.x, topLeft.y, bottomRight.x, bottomRight.y};
}

ComponentVisual* FindSign(int index)
{
    constexpr int NumSigns = 4;
    if (index >= NumSigns)
        return nullptr;
    return Find(Format("focus_sign_{0}", index + 1).CString());
}

// Levels have the same dot, but a number on it.
bool IsSign(const ComponentTexture& dot)
{
    const auto* text = GameCore::Cast<ComponentText>(dot.GetNextSibling());
    return *dot.texture == AsciiString("icon_notification.tex") && text && *text->text == AsciiString("!");
}

// The signs "!" on the chosen button and its neighbours are drawn again, over the frame that would cut them.
void ShowSigns(const Component* screen, const ComponentVisual& frame)
{
    constexpr float SignSize = 20;
    const Rectangle framed = frame.GetScreenRect();
    int numShown = 0;
    for (Component* part = screen ? screen->GetFirstChild() : nullptr; part; part = part->GetNextInTree(screen))
    {
        const auto* dot = GameCore::Cast<ComponentTexture>(part);
        if (!dot || dot->IsKindOf<ComponentButton>() || !dot->IsShown() || !IsSign(*dot) ||
            !dot->GetScreenRect().Intersects(framed))
            continue;
        ComponentVisual* sign = FindSign(numShown);
        if (!sign)
            return; // there are no more
        const Rectangle place = ToLocal(*frame.GetUIParent(), dot->GetScreenRect());
        sign->position = Vector3{place.left, place.top, 0};
        sign->scale = Vector3{place.Width() / SignSize, place.Height() / SignSize, 1};
        sign->colour = *frame.colour;
        sign->visible = true;
        ++numShown;
    }
    while (ComponentVisual* sign = FindSign(numShown++))
        sign->visible = false;
}

Rectangle GetDisplay(const ComponentVisual& frame)
{
    return ToLocal(*frame.GetUIParent(), UserInterfaceManager::GetInstance().GetScreenRegion().GetBounds());
}

// "Tap to go on" needs no frame.
bool CoversDisplay(const ComponentVisual& chosen, const ComponentVisual& frame)
{
    constexpr float Tolerance = 3;
    const Rectangle display = GetDisplay(frame), place = ToLocal(*frame.GetUIParent(), GetFramedRect(chosen));
    return place.left < display.left + Tolerance && place.right > display.right - Tolerance &&
           place.top < display.top + Tolerance && place.bottom > display.bottom - Tolerance;
}
}

void ShowFocusFrame()
{
    if (!ScreenFlow::GetInstance().GetLayout(BarEffects))
        return;
    ComponentVisual* frame = Find("focus_frame");
    if (!frame || !frame->GetUIParent())
        return;
    ComponentVisual* chosen = UserInterfaceManager::GetInstance().GetDpadFocus().GetFocusedComponent();
    frame->visible = chosen && !IsGone(*chosen) && !CoversDisplay(*chosen, *frame);
    if (!frame->visible)
        return ShowSigns(nullptr, *frame);
    constexpr float KnobPart = 14; // that sticks out at both ends of a slider
    const float breath = GetMargin();
    const Vector2 margin = {breath + (chosen->IsKindOf<ComponentSlideBar>() ? KnobPart : 0), breath};
    const Rectangle place = ToLocal(*frame->GetUIParent(), GetFramedRect(*chosen));
    const Rectangle shown =
        Rectangle{place.left - margin.x, place.top - margin.y, place.right + margin.x, place.bottom + margin.y}
            .Intersection(GetDisplay(*frame));
    frame->colour = Colour::FromBytes(255, 255, 255, uint8_t(255 * GetFading(*chosen)));
    frame->position = Vector3{shown.left, shown.top, 0};
    frame->width = shown.Width();
    frame->height = shown.Height();
    ShowSigns(chosen->FindParentScreen(), *frame);
}
}
