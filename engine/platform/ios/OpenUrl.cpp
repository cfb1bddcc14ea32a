#include "engine/platform/ios/OpenUrl.h"

#include "engine/core/Log.h"
#include "engine/platform/ios/TavrelAppDelegate.h"

namespace Tavrel
{
bool OpenURL(const std::string& url)
{
    const TavrelAppDelegate* delegate = TavrelAppDelegate::sharedInstance();
    const bool isOpened = delegate && delegate->application().OpenUrl(url);
    Log(isOpened ? "Opening {0}" : "Can't open {0}", url.substr(0, url.find('?'))); // a mail's text is private
    return isOpened;
}
}
