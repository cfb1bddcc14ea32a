#include "game/profile/PlayerProfile.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/MenuRequest.h"

// Popups in which the menu tells of one new thing. A button closes them.
namespace Tavrel
{
namespace
{
class NewsPopup : public ScreenBase
{
public:
    explicit NewsPopup(ScreenId id) : ScreenBase(id) {}

protected:
    void OnEvent(const ScreenEvent& event) override
    {
        if (event.Is("ok_pressed"))
            OnBack();
    }
};

class EndlessUnlockPopup final : public NewsPopup
{
public:
    EndlessUnlockPopup() : NewsPopup(PopupEndlessUnlock) {}

private:
    void OnEnterRunning() override
    {
        NewsPopup::OnEnterRunning();
        const MenuRequest& request = MenuRequest::GetInstance();
        SetTexture("texture_lab", request.endlessLabPicture.texture, request.endlessLabPicture.atlas);
        OnLanguageChanged();
    }
    void OnLanguageChanged() override
    {
        const AsciiString& lab = GetGameText(MenuRequest::GetInstance().endlessLab);
        SetText("lab", lab);
        SetTextByKey("name_lab", "POPUP_ENDLESS_CONTENT_DESC", lab);
    }
};

class StickersUnlockPopup final : public NewsPopup
{
public:
    StickersUnlockPopup() : NewsPopup(PopupStickersUnlock) {}

private:
    void OnEnterRunning() override
    {
        NewsPopup::OnEnterRunning();
        SetTexture("texture_lab", MenuRequest::GetInstance().stickerAlbumPicture);
    }
};

class ChallengesUnlockPopup final : public NewsPopup
{
public:
    ChallengesUnlockPopup() : NewsPopup(PopupChallengesUnlock) {}

private:
    void OnEnterRunning() override
    {
        NewsPopup::OnEnterRunning();
        SetTexture("texture_lab", MenuRequest::GetInstance().challengeSetPicture);
    }
};

class BossRushUnlockPopup final : public NewsPopup
{
public:
    BossRushUnlockPopup() : NewsPopup(PopupBossRushUnlock) {}

private:
    void OnEnterRunning() override
    {
        NewsPopup::OnEnterRunning();
        GetProfile()->bossRush.SetPopupShown();
        GetProfile()->RequestSave();
    }
};

// Whether the game may tell the player something while he is away
class NotificationsPopup final : public NewsPopup
{
public:
    NotificationsPopup() : NewsPopup(PopupNotifications) {}

private:
    void OnEvent(const ScreenEvent& event) override
    {
        if (event.Is("yes_pressed"))
        {
            GetProfile()->prompts.allowsNotifications = true;
            GetProfile()->RequestSave();
        }
        if (event.Is("yes_pressed") || event.Is("no_pressed"))
            OnBack();
    }
};

class EventPopup final : public NewsPopup
{
public:
    EventPopup() : NewsPopup(PopupEvent) {}

private:
    void OnEnterRunning() override
    {
        NewsPopup::OnEnterRunning();
        GetProfile()->seasons.TouchCurrent();
        const DefEvent* event = GetProfile()->seasons.GetCurrent();
        if (!event)
            return Close();
        SetTexture("event_img", event->popup.texture, event->popup.atlas);
        OnLanguageChanged();
    }
    void OnLanguageChanged() override
    {
        if (const DefEvent* event = GetProfile()->seasons.GetCurrent())
        {
            SetTextByKey("title", event->popupTitle);
            SetTextByKey("description", event->popupDescription);
        }
    }
    void OnEvent(const ScreenEvent& event) override
    {
        if (!event.Is("event_pressed"))
            return;
        Close();
        MenuRequest::GetInstance().isEventScreenRequested = true;
    }
};

const RegisterScreen<EndlessUnlockPopup> endlessUnlock(PopupEndlessUnlock);
const RegisterScreen<StickersUnlockPopup> stickersUnlock(PopupStickersUnlock);
const RegisterScreen<ChallengesUnlockPopup> challengesUnlock(PopupChallengesUnlock);
const RegisterScreen<BossRushUnlockPopup> bossRushUnlock(PopupBossRushUnlock);
const RegisterScreen<NotificationsPopup> notifications(PopupNotifications);
const RegisterScreen<EventPopup> event(PopupEvent);
}
}
