/*
 * Checks text input at two levels. The first test feeds a single input component by hand and
 * compares the events that its screen hears; the other two play the real name popup as a script of
 * frames and look at the saved name, the focus and the keyboard. In both, characters that names
 * can't have are dropped, and what is left becomes the text.
 */
#include "engine/platform/ios/KeyboardIPhone.h"
#include "engine/ui/components/ComponentTextInput.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/PlayerIdentity.h"
#include "game/screens/base/ScreenBase.h"
#include "tests/engine/ui/InterfaceFixture.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

namespace
{
class NameScreen : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

    void OnEvent(const ScreenEvent& event) override
    {
        if (event.kind == ScreenEvent::Kind::TextAccepted)
            heard += event.isLongEnough ? "long enough " : "too short ";
        else if (event.kind == ScreenEvent::Kind::TextRejected)
            heard += "rejected ";
        else if (event.kind == ScreenEvent::Kind::TextChanged)
            heard += event.text.CString();
    }

    // Events are appended in the order of arrival, so one comparison covers their kinds, order and
    // text. A changed text that is empty leaves no trace here.
    std::string heard;
};

class NameInput : public InterfaceFixture
{
protected:
    ScreenFlow flow;
    NameScreen screen{PopupProfileName};
};
}

TEST_F(NameInput, TakesWhatNamesConsistOfAndTellsWhetherItWillDo)
{
    AddScreen(PopupProfileName.GetLayoutName(), R"(
        <component type='ComponentTextInput' Id='name'><property name='handle' value='name'/></component>)");
    screen.Load();
    screen.SetShown(true);
    Element(PopupProfileName, "name").SubscribeTextInput(true);
    flow.ChangeLayouts();
    auto& input = static_cast<ComponentTextInput&>(*flow.FindElement(PopupProfileName, "name"));

    // In "a b!" the space and the mark are dropped, yet it counts as long enough although just
    // "ab" is left: the length is that of the typed text. With NumberPad, "1.5 litres" becomes
    // "1.5", with neither acceptance nor rejection.
    constexpr struct
    {
        const char* keyboard;
        const char* typed;
        const char* heard;
    } cases[] = {
        {"", "Zo", "too short rejected Zo"},     {"", "Zoe_7.", "long enough Zoe_7."},
        {"", "a b!", "long enough rejected ab"}, {"", "\u00e9\u00e9", "too short rejected "},
        {"NumberPad", "1.5 litres", "1.5"},
    };
    for (const auto& [keyboard, typed, heard] : cases)
    {
        input.keyboardTypePreference = AsciiString(keyboard);
        input.SetText(typed);
        // The screen and input serve all cases, so what the previous case left has to go before
        // the events are delivered.
        screen.heard.clear();
        flow.DeliverEvents();
        screen.ProcessEvents();
        EXPECT_EQ(screen.heard, heard) << typed;
    }
}

TEST(ProfileName, KeepsWhatIsLeftOfTheTypedNameWhenThatIsLongEnough)
{
    const auto type = [](const char* text)
    {
        return [text]
        {
            // Looked up when the step runs, since the popup isn't open yet while the script is
            // being built.
            Component* input = ScreenFlow::GetInstance().FindElement(PopupProfileName, "user_name_input");
            static_cast<ComponentTextInput&>(*input).SetText(text);
        };
    };
    const auto accept = [] { Press(PopupProfileName, "accept"); };
    const auto expect = [](const char* name, bool isOpen)
    {
        return [name, isOpen]
        {
            EXPECT_EQ(GetProfile()->identity.name, name);
            EXPECT_EQ(GameScreenManager::GetInstance().IsOpenOrPending(PopupProfileName), isOpen);
        };
    };
    Play(
        {{0, [] { GameScreenManager::GetInstance().Open(PopupProfileName); }},
         {20, type("Zo\u00e9")},
         {24, accept},
         {28, expect("User", true)},
         {30, type("Zo e!_7")},
         {34, accept},
         {60, expect("Zoe_7", false)},
         {61, [] { EXPECT_FALSE(UserInterfaceManager::GetInstance().GetFocus()) << "it would still take the keys"; }}});
}

TEST(ProfileName, GivesTheKeysBackWhenItCloses)
{
    const auto isTyping = [](bool expected)
    { return [expected] { EXPECT_EQ(KeyboardIPhone::GetInstance().IsShown(), expected); }; };
    Play({{0, [] { GameScreenManager::GetInstance().Open(PopupProfileName); }},
          {30, isTyping(true)},
          {31, [] { GameScreenManager::GetInstance().HandleBackKey(); }},
          {60, isTyping(false)}});
}
