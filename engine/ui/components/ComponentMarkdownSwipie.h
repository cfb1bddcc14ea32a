#pragma once

#include "engine/ui/components/ComponentSwipie.h"
#include "engine/ui/components/MarkdownParagraph.h"

namespace Tavrel
{
// Shows a small markdown text as a column of pages, one for each line. The template page needs a ComponentText
// "ParagraphText", whose colourisation lets bold words and links stand out, and a ComponentQuad "QuadBreak", which
// shows as a rule.
class ComponentMarkdownSwipie : public ComponentSwipie
{
public:
    Property<AsciiString> markdown{this, "markdown"};

    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
    void Update(float seconds) override;

protected:
    void OnChildAdded(GameCoreEntity& child, GameCore::AttachReason reason) override;

private:
    void BuildPages();
    static void BuildPage(ComponentSwipiePage& page, const MarkdownParagraph& paragraph);

    std::vector<MarkdownParagraph> paragraphs;
    int pendingBuilds = 0;
};
}
