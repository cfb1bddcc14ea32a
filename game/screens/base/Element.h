#pragma once

#include "engine/core/Format.h"
#include "game/screens/base/ScreenFlow.h"

namespace Tavrel
{
struct Picture;

AsciiString GetGameText(const AsciiString& key); // in the player's language

// An element of a screen's layout, found by its handle. What is done with it is carried out once a frame, in order:
//
//     layout["title"].SetTextByKey("WELCOME");
//     Element row = layout["list"].AddPage();
//     row["name"].SetText(skin.name);
//     row.FireTrigger("set_locked");
//
// A screen's own "layout" is the whole of it. "panel.title" is the same as ["panel"]["title"].
class Element
{
public:
    Element() = default; // to be assigned
    explicit Element(ScreenId screen, AsciiString path = {}) : screen(screen), path(std::move(path)) {}

    Element operator[](const AsciiString& handle) const; // within this one
    const AsciiString& GetPath() const { return path; }  // empty for the whole layout
    bool operator==(const Element& other) const = default;

    void FireTrigger(const AsciiString& trigger) const; // the first one within that has it as its triggerIn

    // Texts
    void SetText(const AsciiString& text) const { SetProperty("text", text); }
    template <typename... Arguments> // from the game's texts, with "{0}" and so on filled in
    void SetTextByKey(const AsciiString& key, const Arguments&... arguments) const
    {
        SetText(Format(GetGameText(key), arguments...));
    }
    void SetInputText(const AsciiString& text) const; // of a field to type in
    void SetFontSize(int size) const { SetProperty("fontSize", float(size)); }

    // Looks
    void SetPosition(Vector2 position) const { SetProperty("position", Vector3{position.x, position.y, 0}); }
    void SetScale(Vector3 scale) const { SetProperty("scale", scale); }
    void SetWidth(float width) const { SetProperty("width", width); }
    void SetPercentageSize(Vector2 size) const { SetProperty("percentageSize", size); }
    void SetColour(Colour colour) const { SetProperty("colour", colour); }
    void SetTexture(const AsciiString& texture, const AsciiString& atlas = {}) const;
    void SetPicture(const Picture& picture) const; // of the game's tables
    void SetSkeleton(const AsciiString& file, const AsciiString& skeletonFile) const;
    void SetSkeletonSkin(const AsciiString& skin) const { SetProperty("spineSkin", skin); }
    void SetSkeletonAnimation(const AsciiString& name) const { SetProperty("animation", name); }
    void SetAnimationTime(const AsciiString& animation, float seconds) const; // it stays there

    template <typename T>
    void SetProperty(const AsciiString& property, const T& value) const
    {
        Change([property, value](Component& found) { ApplyProperty(found, property, value); });
    }
    void Change(ScreenFlow::Action action) const { ScreenFlow::GetInstance().Change(screen, path, std::move(action)); }

    // Events: they bring the element's name and the text that was kept for them
    void SetUserData(const AsciiString& text) const { SetProperty("userData", text); }
    Element Rename(const AsciiString& handle) const; // returns it with its new name
    void SubscribeTouches(bool isSubscribed) const;
    void SubscribeSlider() const;
    void SubscribeTextInput(bool isSubscribed) const; // which then takes only what names consist of

    // Pages of a swipie
    Element AddPage(const AsciiString& contentTemplate = {}) const;
    void ClearPages() const;
    void GoToPage(int page, bool isAnimated = true) const;
    void GoToPage(const Element& page, bool isAnimated = true) const;
    void GoToNextPage() const; // after the last comes the first

private:
    template <typename T>
    static void ApplyProperty(Component& element, const AsciiString& name, const T& value)
    {
        if (auto* property = element.GetPropertyMap().Find<T>(name))
            property->SetValue(value);
        else
            LogMissingProperty(element, name);
    }
    static void LogMissingProperty(const Component& element, const AsciiString& name);

    ScreenId screen = NoScreen;
    AsciiString path;
};
}
