/*
 * Runs the wardrobe screen: it lists the current page's skins, lets the player try one on, and
 * wears it or leads to its purchase. Events go from OnEvent to the page, which holds filters and
 * selection, and then the Show and Fill methods write the new state to the layout. FillList makes
 * the cells anew, as a change of page, filters or language needs; FillCells just updates the cells
 * that are there. The purchase itself happens in another popup, which reads the selection from
 * here and can ask for an update through RefreshSoon.
 */
#include "game/screens/gear/SkinsScreen.h"

#include "engine/ui/components/Handles.h"
#include "game/defs/DefEvent.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/ShopState.h"
#include "game/profile/parts/Wallet.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/events/CrossPromotionPopup.h"
#include "game/screens/menu/MainMenuScreen.h"
#include "game/screens/menu/NewsPopups.h"
#include "game/screens/shop/ShopRequests.h"
#include "game/services/AnalyticsRecorder.h"

namespace Tavrel
{
namespace
{
const RegisterScreen<SkinsScreen> registration(PopupSkins);

// FillList starts a new row after this many cells, and scrolling divides a cell's index by it to
// find the row: index 7 is in row 2, counted from 0.
constexpr size_t CellsInRow = 3;

void PlaySound(const char* cue) { GameSoundManager::GetInstance()->PlaySound(cue); }

// Ties a filter value to the event that toggles it and the element that shows its state, so
// ShowFilters and ChangeFilters can share the tables.
template <typename T>
struct FilterButton
{
    T value;
    const char* event;
    const char* element;
};

constexpr FilterButton<DefCharacterSkin::Character> CharacterButtons[] = {
    {DefCharacterSkin::Character::Telmo, "telmo_pressed", "button_telmo"},
    {DefCharacterSkin::Character::Wenna, "wenna_pressed", "button_wenna"},
    {DefCharacterSkin::Character::Robotelmo, "robotelmo_pressed", "button_robotelmo"},
    {DefCharacterSkin::Character::Dorsk, "osric_pressed", "button_osric"},
};

constexpr FilterButton<SkinRarity> RarityButtons[] = {
    {SkinRarity::Uncommon, "common_pressed", "button_uncommon"},
    {SkinRarity::Rare, "rare_pressed", "button_rare"},
    {SkinRarity::Epic, "epic_pressed", "button_epic"},
    {SkinRarity::Legendary, "legendary_pressed", "button_legendary"},
};

constexpr FilterButton<SkinPage::Locks> LocksButtons[] = {
    {SkinPage::Locks::Locked, "locked_pressed", "button_locked"},
    {SkinPage::Locks::Unlocked, "unlock_pressed", "button_unlock"},
};

// Indexed by the rarity's number, so the order must match SkinRarity. FillCell leaves out rarities
// past Legendary, which have no entry.
constexpr const char* RarityTriggers[] = {"set_uncommon", "set_rare", "set_epic", "set_legendary"};

// What the button for this skin does: wears it, sells it, or says how to get it
const char* GetInfoTrigger(const SkinPage& page, const DefSkin& skin)
{
    const bool isForSale = skin.getBy == SkinGetBy::HC;
    const bool isGiven = skin.getBy == SkinGetBy::Prestige || page.IsFromEvent(skin) || page.IsDailyLoginReward(skin) ||
                         GetMetaTables()->FindOfferWithContent(skin.GetId().View());
    // The first match decides, so an owned skin is not offered for sale. A skin sold for HC counts
    // as for sale even if an event or an offer has it too.
    return page.IsWorn(skin)                                                     ? "set_info_equipped"
           : page.IsOwned(skin)                                                  ? "set_info_equip"
           : !isForSale && isGiven                                               ? "set_get_it_enable"
           : isForSale && GetProfile()->wallet.Get(Currency::HC) >= skin.priceHC ? "set_buy_enable"
                                                                                 : "set_buy_disable";
}
}

// The cast holds because this page selects among DefHeroSkin alone; a null selection stays null.
const DefHeroSkin* SkinsScreen::GetSelectedHeroSkin() const
{
    return static_cast<const DefHeroSkin*>(heroes.GetSelected());
}

const DefJetpackSkin* SkinsScreen::GetSelectedJetpackSkin() const
{
    return static_cast<const DefJetpackSkin*>(jetpacks.GetSelected());
}

// Entering and leaving

void SkinsScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    GetProfile()->sections.SetDiscovered(GameSection::Skins, true);
    heroes.ClearFilters();
    jetpacks.ClearFilters();
    // A refresh still due from the last visit is dropped, since ShowPage fills the list from the
    // current state anyway.
    isRefreshDue = areGiftsOpen = false;
    ShowEventBackground();
    ShowPage(GetRequest<SkinsRequest>().isForJetpacks);
    for (const Cell& cell : cells)
        if (cell.skin == GetPage().GetWorn())
            SetFocusTarget(cell.element, 2); // once the list has it
}

