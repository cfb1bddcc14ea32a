#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/screens/base/GameScreenManager.h"

namespace Tavrel
{
namespace
{
// The arcade's games with the player's best score and his medals.
class MedalsScreen final : public ScreenBase
{
public:
    MedalsScreen() : ScreenBase(PopupRecordMedals) {}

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

constexpr Colour PaleInk = Colour::FromBytes(183, 166, 180);

void MedalsScreen::FillList()
{
    ClearPages("swipie_medals");
    for (const DefGameMode& mode : GetDefs<DefGameMode>())
        if (GetMetaTables()->FindArcadeGameMode(&mode))
            AddGame(mode);
}

void MedalsScreen::AddGame(const DefGameMode& mode)
{
    constexpr const char* Counts[] = {"bronze_value", "silver_value", "gold_value", "platinum_value"}; // by Medal
    const AsciiString row = AddPage("swipie_medals");
    const auto in = [&row](const char* element) { return JoinElementPath(row, element); };
    const int best = GetProfile()->arcade.GetScore(&mode);
    SetTextByKey(in("mode_name"), mode.ui.title);
    SetText(in("score_value"), Format("{0}", best));
    SetTexture(in("pic_mode"), mode.ui.icon.texture, mode.ui.icon.atlas);
    for (size_t medal = 0; medal < std::size(Counts); ++medal)
    {
        const int count = GetProfile()->arcade.GetMedals(&mode, Medal(medal));
        SetText(in(Counts[medal]), Format("x{0}", count));
        if (count == 0)
            SetColour(in(Counts[medal]), PaleInk);
    }
    FireTrigger(in(best >= mode.score.maxScore ? "set_green" : "set_white"));
}
}
}
