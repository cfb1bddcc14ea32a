/*
 * Builds the shop's pages from a fixed table of shelf plans and keeps them up to date.
 * BuildShelves creates the empty pages and tabs, with the gift in front, and FillShelf then adds
 * the cards of one shelf per call. Refresh measures each shelf from the item tables and the
 * profile, and a width of 0 closes it; the tabs, the scrolling and the choice of the first shelf
 * all go by that width. Shelves, plans and tabs share one index, so their order must stay the
 * same.
 */
#include "engine/ui/components/ComponentSwipie.h"
#include "engine/ui/components/Handles.h"
#include "game/defs/DefShopItem.h"
#include "game/defs/GameProperties.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/LoginCalendar.h"
#include "game/profile/parts/ShopState.h"
#include "game/profile/parts/Wallet.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/shop/ShopRequests.h"
#include "game/screens/shop/ShopScreen.h"
#include "game/services/StorePurchases.h"

#include <algorithm>

// The shop's shelves and cards
namespace Tavrel
{
namespace
{
// A shelf starts with cards of full height. The rest is in two rows, with the cheaper items on top.
struct ShelfPlan
{
    ShopCategory category;
    const char* title;
    const char* tabTitle;
    // Page template for the cards of full height; the others sit in columns made from
    // template_small.
    const char* fullCard;
    // An upper limit, which CountFullCards reduces to the number of items there are.
    size_t fullCards;
};
constexpr size_t All = SIZE_MAX;
// Plans[i] describes shelves[i]. FillShelf, Refresh and ShowShelf rely on that, so a new entry
// also shifts the shelves and tabs after it.
constexpr ShelfPlan Plans[] = {
    {ShopCategory::Offer, "SPECIAL_OFFER", "SHOP_OFFERS", "template_special", All},
    {ShopCategory::Gems, "SHOP_GEMS", "SHOP_GEMS", "template_large", 0},
    {ShopCategory::Gold, "SHOP_COINS", "SHOP_COINS", "template_large", 1},
    {ShopCategory::Gacha, "SHOP_RESEARCH", "SHOP_RESEARCH", "template_large", All},
    {ShopCategory::Energy, "SHOP_ENERGY", "SHOP_ENERGY", "template_large", All},
};

// In units of the shelves, which the layout scales
constexpr float GiftWidth = 250;
constexpr float SpecialWidth = 335;
constexpr float CardWidth = 230;
constexpr float BackingMargin = 20;
constexpr float ShelfMargin = 40;

const std::vector<ShopItemMeta>& GetItems(const ShelfPlan& plan)
{
    return GetMetaTables()->GetShopCategory(plan.category);
}

size_t CountFullCards(const ShelfPlan& plan) { return std::min(plan.fullCards, GetItems(plan).size()); }
// Rounded up, so that an odd item still gets a column. Six coin items make 1 full card and (5 + 1)
// / 2 = 3 columns.
size_t CountColumns(const ShelfPlan& plan) { return (GetItems(plan).size() - CountFullCards(plan) + 1) / 2; }

// Needs no cards, so a shelf has its width before it is filled. Six coin items, if at least one is
// sold, take 230 * (1 + 3) = 920.
float MeasureCards(const ShelfPlan& plan) // 0 if the shelf is closed
{
    const auto& items = GetItems(plan);
    if (std::none_of(items.begin(), items.end(), IsSold))
        return 0;
    // Only live offers take up room, as RefreshCard disables the pages of the others. Two live
    // ones need 670.
    if (plan.category == ShopCategory::Offer)
        return SpecialWidth * float(std::count_if(items.begin(), items.end(), FindLiveOffer));
    if (plan.category == ShopCategory::Gacha && !GetProfile()->sections.IsUnlocked(GameSection::Powerups))
        return 0;
    return CardWidth * float(CountFullCards(plan) + CountColumns(plan));
}
}

void ShopScreen::BuildShelves()
{
    layout["swipie_shop"].ClearPages();
    layout["swipie_shortcuts"].ClearPages();
    shelves.clear();
    cards.clear();
    // Goes in before the shelves, so that the gift is page 0, where ShowShelf and the first tab
    // lead.
    AddGift();
    for (const ShelfPlan& plan : Plans)
    {
        Shelf& shelf =
            shelves.emplace_back(Shelf{layout["swipie_shop"].AddPage(), layout["swipie_shortcuts"].AddPage()});
        shelf.page["section_title"].SetText(plan.title);
        shelf.tab["tab_title"].SetText(plan.tabTitle);
        // The index of this shelf, which OnEvent reads back when the tab is pressed.
        shelf.tab["button_tab_shortcut"].SetUserData(Format("{0}", shelves.size() - 1));
    }
    shownPage = {};
    filledShelves = 0;
    // Its call of Refresh also gives the shelves that are still empty their widths, so tabs work
    // for them at once.
    FillShelf(); // the player sees the others a little later
}

void ShopScreen::FillShelf()
{
    // There must be a shelf left to fill, as the index isn't checked here. OnUpdateRunning
    // compares the count first, and ShowShelf stops at the shelf it needs.
    const size_t shelf = filledShelves++;
    const ShelfPlan& plan = Plans[shelf];
    const auto& items = GetItems(plan);
    const Element swipie = shelves[shelf].page["swipie_content"];
    const size_t fullCards = CountFullCards(plan);
    const size_t columns = CountColumns(plan);
    swipie.ClearPages();
    for (size_t i = 0; i < fullCards; ++i)
        AddCard(items[i], shelf, swipie.AddPage(plan.fullCard));
    for (size_t column = 0; column < columns; ++column)
    {
        const Element inner = swipie.AddPage("template_small")["swipie_content"];
        inner.ClearPages();
        // Stepping by the number of columns puts the earlier items in the top row. With 6 items, 1
        // full card and 3 columns, the columns hold items 1 and 4, 2 and 5, and 3 alone.
        for (size_t i = fullCards + column; i < items.size(); i += columns)
            AddCard(items[i], shelf, inner.AddPage());
    }
    Refresh();
}

void ShopScreen::AddGift()
{
    gift = {};
    // Makes RefreshGift colour the new card even if the day hasn't changed.
    shownGift.reset();
    if (!GameProperties::Get().hasDailyLogin || !GetProfile()->sections.IsUnlocked(GameSection::Missions))
        return;
    const Element page = layout["swipie_shop"].AddPage();
    page["swipie_content"].ClearPages();
    page["section_title"].SetText("SHOP_GIFT");
    SetWidth(page, GiftWidth);
    gift = page["swipie_content"].AddPage("template_gift")["button_gift"];
    layout["swipie_shop"].Change(
        [](Component& pages)
        {
            if (!FindByHandles(pages, "button_gift")) // the layout has no gift
                GameCore::Cast<ComponentSwipie>(&pages)->numPages = 0;
        });
}

// The seven days of this week, and whether today's gift is waiting
void ShopScreen::RefreshGift()
{
    constexpr int Week = 7;
    constexpr Colour Taken = Colour::FromBytes(47, 196, 107);
    constexpr Colour Today = Colour::FromBytes(255, 122, 51);
    constexpr Colour Later = Colour::FromBytes(217, 195, 180);

    // Happens on every call, even when there is no card to update.
    GetProfile()->calendar.AdvanceDay();
    const DailyLogin& login = GetProfile()->calendar.GetLogin();
    const std::pair shown{login.day, login.isRewardClaimed};
    if (gift == Element() || shownGift == shown)
        return;
    shownGift = shown;
    for (int i = 0; i < Week; ++i)
    {
        // Days count from 0. On day 9 the week starts at 9 / 7 * 7 = 7, so day_3 is today. Once
        // the gift is claimed the limit rises to 10, and day 9 is coloured as taken too.
        const int day = login.day / Week * Week + i;
        gift[Format("day_{0}", i + 1)].SetColour(day < login.day + login.isRewardClaimed ? Taken
                                                 : day == login.day                      ? Today
                                                                                         : Later);
    }
    gift.FireTrigger(login.isRewardClaimed ? "set_taken" : "set_waiting");
}

// The gift has no tab; the first one stays marked beside it.
void ShopScreen::MarkTab(const AsciiString& openPage)
{
    shownPage = openPage;
    const auto isOpen = [&](const Shelf& shelf) { return shelf.width > 0 && shelf.page.GetPath() == openPage; };
    // After a rebuild shownPage is empty, so the search falls through to the first open shelf. If
    // all shelves are closed, no tab is marked.
    auto marked = std::find_if(shelves.begin(), shelves.end(), isOpen);
    if (marked == shelves.end())
        marked = std::find_if(shelves.begin(), shelves.end(), [](const Shelf& shelf) { return shelf.width > 0; });
    for (const Shelf& shelf : shelves)
        shelf.tab.FireTrigger(marked != shelves.end() && &shelf == &*marked ? "mark_open" : "mark_closed");
}

void ShopScreen::AddCard(const ShopItemMeta& item, size_t shelf, const Element& page)
{
    // The reference holds only until the next card is added, since the vector may then move its
    // elements.
    const Card& card = cards.emplace_back(Card{&item, shelf, page["button_item"]});
    // OnEvent gets the id back with pack_pressed and pack_focus and finds the item by it.
    card.button.SetUserData(item.id);
    if (const DefShopItem* look = GetDefs<DefShopItem>().FindById(item.id))
    {
        card.button["text_pack_title"].SetText(look->title);
        card.button["offer_pack"].SetPicture(look->icon);
        if (!look->backing.texture.IsEmpty())
            card.button["offer_backing"].SetPicture(look->backing);
        if (item.category == ShopCategory::Offer)
            ShowOfferPicture(card.button, *look, look->animation);
        ShowTag(card.button, *look);
    }
    if (item.category == ShopCategory::Offer)
    {
        constexpr size_t MaxBullets = 3;
        ShowContents(card.button, item, MaxBullets);
        GetProfile()->shop.SetOfferDiscovered(item.id, true);
    }
    else
        card.button["text_pack_value"].SetText(Format("+{0}", FormatThousands(int(item.amount))));
    switch (item.currency)
    {
    case ShopCurrency::HC:
        card.button.FireTrigger("price_hc");
        card.button["text_hc_value"].SetText(FormatThousands(int(item.price)));
        break;
    case ShopCurrency::RealMoney:
        card.button.FireTrigger("price_real_money");
        card.button["text_real_money_value"].SetText("-"); // until the store sends the price
        break;
    case ShopCurrency::Ad: card.button.FireTrigger("price_video"); break;
    }
}

void ShopScreen::Refresh()
{
    shownSecond = GetProfile()->Now();
    // Has to run before the loops, which work out widths and cards from the shop's state.
    GetProfile()->shop.Update();
    for (size_t i = 0; i < shelves.size(); ++i)
        RefreshShelf(shelves[i], MeasureCards(Plans[i]));
    for (const Card& card : cards)
        RefreshCard(card);
}

void ShopScreen::RefreshShelf(Shelf& shelf, float width)
{
    // The width starts at -1, which MeasureCards can't return, so the first call sets the shelf up
    // even if it is closed. After that the triggers fire only on a change.
    if (shelf.width == width)
        return;
    shelf.width = width;
    shelf.page.FireTrigger(width > 0 ? "enable_section" : "disable_section");
    shelf.tab.FireTrigger(width > 0 ? "enable_shortcut" : "disable_shortcut");
    SetWidth(shelf.page, width);
    // Passed as a copy, because MarkTab takes a reference and assigns it to shownPage itself.
    MarkTab(AsciiString(shownPage)); // its own may have closed
}

void ShopScreen::SetWidth(const Element& page, float cards)
{
    // Cards of 460 units give a backing of 480 and a section and page of 500.
    page["swipie_content"].SetWidth(cards);
    page["section_backing"].SetWidth(cards + BackingMargin);
    page["section_content"].SetWidth(cards + ShelfMargin);
    page.SetWidth(cards + ShelfMargin);
}

// Offers expire, and videos become available again.
void ShopScreen::RefreshCard(const Card& card)
{
    const ShopItemMeta& item = *card.item;
    if (item.category == ShopCategory::Offer)
    {
        card.button.FireTrigger(FindLiveOffer(item) ? "enable_page" : "disable_page");
        card.button.FireTrigger(item.hours >= 1 ? "enable_timer" : "disable_timer");
    }
    if (item.currency == ShopCurrency::HC)
        card.button.FireTrigger(GetProfile()->wallet.Get(Currency::HC) >= int(item.price) ? "price_open"
                                                                                          : "price_locked");
    const ShopItemState* state = GetProfile()->shop.GetItem(item.id);
    if (!state)
        return;
    if (item.currency == ShopCurrency::Ad)
    {
        card.button["ads_value"].SetText(Format("{0}/{1}", state->adsLeft, item.count));
        // With 4 of 5 videos left the timer is already shown, but the price is locked only at 0.
        card.button.FireTrigger(state->adsLeft < item.count ? "enable_timer_video" : "disable_timer_video");
        card.button.FireTrigger(state->adsLeft > 0 ? "price_open" : "price_locked");
    }
    card.button["timer"].SetText(FormatDuration(GetProfile()->shop.SecondsUntilChange(*state)));
}

void ShopScreen::ShowShelf(std::optional<ShopCategory> section)
{
    // The beginning is also the fallback: it stays in view if no section was asked for or its
    // shelf is closed.
    layout["swipie_shop"].GoToPage(0, false);
    for (size_t i = 0; i < shelves.size(); ++i)
        if (section == Plans[i].category && shelves[i].width > 0)
        {
            // FillShelf can only take the next shelf, so the ones before this are filled as well.
            // Without it the search below would find no card to focus.
            while (filledShelves <= i)
                FillShelf();
            GoToShelf(shelves[i]);
            const auto first =
                std::find_if(cards.begin(), cards.end(), [i](const Card& card) { return card.shelf == i; });
            if (first != cards.end() && IsSteeredByController())
                SetFocusTarget(first->button);
        }
}

void ShopScreen::GoToShelf(const Shelf& shelf)
{
    layout["swipie_shop"].GoToPage(shelf.page, false);
    MarkTab(shelf.page.GetPath());
    // OnUpdateRunning counts this down, and OnEvent ignores page changes until it has run out.
    tabTime = 0.6f; // the last shelf can't scroll far enough to mark its own tab
}
}
