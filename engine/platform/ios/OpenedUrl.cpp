#include "engine/platform/ios/OpenedUrl.h"

#include <utility>

namespace Tavrel
{
void OpenedUrl::SetOpenedUrl(const AsciiString& url)
{
    pending = last = url;
    isFollowed = false;
    if (isReady)
        Deliver();
}

void OpenedUrl::Deliver()
{
    isReady = true;
    if (const AsciiString url = std::exchange(pending, {}); !url.IsEmpty())
        listeners(url);
}
}
