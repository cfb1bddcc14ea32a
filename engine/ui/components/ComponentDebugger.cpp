#include "engine/ui/components/ComponentDebugger.h"

#include "engine/ui/components/ComponentButton.h"
#include "engine/ui/components/ComponentQuad.h"
#include "engine/ui/components/ComponentTextInput.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/input/InputCodes.h"

#include <json/writer.h>

#include <algorithm>

namespace Tavrel
{
namespace
{
constexpr Colour Shade = Colour::FromBytes(0, 0, 0, 75);
constexpr float ButtonWidth = 75;

const RegisterComponentType<ComponentDebugger, ComponentVisual> registration("ComponentDebugger",
                                                                             {.isDrawn = TakesPart::No});

void Place(ComponentVisual& component, const Rectangle& rectangle)
{
    component.position = Vector3{rectangle.left, rectangle.top, 0};
    component.width = rectangle.Width();
    component.height = rectangle.Height();
}

AsciiString DescribeProperties(const GameCore::GameCoreEntity& entity)
{
    Json::Value json = entity.ToJson();
    json["type"] = entity.GetTypeName().CString();
    const UIPropertyMap& properties = entity.GetPropertyMap();
    for (size_t i = 0; i < properties.GetCount(); ++i)
        json[properties[i].GetName().Get().CString()] = properties[i].ToString().CString();
    Json::StreamWriterBuilder style;
    style["indentation"] = "  ";
    return Json::writeString(style, json).c_str();
}
}

AsciiString ComponentDebugger::watchedPath;

// Children

template <typename T>
T* ComponentDebugger::Adopt(Component& parent, const char* name)
{
    auto* child = GameCore::Cast<T>(parent.FindChild(name));
    if (!child)
        child = GameCore::Cast<T>(UserInterfaceManager::GetInstance().CreateComponentOfType(
            &parent, ComponentTypeDescriptor::Of<T>().GetName(), name));
    child->SetDeletable(false);
    child->SetRenamable(false);
    return child;
}

std::array<ComponentText*, 4> ComponentDebugger::GetTexts() const
{
    return {output.Get(), watchWindow.Get(), input.Get(), enterLabel.Get()};
}

void ComponentDebugger::AdoptChildren()
{
    console = Adopt<ComponentVisual>(*this, "console");
    background = Adopt<ComponentQuad>(*console, "consoleBg");
    output = Adopt<ComponentText>(*console, "consoleOutput");
    inputBackground = Adopt<ComponentQuad>(*console, "consoleInputBg");
    input = Adopt<ComponentTextInput>(*console, "consoleInput");
    enterButton = Adopt<ComponentButton>(*console, "consoleEnterBtn");
    enterLabel = Adopt<ComponentText>(*enterButton, "btnText");
    watchWindow = Adopt<ComponentText>(*this, "debugTextComponent");

    background->colour = inputBackground->colour = Shade;
    for (ComponentText* text : GetTexts())
    {
        text->localiseText = false;
        text->strokeSize = 1;
        text->strokeColour = ColourBlack;
    }
    for (ComponentText* text : {output.Get(), watchWindow.Get()})
    {
        text->alignment = "topLeft";
        text->maxLines = 0;
    }
    input->alignment = "CenterLeft";
    for (Component* touched : {static_cast<Component*>(this), static_cast<Component*>(console.Get()),
                               static_cast<Component*>(input.Get()), static_cast<Component*>(enterButton.Get())})
        touched->inputEnabled = true;
    blocksInputFromGame = true;
    enterButton->keyName = "enter";
    enterLabel->text = "enter";

    input->submittedEvent.Add([this](Component&) { SubmitInput(); });
    input->keyEvent.Add(
        [](Component&, int key, bool&)
        {
            if (key == InputCode::Escape)
                UserInterfaceManager::GetInstance().SetDebuggerShown(false);
        });
    enterButton->pressedEvent.Add([this](Component&, bool&) { SubmitInput(); });
}

void ComponentDebugger::ShareFont()
{
    for (ComponentText* text : GetTexts())
    {
        text->fontName = *fontName;
        text->fontSize = *fontSize;
    }
}

void ComponentDebugger::OnLoaded()
{
    ComponentVisual::OnLoaded();
    AdoptChildren();
    ShareFont();
    FillScreen();
    Print("Type help and press return.\n");
}

void ComponentDebugger::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentVisual::OnPropertyChanged(property);
    if (!console || (&property != &fontName && &property != &fontSize))
        return;
    ShareFont();
    InvalidateLayout();
}

