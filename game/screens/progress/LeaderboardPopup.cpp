#include "game/screens/progress/LeaderboardPopup.h"

#include "game/defs/DefCollection.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/SaveSlots.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/menu/NewsPopups.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// The best players of this machine: those whose games lie in its slots.
class LeaderboardPopup final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    struct Player
    {
        AsciiString name;
        Picture avatar;
        std::array<int, 3> scores{}; // by Leaderboard
        bool isSelf = false;
    };

    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override { ShowPlaces(); }
    void OnEvent(const ScreenEvent& event) override;

    void ReadPlayer(const PlayerProfile& profile, bool isSelf);
    void ShowPlaces();
    void AddPlace(int place, const Player& player);

    size_t board = 0; // that is shown
    std::vector<Player> players;
    int nextSlot = 0; // to read
};

const RegisterScreen<LeaderboardPopup> registration(PopupLeaderboards);

constexpr const char* Tabs[] = {"tab_endless", "tab_boss_rush", "tab_story"}; // by Leaderboard
constexpr const char* Stickers[] = {"leaderboard_sticker_genius.tex", "leaderboard_sticker_bull.tex"};

// Half of the games have the one sticker, half the other.
size_t GetVariant() { return size_t(GetProfile()->GetLocalGuid().ToString().View().back()) % std::size(Stickers); }

void LeaderboardPopup::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    layout["leaderboard_sticker"].SetTexture(Stickers[GetVariant()]);
    for (size_t i = 0; i < std::size(Tabs); ++i)
        layout[Tabs[i]].SetUserData(Format("{0}", i));
    board = size_t(GetRequest<LeaderboardRequest>().board);
    players.clear();
    nextSlot = 0;
    ReadPlayer(*GetProfile(), true);
    ShowPlaces();
}

// Another game each frame: together they would make the popup late.
void LeaderboardPopup::OnUpdateRunning(float, float)
{
    if (nextSlot >= SaveSlotCount)
        return;
    if (const int slot = nextSlot++; slot != GetCurrentSlot())
    {
        PlayerProfile other;
        other.Load(slot, false);
        if (other.experience.GetLevel() > 0)
            ReadPlayer(other, false);
    }
    if (nextSlot == SaveSlotCount)
        ShowPlaces();
}

void LeaderboardPopup::ReadPlayer(const PlayerProfile& profile, bool isSelf)
{
    const DefAvatar* avatar = profile.identity.GetAvatar();
    players.push_back({GetPlayerName(profile),
                       avatar ? avatar->icon : Picture(),
                       {profile.endless.GetHighscore(), profile.bossRush.bestScore, profile.jetpacks.GetKudos()},
                       isSelf});
}

void LeaderboardPopup::ShowPlaces()
{
    for (size_t i = 0; i < std::size(Tabs); ++i)
        layout[Tabs[i]].FireTrigger(i == board ? "set_on" : "set_off");
    std::stable_sort(players.begin(), players.end(),
                     [this](const Player& a, const Player& b) { return a.scores[board] > b.scores[board]; });
    layout["swipie_places"].ClearPages();
    layout["own_place"].SetText({});
    int place = 0;
    for (const Player& player : players)
        if (player.scores[board] > 0)
        {
            AddPlace(++place, player);
            if (player.isSelf)
                layout["own_place"].SetText(Format("{0}", place));
        }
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
    row.FireTrigger(Format("set_medal_{0}", place <= Medals ? place : 0));
}

void LeaderboardPopup::OnEvent(const ScreenEvent& event)
{
    if (event.Is("dev_notes_pressed"))
    {
        Screens().OpenOrTell(PopupDevNotes, NoteRequest{"note_leaderboard.tex"});
    }
    else if (event.Is("board_pressed"))
    {
        board = size_t(std::clamp(event.inheritedUserData.ToInt(), 0, int(std::size(Tabs)) - 1));
        ShowPlaces();
    }
}
}
}
