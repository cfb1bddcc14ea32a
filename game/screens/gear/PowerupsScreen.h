#pragma once

#include "game/screens/base/ScreenBase.h"

#include <optional>

namespace Tavrel
{
class DefPowerup;

// All power-ups as cards, the player's own first, and the research that finds new cards
class PowerupsScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    struct Card
    {
        const DefPowerup* powerup;
        Element element;
    };

    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override;
    void OnEvent(const ScreenEvent& event) override;

    void ShowCards();
    void AddCards(const std::vector<const DefPowerup*>& powerups);
    void FillCard(const Card& card);
    void ShowResearch();
    void Select(const DefPowerup* powerup);
    void ScrollTo(const DefPowerup* powerup);
    void Research(bool isBulk);

    std::vector<Card> cards;
    std::optional<int> shownCoins; // when the cards were last filled
    std::optional<int> shownTokens;
};
}
