/*
 * Runs the arcade's screen: it shows three cards, gives coins for a new game and starts the chosen
 * one. OnUpdateRunning drives it: when the profile's time or energy changes, it checks whether the
 * three offers still hold, has ChooseGames read the schedule if not, and redraws the cards. Events
 * change a card's state or start a run, and ShowGame brings the page in line with that state.
 * Setting shownTime to -1 forces a redraw at the next update. Leaving the screen stores the offers
 * in the profile.
 */
#include "game/defs/DefGameMode.h"
#include "game/defs/GameProperties.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/ArcadeRecords.h"
#include "game/profile/parts/Energy.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/Wallet.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/InfoPopup.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/modes/LobbyRun.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// The three games that the arcade offers at the moment. One that is new since the last visit is hidden under a bottle
// cap, with some coins.
class ArcadeScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    // A new game goes from New to Opening when it's pressed, to Opened when the cap's animation
    // ends, and to Shown in the next ShowGame. A known game goes from Unknown straight to Shown.
    // The state also tells which triggers the page has had, so that they aren't fired again at
    // each update.
    enum class Card
    {
        Unknown,
        New,
        Opening, // the cap turns over
        Opened,
        Shown
    };
    struct Game
    {
        // The end is exclusive: with a start of 1200 and an end of 1500, the game is offered at
        // 1200 but not at 1500. Without a row it's false, which makes the first update after
        // OnEnterRunning read the schedule.
        bool IsOffered(int64_t now) const { return row && now >= start && now < end; }

        const ArcadeGameModeMeta* row = nullptr;
        int64_t start = 0; // seconds since 1970
        int64_t end = 0;
        Element page;
        Card card = Card::Unknown;
    };

    void OnActiveChanged(bool isActive) override;
    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override { shownTime = -1; }
    void OnEvent(const ScreenEvent& event) override;

    bool ChooseGames();
    void ExplainThatItIsClosed();
    void RememberGames();
    void ShowGame(Game& game);
    void ShowCard(const Game& game);
    void ShowMaterials(const Game& game);
    void OpenNewGame(Game& game);
    void Play(Game& game);

    std::array<Game, 3> games;
    // Not cleared on entry, so that the focus returns to the game the player comes back from.
    size_t played = 0; // the last one
    int64_t shownTime = -1;
    int shownEnergy = -1;
    bool isClosed = false;
};

const RegisterScreen<ArcadeScreen> registration(CanvasArcade);

constexpr const char* MedalTexts[] = {"text_bronze", "text_silver", "text_gold", "text_platinum"}; // by Medal
constexpr int Materials = 6;

void ArcadeScreen::OnActiveChanged(bool isActive)
{
    if (!isActive)
        RememberGames();
}

void ArcadeScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    ShowEventBackground();
    GetProfile()->sections.SetDiscovered(GameSection::Arcade, true);
    layout.FireTrigger(GameProperties::Get().hasMedals ? "set_record_medals_show" : "set_record_medals_hide");
    layout["swipie_arcade"].ClearPages();
    for (size_t i = 0; i < games.size(); ++i)
    {
        // Rows and card states go together with the old pages, since the new pages haven't had the
        // triggers that a card state stands for.
        Game& game = games[i] = {};
        game.page = layout["swipie_arcade"].AddPage();
        game.page.SetUserData(Format("{0}", i));
        game.page.FireTrigger(GameProperties::Get().hasMedals ? "set_show_medals" : "set_hide_medals");
    }
    SetFocusTarget(games[played].page["button_play"], 2); // once the list has it
    shownTime = -1;
    isClosed = false;
}

void ArcadeScreen::OnUpdateRunning(float, float)
{
    const PlayerProfile& profile = *GetProfile();
    if (isClosed || (profile.Now() == shownTime && profile.energy.Get() == shownEnergy))
        return;
    shownTime = profile.Now();
    shownEnergy = profile.energy.Get();
    // An empty slot counts as not offered, so while there is one, the schedule is read again at
    // each redraw.
    if (!std::all_of(games.begin(), games.end(), [this](const Game& game) { return game.IsOffered(shownTime); }) &&
        !ChooseGames())
        return ExplainThatItIsClosed();
    for (Game& game : games)
        if (game.row && game.row->mode)
            ShowGame(game);
}

// False if the tables have no games for this time
bool ArcadeScreen::ChooseGames()
{
    const MetaTables& tables = *GetMetaTables();
    const MetaTables::ScheduleTime schedule = tables.GetScheduleTime(uint64_t(shownTime));
    const ArcadeSnapshot* snapshot = tables.FindSnapshot(schedule.time);
    if (!snapshot)
        return false;
    for (size_t i = 0; i < games.size(); ++i)
    {
        const ArcadeSnapshot::Slot& offer = snapshot->slots[i];
        games[i].row = offer.mode < 0 ? nullptr : &tables.arcadeGameModes[size_t(offer.mode)];
        // Slots hold offsets from the start of the cycle: with a cycle start of 1000, an offset of
        // 200 becomes 1200.
        games[i].start = int64_t(schedule.cycleStart + offer.start);
        games[i].end = int64_t(schedule.cycleStart + offer.end);
    }
    return true;
}

void ArcadeScreen::ExplainThatItIsClosed()
{
    InfoPopup::Ask({.title = GetGameText("ARCADE_CONNECTION_FAILED_TITLE"),
                    .message = GetGameText("ARCADE_CONNECTION_FAILED_DESCRIPTION"),
                    .button1 = {GetGameText("OK_BTN")}},
                   [](InfoPopup::Answer) { Screens().GoTo(CanvasMain); });
    // Stops the updates, which would otherwise ask again every second. The next entry clears it.
    isClosed = true;
}

