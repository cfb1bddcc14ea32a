#pragma once

#include "game/gameplay/world/RunRequest.h"
#include "tests/support/SimulatedPlayer.h"

#include <functional>

// The result of a run.
struct PlayedRun
{
    float seconds = 0;
    int points = 0;
    int coins = 0;
    int waves = 0;
    float distance = 0;
    bool hasMetMiniboss = false;
    bool hasMetBoss = false;
    bool isWon = false;

    bool operator==(const PlayedRun&) const = default;
};

// Plays several runs in the whole game, without painting. A run is over when the hero is down or the game ends it.
class RunSeries
{
public:
    explicit RunSeries(std::function<Tavrel::RunRequest(int number)> makeRequest) : makeRequest(std::move(makeRequest))
    {
    }

    std::vector<PlayedRun> Play(int count, int maxMinutes = 5); // returns fewer runs if they take longer on average

    const PlayedRun& GetLast() const { return played.back(); }

    bool isSteered = true; // by the player; false: nobody touches anything
    SimulatedPlayer player;
    std::function<void()> onStart;   // before the first run, when the profile is loaded
    std::function<void()> onEnded;   // after each run, when its results are final
    std::function<void()> onPlaying; // once a frame

private:
    void Look(int count);
    void Note();

    std::function<Tavrel::RunRequest(int number)> makeRequest;
    PlayedRun run;
    bool isPlaying = false;
    std::vector<PlayedRun> played;
};
