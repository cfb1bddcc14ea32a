/*
 * Draws the badge slots and a grid of badge cards from the profile, and turns presses on them into
 * changes of the profile. The only choice kept here is selectedSlot: while it is 0 or more, a
 * press on a card equips that badge instead of opening its upgrade. FillSlot and FillList store
 * the slot number or badge id as user data on the buttons, and OnEvent reads it back to find what
 * was pressed. Handlers change the profile first and redraw afterwards. FillList builds the cards
 * anew, while RefreshCards only updates those that exist.
 */
#include "game/screens/gear/BadgesScreen.h"

#include "game/defs/DefBadge.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/profile/parts/BadgeCase.h"
#include "game/profile/parts/GameSections.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/gear/GearScreen.h"
#include "game/screens/menu/LevelSections.h"
#include "game/screens/menu/MainBarScreen.h"
#include "game/screens/menu/MainMenuScreen.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
const RegisterScreen<BadgesScreen> registration(PopupBadges);

constexpr int Slots = 3;
constexpr size_t CardsInRow = 3;

void PlaySound(const char* cue) { GameSoundManager::GetInstance()->PlaySound(cue); }

// The player's own badges come first.
std::vector<const DefBadge*> GetBadgesInOrder()
{
    std::vector<const DefBadge*> badges;
    // Badges without an entry in the meta tables get no card.
    for (const DefBadge& badge : GetDefs<DefBadge>())
        if (GetMetaTables()->FindBadge(&badge))
            badges.push_back(&badge);
    // Stable, so each group keeps the order of the definitions: with A, B, C, D defined and B and
    // D unlocked, the list is B, D, A, C. FillRequestedSlot relies on the unlocked ones being in
    // front.
    std::stable_partition(badges.begin(), badges.end(),
                          [](const DefBadge* badge) { return GetProfile()->badges.IsUnlocked(badge); });
    return badges;
}

// Where to find a badge that the player doesn't have
AsciiString DescribeSource(const DefBadge& badge)
{
    const int level = GetOpeningLevel(RewardType::Badge, badge.GetId().View());
    return level > 0 ? Format(GetGameText("BADGE_AT_LEVEL"), level) : GetGameText("BADGE_NOT_FOUND");
}
}

BadgesScreen* BadgesScreen::GetOpen()
{
    // The gear canvas has a BadgesScreen of its own as a member, and it takes precedence over the
    // popup. The cast holds because GearScreen is the class registered for CanvasJetpack.
    if (ScreenBase* gear = Screens().GetScreen(CanvasJetpack); gear && Screens().IsOpenOrPending(CanvasJetpack))
        return &static_cast<GearScreen*>(gear)->GetBadges();
    return Screens().Find<BadgesScreen>();
}

// Entering and leaving

void BadgesScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    GetProfile()->sections.SetDiscovered(GameSection::Badges, true);
    wereRewardsOpen = false;
    ShowEventBackground();
    ShowHero(layout["spine_telmo"]);
    // The cards must exist before SelectSlot refreshes them and before FillRequestedSlot looks at
    // the first one.
    FillList();
    SelectSlot(-1);
    FillRequestedSlot();
}

void BadgesScreen::OnExitRunning()
{
    // Ending the choice also gives the main bar its navigation back, which would otherwise stay
    // blocked after leaving in the middle of a choice.
    SelectSlot(-1);
    if (auto* menu = Screens().Find<MainMenuScreen>())
        menu->RefreshBadges();
}

void BadgesScreen::OnBack()
{
    if (IsSelecting())
        SelectSlot(-1);
    else
        ScreenBase::OnBack();
}

// Rewards may have brought badges, slots or materials.
void BadgesScreen::OnUpdateRunning(float, float)
{
    // Stores the present state and returns that of the previous update, so the code below runs
    // once, in the update where the popup has gone from open to closed.
    const bool wereOpen = std::exchange(wereRewardsOpen, Screens().IsOpenOrPending(PopupReward));
    if (!wereOpen || wereRewardsOpen)
        return;
    FillSlots();
    // A full rebuild rather than RefreshCards, because a newly unlocked badge has to move to the
    // front.
    FillList();
}

void BadgesScreen::OnLanguageChanged()
{
    FillSlots();
    FillList();
}

