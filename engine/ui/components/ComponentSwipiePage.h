#pragma once

#include "engine/ui/components/ComponentGenericPage.h"

namespace Tavrel
{
class ComponentSwipie;

// A page of a swipie. Its content is whatever lies below it, or a copy of one of the swipie's content templates.
class ComponentSwipiePage : public ComponentGenericPage
{
public:
    Property<bool> sizeToPane{this, "sizeToPane", false}; // as large as the swipie
    Property<AsciiString> contentTemplate{this, "contentTemplate"};
    Property<AsciiString> contentId{this, "contentId"};     // the name of the child that gives the page its size
    Property<bool> isSeparator{this, "isSeparator", false}; // the swipie never stops at it

    ComponentSwipie* GetOwnerSwipie() const;
    bool IsCountedPage() const { return enabled && !isSeparator; }

    ComponentVisual* GetContent() const { return content.Get(); }
    void SetContent(SmartPtr<ComponentVisual> newContent); // in place of the former; may be nothing
    void FitContent();
    void SetExpanded(bool value); // when its content is an item that expands
    bool isContentReady = false;  // for the swipie: its template was copied

    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
    void OnTouchDown(Vector2 point, bool& handled) override;
    void OnTouchUp(Vector2 point, bool& handled) override;
    bool GetDropDownValues(const AsciiString& key, std::vector<AsciiString>& values) const override;

private:
    void FollowContent();

    // Listeners of the content, which may have left its page since
    static ComponentSwipiePage* FindPageOf(const Component& content);
    static void OnContentChanged(Component& content, UIPropertyMapEntryGeneric& property);
    static void OnContentExpanding(Component& content);
    static void OnContentContracting(Component& content);

    GameCore::GameCoreEntityWeakPtr<ComponentVisual> content;
    bool isExpanded = false;
    bool isFitting = false;
};
}
