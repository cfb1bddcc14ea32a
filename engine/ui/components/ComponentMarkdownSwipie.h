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
    ComponentMarkdownSwipie();

    Property<AsciiString> markdown{this, "markdown"};

    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
    void Update(float seconds) override;

protected:
    void OnChildAdded(GameCoreEntity& child, GameCore::AttachReason reason) override;

private:
    void BuildPages();
    static void BuildPage(ComponentSwipiePage& page, const MarkdownParagraph& paragraph);

    std::vector<MarkdownParagraph> paragraphs;
    static constexpr int Builds = 2; // the texts get their final width only after the first one
    int pendingBuilds = 0;
};
}