// What it shows

void BadgesScreen::SelectSlot(int slot)
{
    // Set first, because IsSelecting, FillSlot and FillCard all depend on it.
    selectedSlot = slot;
    for (const char* element : {"button_exit_select_mode", "slots_badge", "swipie_badge"})
        layout.FireTrigger(Format(IsSelecting() ? "set_input_front_{0}" : "set_input_default_{0}", element));
    if (auto* bar = Screens().Find<MainBarScreen>())
        bar->SetNavigationAllowed(!IsSelecting()); // back first cancels the choice
    FillSlots();
    RefreshCards();
}

void BadgesScreen::FillSlots()
{
    for (int slot = 0; slot < Slots; ++slot)
        FillSlot(slot);
    // Only after the loop, as FillSlot still reads isJustEquipped from each slot's state.
    GetProfile()->badges.ClearSlotFlags();
}

void BadgesScreen::FillSlot(int slot)
{
    // Slots count from 0 in the code and from 1 in the layout: slot 0 is button_badge_slot_1.
    const Element element = layout[Format("button_badge_slot_{0}", slot + 1)];
    const BadgeSlot& state = GetProfile()->badges.GetSlot(slot);
    const DefBadge* badge = state.isUnlocked ? state.badge.Get() : nullptr;
    element.SetUserData(Format("{0}", slot));
    // An empty picture removes the icon of a badge that was taken out.
    element["badge_slot_icon"].SetPicture(badge ? badge->icon : Picture());
    if (const XpLevelMeta* level = GetMetaTables()->FindXpLevelWithBadgeSlot(slot))
        element["badge_slot_level"].SetTextByKey("LEVEL", level->level + 1);
    const bool isSelected = slot == selectedSlot;
    // The first match wins. A selected slot with a badge gets its own look, since pressing it
    // again empties it.
    const char* trigger = !state.isUnlocked     ? "badge_slot_set_locked"
                          : isSelected && badge ? "badge_slot_set_select_again"
                          : isSelected          ? "badge_slot_set_select"
                          : badge               ? "badge_slot_set_equipped"
                                                : "badge_slot_set_add";
    element.FireTrigger(trigger);
    // PressBadge equips the badge before it ends the choice, so the slot is no longer selected
    // when this redraw comes.
    if (state.isJustEquipped && !isSelected)
        element.FireTrigger("set_play_equipped");
}

void BadgesScreen::FillList()
{
    // Pages and cards go together, because each card holds an element of a page.
    layout["swipie_badge_row"].ClearPages();
    cards.clear();
    Element row;
    for (const DefBadge* badge : GetBadgesInOrder())
    {
        // A new row starts at cards 0, 3, 6 and so on, so 7 badges make rows of 3, 3 and 1.
        // ScrollTo counts on the same division.
        if (cards.size() % CardsInRow == 0)
            row = layout["swipie_badge_row"].AddPage();
        const Element button = row["swipie_badge_column"].AddPage()["button_badge"];
        cards.push_back({badge, button.Rename(Format("button_{0}", badge->GetId()))}); // scripts find it by this name
        cards.back().element.SetUserData(badge->GetId());
        FillCard(cards.back());
    }
}

void BadgesScreen::RefreshCards()
{
    for (const Card& card : cards)
        FillCard(card);
}

void BadgesScreen::FillCard(const Card& card)
{
    const DefBadge& badge = *card.badge;
    const BadgeUpgrade upgrade = GetProfile()->badges.GetUpgrade(&badge);
    card.element["badge_name"].SetText(badge.name);
    card.element["badge_level"].SetTextByKey("LEVEL", upgrade.level + 1);
    card.element["badge_effect"].SetTextByKey(badge.description, badge.GetShownValue(upgrade.level));
    card.element["badge_icon"].SetPicture(badge.icon);
    ShowBadgePrice(card.element, upgrade);
    const bool isOwned = upgrade.IsOwned();
    // The first match wins. During a choice, all owned cards look selectable, whatever their
    // upgrade state.
    card.element.FireTrigger(!isOwned                 ? "badge_set_locked"
                             : IsSelecting()          ? "badge_set_selected"
                             : upgrade.IsHighest()    ? "badge_set_max"
                             : upgrade.IsAffordable() ? "badge_set_upgrade_available"
                                                      : "badge_set_upgrade_unavailable");
    if (!isOwned)
        card.element["badge_source"].SetText(DescribeSource(badge));
    card.element.FireTrigger(isOwned && !GetProfile()->badges.IsDiscovered(&badge) ? "new_enabled" : "new_disabled");
}

