#pragma once

#include "engine/core/Format.h"
#include "game/screens/base/ScreenFlow.h"

namespace Tavrel
{
struct Picture;

// In the player's language. A text that not every string table has needs a substitute.
AsciiString GetGameText(const AsciiString& key);
AsciiString GetGameText(const AsciiString& key, const AsciiString& substitute);

// An element of a screen's layout, found by its handle. Changes are carried out once a frame, in the order of the
// calls:
//
//     layout["title"].SetTextByKey("WELCOME");
//     Element row = layout["list"].AddPage();
//     row["name"].SetText(skin.name);
//     row.FireTrigger("set_locked");
//
// Every screen has its whole layout as "layout". ["panel.title"] is short for ["panel"]["title"].
class Element
{
public:
    Element() = default; // for members that get their element later
    explicit Element(ScreenId screen, AsciiString path = {}) : screen(screen), path(std::move(path)) {}

    Element operator[](const AsciiString& handle) const; // within this one
    const AsciiString& GetPath() const { return path; }  // empty for the whole layout
    bool operator==(const Element& other) const = default;

    void FireTrigger(const AsciiString& trigger) const; // the first one within that has this triggerIn

    // Texts
    void SetText(const AsciiString& text) const { SetProperty("text", text); } // a key if the layout localises it
    template <typename... Arguments> // from the game's texts; fills in "{0}" and so on
    void SetTextByKey(const AsciiString& key, const Arguments&... arguments) const
    {
        SetText(Format(GetGameText(key), arguments...));
    }
    void SetInputText(const AsciiString& text) const; // sets the text of a text field
    void SetFontSize(int size) const { SetProperty("fontSize", float(size)); }

    // Looks
    void SetPosition(Vector2 position) const { SetProperty("position", Vector3{position.x, position.y, 0}); }
    void SetScale(Vector3 scale) const { SetProperty("scale", scale); }
    void SetWidth(float width) const { SetProperty("width", width); }
    void SetPercentageSize(Vector2 size) const { SetProperty("percentageSize", size); }
    void SetColour(Colour colour) const { SetProperty("colour", colour); }
    void SetTexture(const AsciiString& texture, const AsciiString& atlas = {}) const;
    void SetPicture(const Picture& picture) const; // takes a picture from the game's tables
    void SetSkeleton(const AsciiString& file, const AsciiString& skeletonFile) const;
    void SetSkeletonSkin(const AsciiString& skin) const { SetProperty("spineSkin", skin); }
    void SetSkeletonAnimation(const AsciiString& name) const { SetProperty("animation", name); }
    void SetAnimationTime(const AsciiString& animation, float seconds) const; // shows the animation at this moment

    template <typename T>
    void SetProperty(const AsciiString& property, const T& value) const
    {
        Change([property, value](Component& found) { ApplyProperty(found, property, value); });
    }
    void Change(ScreenFlow::Action action) const { ScreenFlow::GetInstance().Change(screen, path, std::move(action)); }

    // Events. They carry the element's handle and user data.
    void SetUserData(const AsciiString& text) const { SetProperty("userData", text); }
    Element Rename(const AsciiString& handle) const; // returns the element under its new name
    void SubscribeTouches(bool isSubscribed) const;
    void SubscribeSlider() const;
    void SubscribeTextInput(bool isSubscribed) const; // also limits the text to characters allowed in names

    // Pages of a swipie
    Element AddPage(const AsciiString& contentTemplate = {}) const;
    void ClearPages() const;
    void GoToPage(int page, bool isAnimated = true) const;
    void GoToPage(const Element& page, bool isAnimated = true) const;
    void LeafThrough() const; // to the next page, or back after the last one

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
