/*
 * Edits the player's name in a popup. The text field is the one source of new text: its change
 * events fill the name, and the verdicts on the text lock or free the accept button and show or
 * hide the message. Keys for a controller write into the same field, so they take the same path.
 * On submission the name goes into the profile, a save is requested, and the screens that show the
 * name are refreshed if they are open.
 */
#include "engine/ui/input/InputManager.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/PlayerIdentity.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/menu/MainBarScreen.h"
#include "game/screens/profile/ProfileScreen.h"

#include <cctype>

namespace Tavrel
{
namespace
{
// Lets the player choose his name. Those who play with a controller choose its letters one by one.
class ProfileNameScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    void OnEnterRunning() override;
    void OnExitRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnEvent(const ScreenEvent& event) override;

    void ShowLetters();
    void ShowCase();
    void PressLetter(char letter);
    void Submit();
    void Accept();

    static constexpr const char* Input = "user_name_input";

    AsciiString name;
    bool isChanged = false;       // until then, the player keeps the name that he has
    std::vector<Element> letters; // A to Z; empty unless a controller is used
    // The case that the keys show now. ShowCase compares against it, so that the keys are
    // rewritten only when it changes.
    bool areCapitals = true;
};

const RegisterScreen<ProfileNameScreen> registration(PopupProfileName);

// Each string becomes a row. The letters must stay complete and in alphabetical order, because
// ShowCase works out each one from its place in the vector.
constexpr std::string_view LetterRows[] = {"ABCDEFGHIJKLM", "NOPQRSTUVWXYZ", "0123456789._<"};
constexpr char Remove = '<';

void ProfileNameScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    const PlayerProfile& profile = *GetProfile();
    isChanged = false;
    // Until the first edit has been accepted, the field starts empty, while present_name still
    // shows what GetPlayerName gives.
    name = profile.identity.isNameFirstEdit ? AsciiString() : profile.identity.name;
    layout["present_name"].SetText(GetPlayerName(profile));
    layout[Input].SetInputText(name);
    layout[Input].SubscribeTextInput(true); // only now, so that the old name isn't checked
    SetFocusTarget(layout[Input]);
    layout.FireTrigger("accept_default");
    layout.FireTrigger("message_disable");
    layout["panel"].SetAnimationTime("make_room", 0);
    layout.FireTrigger("letters_disable");
    letters.clear();
}

void ProfileNameScreen::OnExitRunning()
{
    layout[Input].SubscribeTextInput(false);
    layout[Input].Change([](Component& input) { input.ReleaseFocus(); }); // or else it would still take the keys
}

void ProfileNameScreen::OnUpdateRunning(float, float)
{
    // Asked on each update, so a controller that is picked up while the popup is open also gets
    // its keys.
    if (letters.empty() && InputManager::GetInstance().IsControllerInUse())
        ShowLetters();
}

void ProfileNameScreen::OnEvent(const ScreenEvent& event)
{
    const bool isVerdict =
        event.kind == ScreenEvent::Kind::TextAccepted || event.kind == ScreenEvent::Kind::TextRejected;
    if (isVerdict && !isChanged && event.text.IsEmpty())
        return; // the player leaves the field without having typed anything
    if (event.kind == ScreenEvent::Kind::TextChanged)
    {
        name = event.text;
        isChanged = true;
        layout["present_name"].SetText({});
        // This only locks the button. It is freed when TextAccepted arrives with a text that is
        // long enough.
        if (name.GetLength() < ScreenEvent::ShortestName)
            layout.FireTrigger("accept_locked"); // it may have lost letters that names can't have
        ShowCase();
    }
    else if (event.kind == ScreenEvent::Kind::TextAccepted)
    {
        layout.FireTrigger(event.isLongEnough ? "accept_default" : "accept_locked");
        if (event.isLongEnough)
            layout.FireTrigger("message_disable");
    }
    else if (event.kind == ScreenEvent::Kind::TextRejected)
        layout.FireTrigger("message_enable");
    else if (event.kind == ScreenEvent::Kind::TextSubmitted || event.Is("accept_pressed"))
        Submit();
    else if (event.Is("accept_pressed_locked"))
        SetFocusTarget(layout[Input]);
    else if (event.Is("letter_pressed"))
        PressLetter(event.userData[0]);
}

// Letters for a controller

void ProfileNameScreen::ShowLetters()
{
    const Element rows = layout["letter_rows"];
    rows.ClearPages();
    // Matches the capitals that the loop writes, so ShowCase has work only if the name calls for
    // small letters, as after "Bob".
    areCapitals = true;
    for (const std::string_view signs : LetterRows)
    {
        const Element row = rows.AddPage()["letters"];
        for (const char sign : signs)
        {
            const Element key = row.AddPage();
            key["letter"].SetUserData({&sign, 1});
            if (sign == Remove)
                key.FireTrigger("set_remove");
            else
                key["sign"].SetText({&sign, 1});
            // Digits and signs have no case and stay out, so index 0 is A and index 25 is Z.
            if (std::isalpha(sign))
                letters.push_back(key);
            // True for the very first key alone, which is where the controller starts.
            if (sign == signs[0] && signs == LetterRows[0])
                SetFocusTarget(key["letter"]);
        }
    }
    layout.FireTrigger("letters_enable");
    ShowCase();
}

// Capitals begin the name and the words in it.
void ProfileNameScreen::ShowCase()
{
    // An empty name is tested first, since it has no last character. "Max_" and "Max." bring
    // capitals, "Max" and "Max7" small letters.
    const bool isBeginning = name.IsEmpty() || std::ispunct(name.View().back());
    if (letters.empty() || isBeginning == std::exchange(areCapitals, isBeginning))
        return;
    for (size_t i = 0; i < letters.size(); ++i)
    {
        const char letter = char((areCapitals ? 'A' : 'a') + i);
        letters[i]["sign"].SetText({&letter, 1});
        // The user data changes with the sign, so that a key types what it shows.
        letters[i]["letter"].SetUserData({&letter, 1});
    }
}

void ProfileNameScreen::PressLetter(char letter)
{
    // Works at the end of the name, wherever the caret is: "Max" becomes "Ma" with the remove key.
    // An empty name stays empty. The member itself isn't changed here but in OnEvent, on
    // TextChanged.
    std::string changed(name.View());
    if (letter != Remove)
        changed += letter;
    else if (!changed.empty())
        changed.pop_back();
    layout[Input].SetInputText(AsciiString(changed));
    layout[Input].Change([](Component& input) { input.RequestFocus(); }); // so that it shows its caret
}

void ProfileNameScreen::Submit()
{
    // The length is tested here too, because TextSubmitted leads here without the accept button.
    // An untouched name closes the popup without a save.
    if (!isChanged)
        Close();
    else if (name.GetLength() >= ScreenEvent::ShortestName)
        Accept();
    else
        SetFocusTarget(layout[Input]);
}

void ProfileNameScreen::Accept()
{
    PlayerProfile& profile = *GetProfile();
    profile.identity.name = name;
    profile.identity.isNameFirstEdit = false;
    profile.RequestSave();
    GameScreenManager& screens = GameScreenManager::GetInstance();
    if (auto* popup = screens.Find<ProfileScreen>())
        popup->RefreshNameAndAvatar();
    if (auto* bar = screens.Find<MainBarScreen>())
        bar->RefreshProfile();
    Close();
}
}
}
