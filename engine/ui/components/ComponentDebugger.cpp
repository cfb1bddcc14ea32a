#include "engine/ui/components/ComponentDebugger.h"

#include "engine/ui/components/ComponentButton.h"
#include "engine/ui/components/ComponentQuad.h"
#include "engine/ui/components/ComponentTextInput.h"
#include "engine/ui/core/UserInterfaceManager.h"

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

AsciiString DescribeProperties(const Component& component)
{
    Json::Value json(Json::objectValue);
    json["type"] = component.GetTypeName().CString();
    const UIPropertyMap& properties = component.GetPropertyMap();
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
    output->clipsChildren = false; // older lines scroll out at the top
    for (Component* touched : {static_cast<Component*>(this), static_cast<Component*>(console.Get()),
                               static_cast<Component*>(input.Get()), static_cast<Component*>(enterButton.Get())})
        touched->inputEnabled = true;
    console->blocksInputFromGame = true;
    watchWindow->blocksInputFromGame = true;
    enterButton->keyName = "enter";
    enterLabel->text = "enter";

    input->submittedEvent.Add([this](Component&) { SubmitInput(); });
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
    Place(*output, {0, output->position->y, consoleWidth, output->position->y + outputHeight});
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
    ShowNewestLines();
    ShowWatched();
    if (std::exchange(isInputWanted, false))
        input->RequestFocus();
}

void ComponentDebugger::ShowNewestLines()
{
    if (const TextBox* box = output->GetTextBox())
        output->position = Vector3{0, input->position->y - float(box->GetBounds().Height()), 0};
}

void ComponentDebugger::ShowWatched()
{
    const Component* watched = UserInterfaceManager::GetInstance().FindComponentByPath(watchedPath);
    if (watched)
        watchWindow->text =
            watchesAnimations ? watched->DescribeAnimations(watchedAnimation) : DescribeProperties(*watched);
}

void ComponentDebugger::SubmitInput()
{
    const std::string line = input->GetText();
    isInputWanted = true;
    if (line.empty())
        return;
    input->ClearText();
    Execute(line);
}

void ComponentDebugger::Print(std::string_view text)
{
    output->text = *output->text + text;
    InvalidateLayout();
}
}
