/*
 * Ranks the profiles saved on this device, on one board at a time. Entering reads the current
 * profile at once, and the updates then add the other save slots one by one. Each player carries
 * the scores for all boards, so a change of board only needs to sort and filter the same list
 * again. One index, the value of the Leaderboard enum, links the titles, the scores, the tabs and
 * the user data that a pressed tab sends back.
 */
#include "game/screens/progress/LeaderboardPopup.h"

#include "game/defs/DefCollection.h"
#include "game/defs/DefEvent.h"
#include "game/defs/DefGameMode.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/SaveSlots.h"
#include "game/profile/parts/ArcadeRecords.h"
#include "game/profile/parts/BossRushProgress.h"
#include "game/profile/parts/EndlessRecords.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/PlayerIdentity.h"
#include "game/profile/parts/Seasons.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/menu/NewsPopups.h"
#include "game/services/GameCenterServices.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// The order must match the enum. The length also sets how many scores a player has and how many
// tabs ShowBoards() goes through.
constexpr const char* Titles[] = {"ENDLESS", "LEADERBOARD_WEEK", "LEADERBOARD_BOSS_RUSH", "EVENT_SCREEN_TITLE",
                                  "LEADERBOARD_STORY"}; // by Leaderboard

// The best players on this device: those with a saved game in one of its slots
class LeaderboardPopup final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    struct Player
    {
        AsciiString name;
        Picture avatar;
        std::array<int, std::size(Titles)> scores{}; // by Leaderboard
        bool isSelf = false;
    };

    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override { ShowBoards(); }
    void OnEvent(const ScreenEvent& event) override;

    void ReadPlayer(const PlayerProfile& profile, bool isSelf);
    void ShowBoards();
    void ShowPlaces();
    void AddPlace(int place, const Player& player);

    size_t board = 0;               // the current Leaderboard
    // Without an event game, its board has no entry here, and the keys are 0, 1, 2 and 4.
    std::map<size_t, Element> tabs; // by board
    std::vector<Player> players;
    int nextSlot = 0; // the next save slot to read
};

const RegisterScreen<LeaderboardPopup> registration(PopupLeaderboards);

constexpr const char* Stickers[] = {"leaderboard_sticker_genius.tex", "leaderboard_sticker_bull.tex"};

// The game that the current event offers; null if there is none
const DefGameMode* GetEventGame()
{
    const DefEvent* event = GetProfile()->seasons.GetCurrent();
    return event ? event->gameMode.Get() : nullptr;
}

// One half of all players sees one sticker, the other half the other.
size_t GetVariant() { return size_t(GetProfile()->GetLocalGuid().ToString().View().back()) % std::size(Stickers); }

void LeaderboardPopup::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    // The last character of the guid decides, so the same guid gets the same sticker each time. An
    // "a" has the code 97, and 97 % 2 = 1 picks the second one.
    layout["leaderboard_sticker"].SetTexture(Stickers[GetVariant()]);
    board = size_t(GetRequest<LeaderboardRequest>().board);
    players.clear();
    nextSlot = 0;
    // The current player comes from the profile in memory, which is why the updates skip the
    // current slot.
    ReadPlayer(*GetProfile(), true);
    ShowBoards();
}

// Reads one saved game per frame; all at once would delay the popup.
void LeaderboardPopup::OnUpdateRunning(float, float)
{
    if (nextSlot >= SaveSlotCount)
        return;
    // The counter moves on even if the slot is skipped; otherwise the reading would stop at the
    // current slot for good.
    if (const int slot = nextSlot++; slot != GetCurrentSlot())
    {
        PlayerProfile other;
        other.Load(slot, false);
        // A slot whose profile has no level yet does not count as a player.
        if (other.experience.GetLevel() > 0)
            ReadPlayer(other, false);
    }
    // True in just one update, as the check at the top ends all later ones. Until then, the list
    // is not redrawn for each player read.
    if (nextSlot == SaveSlotCount)
        ShowPlaces();
}

