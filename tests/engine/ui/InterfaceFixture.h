#pragma once

#include "engine/core/FileRoots.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "tests/support/TestDevice.h"

#include <gtest/gtest.h>

namespace Tavrel
{
// The running interface on a screen of 800 x 600 pixels, with files in memory: definitions of all component types, and
// screens that the test adds. Each frame takes a sixtieth of a second.
class InterfaceFixture : public testing::Test
{
protected:
    InterfaceFixture();
    ~InterfaceFixture() override;

    void AddFile(const AsciiString& path, std::string_view text);
    void AddScreen(const AsciiString& name, std::string_view contents, std::string_view attributes = "");
    ComponentScreen& Show(const AsciiString& name); // also runs a frame
    ComponentScreen& ShowContents(std::string_view contents);
    void RunFrames(int count = 1);

    // Touches; positions are in pixels
    void Press(Vector2 position) { Touch(UIInputEvent::Kind::TouchDown, position); }
    void Move(Vector2 position) { Touch(UIInputEvent::Kind::TouchMoved, position); }
    void Lift(Vector2 position) { Touch(UIInputEvent::Kind::TouchUp, position); }
    void Touch(UIInputEvent::Kind kind, Vector2 position, uint32_t finger = 1);

    TestDevice device;
    MemoryRoot* files;
    std::optional<UserInterfaceManager> interface;
    UserInterfaceManager& manager; // the same
};
}
