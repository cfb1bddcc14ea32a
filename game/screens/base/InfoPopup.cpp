/*
 * Shows a question in a message box and reports the answer. Ask hands the request and its callback
 * to the popup as one object, and OnEnterRunning unpacks them, resets the counters and sets up the
 * layout by triggers. Presses then arrive as layout events and go through Press, which may swallow
 * them, or through OnBack, before Report calls the callback.
 */
#include "game/screens/base/InfoPopup.h"

#include "game/profile/PlatformShortcuts.h"
#include "game/screens/base/GameScreenManager.h"

#include <algorithm>
#include <utility>

namespace Tavrel
{
namespace
{
const RegisterScreen<InfoPopup> registration(PopupInfo);

// In the order of Visual, whose value is the index; a new visual needs its trigger at the same
// place.
constexpr const char* VisualTriggers[] = {"set_visual_default",          "set_visual_image",
                                          "set_visual_rate_us",          "set_visual_save_slot_switch",
                                          "set_visual_save_slot_delete", "set_visual_anniversary"};
}

void InfoPopup::Ask(Request request, OnAnswer onAnswer)
{
    Screens().Open(PopupInfo, Question{std::move(request), std::move(onAnswer)});
}

void InfoPopup::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    auto question = GetRequest<Question>();
    request = std::move(question.request);
    onAnswer = std::move(question.onAnswer);
    nextMessage = 0;
    readingTime = 0;
    layout.FireTrigger(request.canBeClosed ? "enable_close_button" : "disable_close_button");
    layout["popup_title"].SetText(request.title);
    layout["popup_message"].SetText(request.message);
    // Button 2 decides first, so a request with only button 2 still gets the layout for two.
    layout.FireTrigger(!request.button2.text.IsEmpty()   ? "set_buttons_2"
                       : !request.button1.text.IsEmpty() ? "set_buttons_1"
                                                         : "set_buttons_0");
    layout.FireTrigger(Format("set_buttons_template_{0}", std::max(request.buttonsTemplate, 1)));
    layout.FireTrigger(VisualTriggers[size_t(request.visual)]);
    if (request.saveSlotProfile)
        FillSaveSlotSummary(layout, *request.saveSlotProfile, request.saveSlotIndex);
    if (!request.image.IsEmpty())
        layout["popup_image"].SetTexture(request.image + ".tex");
    ShowButton(1, request.button1);
    ShowButton(2, request.button2);
}

void InfoPopup::ShowButton(int number, const Button& button)
{
    layout[Format("button_{0}_text", number)].SetText(button.text);
    if (button.lockedMessage.IsEmpty())
        return layout.FireTrigger(Format("button_{0}_default", number));
    layout[Format("button_{0}_message", number)].SetText(button.lockedMessage);
    layout.FireTrigger(Format("button_{0}_locked", number));
}

void InfoPopup::OnEvent(const ScreenEvent& event)
{
    if (event.Is("button_1_pressed"))
        Press(request.button1, Answer::Button1);
    else if (event.Is("button_2_pressed"))
        Press(request.button2, Answer::Button2);
    else if (event.Is("outside_pressed"))
        OnBack();
}

void InfoPopup::Press(const Button& button, Answer pressed)
{
    // Comes before the checks below, so even a locked button can lead to the store.
    if (button.opensStorePage)
        OpenStorePage();
    if (!button.lockedMessage.IsEmpty())
        return;
    if (pressed == Answer::Button2 && readingTime > 0)
        return;
    // With two further messages, the first two presses show them, and the third, when nextMessage
    // is 2, counts as the answer.
    if (pressed == Answer::Button2 && nextMessage < request.furtherMessages.size())
        return ShowFurtherMessage();
    // Closing comes first, because the callback may ask the next question in this same popup.
    Close();
    Report(pressed);
}

void InfoPopup::ShowFurtherMessage()
{
    constexpr float ShortestReadingTime = 0.3f;
    layout["popup_message"].SetText(request.furtherMessages[nextMessage++]);
    layout.FireTrigger("ask_again");
    readingTime = ShortestReadingTime;
}

void InfoPopup::OnBack()
{
    if (!request.canBeClosed)
        return;
    ScreenBase::OnBack();
    Report(Answer::Closed);
}

void InfoPopup::Report(Answer answer)
{
    // Emptied before the call, so that a question is answered once at most; without a callback,
    // nothing happens.
    if (const OnAnswer report = std::exchange(onAnswer, {}))
        report(answer);
}
}
