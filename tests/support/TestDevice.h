#pragma once

#include "engine/platform/ios/DeviceProperties.h"
#include "engine/platform/ios/OpenedUrl.h"
#include "engine/platform/ios/UserDeviceSettings.h"

// The device-related objects that the program's shell creates, for tests without the shell. Nothing is saved.
struct TestDevice
{
    Tavrel::UserDeviceSettings settings;
    Tavrel::DeviceProperties properties;
    Tavrel::OpenedUrl openedUrl;
};