// Takes off skins that the player only tried on.
void SkinsScreen::OnExitRunning()
{
    heroes.ClearSelection();
    jetpacks.ClearSelection();
}

// Promotions and offers may have brought the skin.
void SkinsScreen::OnUpdateRunning(float, float)
{
    // The previous value reveals the frame in which the popups close, and then the cells are
    // refreshed in any case. A refresh asked for by RefreshSoon comes earlier, as soon as the
    // popup is open and no reward is still arriving. The inner exchange runs just when the screen
    // is covered, so the request waits until then and is served once.
    const bool wereGiftsOpen = std::exchange(areGiftsOpen, Screens().IsOpenOrPending(PopupCrossPromotion) ||
                                                               Screens().IsOpenOrPending(PopupReward));
    const bool isCovered = areGiftsOpen && !Screens().IsArriving(PopupReward);
    if ((isCovered && std::exchange(isRefreshDue, false)) || (wereGiftsOpen && !areGiftsOpen))
        Refresh();
}

void SkinsScreen::OnLanguageChanged()
{
    FillList();
    ShowChoice();
}

// What it shows

void SkinsScreen::ShowPage(bool isItForJetpacks)
{
    // Set first, because GetPage depends on it. Clearing both selections keeps at most one skin
    // tried on, and FillList must come before ShowWornCell, which looks through the cells.
    isForJetpacks = isItForJetpacks;
    heroes.ClearSelection();
    jetpacks.ClearSelection();
    layout.FireTrigger(isForJetpacks ? "set_menu_jetpack" : "set_menu_skins");
    GetAnalytics().SendDiscovery(isForJetpacks ? "skins_jetpack" : "skins_hero");
    ShowFilters();
    FillList();
    ShowWornCell();
    ShowChoice();
}

// Rolls to the skin that he wears, with the row above it.
void SkinsScreen::ShowWornCell()
{
    // With the worn skin at index 7, in row 2, the list goes to row 1; for row 0 the max prevents
    // page -1. If the filters hide the skin, the list stays where it is.
    for (size_t i = 0; i < cells.size(); ++i)
        if (cells[i].skin == GetPage().GetWorn())
            layout[Format("swipie_{0}_row", GetPage().GetName())].GoToPage(std::max(int(i / CellsInRow) - 1, 0), false);
}

// Without a filter Shows is true for each value, so the whole group of buttons is on; choosing one
// leaves just that one on.
void SkinsScreen::ShowFilters()
{
    const SkinPage& page = GetPage();
    const auto show = [&](const auto& buttons)
    {
        for (const auto& button : buttons)
            layout[button.element].FireTrigger(page.Shows(button.value) ? "set_on" : "set_off");
    };
    if (!isForJetpacks)
        show(CharacterButtons);
    show(RarityButtons);
    show(LocksButtons);
}

void SkinsScreen::ShowChoice()
{
    ShowWorn();
    ShowOutfit();
    ShowInfo();
}

// The menu behind appears when this screen fades, so there the hero never has what he only tries on.
void SkinsScreen::ShowWorn()
{
    if (auto* menu = Screens().Find<MainMenuScreen>())
    {
        menu->RefreshSkins();
        menu->RefreshJetpackAnimation(MainMenuScreen::JetpackMove::Idle);
    }
    for (const SkinPage* page : {&heroes, &jetpacks})
        if (const DefSkin* worn = page->GetWorn())
            layout[Format("skin_{0}", page->GetName())].SetPicture(worn->icon);
}

void SkinsScreen::ShowOutfit() { ShowHero(layout["spine_telmo"], GetSelectedHeroSkin(), GetSelectedJetpackSkin()); }

// What it says below the hero
void SkinsScreen::ShowInfo()
{
    const SkinPage& page = GetPage();
    // With nothing tried on, the worn skin is described, and the button says that it is equipped.
    const DefSkin* skin = page.GetSelected() ? page.GetSelected() : page.GetWorn();
    if (!skin)
        return;
    const Element info = layout["chosen_skin"];
    info["skin_desc"].SetText(skin->description);
    info["button_skin_info"].FireTrigger(GetInfoTrigger(page, *skin));
    for (const char* button : {"buy", "too_dear"})
        info[Format("button_skin_info.{0}.buy_cost_value", button)].SetText(FormatThousands(skin->priceHC));
}

// Some layouts have a description and a button on every cell instead.
void SkinsScreen::ShowInfoInCell(const SkinPage& page, const Cell& cell)
{
    const char* trigger = page.GetSelected() == cell.skin ? GetInfoTrigger(page, *cell.skin) : "set_disable";
    // The callback holds copies of the cell and the trigger, so it doesn't depend on the cells
    // vector staying as it is.
    cell.element.Change(
        [cell, trigger](Component& element)
        {
            if (!FindByHandles(element, "button_skin_info"))
                return;
            cell.element["skin_desc"].SetText(cell.skin->description);
            cell.element["button_skin_info"].FireTrigger(trigger);
        });
}

