#pragma once

#include "game/defs/DefBlocks.h"
#include "game/screens/base/ScreenId.h"

namespace Tavrel
{
class DefEvent;

enum class Leaderboard
{
    Endless,
    Week, // of endless runs
    BossRush,
    Event,
    Story
};

// What the main menu tells the screens that it opens. Whoever opens them from elsewhere says it here, too.
struct MenuRequest
{
    static MenuRequest& GetInstance()
    {
        static MenuRequest request;
        return request;
    }

    bool areSkinsForJetpacks = false;    // the skins' page: else those of heroes
    bool isPurchaseOfSkin = false;       // what the purchase popup sells: the skin tried on, else the shop's choice
    AsciiString offer;                   // of the shop, by the id of its row
    const DefEvent* promotion = nullptr; // of another game, that the popup for it tells about
    AsciiString note;                    // the picture that the makers' note shows, of art/notes
    AsciiString trophy;                  // that its popup shows first, by its id
    ScreenId gameMode = NoScreen;        // the lobby at which the game modes begin
    bool isLabUnlockShown = false;       // the map plays how the last laboratory opened
    bool isStoryCompleted = false;       // by the last run: the map goes on to the end of the story
    AsciiString dialogue;                // the conversation that the dialogue popup plays
    bool isEventScreenRequested = false; // the menu goes on to the event
    Leaderboard leaderboard = Leaderboard::Endless; // that the popup with all of them shows

    // News
    AsciiString endlessLab; // a key of the text tables
    Picture endlessLabPicture;
    AsciiString stickerAlbumPicture;
    AsciiString challengeSetPicture;
};
}
