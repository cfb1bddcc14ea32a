/*
 * Shows the saved games and lets the player switch between them or delete one. The games that
 * aren't being played are loaded into profiles of their own, shown as they are on the device, and
 * then merged one after another with the copies from the account. The stage steers all this:
 * fetching leads to waiting and then to idle, and only then are presses on a slot taken. A switch,
 * or the deletion of the game being played, ends in a restart of the program, while the deletion
 * of another game loads the list again.
 */
#include "game/gameplay/world/RunControl.h"
#include "game/profile/GameRestart.h"
#include "game/profile/ICloudSave.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/SaveSlots.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wallet.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/InfoPopup.h"
#include "game/screens/base/NumberFormat.h"

#include <algorithm>
#include <utility>

namespace Tavrel
{
namespace
{
// The player's three saved games. He can switch to another one, start a new one or delete one. The program then
// restarts with the game he has chosen.
class SaveSlotsScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;
    void OnBack() override;

private:
    enum class Stage
    {
        Idle,
        Fetches, // each game's copy from the player's account
        Waits,   // so that the wheel doesn't just flash up
        Restarts
    };
    // NewerVersion only informs: its popup has text for one button, and TakeAnswer acts on the
    // second alone.
    enum class Question
    {
        Switch,
        NewerVersion,
        Delete
    };

    void OnEnterRunning() override;
    void OnExitRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override;
    void OnEvent(const ScreenEvent& event) override;

    // The reference to a loaded game holds until Reload or OnExitRunning releases it, so don't
    // keep it across either of them.
    PlayerProfile& GetGame(int slot) const { return games[size_t(slot)] ? *games[size_t(slot)] : *GetProfile(); }
    // Relies on Reload having filled the array. Before that, and after OnExitRunning, each slot
    // would pass for the one being played.
    bool IsPlayed(int slot) const { return !games[size_t(slot)]; }
    bool HasProgress(int slot) const;
    void Reload();
    void FetchCopies(float seconds);
    void EndFetching();
    void ShowSlots();
    void ShowSlot(int slot);
    void ShowCloud();

    void AskToSwitch();
    void Ask(Question question, const char* title, const AsciiString& message, InfoPopup::Visual visual);
    void TakeAnswer(Question question, InfoPopup::Answer answer);
    void Delete();
    void Restart();

    std::array<std::unique_ptr<PlayerProfile>, SaveSlotCount> games; // null for the game that is being played
    std::array<Element, SaveSlotCount> pages;
    bool isCloudShown = false;
    Stage stage = Stage::Idle;
    float time = 0; // in this stage; fetching and waiting are counted together
    int slotToFetch = 0;
    // True while a read that this screen has started for slotToFetch is under way. EndFetching
    // uses it to tell whether there is a transfer to reset.
    bool isFetching = false;
    // Starts again with each read, but also runs on while the account is taken, so that waiting
    // for it has a limit too.
    float fetchTime = 0;
    int chosen = 0; // the slot that the player is asked about
};

const RegisterScreen<SaveSlotsScreen> registration(PopupSaveSlots);

constexpr float TimeWithoutWheel = 0.3f; // seconds; copies are often there before
constexpr float WheelTime = 1;           // seconds, at least
constexpr float CloudPatience = 5;       // seconds for each game

// The game that is being played also talks to the account, and mustn't receive another game's answer.
bool IsAccountTaken()
{
    const SaveRecord::CloudState state = GetProfile()->GetCloudState();
    return state == SaveRecord::CloudState::Fetching || state == SaveRecord::CloudState::Uploading;
}

void SaveSlotsScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    layout["swipie_slots"].ClearPages();
    // The place in the array is the slot's number. The pages must exist before Reload, which fills
    // them at once.
    for (Element& page : pages)
        page = layout["swipie_slots"].AddPage();
    Reload();
}

void SaveSlotsScreen::OnExitRunning()
{
    // Must come before the stage is set to Idle, because it turns Fetches into Waits.
    EndFetching();
    if (Screens().IsOpenOrPending(PopupInfo))
        Screens().Close(PopupInfo); // it shows a game that is about to be released
    stage = Stage::Idle;
    Screens().Close(BarSpinningWheel);
    games = {};
}

void SaveSlotsScreen::OnBack()
{
    // Once a restart is under way there is no way back, since another slot may already be stored
    // as the chosen one.
    if (stage != Stage::Restarts)
        ScreenBase::OnBack();
}

void SaveSlotsScreen::OnLanguageChanged()
{
    // In the other stages the texts needn't be renewed here: the list is written again when
    // waiting ends, or the program restarts.
    if (stage == Stage::Idle)
        ShowSlots();
}

// Loading

