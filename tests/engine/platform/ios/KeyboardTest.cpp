/*
 * Types into text fields through the shared KeyboardIPhone and checks the text, the selection and
 * the composition that result. The fixture opens one field for each test and counts its changes
 * and submissions. Opening a field takes two steps, Activate and a run of the main thread's queue,
 * so both are done before typing. The last test checks the arithmetic of ranges without a field.
 */
#include "engine/core/MainThreadQueue.h"
#include "engine/platform/ios/KeyboardIPhone.h"

#include <gtest/gtest.h>

using namespace Tavrel;

namespace
{
class KeyboardTest : public testing::Test
{
protected:
    void SetUp() override
    {
        field.textChanged.Add([this] { ++changes; });
        field.keyboardDone.Add([this] { ++submissions; });
        Open(field);
    }
    void TearDown() override
    {
        // The keyboard outlives the test, so the field is closed before it is destroyed.
        field.Deactivate();
        MainThreadQueue::GetInstance().RunPending();
    }

    static void Open(KeyboardTextTarget& target)
    {
        target.Activate();
        MainThreadQueue::GetInstance().RunPending();
    }
    // Sends one byte at a time, so it suits ASCII only; longer characters go to InsertText whole.
    void Type(std::string_view text)
    {
        for (const char c : text)
            keyboard.InsertText({&c, 1});
    }

    KeyboardIPhone& keyboard = KeyboardIPhone::GetInstance();
    KeyboardTextTarget field;
    int changes = 0;
    int submissions = 0;
};

TEST_F(KeyboardTest, TracksTheWordThatIsTyped)
{
    Type("ab c");
    EXPECT_EQ(field.GetText(), "ab c");
    // Ranges exclude their end: the word after the space is the single character at 3.
    EXPECT_EQ(field.GetComposition(), (TextRange{3, 4}));
    EXPECT_EQ(changes, 4);
}

TEST_F(KeyboardTest, DeletesWholeCharacters)
{
    // The rocket takes four bytes, and one Backspace must remove all of them.
    keyboard.InsertText("a\xF0\x9F\x9A\x80"); // a rocket
    keyboard.HandleKey(App::Key::Backspace);
    EXPECT_EQ(field.GetText(), "a");
    keyboard.HandleKey(App::Key::Home);
    keyboard.HandleKey(App::Key::Backspace);
    EXPECT_EQ(field.GetText(), "a");
    keyboard.HandleKey(App::Key::Delete);
    EXPECT_EQ(field.GetText(), "");
}

TEST_F(KeyboardTest, ACompositionIsReplacedByItsText)
{
    Type("x ab");
    // Composing starts behind the typed "ab" and doesn't replace it. "ni" then replaces "n" at 4
    // to 6, and the inserted character replaces "ni".
    keyboard.Compose("n", {1, 1});
    keyboard.Compose("ni", {2, 2});
    EXPECT_EQ(field.GetText(), "x abni");
    EXPECT_EQ(field.GetComposition(), (TextRange{4, 6}));
    keyboard.InsertText("\xE4\xBD\xA0");
    EXPECT_EQ(field.GetText(), "x ab\xE4\xBD\xA0");
    keyboard.Compose("", {});
    EXPECT_EQ(field.GetText(), "x ab\xE4\xBD\xA0");
}

TEST_F(KeyboardTest, ReturnSubmitsAndCloses)
{
    Type("a");
    EXPECT_TRUE(keyboard.HandleKey(App::Key::Return));
    EXPECT_EQ(submissions, 1);
    EXPECT_FALSE(field.IsActive());
    EXPECT_FALSE(keyboard.HandleKey(App::Key::Return));
    Type("b");
    EXPECT_EQ(field.GetText(), "a");
}

TEST_F(KeyboardTest, AFieldCanCorrectTypedText)
{
    // Changes the text from within its own notification: "abc" is cut to "ab" at once, and the
    // cursor must end up at 2, not behind the end.
    field.textChanged.Add([this] { field.SetText(field.GetText().substr(0, 2)); });
    Type("abcd");
    EXPECT_EQ(field.GetText(), "ab");
    EXPECT_EQ(field.GetSelectionRange(), (TextRange{2, 2}));
}

TEST_F(KeyboardTest, GoesFromOneFieldToTheNext)
{
    KeyboardTextTarget next;
    next.SetText("ab");
    // The selection is set before the field opens and must still hold then, so that "-" lands
    // between the letters.
    next.SetSelection(1);
    field.Deactivate();
    Open(next);
    Type("-");
    EXPECT_EQ(next.GetText(), "a-b");
    EXPECT_EQ(field.GetText(), "");
}

TEST(TavrelViewKeyboardExtensionImpl, RangesFollowAnEdit)
{
    // An edit replaces the modified range by newLength characters. In the first row two characters
    // become four, so 5 to 8 moves by 2 to 7 to 10. In the third, one becomes three and only the
    // end moves, from 8 to 10. In the last, the range becomes the whole new text, 4 to 6.
    struct Row
    {
        TextRange range, modified;
        int newLength;
        TextRange expected;
    };
    for (const Row& row : {Row{{5, 8}, {1, 3}, 4, {7, 10}}, // before
                           Row{{5, 8}, {9, 10}, 0, {5, 8}}, // behind
                           Row{{5, 8}, {6, 7}, 3, {5, 10}}, // within
                           Row{{5, 8}, {4, 9}, 2, {4, 6}}}) // around
        EXPECT_EQ(TavrelViewKeyboardExtensionImpl::adjustRange(row.range, row.modified, row.newLength), row.expected);
}
}
