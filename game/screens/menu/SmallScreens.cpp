#include "game/defs/GameProperties.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/world/RunControl.h"
#include "game/profile/ICloudSave.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/menu/NewsPopups.h"

// Screens that do little more than show their layout
namespace Tavrel
{
namespace
{
// The end of the story. A tap leads back to the map.
class EndgamePopup final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    void OnEnterRunning() override
    {
        ScreenBase::OnEnterRunning();
        layout.FireTrigger("show_popup_1");
        layout["text_tap"].SetTextByKey("REWARDS_TAP");
    }
    void OnEvent(const ScreenEvent& event) override
    {
        if (event.Is("tap_pressed"))
            Close();
        else if (event.Is("anim_event_boss_sound"))
            GameSoundManager::GetInstance()->PlaySoundDef(GameProperties::Get().endgameBossSound.Get());
    }
};

// Covers the change from the menu to a run.
class LoadingScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    void OnEnterRunning() override
    {
        ScreenBase::OnEnterRunning();
        ShowHero(layout["hero_runner"]);
    }
    void OnUpdateRunning(float, float stateTime) override
    {
        constexpr float SecondsUntilDark = 0.12f; // as in the layout
        if (stateTime > SecondsUntilDark && RunControl::GetInstance()->IsStarting())
            Screens().CloseAll(GetId()); // what is behind it may not be seen again when it fades
    }
};

// Turns during a purchase and blocks all input.
class SpinningWheelBar final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    void OnEnterRunning() override
    {
        ScreenBase::OnEnterRunning();
        layout.FireTrigger("set_wheel");
    }
};

// Says that the player's account can't be reached, so his game is only saved on this device.
class SaveConnectionWarning final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    void OnEnterRunning() override
    {
        ScreenBase::OnEnterRunning();
        const bool isAccountAway = ICloudSave::GetInstance().GetLastError() == ICloudSave::AccountUnavailable;
        layout.FireTrigger(isAccountAway ? "set_message_unavailable" : "set_message_offline");
    }
    void OnEvent(const ScreenEvent& event) override
    {
        if (event.Is("ok_pressed"))
            Close();
    }
};

// A picture with news from the game's makers
class DevNotesPopup final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    void OnEnterRunning() override
    {
        ScreenBase::OnEnterRunning();
        if (const auto request = GetRequest<NoteRequest>(); !request.picture.IsEmpty())
            note = request;
        const auto& [picture, text] = note;
        layout["dev_notes_texture"].SetTexture(picture.IsEmpty() ? picture : Format("art/notes/{0}", picture));
        layout["dev_notes_text"].SetText(text.IsEmpty() ? text : GetGameText(text));
    }

    NoteRequest note; // scripts open the last one again
};

const RegisterScreen<EndgamePopup> endgame(PopupEndgame);
const RegisterScreen<LoadingScreen> loading(CanvasLoading);
const RegisterScreen<SpinningWheelBar> spinningWheel(BarSpinningWheel);
const RegisterScreen<SaveConnectionWarning> connectionWarning(PopupSaveConnectionWarning);
const RegisterScreen<DevNotesPopup> devNotes(PopupDevNotes);
}
}
