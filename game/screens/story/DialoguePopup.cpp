#include "game/screens/story/DialoguePopup.h"

#include "engine/core/Utf8.h"
#include "game/defs/DefDatabase.h"
#include "game/defs/DefDialogue.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/screens/base/GameScreenManager.h"

namespace Tavrel
{
namespace
{
const RegisterScreen<DialoguePopup> registration(PopupDialogue);

constexpr float SecondsUntilWords = 0.28f; // until the paper is there
constexpr float LettersPerSecond = 40;
constexpr const char* SideNames[] = {"left", "right"};
}

void DialoguePopup::Play(const DefDialogue& dialogue)
{
    GameScreenManager& screens = GameScreenManager::GetInstance();
    if (screens.IsOpenOrPending(PopupDialogue))
        return; // dialogues aren't interrupted
    // Only the pointer travels, so the definition has to outlive the popup.
    screens.Open(PopupDialogue, DialogueRequest{&dialogue});
}

void DialoguePopup::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    dialogue = GetRequest<DialogueRequest>().dialogue;
    if (!dialogue || dialogue->lines.empty())
        return Close();
    GameSoundManager::GetInstance()->SetDialogueOpen(true);
    if (!GameplayController::FindWorld())
    {
        layout["scene"].SetTexture(dialogue->scene);
        layout.FireTrigger("show_scene");
    }
    // A run that is paused already isn't claimed, so closing the dialogue doesn't end a pause that
    // belongs to something else.
    if (GameplayWorld* world = GameplayController::FindWorld(); world && !world->IsPaused())
    {
        holdsRun = true;
        world->SetPaused(true);
    }
    LoadFigures();
    // This empties the right side too, and the loop below fills it only while it is empty.
    // speaking has to be Left by then, or the second figure would start with the animation of its
    // line instead of idle.
    speakers = {dialogue->lines.front().speaker.Get()};
    speaking = Left;
    for (const DefDialogue::Line& later : dialogue->lines) // the other speaker is there from the start
        if (later.speaker.Get() != speakers[Left] && !speakers[Right])
            ShowFigure(Right, later);
    layout.FireTrigger("begin");
    ShowLine(0);
    SetFocusTarget(layout["button_next"]);
}

// Otherwise the speakers would appear some frames after their words.
void DialoguePopup::LoadFigures()
{
    std::vector<BundleFigure::Names> names;
    for (const DefDialogue::Line& said : dialogue->lines)
        names.push_back(GetHeroFigure(said.speaker.Get()));
    figures = BundleFigure::LoadNow(names);
}

void DialoguePopup::OnExitRunning()
{
    figures.clear();
    GameSoundManager::GetInstance()->SetDialogueOpen(false);
    if (GameplayWorld* world = GameplayController::FindWorld(); world && std::exchange(holdsRun, false))
        world->SetPaused(false);
}

void DialoguePopup::OnLanguageChanged()
{
    // The letters shown so far were counted in the old text, so the line starts over.
    if (dialogue)
        ShowLine(line);
}

void DialoguePopup::OnEvent(const ScreenEvent& event)
{
    if (event.Is("skip_pressed"))
        Close();
    else if (event.Is("tap_pressed") || event.Is("next_pressed"))
        GoOn();
}

void DialoguePopup::GoOn()
{
    if (!dialogue)
        return;
    if (shownLetters < words.size())
        ShowLetters(words.size());
    else if (line + 1 < dialogue->lines.size())
        ShowLine(line + 1);
    else
        Close();
}

void DialoguePopup::ShowLine(size_t newLine)
{
    line = newLine;
    const DefDialogue::Line& said = dialogue->lines[line];
    // Needs the new line to be set. Whoever isn't the left speaker stands on the right, so with
    // speakers A, B and C, C takes the place of B.
    ShowSpeaker(said.speaker.Get() == speakers[Left] ? Left : Right);
    layout["page_value"].SetText(Format("{0}/{1}", line + 1, dialogue->lines.size()));
    // Code points instead of bytes, so that a cut between two letters can't split a UTF-8
    // sequence.
    words = ToCodePoints(GetGameText(said.text).View());
    letters = 0;
    ShowLetters(0);
}

void DialoguePopup::ShowFigure(Side side, const DefDialogue::Line& said)
{
    const Element figure = layout[Format("speaker_{0}", SideNames[side])];
    speakers[side] = said.speaker.Get();
    ShowHero(figure, said.speaker.Get());
    figure.SetSkeletonAnimation(side == speaking ? said.animation : AsciiString("idle"));
    layout.FireTrigger(Format("show_speaker_{0}", SideNames[side]));
}

void DialoguePopup::ShowSpeaker(Side side)
{
    const DefDialogue::Line& said = dialogue->lines[line];
    if (speaking != side)
    {
        layout.FireTrigger(Format("speak_{0}", SideNames[side]));
        layout.FireTrigger(Format("listen_{0}", SideNames[speaking]));
        // Changes after the triggers, which need the old speaker, and before ShowFigure, which
        // chooses the animation by it.
        speaking = side;
    }
    ShowFigure(side, said);
    if (said.speaker)
        layout["speaker_name"].SetText(GetGameText(said.speaker->name));
}

void DialoguePopup::OnUpdateRunning(float seconds, float stateTime)
{
    if (!dialogue || shownLetters >= words.size() || stateTime < SecondsUntilWords)
        return;
    // Fractions add up: at 60 frames per second each frame adds about 0.67, so the first shows
    // nothing and the second one letter.
    letters += seconds * LettersPerSecond;
    if (size_t(letters) > shownLetters)
        ShowLetters(std::min(size_t(letters), words.size()));
}

void DialoguePopup::ShowLetters(size_t count)
{
    shownLetters = count;
    const std::u32string_view all = words;
    // The rest is there from the start, so that words don't jump to the next line.
    layout["dialogue_text"].SetText(
        Format("{0}<unsaid>{1}</>", ToUtf8(all.substr(0, count)), ToUtf8(all.substr(count))));
}
}
