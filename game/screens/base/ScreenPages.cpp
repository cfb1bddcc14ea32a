/*
 * Adds, clears and turns pages in swipies that are named by element. No method here touches a
 * swipie itself: each hands flow.Change the screen's id, the swipie's name and a function, which
 * ForSwipie wraps so that it acts only on an element of the right type. These functions hold
 * copies of their arguments, so they don't depend on the caller's variables.
 */
#include "engine/ui/components/ComponentSwipie.h"
#include "game/screens/base/ScreenBase.h"

// What screens do with the pages of their swipies.
namespace Tavrel
{
namespace
{
template <typename Change>
ScreenFlow::Action ForSwipie(Change change)
{
    return [change](Component& element)
    {
        // An element of another type is left alone, without any report.
        if (auto* swipie = GameCore::Cast<ComponentSwipie>(&element))
            change(*swipie);
    };
}

void ShowPage(ComponentSwipie& swipie, int page, bool isAnimated)
{
    // A page that the swipie doesn't have leaves it where it is.
    if (!swipie.GetPage(page))
        return;
    if (isAnimated)
        swipie.targetPage = page;
    else
        swipie.JumpToPage(page);
}
}

AsciiString ScreenBase::AddPage(const AsciiString& swipie, const AsciiString& contentTemplate)
{
    // Taken outside the change, so that the caller gets the name even if no page could be made.
    const AsciiString name = NextElementId();
    flow.Change(id, swipie,
                ForSwipie(
                    [name, contentTemplate](ComponentSwipie& found)
                    {
                        // Pages count from 0, so the old count is the new page's number: with 3
                        // pages, it is 3 and numPages becomes 4.
                        const int number = found.GetPageCount();
                        found.numPages = number + 1;
                        ComponentSwipiePage* page = found.GetPage(number);
                        if (!page)
                            return;
                        page->handle = name;
                        if (!contentTemplate.IsEmpty())
                            page->contentTemplate = contentTemplate;
                        found.LoadPage(*page); // what comes next may change its elements
                    }));
    return name;
}

void ScreenBase::ClearPages(const AsciiString& swipie)
{
    flow.Change(id, swipie, ForSwipie([](ComponentSwipie& found) { found.numPages = 0; }));
}

void ScreenBase::GoToPage(const AsciiString& swipie, int page, bool isAnimated)
{
    flow.Change(id, swipie, ForSwipie([=](ComponentSwipie& found) { ShowPage(found, page, isAnimated); }));
}

void ScreenBase::GoToPage(const AsciiString& swipie, const AsciiString& page, bool isAnimated)
{
    flow.Change(id, swipie,
                ForSwipie(
                    [=](ComponentSwipie& found)
                    {
                        // The first page with this handle wins; without one, nothing moves.
                        for (int i = 0; i < found.GetPageCount(); ++i)
                            if (const ComponentSwipiePage* candidate = found.GetPage(i);
                                candidate && *candidate->handle == page)
                                return ShowPage(found, i, isAnimated);
                    }));
}

void ScreenBase::GoToNextPage(const AsciiString& swipie)
{
    flow.Change(id, swipie,
                ForSwipie(
                    [](ComponentSwipie& found)
                    {
                        // An empty swipie would mean a division by zero. The last page leads to
                        // the first: of 3 pages, 2 gives (2 + 1) % 3 = 0.
                        if (const int count = found.GetPageCount())
                            found.targetPage = (found.currentPage + 1) % count;
                    }));
}
}