void LeaderboardPopup::ReadPlayer(const PlayerProfile& profile, bool isSelf)
{
    const DefAvatar* avatar = profile.identity.GetAvatar();
    // The scores must stand in the order of the enum, since ShowPlaces() picks them by board
    // index.
    players.push_back(
        {GetPlayerName(profile),
         avatar ? avatar->icon : Picture(),
         {profile.endless.GetHighscore(), GameCenterServices::GetInstance().GetWeeklyScore(profile.GetLocalGuid()),
          profile.bossRush.bestScore, profile.arcade.GetScore(GetEventGame()), profile.jetpacks.GetRecord()},
         isSelf});
}

void LeaderboardPopup::ShowBoards()
{
    const Element swipie = layout["swipie_boards"];
    swipie.ClearPages();
    tabs.clear();
    for (size_t i = 0; i < std::size(Titles); ++i)
    {
        if (Leaderboard(i) == Leaderboard::Event && !GetEventGame())
            continue;
        const Element& tab = tabs.try_emplace(i, swipie.AddPage()).first->second;
        tab["word"].SetTextByKey(Titles[i]);
        // Comes back in OnEvent() as the board to show.
        tab["tab"].SetUserData(Format("{0}", i));
    }
    if (!tabs.contains(board)) // the event is over
        board = size_t(Leaderboard::Endless);
    // The fallback above must come first: for a missing key, the map would add an empty element
    // and the list would go there.
    swipie.GoToPage(tabs[board], false);
    ShowPlaces();
}

void LeaderboardPopup::ShowPlaces()
{
    for (const auto& [shown, tab] : tabs)
        tab.FireTrigger(shown == board ? "set_on" : "set_off");
    // Players with equal scores keep the order they had before, so the list does not jump when it
    // is drawn again.
    std::stable_sort(players.begin(), players.end(),
                     [this](const Player& a, const Player& b) { return a.scores[board] > b.scores[board]; });
    layout["swipie_places"].ClearPages();
    int place = 0;
    int ownPlace = 0;
    // A score of 0 earns no place. Scores of 900, 400, 400 and 0 give the places 1, 2 and 3, so
    // equal scores do not share one, and the last player is left out.
    for (const Player& player : players)
        if (player.scores[board] > 0)
        {
            AddPlace(++place, player);
            if (player.isSelf)
                ownPlace = place;
        }
    if (ownPlace > 0)
        layout["own_place"].SetText(Format("{0}", ownPlace));
    layout.FireTrigger(ownPlace > 0 ? "set_ranked" : "set_unranked");
    layout["nobody"].SetProperty("visible", place == 0);
}

void LeaderboardPopup::AddPlace(int place, const Player& player)
{
    constexpr int Medals = 3;
    const Element row = layout["swipie_places"].AddPage();
    row["place_value"].SetText(Format("{0}", place));
    row["user_name"].SetText(player.name);
    row["avatar_icon"].SetPicture(player.avatar);
    row["score_value"].SetText(FormatThousands(player.scores[board]));
    row.FireTrigger(player.isSelf ? "set_player" : "set_other");
    // From place 4 on, the trigger is set_medal_0.
    row.FireTrigger(Format("set_medal_{0}", place <= Medals ? place : 0));
}

void LeaderboardPopup::OnEvent(const ScreenEvent& event)
{
    if (event.Is("dev_notes_pressed"))
        Screens().Open(PopupDevNotes, NoteRequest{"note_leaderboard.tex", "NOTE_LEADERBOARD"});
    else if (event.Is("board_pressed"))
    {
        // The result indexes the scores, so it is kept from 0 to 4 whatever the user data holds.
        board = size_t(std::clamp(event.inheritedUserData.ToInt(), 0, int(std::size(Titles)) - 1));
        ShowPlaces();
    }
}
}
}
