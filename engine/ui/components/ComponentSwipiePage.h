#pragma once

#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel
{
class ComponentSwipie;

// A page of a swipie. Its content is whatever lies below it, or a copy of one of the swipie's content templates.
class ComponentSwipiePage : public ComponentVisual
{
public:
    Property<bool> sizeToPane{this, "sizeToPane", false}; // as large as the swipie
    Property<AsciiString> contentTemplate{this, "contentTemplate"};
    Property<AsciiString> contentId{this, "contentId"};     // the name of its content, which gives the page its size
    Property<bool> isSeparator{this, "isSeparator", false}; // the swipie never stops at it

    ComponentSwipie* GetOwnerSwipie() const;
    bool IsCountedPage() const { return enabled && !isSeparator; }

    ComponentVisual* GetContent() const;
    void SetContent(SmartPtr<ComponentVisual> content); // in place of the former; may be nothing
    void FitContent();
    bool isContentReady = false; // for the swipie: its template was copied

    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
};
}