// What the player does

void BadgesScreen::OnEvent(const ScreenEvent& event)
{
    if (event.kind != ScreenEvent::Kind::Trigger)
        return;
    // A slot number for the slot events and a badge id for the badge events.
    const AsciiString& pressed = event.inheritedUserData;
    if (event.Is("badge_slot_pressed"))
        PressSlot(pressed.ToInt());
    else if (event.Is("badge_slot_pressed_locked"))
        ShowSlotLevel(pressed.ToInt());
    else if (event.Is("badge_pressed"))
        PressBadge(GetDefs<DefBadge>().FindById(pressed.View()));
    else if (event.Is("badge_pressed_locked"))
        Screens().ShowMessage(GetGameText("BADGE_LOCKED"));
    else if (event.Is("badge_focus"))
        ScrollTo(GetDefs<DefBadge>().FindById(pressed.View()));
    else if (event.Is("button_exit_select_mode_pressed"))
        SelectSlot(-1);
}

// The first press selects the slot, the second one empties it.
void BadgesScreen::PressSlot(int slot)
{
    const int former = selectedSlot;
    if (former == slot)
    {
        GetProfile()->badges.Equip(slot, nullptr, false);
        PlaySound("uiBadgeSlotRemove");
    }
    else if (former < 0)
        PlaySound(GetProfile()->badges.GetSlot(slot).badge ? "uiBadgeSlotSwap" : "uiBadgeSlotSelect");
    // Any press during a choice ends it. With slot 0 selected, pressing slot 2 changes neither
    // slot and just returns to -1. This comes after Equip, because it redraws the slots from the
    // profile.
    SelectSlot(former < 0 ? slot : -1);
    if (IsSelecting() && !GetProfile()->badges.GetSlot(slot).badge && !cards.empty())
        SetFocusTarget(cards.front().element); // there is nothing to take out
}

void BadgesScreen::FillRequestedSlot()
{
    const int slot = GetRequest<BadgesRequest>().slot;
    // The default request of -1 ends here.
    if (slot < 0 || slot >= Slots)
        return;
    const BadgeSlot& state = GetProfile()->badges.GetSlot(slot);
    // Unlocked badges come first, so the first card tells whether there is one at all.
    const bool hasBadges = !cards.empty() && GetProfile()->badges.IsUnlocked(cards.front().badge);
    if (state.isUnlocked && !state.badge && hasBadges)
        PressSlot(slot);
}

void BadgesScreen::PressBadge(const DefBadge* badge)
{
    PlayerProfile& profile = *GetProfile();
    if (!profile.badges.IsUnlocked(badge))
        return;
    if (IsSelecting())
    {
        profile.badges.Equip(selectedSlot, badge, true);
        SelectSlot(-1);
        PlaySound("uiBadgeSlotEquip");
        return;
    }
    // Opening a badge for the first time removes its "new" mark. The cards are refreshed at once,
    // as nothing else here redraws them when the upgrade opens.
    if (!profile.badges.IsDiscovered(badge))
    {
        profile.badges.SetDiscovered(badge, true);
        RefreshCards();
    }
    Screens().Open(PopupBadgeUpgrade, BadgeUpgradeRequest{badge});
    PlaySound("uiSelect");
}

void BadgesScreen::ShowSlotLevel(int slot) const
{
    if (const XpLevelMeta* level = GetMetaTables()->FindXpLevelWithBadgeSlot(slot))
        Screens().ShowMessage(Format(GetGameText("UNLOCKS_AT_XP_LVL"), level->level + 1));
}

void BadgesScreen::ScrollTo(const DefBadge* badge)
{
    if (!IsSteeredByController())
        return;
    // Three cards share a row, so the card at index 7 is on page 7 / 3 = 2, the third row.
    for (size_t i = 0; i < cards.size(); ++i)
        if (cards[i].badge == badge)
            layout["swipie_badge_row"].GoToPage(int(i / CardsInRow));
}
}
