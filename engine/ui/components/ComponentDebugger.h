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

// A console for people who work on screens. The left half browses the component tree like folders; the right half shows
// a component's properties while the game runs. Both scroll when they are dragged. "help" lists the commands, escape
// closes it. Children that the screen file doesn't provide are created.
class ComponentDebugger : public ComponentVisual
{
public:
    Property<AsciiString> fontName{this, "fontName"}; // used for all its texts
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
    void FollowPointer();
    void ShowLines();
    void ShowWatched();
    void SubmitInput();

    void Print(std::string_view text);

    // ComponentDebuggerCommands.cpp
    void PrintLines(std::initializer_list<const char*> lines);
    template <typename... Arguments>
    void PrintLine(const char* format, const Arguments&... arguments);
    void Pick(Words arguments);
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
    static GameCore::GameCoreEntity* Find(const AsciiString& path);

    SmartPtr<ComponentText> watchWindow;
    SmartPtr<ComponentVisual> console;
    SmartPtr<ComponentQuad> background;
    SmartPtr<ComponentText> output;
    SmartPtr<ComponentTextInput> input;
    SmartPtr<ComponentQuad> inputBackground;
    SmartPtr<ComponentButton> enterButton;
    SmartPtr<ComponentText> enterLabel;

    static AsciiString watchedPath; // static, so that the next console continues to watch it
    AsciiString currentPath = ".";  // "." is the root, above all screens
    AsciiString watchedAnimation;   // empty: lists all animations
    bool watchesAnimations = false;
    bool isFullScreen = false;   // the watch window covers the output
    float outputScroll = 0;      // how far older lines have been pulled down
    float watchScroll = 0;       // how far the watch window's text has been pushed up
    float* heldScroll = nullptr; // the one that the pointer drags
    float lastPointerY = 0;
};
}
