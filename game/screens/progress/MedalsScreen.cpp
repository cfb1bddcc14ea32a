/*
 * Lists each arcade game with the player's best score, the medals won and the points that each
 * medal takes. The list is built from scratch on entering and after a change of language, because
 * the rows receive finished texts.
 */
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/ArcadeRecords.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"

namespace Tavrel
{
namespace
{
// The arcade's games with the player's high scores and medals, and the points that each medal takes
class MedalsScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    void OnEnterRunning() override
    {
        ScreenBase::OnEnterRunning();
        FillList();
    }
    void OnLanguageChanged() override { FillList(); }

    void FillList();
    void AddGame(const DefGameMode& mode);
};

const RegisterScreen<MedalsScreen> registration(PopupRecordMedals);

constexpr Colour PaleInk = Colour::FromBytes(107, 90, 158);

void MedalsScreen::FillList()
{
    layout["swipie_medals"].ClearPages();
    // The rows follow the order of the game mode definitions; the meta tables only decide which of
    // them belong to the arcade.
    for (const DefGameMode& mode : GetDefs<DefGameMode>())
        if (GetMetaTables()->FindArcadeGameMode(&mode))
            AddGame(mode);
}

void MedalsScreen::AddGame(const DefGameMode& mode)
{
    // One index serves the element names, the Medal enum and the medal scores, so all three must
    // keep the same order.
    constexpr const char* Counts[] = {"bronze_value", "silver_value", "gold_value", "platinum_value"}; // by Medal
    const Element row = layout["swipie_medals"].AddPage();
    const int best = GetProfile()->arcade.GetScore(&mode);
    row["mode_name"].SetText(mode.ui.title);
    row["score_value"].SetText(FormatThousands(best));
    row["pic_mode"].SetPicture(mode.ui.icon);
    for (size_t medal = 0; medal < std::size(Counts); ++medal)
    {
        const int count = GetProfile()->arcade.GetMedals(&mode, Medal(medal));
        row[Counts[medal]].SetText(Format("×{0}\n{1}", count, FormatThousands(mode.medalScores[medal])));
        // The rows are new each time, so a colour never has to be set back.
        if (count == 0)
            row[Counts[medal]].SetColour(PaleInk);
    }
    row.FireTrigger(best >= mode.score.maxScore ? "set_green" : "set_white");
}
}
}
