/*
 * Tells how the program was started, and passes small requests from screens on to the device, its
 * settings or the log. It keeps no state of its own.
 */
#include "game/profile/PlatformShortcuts.h"

#include "engine/core/FileSystem.h"
#include "engine/core/Log.h"
#include "engine/platform/ios/OpenUrl.h"
#include "engine/platform/ios/OpenedUrl.h"
#include "engine/platform/ios/ServiceSettings.h"
#include "engine/platform/ios/TavrelAppDelegate.h"
#include "engine/platform/ios/UserDeviceSettings.h"
#include "platform/app/Clipboard.h"

namespace Tavrel
{
// Goes by the last opened link, so the answer can change while the program runs.
// PlayerProfile::Load asks it to decide whether the game is kept.
bool IsAutomaticTest() { return OpenedUrl::GetInstance().GetLast().StartsWith("firebase-game-loop:"); }

bool IsAppClip() { return FileSystem::GetInstance().Exists(AppClipArchive); }

void SetExpressConsent()
{
    UserDeviceSettings& settings = UserDeviceSettings::GetInstance();
    settings.SetSection("expressConsentAgreed", true);
    settings.SetSection("expressConsentVersion", 1);
}

bool HasExpressConsent() { return UserDeviceSettings::GetInstance().GetSection("expressConsentAgreed") == true; }

void CopyToClipboard(const AsciiString& text) { App::CopyToClipboard(text.CString()); }

void RequestStoreReview() { Log("The player would be asked to rate the game now; this device has no store"); }

void OpenStorePage()
{
    // Without a page in the settings the request is just logged, so screens needn't check first.
    if (const AsciiString page = GetServiceSetting("store_page"); !page.IsEmpty())
        OpenURL(std::string(page.View()));
    else
        Log("The game's page in the store is asked for; the setting \"store_page\" names none");
}

void StopProgram()
{
    // Does nothing while there is no delegate.
    if (TavrelAppDelegate* program = TavrelAppDelegate::sharedInstance())
        program->application().Quit();
}
}
