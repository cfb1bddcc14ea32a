#pragma once

#include "game/screens/base/ScreenBase.h"

namespace Tavrel
{
// Shows something that the player has, beside what its next level would bring, and sells him that level. A sale is an
// animation in two steps: first the values rise one by one, then the popup shows what the level after that takes.
class UpgradePopup : public ScreenBase
{
public:
    void OnBack() override; // not during a sale

protected:
    struct Names
    {
        const char* value;        // how elements with values begin: "powerup" of "powerup_level_current"
        const char* missing;      // in messages, what is paid beside coins: "cards" of "message_cards_enable"
        const char* coinsMessage; // a key
    };
    struct Terms // of the next level
    {
        int level = -1; // that the player has, from 0
        int price = 0;  // in coins
        bool hasCoins = false;
        bool hasOthers = false; // whatever is paid beside coins
        bool isHighest = true;  // there is no next level
    };
    struct Values
    {
        float seconds = 0;
        float kudos = 0; // what is added to the factor
        float coins = 0;
    };

    UpgradePopup(ScreenId id, const Names& names) : ScreenBase(id), names(names) {}

    virtual void ShowSubject() = 0; // all but its values
    virtual Terms GetTerms() const = 0;
    virtual Values GetValues(int level) const = 0;
    virtual void Buy() = 0; // the terms are met
    virtual bool CanSkipAnimation() const { return true; }

    void OnEnterRunning() override;
    void OnExitRunning() override { SetFastMode(false); }
    void OnLanguageChanged() override;
    void OnEvent(const ScreenEvent& event) override;

private:
    void ShowPrice();
    void ShowOffer();
    void ShowLevel();
    void ShowSeconds();
    void ShowKudos();
    void ShowCoins();
    void ShowValue(const char* name, const char* unit, const AsciiString& current, const AsciiString& next);
    void ShowBonus(const char* name, float Values::*bonus);
    void StartSale();

    const Names names;
    bool isSelling = false;
};
}
