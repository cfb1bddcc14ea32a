#pragma once

#include "engine/platform/ios/DeviceProperties.h"
#include "engine/platform/ios/OpenedUrl.h"
#include "engine/platform/ios/UserDeviceSettings.h"

// What the program's shell has of the device, for tests without it. Nothing is saved.
struct TestDevice
{
    Tavrel::UserDeviceSettings settings;
    Tavrel::DeviceProperties properties;
    Tavrel::OpenedUrl openedUrl;
};
