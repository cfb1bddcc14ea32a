#pragma once

#include "engine/ui/components/ComponentGenericPage.h"

namespace Tavrel
{
class ComponentSwipie;

// A page of a swipie. Its content is its own children, or a copy of one of the swipie's content templates.
class ComponentSwipiePage : public ComponentGenericPage
{
public:
    Property<bool> sizeToPane{this, "sizeToPane", false}; // takes the swipie's size
    Property<AsciiString> contentTemplate{this, "contentTemplate"};
    Property<AsciiString> contentId{this, "contentId"};     // name of the child that determines the page's size
    Property<bool> isSeparator{this, "isSeparator", false}; // the swipie never stops here

    ComponentSwipie* GetOwnerSwipie() const;
    bool IsCountedPage() const { return enabled && !isSeparator; }

    ComponentVisual* GetContent() const { return content.Get(); }
    void SetContent(SmartPtr<ComponentVisual> newContent); // replaces the old content; may be null
    void FitContent();
    void SetExpanded(bool value); // for content that expands
    bool isContentReady = false;  // set by the swipie when it has copied the template

    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
    void OnTouchDown(Vector2 point, bool& handled) override;
    void OnTouchUp(Vector2 point, bool& handled) override;
    bool GetDropDownValues(const AsciiString& key, std::vector<AsciiString>& values) const override;

private:
    void FollowContent();

    // Listeners for the content. Since it may have left its page, they look for the current one.
    static ComponentSwipiePage* FindPageOf(const Component& content);
    static void OnContentChanged(Component& content, UIPropertyMapEntryGeneric& property);
    static void OnContentExpanding(Component& content);
    static void OnContentContracting(Component& content);

    GameCore::GameCoreEntityWeakPtr<ComponentVisual> content;
    bool isExpanded = false;
    bool isFitting = false;
};
}
