/*
 * Puts a debugging console on its screen and keeps that screen above the others. Attaching creates
 * the console once; each update then moves the screen to the highest layer in use and to the front
 * of its siblings.
 */
#include "engine/ui/core/UIDebuggerController.h"

#include "engine/ui/components/ComponentDebugger.h"
#include "engine/ui/core/UserInterfaceManager.h"

namespace Tavrel
{
namespace
{
constexpr const char* ConsoleName = "uidebuggerComponent";
constexpr float ConsoleSize = 300; // before it fills the screen
}

int GetHighestLayer()
{
    const UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    // The last layer that matches wins, not the largest number, so this relies on GetLayers()
    // being in ascending order. The default layer counts only if none matches.
    int highest = manager.GetDefaultLayer();
    for (const auto& layer : manager.GetLayers())
        if (layer->IsInPhase(manager.GetPhase()) && !layer->isRenderTarget)
            highest = layer->GetNumber();
    return highest;
}

void UIDebuggerController::OnScreenAttached()
{
    ComponentScreen& screen = *GetScreen();
    screen.inputEnabled = true;
    // The console survives from an earlier attachment, so a second one isn't made.
    if (GameCore::Cast<ComponentDebugger>(screen.FindChild(ConsoleName)))
        return;
    Component* made =
        UserInterfaceManager::GetInstance().CreateComponentOfType(&screen, "ComponentDebugger", ConsoleName);
    auto& console = static_cast<ComponentDebugger&>(*made);
    console.width = console.height = ConsoleSize;
    console.allowStretchX = console.allowStretchY = false;
    // Makes this size the one that RestoreLoadedValues() goes back to.
    console.GetPropertyMap().SaveLoadedValues();
}

void UIDebuggerController::Update(float)
{
    ComponentScreen& screen = *GetScreen();
    screen.layer = GetHighestLayer();
    if (screen.GetNextSibling())
        UserInterfaceManager::GetInstance().BringToFront(screen);
}
}
