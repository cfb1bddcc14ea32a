/*
 * Lists the power-ups as cards in rows of four and lets the player spend research tokens on new
 * ones. OnUpdateRunning compares coins and tokens with the values last shown and refills the cards
 * or the research buttons when they differ; emptying such a value forces a refill. Presses come
 * back through OnEvent with the id that FillCard stored on the card, and lead to the upgrade popup
 * or a message. Research puts its rewards in a queue and opens the reward screen, and the cards
 * aren't refilled by updates until that queue has been emptied.
 */
#include "game/screens/gear/PowerupsScreen.h"

#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/input/DpadFocusManager.h"
#include "game/defs/DefPowerup.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/Powerups.h"
#include "game/profile/parts/Research.h"
#include "game/profile/parts/Wallet.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/gear/ResearchRoll.h"
#include "game/screens/gear/UpgradePopup.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
const RegisterScreen<PowerupsScreen> registration(CanvasPowerup);

constexpr size_t CardsInRow = 4;

// The player's own power-ups come first, then the rest; common ones before rare ones.
std::vector<const DefPowerup*> GetPowerupsInOrder()
{
    std::vector<const DefPowerup*> powerups;
    // Power-ups without a table row have to be dropped before sorting, because rank uses the row
    // without checking it.
    for (const DefPowerup& powerup : GetDefs<DefPowerup>())
        if (GetMetaTables()->FindPowerup(&powerup))
            powerups.push_back(&powerup);
    // False sorts before true, so ownership counts first and rarity second: an owned epic comes
    // before a common one the player lacks. The sort is stable, so equal ones keep the order of
    // the definitions.
    const auto rank = [](const DefPowerup* powerup)
    { return std::pair(GetProfile()->powerups.GetLevel(powerup) < 0, GetMetaTables()->FindPowerup(powerup)->rarity); };
    std::stable_sort(powerups.begin(), powerups.end(),
                     [&rank](const DefPowerup* a, const DefPowerup* b) { return rank(a) < rank(b); });
    return powerups;
}
}

void PowerupsScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    GetProfile()->sections.SetDiscovered(GameSection::Powerups, true);
    ShowEventBackground();
    // An empty optional differs from every number, so the update below fills cards and research
    // even if nothing has changed since the last visit. Without cards it also doesn't wait for
    // pending rewards, so the screen never opens blank because of them.
    cards.clear();
    shownCoins.reset();
    shownTokens.reset();
    OnUpdateRunning(0, 0);
}

// New cards are revealed on the reward screen. Until that's closed, the list stays as it was.
void PowerupsScreen::OnUpdateRunning(float, float)
{
    if (RewardQueue::GetInstance()->CountBundles(RewardSource::Research) > 0 && !cards.empty())
        return;
    const PlayerProfile& profile = *GetProfile();
    if (const int coins = profile.wallet.Get(Currency::Coins); coins != shownCoins)
    {
        shownCoins = coins;
        ShowCards();
    }
    if (const int tokens = profile.research.GetTokens(); tokens != shownTokens)
    {
        shownTokens = tokens;
        ShowResearch();
    }
}

void PowerupsScreen::OnLanguageChanged() { ShowCards(); }

// Cards

void PowerupsScreen::ShowCards()
{
    const std::vector<const DefPowerup*> powerups = GetPowerupsInOrder();
    // Compares lengths as well as contents. Elements are built again only if the order has
    // changed, for example when a newly owned power-up moves to the front; otherwise the existing
    // ones are just refilled.
    if (!std::equal(powerups.begin(), powerups.end(), cards.begin(), cards.end(),
                    [](const DefPowerup* powerup, const Card& card) { return powerup == card.powerup; }))
        AddCards(powerups);
    for (const Card& card : cards)
        FillCard(card);
}

// Buttons are named after their power-ups, so that scripts can point to them.
void PowerupsScreen::AddCards(const std::vector<const DefPowerup*>& powerups)
{
    // The cards hold elements of these pages, so both are thrown away together.
    layout["swipie_powerup_row"].ClearPages();
    cards.clear();
    Element row;
    for (const DefPowerup* powerup : powerups)
    {
        // Indices 0, 4, 8 and so on start a row. The first card always does, so row is set before
        // it's used.
        if (cards.size() % CardsInRow == 0)
            row = layout["swipie_powerup_row"].AddPage();
        const Element button = row["swipie_powerup_column"].AddPage()["button_powerup"];
        cards.push_back({powerup, button.Rename(Format("button_{0}", powerup->GetId()))});
    }
}