void SkinsScreen::FillList()
{
    const SkinPage& page = GetPage();
    const Element rows = layout[Format("swipie_{0}_row", page.GetName())];
    // The cells hold elements of these pages, so both are emptied together.
    rows.ClearPages();
    cells.clear();
    Element row;
    for (const DefSkin* skin : page.FindListed())
    {
        // True for the indexes 0, 3, 6 and so on: seven skins give rows of 3, 3 and 1.
        if (cells.size() % CellsInRow == 0)
            row = rows.AddPage();
        const Element cell = row[Format("swipie_{0}_column", page.GetName())].AddPage();
        const Element button = cell[Format("button_{0}", page.GetName())];
        cells.push_back({skin, button.Rename(Format("button_{0}", skin->GetId()))}); // scripts find it by this name
        // Try and ScrollTo get this id back as the event's inheritedUserData.
        cells.back().element.SetUserData(skin->GetId());
        FillCell(page, cells.back());
    }
    layout.FireTrigger(cells.empty() ? "set_enable_not_found" : "set_disable_not_found");
}

// Runs again on cells that are already filled, so the lock and the selection are set both ways,
// not just when they apply.
void SkinsScreen::FillCell(const SkinPage& page, const Cell& cell)
{
    const DefSkin& skin = *cell.skin;
    cell.element["skin_icon"].SetPicture(skin.icon);
    cell.element["skin_name"].SetText(skin.name);
    cell.element["buy_cost_value"].SetText(skin.getBy == SkinGetBy::HC ? FormatThousands(skin.priceHC)
                                                                       : AsciiString("?"));
    if (skin.isRandom)
        cell.element.FireTrigger("set_random");
    else if (skin.rarity <= SkinRarity::Legendary)
        cell.element.FireTrigger(RarityTriggers[size_t(skin.rarity)]);

    if (page.IsDailyLoginReward(skin))
        cell.element.FireTrigger("set_icon_login");
    else if (skin.getBy == SkinGetBy::Prestige)
        cell.element.FireTrigger("set_icon_prestige");
    else if (page.IsFromEvent(skin))
    {
        cell.element.FireTrigger("set_icon_event");
        cell.element["icon_event"].SetPicture(skin.seasonEvent.icon);
    }
    cell.element.FireTrigger(!page.IsOwned(skin) ? "set_locked" : page.IsWorn(skin) ? "set_equipped" : "set_unlock");
    cell.element.FireTrigger(page.GetSelected() == &skin ? "set_selected" : "set_unselected");
    ShowInfoInCell(page, cell);
}

// Keeps the cells and their order. The filters aren't applied anew, so a skin bought while Locked
// is chosen stays listed until FillList runs.
void SkinsScreen::FillCells()
{
    for (const Cell& cell : cells)
        FillCell(GetPage(), cell);
}

void SkinsScreen::Refresh()
{
    FillCells();
    ShowChoice();
}

// What the player does

void SkinsScreen::OnEvent(const ScreenEvent& event)
{
    // ChangeFilters stands last below because asking it also toggles the filter. Try doesn't
    // change the outfit itself; that waits for anim_event_outfit_hidden.
    if (event.kind != ScreenEvent::Kind::Trigger)
        return;
    if (event.Is("skins_hero_pressed") || event.Is("skins_jetpack_pressed"))
        ShowPage(event.Is("skins_jetpack_pressed"));
    else if (event.Is("anim_event_outfit_hidden"))
        ShowOutfit();
    else if (event.Is("hero_pressed") || event.Is("jetpack_pressed"))
        Try(event.inheritedUserData);
    else if (event.Is("hero_focus") || event.Is("jetpack_focus"))
        ScrollTo(event.inheritedUserData);
    else if (event.Is("equip_pressed"))
        Wear();
    else if (event.Is("buy_pressed"))
        Buy();
    else if (event.Is("buy_pressed_locked"))
        ExplainPrice();
    else if (event.Is("dev_notes_pressed"))
        Screens().Open(PopupDevNotes, NoteRequest{"note_skins.tex", "TIP_SKINS_1"});
    else if (event.Is("get_it_pressed"))
        ExplainHowToGet();
    else if (ChangeFilters(event))
    {
        ShowFilters();
        FillList();
    }
}

bool SkinsScreen::ChangeFilters(const ScreenEvent& event)
{
    SkinPage& page = GetPage();
    const auto toggle = [&](const auto& buttons)
    {
        for (const auto& button : buttons)
            if (event.Is(button.event))
                return page.Toggle(button.value), true;
        return false;
    };
    // The search stops at the first button whose event matches. Character events are ignored on
    // the jetpacks' page, which has no such filter.
    return (!isForJetpacks && toggle(CharacterButtons)) || toggle(RarityButtons) || toggle(LocksButtons);
}

