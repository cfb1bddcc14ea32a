#include "game/defs/DefCollection.h"
#include "game/defs/DefEvent.h"
#include "game/profile/PlayerProfile.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"
#include "game/services/GameCenterServices.h"

namespace Tavrel
{
namespace
{
// What the game service knows of the player: his best scores, and below them his achievements.
class LeaderboardPopup final : public ScreenBase
{
public:
    LeaderboardPopup() : ScreenBase(PopupLeaderboards) {}

private:
    void OnEnterRunning() override
    {
        ScreenBase::OnEnterRunning();
        FillList();
    }
    void OnLanguageChanged() override { FillList(); }

    void FillList();
    void AddRow(const AsciiString& nameKey, const char* icon, const AsciiString& value);
};

const RegisterScreen<LeaderboardPopup> registration(PopupLeaderboards);

constexpr const char* CommonAtlas = "art/textures/velloui/atlas_common.atlas";

// A key of the text tables; events have boards of their own.
AsciiString GetBoardName(const AsciiString& board)
{
    constexpr struct
    {
        const char* board;
        const char* name;
    } Boards[] = {{"zv2.endless_general", "LEADERBOARD_ENDLESS"},
                  {"zv2.endless_weekly", "LEADERBOARD_ENDLESS_WEEK"},
                  {"zv2.bossRush", "LEADERBOARD_BOSS_RUSH"},
                  {"zv2.appclip.endless_general", "LEADERBOARD_CLIP"}};
    for (const auto& row : Boards)
        if (board == row.board)
            return row.name;
    for (const DefEvent& event : GetDefs<DefEvent>())
        if (board == event.leaderboardId)
            return event.name;
    return {};
}

void LeaderboardPopup::FillList()
{
    ClearPages("swipie_places");
    const GameCenterServices& service = GameCenterServices::GetInstance();
    bool isEmpty = true;
    for (const GameCenterServices::Score& score : service.GetScores())
        if (const AsciiString name = GetBoardName(score.board); !name.IsEmpty())
        {
            AddRow(name, "icon_star.tex", Format("{0}", score.best));
            isEmpty = false;
        }
    for (const AsciiString& id : service.GetAchievements())
        if (const DefTrophy* trophy = GetDefs<DefTrophy>().FindById(id.View()))
        {
            AddRow(trophy->name, trophy->icon.texture.CString(), {});
            isEmpty = false;
        }
    SetText("nothing_yet", isEmpty ? GetGameText("LEADERBOARDS_NOTHING") : AsciiString());
}

void LeaderboardPopup::AddRow(const AsciiString& nameKey, const char* icon, const AsciiString& value)
{
    const AsciiString row = AddPage("swipie_places");
    SetTextByKey(JoinElementPath(row, "place_name"), nameKey);
    SetTexture(JoinElementPath(row, "place_icon"), icon, CommonAtlas);
    SetText(JoinElementPath(row, "score_value"), value);
}
}
}