void PowerupsScreen::FillCard(const Card& card)
{
    const Upgrade upgrade = GetProfile()->powerups.GetUpgrade(card.powerup);
    card.element.SetUserData(card.powerup->GetId());
    card.element["powerup_name"].SetText(card.powerup->name);
    card.element["powerup_level"].SetTextByKey("LEVEL", upgrade.level + 1);
    card.element["powerup_cards"].SetText(Format("{0}/{1}", upgrade.parts, upgrade.partsNeeded));
    card.element["powerup_bar_fill"].SetPercentageSize({GetPercent(upgrade), 0});
    card.element["powerup_icon"].SetPicture(card.powerup->icon);
    card.element.FireTrigger(GetRarityTrigger(card.powerup));
    card.element.FireTrigger(GetStateTrigger("powerup", upgrade));
    // A power-up the player doesn't own is never marked as new. The mark stays until the card is
    // pressed, when Select records it as discovered.
    const bool isNew = upgrade.IsOwned() && !GetProfile()->powerups.IsDiscovered(card.powerup);
    card.element.FireTrigger(isNew ? "new_enabled" : "new_disabled");
}

void PowerupsScreen::Select(const DefPowerup* powerup)
{
    if (powerup && !GetProfile()->powerups.IsDiscovered(powerup))
    {
        GetProfile()->powerups.SetDiscovered(powerup, true);
        // Neither coins nor tokens change here, so no update would remove the mark for new cards;
        // they have to be refilled directly.
        ShowCards();
    }
    Screens().Open(PopupPowerupUpgrade, PowerupUpgradeRequest{powerup});
}

void PowerupsScreen::ScrollTo(const DefPowerup* powerup)
{
    for (size_t i = 0; i < cards.size(); ++i)
        if (cards[i].powerup == powerup)
            layout["swipie_powerup_row"].GoToPage(int(i / CardsInRow));
}

// Research

void PowerupsScreen::ShowResearch()
{
    // Reads shownTokens without checking it, so the value has to be set before this method is
    // called, as OnUpdateRunning does.
    const auto canPay = [this](bool isBulk) { return *shownTokens >= ResearchRoll::GetPrice(isBulk); };
    layout["research_price"].SetText(FormatThousands(ResearchRoll::GetPrice(false)));
    layout["research_bulk_price"].SetText(FormatThousands(ResearchRoll::GetPrice(true)));
    layout.FireTrigger(canPay(false) ? "research_enable" : "research_disable");
    layout.FireTrigger(canPay(true) ? "research_bulk_enable" : "research_bulk_disable");
}

void PowerupsScreen::Research(bool isBulk)
{
    GameScreenManager& screens = GameScreenManager::GetInstance();
    // The reward screen is checked first, because ResearchRoll::Research already spends tokens. A
    // quick second press therefore costs nothing while the first result is still to be shown.
    if (screens.IsOpenOrPending(PopupReward) || !ResearchRoll::Research(isBulk))
        return;
    MissionsService::GetInstance()->ReportEvent(MissionType::PlayGacha);
    shownCoins.reset(); // cards alone don't change the coins
    screens.Open(PopupReward);
}

void PowerupsScreen::OnEvent(const ScreenEvent& event)
{
    GameScreenManager& screens = GameScreenManager::GetInstance();
    const auto findPowerup = [&event] { return GetDefs<DefPowerup>().FindById(event.inheritedUserData.View()); };
    if (event.Is("powerup_pressed"))
        Select(findPowerup());
    else if (event.Is("powerup_pressed_locked"))
        screens.ShowMessage(GetGameText("POWERUP_LOCKED"));
    else if (event.Is("powerup_focus") && UserInterfaceManager::GetInstance().GetDpadFocus().GetFocusedComponent())
        ScrollTo(findPowerup());
    else if (event.Is("research_pressed") || event.Is("research_bulk_pressed"))
        Research(event.Is("research_bulk_pressed"));
    else if (event.Is("research_pressed_locked") || event.Is("research_bulk_pressed_locked"))
        screens.ShowMessage(GetGameText("POWERUP_MESSAGE_TOKENS"));
    else if (event.Is("info_pressed"))
        screens.Open(PopupGachaInfo);
}
}