// Pressing a skin again does what the button below the hero does.
void SkinsScreen::Try(const AsciiString& id)
{
    if (const DefSkin* skin = GetPage().GetSelected(); skin && skin->GetId() == id)
        return Take(*skin);
    // The selection must change first, because FillCells and ShowInfo read it. The worn skin stays
    // as it is until Wear.
    GetPage().Select(id.View());
    FillCells();
    for (const Cell& cell : cells)
        if (cell.skin == GetPage().GetSelected())
            SetFocusTarget(cell.element); // the list may scroll what had the focus out of sight
    ShowInfo();
    layout.FireTrigger("play_change");
    PlaySound(isForJetpacks ? "uiEquipJetpack" : "uiEquipSkin");
}

// The skin must be the selected one, because Wear, Buy and ExplainHowToGet take no argument and
// use the page's selection. Being owned is asked before the price, as in GetInfoTrigger.
void SkinsScreen::Take(const DefSkin& skin)
{
    const SkinPage& page = GetPage();
    if (page.IsWorn(skin))
        return;
    if (page.IsOwned(skin))
        Wear();
    else if (skin.getBy != SkinGetBy::HC)
        ExplainHowToGet();
    else if (GetProfile()->wallet.Get(Currency::HC) >= skin.priceHC)
        Buy();
    else
        ExplainPrice();
}

// Follows the focus of a controller. Unlike ShowWornCell it goes to the cell's own row: index 7
// leads to row 2.
void SkinsScreen::ScrollTo(const AsciiString& id)
{
    if (!IsSteeredByController())
        return;
    for (size_t i = 0; i < cells.size(); ++i)
        if (cells[i].skin->GetId() == id)
            layout[Format("swipie_{0}_row", GetPage().GetName())].GoToPage(int(i / CellsInRow));
}

void SkinsScreen::Wear()
{
    // Fails if nothing is selected or the skin isn't owned. Otherwise the cells are filled again,
    // since both the old and the new worn skin change their state.
    if (!GetPage().WearSelected())
        return;
    FillCells();
    ShowWorn();
    ShowInfo();
    layout.FireTrigger(Format("button_skins_{0}.set_play_equipped", GetPage().GetName()));
    PlaySound("uiSelect");
}

void SkinsScreen::Buy()
{
    // Nothing is paid here. The request just says that a skin is wanted; which one, the popup
    // learns from GetSelectedHeroSkin and GetSelectedJetpackSkin, so the selection must stay.
    if (!GetPage().GetSelected())
        return;
    Screens().Open(PopupShopPurchase, ShopPurchaseRequest{.isForSkin = true});
    PlaySound("uiSelect");
}

void SkinsScreen::ExplainPrice()
{
    Screens().ShowMessage(GetGameText("FACTORY_ACTIVATE_MSG_GEMS"));
    PlaySound("uiNeedCurrency");
}

void SkinsScreen::ExplainHowToGet()
{
    const SkinPage& page = GetPage();
    const DefSkin* skin = page.GetSelected();
    if (!skin)
        return;
    // The cross promotion is asked for before the other events, because it passes IsFromEvent too.
    // A skin that fits none of these cases is looked up among the offers.
    if (page.IsDailyLoginReward(*skin))
        Screens().ShowMessage(GetGameText("SKINS_MESSAGE_DAILY_LOGIN"));
    else if (skin->getBy == SkinGetBy::Prestige)
        Screens().ShowMessage(GetGameText("SKINS_MESSAGE_PRESTIGE"));
    else if (page.IsFromEvent(*skin) && skin->getBy == SkinGetBy::XPromo)
        Screens().Open(PopupCrossPromotion, CrossPromotionRequest{skin->seasonEvent.xpromoEvent.Get()});
    else if (page.IsFromEvent(*skin))
        Screens().ShowMessage(GetGameText(skin->seasonEvent.message));
    else
        OpenOffer(*skin);
    PlaySound("uiNeedCurrency");
}

void SkinsScreen::OpenOffer(const DefSkin& skin)
{
    const ShopItemMeta* offer = GetMetaTables()->FindOfferWithContent(skin.GetId().View());
    if (!offer)
        return;
    const ShopItemState* state = GetProfile()->shop.GetItem(offer->id);
    // An offer that has no state in the player's shop, or a finished one, isn't opened; he gets a
    // message instead.
    if (!state || state->isFinished)
        return Screens().ShowMessage(GetGameText("SKINS_MESSAGE_OFFER"));
    Screens().Open(PopupShopOffer, ShopOfferRequest{offer->id});
}
}
