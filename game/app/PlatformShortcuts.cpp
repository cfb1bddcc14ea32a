/*
 * Stores the player's consent in the device's settings, as a flag and a version number, and passes
 * texts to the clipboard.
 */
#include "game/app/PlatformShortcuts.h"

#include "engine/platform/ios/UserDeviceSettings.h"
#include "platform/app/Clipboard.h"

namespace Tavrel
{
void SetExpressConsent()
{
    UserDeviceSettings& settings = UserDeviceSettings::GetInstance();
    settings.SetSection("expressConsentAgreed", true);
    settings.SetSection("expressConsentVersion", 1);
}

void CopyToClipboard(const AsciiString& text) { App::CopyToClipboard(text.CString()); }
}