void SaveSlotsScreen::Reload()
{
    for (int slot = 0; slot < SaveSlotCount; ++slot)
    {
        auto& game = games[size_t(slot)];
        game.reset();
        // The game being played already has its profile, and a second one for the same slot would
        // go its own way. The null that stays behind is what IsPlayed looks for.
        if (slot == GetProfile()->GetSlot())
            continue;
        game = std::make_unique<PlayerProfile>();
        game->Load(slot, false);
        game->FollowCloudAccount();
        game->FinishSaving();
    }
    ShowSlots(); // as they are on this device
    stage = Stage::Fetches;
    time = fetchTime = 0;
    slotToFetch = 0;
    isFetching = false;
}

void SaveSlotsScreen::FetchCopies(float seconds)
{
    ICloudSave& cloud = ICloudSave::GetInstance();
    // Steps over the game being played. With slot 1 in play, the reads go to 0 and then 2, and the
    // count of slots ends the search.
    while (slotToFetch < SaveSlotCount && IsPlayed(slotToFetch))
        ++slotToFetch;
    fetchTime += seconds;
    // Running out of patience ends the fetching altogether, not just for this slot. The remaining
    // games are then shown as they are on the device.
    if (slotToFetch == SaveSlotCount || fetchTime > CloudPatience || cloud.GetAccountName().IsEmpty())
        return EndFetching();

    if (IsAccountTaken() && !Screens().IsOpenOrPending(CanvasMain))
        return EndFetching(); // it stays taken during a run
    // The game being played has taken over the transfer. Forgetting our read makes the same slot
    // start anew when the account is free, and keeps EndFetching from resetting a transfer that
    // isn't ours.
    if (IsAccountTaken())
        isFetching = false;
    else if (!isFetching)
    {
        cloud.ReadRecord(GetSlotName(slotToFetch));
        isFetching = true;
        fetchTime = 0;
    }
    else if (cloud.GetReadState() == ICloudSave::Transfer::Failed)
        EndFetching();
    else if (cloud.GetReadState() == ICloudSave::Transfer::Finished)
    {
        const SaveRecord::CloudAnswer answer = GetGame(slotToFetch).MergeCloudAnswer();
        // The answer isn't ready to be merged, so slot and read stay as they are and the next
        // update asks again, within the same time limit.
        if (answer == SaveRecord::CloudAnswer::Pending)
            return;
        isFetching = false;
        ++slotToFetch;
        if (answer == SaveRecord::CloudAnswer::Damaged)
            EndFetching();
    }
}

void SaveSlotsScreen::EndFetching()
{
    // The flag is cleared at once, so a second call resets nothing. A transfer of the game being
    // played is left alone.
    if (std::exchange(isFetching, false) && !IsAccountTaken())
        ICloudSave::GetInstance().ResetTransfers();
    if (stage == Stage::Fetches)
        stage = Stage::Waits;
}

void SaveSlotsScreen::OnUpdateRunning(float seconds, float)
{
    time += seconds;
    ShowCloud();
    switch (stage)
    {
    case Stage::Idle: break;
    case Stage::Fetches:
        FetchCopies(seconds);
        // The stage is tested again because FetchCopies may just have ended it, and the wheel
        // would then open for nothing.
        if (stage == Stage::Fetches && time > TimeWithoutWheel)
            Screens().Open(BarSpinningWheel);
        break;
    case Stage::Waits:
        // The time counts from the start of fetching. If the wheel opened after 0.3 seconds and
        // the copies were there after 0.6, it stays until 1 second has passed. If no wheel was
        // opened, the list is ready at once.
        if (time <= WheelTime && Screens().IsOpenOrPending(BarSpinningWheel))
            break;
        stage = Stage::Idle;
        ShowSlots();
        Screens().Close(BarSpinningWheel);
        break;
    case Stage::Restarts:
        // The stage doesn't change here, so the request is repeated on each update until the
        // restart comes.
        if (time > WheelTime)
            GameRestart::GetInstance().Request();
        break;
    }
}

// The list

bool SaveSlotsScreen::HasProgress(int slot) const
{
    const PlayerProfile& game = GetGame(slot);
    // A version conflict counts as progress even with no time played, so that the slot isn't
    // offered as an empty one.
    return game.GetTotalTimePlayed() > 0 || game.story.labIndex > 0 || game.HasCloudVersionConflict();
}

void SaveSlotsScreen::ShowSlots()
{
    for (int slot = 0; slot < SaveSlotCount; ++slot)
        ShowSlot(slot);
}

// A sign that the game that is being played has a copy in the player's account
void SaveSlotsScreen::ShowCloud()
{
    const AsciiString& account = ICloudSave::GetInstance().GetAccountName();
    const bool hasAccount = !account.IsEmpty() && account != ICloudSave::NoAccount;
    const bool isSaved = hasAccount && GetProfile()->GetCloudState() == SaveRecord::CloudState::Done;
    // Runs on each update, so the layout is touched only when the answer changes.
    if (isSaved != std::exchange(isCloudShown, isSaved))
        layout["in_the_cloud"].SetProperty("visible", isSaved);
}

