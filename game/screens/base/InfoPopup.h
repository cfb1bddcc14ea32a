#pragma once

#include "game/screens/base/ScreenBase.h"

namespace Tavrel
{
// The game's message box. Ask opens it; GetAnswer returns the button that was pressed.
class InfoPopup final : public ScreenBase
{
public:
    enum class Visual
    {
        Default,
        Image,
        RateUs,
        SaveSlotSwitch,
        SaveSlotDelete,
        Anniversary
    };
    enum class Answer
    {
        None, // still open
        Button1,
        Button2,
        Closed
    };
    struct Button
    {
        AsciiString text;
        AsciiString lockedMessage{}; // why it can't be pressed now; empty if it can
        bool opensStorePage = false;
    };
    struct Request
    {
        AsciiString title{}; // texts, not their keys
        AsciiString message{};
        Button button1{}; // the answer we recommend; a button without a text is hidden
        Button button2{};
        AsciiString image{}; // a texture's name, without ".tex"
        int buttonsTemplate = 1;
        bool canBeClosed = false; // without an answer
        Visual visual = Visual::Default;
        int saveSlotIndex = 0; // for the visuals about save slots
        const PlayerProfile* saveSlotProfile = nullptr;
        std::vector<AsciiString> furtherMessages{}; // button 2 first has to be pressed again for each of them
    };

    using ScreenBase::ScreenBase;

    static void Ask(Request request);
    static Answer GetAnswer(); // the last one

    void OnBack() override;

private:
    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float) override { readingTime -= seconds; }
    void OnEvent(const ScreenEvent& event) override;
    void ShowButton(int number, const Button& button);
    void Press(const Button& button, Answer pressed);
    void ShowFurtherMessage();

    Request request;
    size_t nextMessage = 0; // of the further ones
    float readingTime = 0;  // until then, the last press still counts for the message before
};
}