// So that the menu can mark games that are new
void ArcadeScreen::RememberGames()
{
    // The first slot stands for the others here: if it has no game, for instance before the first
    // update, nothing is stored or saved.
    if (!games.front().row)
        return;
    PlayerProfile& profile = *GetProfile();
    for (size_t i = 0; i < games.size(); ++i)
        if (games[i].row)
            profile.arcade.SetPanel(int(i), games[i].row->mode.Get(), games[i].start);
    profile.RequestSave();
}

// What a card shows

void ArcadeScreen::ShowGame(Game& game)
{
    if (GetProfile()->arcade.IsNew(game.row->mode.Get(), game.start))
    {
        if (game.card != Card::New)
            game.page.FireTrigger("new_enabled");
        game.card = Card::New;
        const ArcadeRewardSetMeta* rewards = GetMetaTables()->FindRewardSet(game.row->mode.Get());
        return game.page["text_coin_value"].SetText(Format("+{0}", rewards ? rewards->gold : 0));
    }
    // The cap is still turning, so the card stays as it is until new_claimed_end arrives.
    if (game.card == Card::Opening)
        return;
    ShowCard(game); // before it can be seen
    if (game.card != Card::Shown)
        game.page.FireTrigger("set_enabled");
    // For a card whose cap has just been removed. A game that was known before appears without
    // this animation.
    if (game.card == Card::Opened)
        game.page.FireTrigger("set_play_anim");
    game.card = Card::Shown;
}

void ArcadeScreen::ShowCard(const Game& game)
{
    const PlayerProfile& profile = *GetProfile();
    const DefGameMode& mode = *game.row->mode;
    game.page["text_title"].SetTextByKey(mode.ui.title);
    game.page["text_body"].SetTextByKey(mode.ui.description);
    game.page["img_mode"].SetPicture(mode.ui.icon);
    game.page["text_timer"].SetText(FormatDuration(game.end - shownTime));
    game.page["text_best_value"].SetText(FormatThousands(profile.arcade.GetScore(&mode)));
    game.page["value_energy"].SetText(Format("{0}", game.row->energyCost));
    game.page.FireTrigger(shownEnergy < game.row->energyCost ? "set_mode_locked" : "set_mode_enable");
    for (size_t medal = 0; medal < std::size(MedalTexts); ++medal)
        game.page[MedalTexts[medal]].SetText(Format("{0}", profile.arcade.GetMedals(&mode, Medal(medal))));
    ShowMaterials(game);
}

// The most frequent ones come first.
void ArcadeScreen::ShowMaterials(const Game& game)
{
    const ArcadeRewardSetMeta* rewards = GetMetaTables()->FindRewardSet(game.row->mode.Get());
    int shown = 0;
    for (int i = 0; rewards && i < Materials; ++i)
    {
        // An index from 0, while elements and icons count from 1. If the material with index 2
        // ranks first, material_1 shows icon_material_3.tex.
        const int material = rewards->GetOrderedSlot(i);
        const Element element = game.page[Format("material_{0}", i + 1)];
        element["icon_material"].SetTexture(Format("icon_material_{0}.tex", material + 1),
                                            "art/textures/velloui/atlas_hero.atlas");
        element["value_material"].SetText(Format("x{0}", rewards->GetValue(material)));
        // Counts the materials with an amount above zero. Four of them fire
        // set_materials_amount_4; without a reward set it's 0.
        shown += rewards->GetValue(material) > 0;
    }
    game.page.FireTrigger(Format("set_materials_amount_{0}", shown));
}

// What the player does

void ArcadeScreen::OnEvent(const ScreenEvent& event)
{
    if (event.Is("record_medals_pressed"))
        return Screens().Open(PopupRecordMedals);
    // A negative number becomes a huge size_t, so the one comparison below rejects it along with
    // anything from 3 up.
    const auto index = size_t(event.inheritedUserData.ToInt());
    if (index >= games.size() || !games[index].row || !games[index].row->mode)
        return;
    Game& game = games[index];
    if (event.Is("new_mode_pressed"))
        OpenNewGame(game);
    else if (event.Is("new_claimed_end") && game.card == Card::Opening)
    {
        // Lasts until the next update, which the reset time brings about even within the same
        // second.
        game.card = Card::Opened;
        shownTime = -1;
    }
    else if (event.Is("mode_pressed"))
        Play(game);
}

// Pays just once per cap: a second press finds the card in Opening and is ignored. While a reward
// popup is open or pending, the cap stays on and can be pressed later.
void ArcadeScreen::OpenNewGame(Game& game)
{
    if (game.card != Card::New || Screens().IsOpenOrPending(PopupReward))
        return;
    const ArcadeRewardSetMeta* rewards = GetMetaTables()->FindRewardSet(game.row->mode.Get());
    PlayerProfile& profile = *GetProfile();
    profile.wallet.Add(Currency::Coins, rewards ? rewards->gold : 0, EarnReason::ArcadeModeClaim);
    profile.arcade.SetClaimTime(game.row->mode.Get(), game.start);
    game.card = Card::Opening;
    game.page.FireTrigger("new_claimed");
    GameSoundManager::GetInstance()->PlaySound("uiSelect");
}

void ArcadeScreen::Play(Game& game)
{
    if (game.card != Card::Shown)
        return;
    // The game must be an element of the array, not a copy, as its index comes from its address:
    // &games[2] gives 2.
    played = size_t(&game - games.data());
    StartLobbyRun({.gameMode = game.row->mode.Get()}, game.row->energyCost);
}
}
}