void SaveSlotsScreen::ShowSlot(int slot)
{
    const Element& page = pages[size_t(slot)];
    const PlayerProfile& game = GetGame(slot);
    page.FireTrigger(IsPlayed(slot)      ? "set_slot_selected" // must come first: hidden elements keep their values
                     : HasProgress(slot) ? "set_slot_load"
                                         : "set_slot_new_game");
    // Both buttons carry their slot as text, which OnEvent turns back into a number.
    page["button_slot"].SetUserData(Format("{0}", slot));
    page["button_delete_game"].SetUserData(Format("{0}", slot));
    FillSaveSlotSummary(page, game, slot);
    ShowPrestige(page, game);
    ShowHeroOf(game, page["spine_telmo"]);
    page["coins_value"].SetText(FormatThousands(game.wallet.Get(Currency::Coins)));
}

void SaveSlotsScreen::OnEvent(const ScreenEvent& event)
{
    const bool isSwitch = event.Is("slot_pressed");
    if (stage != Stage::Idle || (!isSwitch && !event.Is("delete_game_pressed")))
        return;
    // Keeps the number within the arrays, whatever the text holds.
    chosen = std::clamp(event.inheritedUserData.ToInt(), 0, SaveSlotCount - 1);
    if (!isSwitch)
        Ask(Question::Delete, "ICLOUD_DELETE_TITLE", GetGameText("ICLOUD_DELETE_DESC_1"),
            InfoPopup::Visual::SaveSlotDelete);
    else if (!IsPlayed(chosen))
        AskToSwitch();
}

// Questions

void SaveSlotsScreen::AskToSwitch()
{
    using Visual = InfoPopup::Visual;
    // Tested before anything else: such a game can't be loaded, so the player is told why and
    // isn't asked to switch.
    if (GetGame(chosen).HasCloudVersionConflict())
        return Ask(Question::NewerVersion, "ICLOUD_SLOT_NEW_VERSION_TITLE", GetGameText("ICLOUD_SLOT_NEW_VERSION_DESC"),
                   Visual::Default);
    const bool isNew = !HasProgress(chosen);
    AsciiString message = GetGameText(isNew ? "ICLOUD_NEW_DESC" : "ICLOUD_LOAD_DESC");
    // A restart would end the run, so the message is set into the words about leaving.
    if (RunControl::GetInstance()->IsRunning())
        message = GetGameText("PAUSE_LEAVE_WORDS", message);
    Ask(Question::Switch, isNew ? "ICLOUD_NEW_TITLE" : "ICLOUD_LOAD_TITLE", message,
        isNew ? Visual::Default : Visual::SaveSlotSwitch);
}

void SaveSlotsScreen::Ask(Question question, const char* title, const AsciiString& message, InfoPopup::Visual visual)
{
    InfoPopup::Request request{.title = GetGameText(title), .message = message, .canBeClosed = true, .visual = visual};
    if (question == Question::NewerVersion)
        request.button1.text = GetGameText("OK_BTN");
    else
    {
        // No must stay on the first button and yes on the second, because TakeAnswer takes only
        // Button2 as consent.
        request.button1.text = GetGameText("NO");
        request.button2.text = GetGameText("YES");
        request.buttonsTemplate = 4;
        request.saveSlotIndex = chosen;
        // The popup gets a bare pointer into this screen's games. That is why OnExitRunning closes
        // it before releasing them.
        request.saveSlotProfile = &GetGame(chosen);
        FillSaveSlotSummary(pages[size_t(chosen)], GetGame(chosen), chosen); // the time played has gone on
    }
    if (question == Question::Delete)
        request.furtherMessages = {GetGameText("ICLOUD_DELETE_DESC_2"), GetGameText("ICLOUD_DELETE_DESC_3")};
    InfoPopup::Ask(std::move(request), [this, question](InfoPopup::Answer answer) { TakeAnswer(question, answer); });
}

void SaveSlotsScreen::TakeAnswer(Question question, InfoPopup::Answer answer)
{
    // No, and closing the popup, end here with nothing changed.
    if (answer != InfoPopup::Answer::Button2)
        return;
    if (question == Question::Delete)
        return Delete();
    GetProfile()->RequestSave(); // with the time played since the last save
    SaveSlotIndex(chosen);       // an empty slot gets a new game when it's loaded
    Restart();
}

void SaveSlotsScreen::Delete()
{
    PlayerProfile& game = GetGame(chosen);
    game.NewProfile();
    game.FinishSaving();
    game.ReplaceCloudCopy(); // otherwise the player's other devices would continue with the old one
    // The game being played is in use throughout the program, so only a restart follows cleanly
    // from its deletion. For another slot, Reload releases the profile that the reference above
    // points to, so it mustn't be used after that.
    if (IsPlayed(chosen))
        Restart();
    else
        Reload();
}

void SaveSlotsScreen::Restart()
{
    stage = Stage::Restarts;
    time = 0;
    Screens().Open(BarSpinningWheel);
}
}
}
