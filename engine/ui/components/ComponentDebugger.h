#pragma once

#include "engine/ui/components/ComponentVisual.h"

#include <array>
#include <span>

namespace Tavrel
{
class ComponentButton;
class ComponentQuad;
class ComponentText;
class ComponentTextInput;

// A console for people who work on screens. On its left half it walks through the tree of components as through
// folders, on its right half it shows what one of them holds while the game runs. "help" lists the commands.
//
// It uses the children of these names that a screen's file gives it, and makes those that are missing.
class ComponentDebugger : public ComponentVisual
{
public:
    Property<AsciiString> fontName{this, "fontName"}; // of all its texts
    Property<float> fontSize{this, "fontSize", 10};

    void Execute(std::string_view line);

    void Update(float seconds) override;
    void PerformLayout() override;
    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

private:
    using Words = std::span<const AsciiString>;
    struct Command;
    static const Command Commands[];

    template <typename T>
    T* Adopt(Component& parent, const char* name);
    void AdoptChildren();
    std::array<ComponentText*, 4> GetTexts() const;
    void ShareFont();
    void FillScreen();
    void ShowNewestLines();
    void ShowWatched();
    void SubmitInput();

    void Print(std::string_view text);

    // ComponentDebuggerCommands.cpp
    void PrintLines(std::initializer_list<const char*> lines);
    template <typename... Arguments>
    void PrintLine(const char* format, const Arguments&... arguments);
    void Watch(Words arguments);
    void WatchComponent(const AsciiString& path);
    void List(Words arguments);
    void ChangePath(Words arguments);
    void GoToParent();
    void SetSetting(Words arguments);
    void SetProperty(Words arguments);
    void ToggleFullScreen(Words arguments);
    void Help(Words arguments);
    AsciiString ResolvePath(const AsciiString& argument) const;
    Component* FindCurrent() const;

    SmartPtr<ComponentText> watchWindow;
    SmartPtr<ComponentVisual> console;
    SmartPtr<ComponentQuad> background;
    SmartPtr<ComponentText> output;
    SmartPtr<ComponentTextInput> input;
    SmartPtr<ComponentQuad> inputBackground;
    SmartPtr<ComponentButton> enterButton;
    SmartPtr<ComponentText> enterLabel;

    static AsciiString watchedPath; // kept for the next console
    AsciiString currentPath = ".";  // "." is the root, above all screens
    AsciiString watchedAnimation;   // empty: the list of all
    bool watchesAnimations = false;
    bool isFullScreen = false; // the watch window covers the output
    bool isInputWanted = true; // it gets the focus back
};
}
