/*
 * Turns markdown text into the pages of a swipie, one page per parsed paragraph. A new text is
 * parsed at once, but the pages are built in the following updates, one pass in each, until
 * pendingBuilds reaches 0. A reset asks for the same passes without parsing again. Pages are
 * reused between builds, so BuildPage sets every property that depends on the kind of paragraph.
 */
#include "engine/ui/components/ComponentMarkdownSwipie.h"

#include "engine/ui/components/ComponentQuad.h"
#include "engine/ui/components/ComponentText.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentMarkdownSwipie, ComponentSwipie> registration("ComponentMarkdownSwipie",
                                                                                   {.isDrawn = TakesPart::No});

const AsciiString TextName = "ParagraphText";

float GetFontSize(MarkdownParagraph::Kind kind)
{
    constexpr float Headings[] = {50, 40, 30};
    constexpr float Others = 26;
    // The values of Kind serve as indices, so the order of its first three counts: 1 gives 40,
    // while 3 and above give 26.
    return size_t(kind) < std::size(Headings) ? Headings[size_t(kind)] : Others;
}
}

ComponentMarkdownSwipie::ComponentMarkdownSwipie()
{
    resetEvent.Add([this](Component&) { pendingBuilds = Builds; });
}

void ComponentMarkdownSwipie::OnChildAdded(GameCoreEntity& child, GameCore::AttachReason reason)
{
    ComponentSwipie::OnChildAdded(child, reason);
    auto* page = GameCore::Cast<ComponentSwipiePage>(&child);
    if (!page || !page->GetName().EqualsNoCase(std::string_view("SwipiePageTemplate")))
        return;
    // Pages take their full width from the swipie, but their height from their text, which
    // BuildPage sets. The paragraph text is created if the template lacks it; the rule isn't, and
    // BuildPage leaves a page without one untouched.
    page->percentageSizeEnabledX = true;
    page->percentageSizeEnabledY = false;
    page->percentageSize = Vector2{100, 100};
    page->percentageSizeEnabledX.SaveLoadedValue();
    page->percentageSizeEnabledY.SaveLoadedValue();
    page->percentageSize.SaveLoadedValue();
    const ComponentTypeDescriptor& textType = ComponentTypeDescriptor::Of<ComponentText>();
    if (auto* text = static_cast<ComponentText*>(page->GetOrCreateChild(TextName, textType)))
        text->autoSizeHeightToText = true;
}

void ComponentMarkdownSwipie::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentSwipie::OnPropertyChanged(property);
    if (&property != &markdown)
        return;
    paragraphs = MarkdownParagraph::Parse(markdown->View());
    pendingBuilds = Builds;
}

void ComponentMarkdownSwipie::Update(float seconds)
{
    ComponentSwipie::Update(seconds);
    scrollbarFadeOutRate = 0;
    if (pendingBuilds == 0)
        return;
    // With two builds pending, this update builds and leaves 1, and the next builds and leaves 0.
    // Wake makes sure that the next one comes.
    --pendingBuilds;
    BuildPages();
    Wake();
}

void ComponentMarkdownSwipie::BuildPages()
{
    // Must be set before the loop looks the pages up by index. A page that doesn't exist yet is
    // skipped and gets another chance in the next build.
    numPages = int32_t(paragraphs.size());
    numPages.SaveLoadedValue();
    for (size_t i = 0; i < paragraphs.size(); ++i)
        if (ComponentSwipiePage* page = GetPage(int(i)))
            BuildPage(*page, paragraphs[i]);
}

void ComponentMarkdownSwipie::BuildPage(ComponentSwipiePage& page, const MarkdownParagraph& paragraph)
{
    using Kind = MarkdownParagraph::Kind;
    constexpr float BulletMargin = 30;

    auto* text = GameCore::Cast<ComponentText>(page.FindChild(TextName));
    auto* rule = GameCore::Cast<ComponentQuad>(page.FindChild("QuadBreak"));
    if (!text || !rule)
        return;
    const bool isRule = paragraph.kind == Kind::Rule;
    const bool isEmpty = paragraph.text.empty();
    // Other kinds get the loaded margin back, because the page may have held a bullet before.
    page.layoutMarginsLeft = paragraph.kind == Kind::Bullet ? BulletMargin : page.layoutMarginsLeft.GetLoadedValue();
    text->fontSize = GetFontSize(paragraph.kind);
    text->text = isEmpty ? "|" : paragraph.text.c_str(); // an empty line needs some text to have a height
    text->visible = !isRule && !isEmpty;
    text->autoSizeHeightToText = true;
    rule->enabled = isRule;
    // The text has to be laid out with its new size and content before the page copies its height.
    text->RefreshText();
    page.height = *text->height;
    // An image paragraph keeps its page, so that indices still match the paragraphs, but the page
    // is switched off.
    page.enabled = paragraph.kind != Kind::Image;
}
}
