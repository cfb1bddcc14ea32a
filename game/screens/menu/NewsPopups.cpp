/*
 * Shows popups for things that have newly opened to the player and asks for leave to send
 * notifications. NewsPopup closes on the ok button, and the classes built on it add a picture, a
 * name or a mark in the profile. Pictures and names come with the NewsRequest given to the popup,
 * while the event popup asks the profile for the current event instead. The boss rush and
 * notification popups also write to the profile and request a save.
 */
#include "game/screens/menu/NewsPopups.h"

#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/BossRushProgress.h"
#include "game/profile/parts/PlayerPrompts.h"
#include "game/profile/parts/Seasons.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/events/EventActions.h"

// Popups about one new thing each. A button closes them.
namespace Tavrel
{
namespace
{
class NewsPopup : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

protected:
    void OnEvent(const ScreenEvent& event) override
    {
        if (event.Is("ok_pressed"))
            OnBack();
    }
};

class PictureNewsPopup : public NewsPopup
{
public:
    using NewsPopup::NewsPopup;

protected:
    void OnEnterRunning() override
    {
        NewsPopup::OnEnterRunning();
        layout["texture_lab"].SetPicture(GetRequest<NewsRequest>().picture);
    }
};

class EndlessUnlockPopup final : public PictureNewsPopup
{
public:
    using PictureNewsPopup::PictureNewsPopup;

private:
    void OnEnterRunning() override
    {
        PictureNewsPopup::OnEnterRunning();
        // Entering and a change of language share one method, so the name of the laboratory is set
        // the same way in both cases.
        OnLanguageChanged();
    }
    void OnLanguageChanged() override
    {
        // The request holds a key, so it is translated first and then put into the longer sentence
        // as its argument.
        const AsciiString lab = GetGameText(GetRequest<NewsRequest>().name);
        layout["lab"].SetText(lab);
        layout["name_lab"].SetTextByKey("POPUP_ENDLESS_CONTENT_DESC", lab);
    }
};

class BossRushUnlockPopup final : public NewsPopup
{
public:
    using NewsPopup::NewsPopup;

private:
    void OnEnterRunning() override
    {
        NewsPopup::OnEnterRunning();
        // Marked on opening, so it counts as shown however the popup is closed later.
        GetProfile()->bossRush.SetPopupShown();
        GetProfile()->RequestSave();
    }
};

// Asks whether the game may send notifications.
class NotificationsPopup final : public NewsPopup
{
public:
    using NewsPopup::NewsPopup;

private:
    void OnEvent(const ScreenEvent& event) override
    {
        // Only yes touches the flag. Both answers then go through OnBack, which requests the save.
        if (event.Is("yes_pressed"))
            GetProfile()->prompts.allowsNotifications = true;
        if (event.Is("yes_pressed") || event.Is("no_pressed"))
            OnBack();
    }
    // The player is asked again soon if the game ended before he could answer.
    void OnBack() override
    {
        GetProfile()->prompts.MarkNotificationPrompt();
        GetProfile()->RequestSave();
        NewsPopup::OnBack();
    }
};

class EventPopup final : public NewsPopup
{
public:
    using NewsPopup::NewsPopup;

private:
    void OnEnterRunning() override
    {
        NewsPopup::OnEnterRunning();
        GetProfile()->seasons.TouchCurrent();
        const DefEvent* event = GetProfile()->seasons.GetCurrent();
        // Without a current event there is nothing to show, so the popup closes before it sets a
        // picture.
        if (!event)
            return Close();
        layout["event_img"].SetPicture(event->popup);
        OnLanguageChanged();
    }
    void OnLanguageChanged() override
    {
        // The event is looked up anew, and the texts stay as they are if there is none by now.
        if (const DefEvent* event = GetProfile()->seasons.GetCurrent())
        {
            layout["title"].SetTextByKey(event->popupTitle);
            layout["description"].SetTextByKey(event->popupDescription);
        }
    }
    void OnEvent(const ScreenEvent& event) override
    {
        if (!event.Is("event_pressed"))
            return;
        Close();
        OpenCurrentEvent();
    }
};

const RegisterScreen<EndlessUnlockPopup> endlessUnlock(PopupEndlessUnlock);
// These two show just a picture from the request, so they share one class.
const RegisterScreen<PictureNewsPopup> stickersUnlock(PopupStickersUnlock);
const RegisterScreen<PictureNewsPopup> challengesUnlock(PopupChallengesUnlock);
const RegisterScreen<BossRushUnlockPopup> bossRushUnlock(PopupBossRushUnlock);
const RegisterScreen<NotificationsPopup> notifications(PopupNotifications);
const RegisterScreen<EventPopup> event(PopupEvent);
}
}
