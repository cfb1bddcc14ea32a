/*
 * Counts the updates in the last second of game time and writes the number into one or two texts.
 * OnLoaded finds the texts or makes the main one; Update keeps a queue of frame times, oldest
 * first, whose length is the number shown.
 */
#include "engine/ui/components/ComponentFPS.h"

#include "engine/core/Format.h"
#include "engine/ui/core/UserInterfaceManager.h"

namespace Tavrel
{
namespace
{
constexpr double Window = 1; // in seconds

const RegisterComponentType<ComponentFPS, ComponentVisual> registration("ComponentFPS", {.isDrawn = TakesPart::No});

void ShowCount(ComponentText* text, size_t count)
{
    // The interval text is optional, and either text can be missing.
    if (text)
        text->text = Format("{0}", count);
}
}

void ComponentFPS::OnLoaded()
{
    ComponentVisual::OnLoaded();
    text = FindComponent<ComponentText>("@fpsText");
    if (!text)
        text = MakeText();
    intervalText = FindComponent<ComponentText>("@fpsIntervalText");
}

ComponentText* ComponentFPS::MakeText()
{
    Component* child = UserInterfaceManager::GetInstance().CreateComponentOfType(this, "ComponentText", "fpsText");
    auto* made = GameCore::Cast<ComponentText>(child);
    if (!made)
        return nullptr;
    made->dock = "Left";
    made->alignment = "CenterRight";
    made->width = 100;
    made->height = 30;
    made->localiseText = false;
    made->GetPropertyMap().SaveLoadedValues();
    return made;
}

void ComponentFPS::Update(float seconds)
{
    ComponentVisual::Update(seconds);
    Wake();

    // Uses game time, so that a run with fixed time steps shows their rate, not the machine's speed.
    const Timing& timing = Timing::GetInstance();
    // Only frames with an update add to now, so after a pause the old times would seem more recent
    // than they are.
    if (timing.GetFrameNumber() != lastFrame + 1) // it wasn't updated for a while, so start over
        frames.clear();
    lastFrame = timing.GetFrameNumber();
    now += timing.GetLastFrameSeconds();

    if (now - lastRefresh > Window)
    {
        ShowCount(intervalText.Get(), frames.size());
        lastRefresh = now;
    }
    // Stops at the last entry at the latest, where the difference is 0.
    while (!frames.empty() && frames.back() - frames.front() > Window)
        frames.pop_front();
    frames.push_back(now);
    ShowCount(text.Get(), frames.size());
}
}
