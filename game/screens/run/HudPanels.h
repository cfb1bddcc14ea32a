#pragma once

#include "game/screens/run/HudValue.h"

#include <array>

namespace Tavrel
{
class DefEvent;
class DefGameMode;
class DefLab;
class DefPowerup;
class GameplayWorld;

// The panels of a run's display: health, points, coins, the ride, the boss, and whatever else the mode counts. They
// read the run in every frame and pass changes on to the layout.
class HudPanels
{
public:
    void Begin(GameplayWorld* world); // at the start of a run
    void Update(GameplayWorld& world, float seconds);
    void UpdateInFlight(GameplayWorld& world, float seconds); // what stands still while the hero is down
    void OnLanguageChanged();

    void ShowTaken(const AsciiString& name, const Picture& icon); // something that the player got; disappears by itself
    void AnnounceStart(const DefLab* lab);
    void AnnounceEnd();
    void OnTimeAdded() { isTimeAdded = false; } // the layout has shown it

    // A line of text in the middle, which scripts use for small tasks
    void ShowMessage(const AsciiString& text, bool hasCounter, int counterEnd);
    void AddMessageProgress(int amount);
    void HideMessage();

    bool IsHeroDown() const { return values.wasHeroDown; }

    bool isStartAwaited = false; // in the clip, the panels appear with the first touch
    bool isChoiceOpen = false;   // its title is where the points are

private:
    void ShowHealth(GameplayWorld& world, float seconds);
    void ShowPoints(GameplayWorld& world);
    void ShowRide(GameplayWorld& world);
    void ShowPowerup(GameplayWorld& world);
    void ShowBoss(GameplayWorld& world, float seconds);
    void WarnOfBoss(GameplayWorld& world, const DefLab& lab);
    void ShowMiddle(GameplayWorld& world, float seconds);
    void ShowAnnouncements(GameplayWorld& world, float seconds);

    // Parts for the modes (HudPanelsModes.cpp)
    void ShowHeads(GameplayWorld& world);
    void ShowMode(GameplayWorld& world);
    void BeginMode(GameplayWorld& world);
    void ShowLives(int lives, int most);
    void NameGameMode(const DefGameMode& mode);
    void ShowGameMode(GameplayWorld& world, const DefGameMode& mode);
    void ShowTimer(GameplayWorld& world, const DefGameMode& mode);
    void NameBossRush();
    void ShowBossRush(GameplayWorld& world);
    void ShowDefeatedBoss(GameplayWorld& world, int defeated);
    void ShowEndless(GameplayWorld& world);
    void ShowEvent(GameplayWorld& world);

    const Element layout{HudGame};

    struct Values
    {
        HudValue health = HudValue::WithDuration(0.2, 0.2);
        HudValue timePoints = HudValue::WithDuration(0.4, 0.4); // rises steadily, although waves pay in bursts
        HudValue killPoints = HudValue::WithDuration(0, 0);
        HudValue coins = HudValue::WithRate(200);
        HudValue stickers = HudValue::WithRate(200);
        HudValue boss = HudValue::WithDuration(0.2, 0.2);
        HudValue message = HudValue::WithRate(200);
        float healthBar = 1; // as much of it as is drawn; full at the start
        HudTrail healthTrail;
        HudTrail bossTrail;
        bool wasHeroDown = true; // true at the start, so that the first values appear at once
    } values;

    float middle = 1;          // how much of the upper row's middle shows: it makes way for the missions' strip
    bool isHeroBehind = false; // then what is in the middle turns pale, as does the strip

    // What the layout currently shows
    struct Shown
    {
        LastShown<float> health;
        LastShown<float> healthTrail;
        LastShown<bool> isHealthLow;
        LastShown<int> points;
        LastShown<float> progress;
        LastShown<float> middle;
        LastShown<bool> isBossNear;
        LastShown<float> miniboss;
        LastShown<int> coins;
        LastShown<int> stickers;
        LastShown<bool> ride;
        LastShown<float> rideTime;
        LastShown<bool> healthBar;
        LastShown<const DefPowerup*> powerup;
        LastShown<float> powerupTime;
        LastShown<bool> isPowerupEnding;
        LastShown<bool> boss;
        LastShown<AsciiString> bossFace;
        LastShown<bool> bossWarning;
        LastShown<float> bossHealth;
        LastShown<float> bossTrail;
        LastShown<bool> pointsInfo;
        LastShown<int> message;

        LastShown<bool> mode;
        std::array<LastShown<bool>, 5> hearts;
        LastShown<int> mostLives;
        std::array<LastShown<int>, 3> counters;
        LastShown<int> score;
        LastShown<int> time;
        LastShown<bool> isTimeShort;
        LastShown<int> defeated;
        LastShown<bool> endless;
        LastShown<bool> endlessPoints;
        LastShown<bool> endlessBossPoints;
        LastShown<bool> record;
        LastShown<const DefEvent*> event;
        LastShown<int> eventValue;
    } shown;

    int messageValue = 0;
    int messageEnd = 0;
    float startDelay = 0; // until the run's first message; 0 if there is none
    float endDelay = 0;
    float shownExtraTime = 0;
    int shownLives = 0;
    bool isTimeAdded = false; // its animation is playing
};
}
