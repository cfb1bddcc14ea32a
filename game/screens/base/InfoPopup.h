#pragma once

#include "game/screens/base/ScreenBase.h"

#include <functional>

namespace Tavrel
{
// The game's message box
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
        Button1,
        Button2,
        Closed // without pressing a button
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

    // Calls onAnswer as soon as the player answers, and never if the game closes the box itself.
    using OnAnswer = std::function<void(Answer answer)>;
    static void Ask(Request request, OnAnswer onAnswer = {});

    void OnBack() override;

private:
    struct Question
    {
        Request request;
        OnAnswer onAnswer;
    };

    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float) override { readingTime -= seconds; }
    void OnEvent(const ScreenEvent& event) override;
    void ShowButton(int number, const Button& button);
    void Press(const Button& button, Answer pressed);
    void ShowFurtherMessage();
    void Report(Answer answer);

    Request request;
    OnAnswer onAnswer;
    size_t nextMessage = 0; // of the further ones
    float readingTime = 0;  // until then, the last press still counts for the message before
};
}
