/*
 * Asks for leave to send notifications: yes sets the flag in the profile's facts and requests a
 * save, no leaves it as it is, and both then go back.
 */
#include "game/profile/PlayerProfile.h"
#include "game/screens/base/GameScreenManager.h"

namespace Tavrel
{
namespace
{
// May the desktop call the player back while he is away?
class NotificationsPopup final : public ScreenBase
{
public:
    NotificationsPopup() : ScreenBase(PopupNotifications) {}

private:
    void OnEvent(const ScreenEvent& event) override
    {
        if (event.Is("yes_pressed"))
        {
            GetProfile()->facts.allowsNotifications = true;
            GetProfile()->RequestSave();
        }
        else if (!event.Is("no_pressed"))
            return;
        // Other events have returned by now.
        OnBack();
    }
};

const RegisterScreen<NotificationsPopup> registration(PopupNotifications);
}
}
