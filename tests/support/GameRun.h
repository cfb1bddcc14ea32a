#pragma once

#include "tests/support/TestFolder.h"

#include <functional>

// The whole game, played from its start without a screen and with empty pictures, in steps of a sixtieth of a second.
class GameRun
{
public:
    GameRun(); // with the project's content
    GameRun(const GameRun&) = delete;
    GameRun& operator=(const GameRun&) = delete;

    void Write(const char* file, std::string_view text);        // a file of the content, before it is played
    void SetDeviceSettings(std::string_view json);              // likewise
    void Play(int frames, std::function<void(int frame)> look); // which is asked after each frame

    std::string input;      // what the devices do meanwhile, as --input takes it
    bool isPainted = false; // for tests that look at pictures, or at the memory of the graphics driver

    std::filesystem::path GetDocuments() const { return folder / "documents"; }

private:
    void CopyNamesOfDrawings();
    void Compile() const;

    const TestFolder folder;
};