// Layout

void ComponentDebugger::FillScreen()
{
    const Vector3 unit = GetWorldTransform().GetScale();
    const Vector2 screen = UserInterfaceManager::GetInstance().GetViewportRect().Size();
    if (unit.x > 0 && unit.y > 0)
        Place(*this, {0, 0, screen.x / unit.x, screen.y / unit.y});
}

void ComponentDebugger::PerformLayout()
{
    ComponentVisual::PerformLayout();
    const TextBox* typed = input->GetTextBox();
    const float inputHeight = std::max(typed ? 1.25f * float(typed->GetLineHeight()) : 50, 0.15f * height);
    const float outputHeight = height - inputHeight;
    const float consoleWidth = isFullScreen ? *width : width / 2;
    const float inputWidth = consoleWidth - ButtonWidth;

    Place(*watchWindow, isFullScreen ? Rectangle{0, 0, width, outputHeight} : Rectangle{width / 2, 0, width, height});
    Place(*console, {0, 0, consoleWidth, height});
    Place(*background, {0, 0, consoleWidth, height});
    Place(*output, {0, 0, consoleWidth, outputHeight});
    output->enabled = !isFullScreen;
    Place(*input, {0, outputHeight, inputWidth, height});
    Place(*inputBackground, {0, outputHeight, inputWidth, height});
    Place(*enterButton, {inputWidth, outputHeight, consoleWidth, height});
}

// Frames

void ComponentDebugger::Update(float seconds)
{
    ComponentVisual::Update(seconds);
    if (!UserInterfaceManager::GetInstance().IsDebuggerShown())
        return;
    Wake();
    FillScreen();
    FollowPointer();
    ShowLines();
    ShowWatched();
    if (UserInterfaceManager::GetInstance().GetPointerId() == 0)
        input->RequestFocus();
}

void ComponentDebugger::FollowPointer()
{
    const UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    const Vector2 pointer = ScreenToLocal(manager.GetPointerPosition());
    if (manager.GetPointerId() == 0)
        heldScroll = nullptr;
    else if (heldScroll == &outputScroll)
        outputScroll += pointer.y - lastPointerY;
    else if (heldScroll == &watchScroll)
        watchScroll -= pointer.y - lastPointerY;
    else if (!input->IsPointInside(manager.GetPointerPosition()))
        heldScroll = isFullScreen || pointer.x > console->width ? &watchScroll : &outputScroll;
    lastPointerY = pointer.y;
}

// The newest lines are just above the input, unless the text was scrolled. The upper edge of a text moves with it, the
// lower one stays and cuts it off.
void ComponentDebugger::ShowLines()
{
    const auto show = [](ComponentText& text, float& scroll, bool isAtBottom)
    {
        const float bottom = text.position->y + text.height;
        const float textHeight = text.GetTextBox() ? float(text.GetTextBox()->GetBounds().Height()) : 0;
        scroll = std::clamp(scroll, 0.0f, std::max(textHeight - bottom, 0.0f));
        const float top = isAtBottom ? bottom - textHeight + scroll : -scroll;
        Place(text, {text.position->x, top, text.position->x + text.width, bottom});
    };
    show(*output, outputScroll, true);
    show(*watchWindow, watchScroll, false);
}

void ComponentDebugger::ShowWatched()
{
    const GameCore::GameCoreEntity* watched = watchedPath.IsEmpty() ? nullptr : Find(watchedPath);
    if (!watched)
        return;
    const auto* animated = watchesAnimations ? GameCore::Cast<Component>(watched) : nullptr;
    watchWindow->text = animated ? animated->DescribeAnimations(watchedAnimation) : DescribeProperties(*watched);
}

void ComponentDebugger::SubmitInput()
{
    const std::string line = input->GetText();
    if (line.empty())
        return;
    input->ClearText();
    Execute(line);
}

void ComponentDebugger::Print(std::string_view text)
{
    output->text = *output->text + text;
    outputScroll = 0;
    InvalidateLayout();
}
}
