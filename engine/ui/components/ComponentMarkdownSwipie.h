#pragma once

#include "engine/ui/components/ComponentSwipie.h"
#include "engine/ui/components/MarkdownParagraph.h"

namespace Tavrel
{
// Shows a short markdown text as a column of pages, one per line. The template page needs a ComponentText
// "ParagraphText", with colourisation turned on for bold words and links, and a ComponentQuad "QuadBreak" for
// horizontal rules.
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
