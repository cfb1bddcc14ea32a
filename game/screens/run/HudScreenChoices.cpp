/*
 * Opening a choice resets its state, fires the layout's triggers and holds the world; the method
 * that asks then adds a page for each item on offer. UpdateChoice brings the cards in one by one,
 * counts down and calls the take method it was given when the time runs out. Taking clears isOpen
 * before anything else, so that a tap and the timeout can't both give something; it then marks the
 * cards, stops the screen effects, gives the item and lets the hero start again. Upgrades also
 * pause the gameplay sound in the meantime.
 */
#include "game/defs/DefUpgrade.h"
#include "game/defs/GameProperties.h"
#include "game/gameplay/effects/WorldEffects.h"
#include "game/gameplay/hero/HeroUpgrades.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunPowerups.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Powerups.h"
#include "game/screens/gear/UpgradePopup.h"
#include "game/screens/run/HudScreen.h"

#include <algorithm>

// A choice between three power-ups or three upgrades. When the time is up, the middle one is taken. The world stands
// still in the meantime.
namespace Tavrel
{
namespace
{
constexpr int ChoiceCount = 3;
constexpr int Middle = 1;
constexpr float CardDelay = 0.06f;
}

void HudScreen::OpenChoice(Choice& choice, const char* kind, float time)
{
    // A whole new Choice also empties the cards and zeroes arrived and untilNext, so the first
    // card can arrive at the next update.
    choice = {.isOpen = true, .timeLeft = time, .time = time};
    questionTime = 0;
    takesAnswer = false;
    const AsciiString message = Format("message_select_{0}", kind);
    // With "powerups" and a time of 5 this fires "message_select_powerups_show_time", then
    // "message_select_powerups_in".
    layout.FireTrigger(message + (time > 0 ? "_show_time" : "_hide_time"));
    layout.FireTrigger(message + "_in");
    // Cards of the previous choice would otherwise stay in front of the ones the caller is about
    // to add.
    layout[Format("swipie_{0}", kind)].ClearPages();
    GetWorld()->GetEffects().HoldWorld();
}

void HudScreen::UpdateChoice(Choice& choice, const char* bar, float seconds, void (HudScreen::*take)(int))
{
    choice.untilNext -= seconds;
    // At most one card arrives per call, the first without delay; with frames of 0.04 s the second
    // follows two updates later. This stands before the check of isOpen, so that the rest still
    // arrive after a quick answer.
    if (choice.arrived < choice.cards.size() && choice.untilNext <= 0)
    {
        choice.cards[choice.arrived++].FireTrigger("arrive");
        choice.untilNext = CardDelay;
    }
    // A time of 0 means no countdown, and leaving here also keeps the division below from dividing
    // by it.
    if (!choice.isOpen || choice.time <= 0 || GetWorld()->IsPaused())
        return;
    // Stopping at 0 lets the bar end at exactly 1. With 1 of 4 seconds left it stands at 0.75.
    choice.timeLeft = std::max(choice.timeLeft - seconds, 0.0f);
    layout[bar].SetAnimationTime("bar_fill", 1 - choice.timeLeft / choice.time);
    if (choice.timeLeft <= 0)
        (this->*take)(Middle);
}

// Its frame may still be around the middle one.
void HudScreen::MarkTaken(const Choice& choice, int index)
{
    for (size_t i = 0; i < choice.cards.size(); ++i)
        choice.cards[i].FireTrigger(int(i) == index ? "card_taken" : "card_left");
}

void HudScreen::AskForPowerup()
{
    const float time = GameProperties::Get().powerupSelectionTime;
    OpenChoice(powerupChoice, "powerups", time);
    const auto& choices = GetWorld()->GetPowerups().GetChoices();
    for (int i = 0; i < ChoiceCount; ++i)
    {
        const DefPowerup* powerup = choices[size_t(i)].Get();
        if (!powerup)
            continue;
        const Element card = powerupChoice.cards.emplace_back(layout["swipie_powerups"].AddPage());
        card["button_swipie_powerup"].SetUserData(Format("{0}", i));
        if (i == Middle)
            SetFocusTarget(card["button_swipie_powerup"]);
        card["powerup_name"].SetText(powerup->name);
        // Levels are counted from 0 in the profile and from 1 on the card.
        card["powerup_level_current"].SetTextByKey("LEVEL", GetProfile()->powerups.GetLevel(powerup) + 1);
        ShowPicture(card["powerup_icon"], powerup->icon);
        card.FireTrigger(GetRarityTrigger(powerup));
        // Without a limit no card is the default, so they all look selected; with one, just the
        // card that the timeout would take.
        card.FireTrigger(i == Middle || time <= 0 ? "powerup_selected_enable" : "powerup_selected_disable");
    }
}

void HudScreen::TakePowerup(int index)
{
    GameplayWorld* world = GetWorld();
    // The world is tested first, so a call without one leaves the choice open. A second call finds
    // isOpen false and gives nothing.
    if (!world || !std::exchange(powerupChoice.isOpen, false))
        return;
    MarkTaken(powerupChoice, index);
    layout.FireTrigger("message_select_powerups_out");
    world->GetEffects().StopScreenEffects();
    world->GetPowerups().Give(world->GetPowerups().GetChoices()[size_t(std::clamp(index, 0, ChoiceCount - 1))].Get());
    if (JetpackHero* hero = GetHero())
        hero->StartAgainSafely();
}

void HudScreen::AskForUpgrade()
{
    constexpr const char* Numerals[] = {" I", " II", " III"};

    JetpackHero* hero = GetHero();
    // Leaving before OpenChoice matters: an empty choice would hold the world with nothing to
    // take.
    if (!hero || !hero->GetUpgrades().GetChoice(0)) // he has them all
        return;
    const float time = GetDefs<DefUpgrade>().selectionTime;
    OpenChoice(upgradeChoice, "upgrades", time);
    for (int i = 0; i < ChoiceCount; ++i)
    {
        const DefUpgrade* upgrade = hero->GetUpgrades().GetChoice(i);
        if (!upgrade)
            continue;
        const int next = hero->GetUpgrades().GetLevel(upgrade->type) + 1;
        const Element card = upgradeChoice.cards.emplace_back(layout["swipie_upgrades"].AddPage());
        card["button_swipie_upgrade"].SetUserData(Format("{0}", i));
        if (i == Middle)
            SetFocusTarget(card["button_swipie_upgrade"]);
        // next counts from 0, so 0 gives " I" and 2 gives " III". The cast turns a negative number
        // into a huge one, so anything outside the array ends up as a space.
        card["upgrade_name"].SetText(GetGameText(upgrade->name) +
                                     (size_t(next) < std::size(Numerals) ? Numerals[next] : " "));
        if (upgrade->valueText.IsEmpty())
            card["upgrade_value"].SetText({});
        else
            card["upgrade_value"].SetTextByKey(upgrade->valueText, upgrade->GetLevelValue(next));
        card["upgrade_desc"].SetText(upgrade->description);
        ShowPicture(card["upgrade_icon"], upgrade->icon);
        card.FireTrigger(upgrade->levels.size() < 2 ? "set_level_single" : Format("set_level_{0}", next + 1));
        if (i == Middle && time > 0)
            card.FireTrigger("upgrade_selected_enable");
    }
    // Paired with the call in TakeUpgrade that lets the sound go on.
    GameSoundManager::GetInstance()->SetGameplayPaused(true);
}

void HudScreen::TakeUpgrade(int index)
{
    JetpackHero* hero = GetHero();
    if (!hero || !std::exchange(upgradeChoice.isOpen, false))
        return;
    MarkTaken(upgradeChoice, index);
    layout.FireTrigger("message_select_upgrades_out");
    GetWorld()->GetEffects().StopScreenEffects();
    GameSoundManager::GetInstance()->SetGameplayPaused(false);
    // An index outside the range takes the nearest end, 5 becoming 2. If there is no upgrade at
    // that place, the question still closes and the hero flies on.
    if (const DefUpgrade* upgrade = hero->GetUpgrades().GetChoice(std::clamp(index, 0, ChoiceCount - 1)))
    {
        panels.ShowTaken(GetGameText(upgrade->name), upgrade->icon);
        hero->GetUpgrades().Take(*upgrade);
    }
    hero->StartAgainSafely();
}
}
