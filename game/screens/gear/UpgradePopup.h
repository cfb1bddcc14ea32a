#pragma once

#include "game/profile/parts/Upgrade.h"
#include "game/screens/base/ScreenBase.h"

namespace Tavrel
{
class DefPowerup;
class DefWowMoment;

struct PowerupUpgradeRequest
{
    const DefPowerup* powerup = nullptr;
};
struct RideUpgradeRequest
{
    const DefWowMoment* ride = nullptr;
};

// For cards and bars
AsciiString GetRarityTrigger(const DefPowerup* powerup);
AsciiString GetStateTrigger(const char* kind, const Upgrade& upgrade); // the kind is "powerup" or "wow"
float GetPercent(float amount, int needed);                            // whole ones, 100 at most
float GetPercent(const Upgrade& upgrade); // of the cards or blueprints; 100 at the highest level

void ShowMissingCoins(const char* key, int price); // shows how many there are still to go

// Compares something that the player owns with its next level, and sells him that level. The sale is an animation in
// two steps: the values rise one by one, then the popup shows the level after that.
class UpgradePopup : public ScreenBase
{
public:
    void OnBack() override; // ignored during a sale

protected:
    struct Names
    {
        const char* value;   // the beginning of elements with values: "powerup" in "powerup_level_current"
        const char* missing; // what the upgrade costs besides coins, as in messages: "cards" in "message_cards_enable"
        const char* coinsMessage; // a key, shown if the player has too few coins
    };
    struct Values
    {
        float seconds = 0;
        float kudos = 0; // added to the factor
        float coins = 0;
    };

    UpgradePopup(ScreenId id, const Names& names) : ScreenBase(id), names(names) {}

    virtual void ShowSubject() = 0; // everything except the values
    virtual Upgrade GetUpgrade() const = 0;
    virtual Values GetValues(int level) const = 0;
    virtual void Buy() = 0; // called only if the player can pay
    virtual bool CanSkipAnimation() const { return true; }

    void ShowBar(float percent); // of the cards or blueprints; it runs there after a sale

    void OnEnterRunning() override;
    void OnExitRunning() override { SetFastMode(false); }
    void OnLanguageChanged() override;
    void OnEvent(const ScreenEvent& event) override;
    void OnUpdateRunning(float seconds, float stateTime) override;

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
    float barShown = 0; // in percent
    float barTarget = 0;
};
}
