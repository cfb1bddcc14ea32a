#pragma once

#include "tests/support/TestFolder.h"

#include <functional>

// Runs the whole game from its start, without a display and with empty pictures, in steps of a sixtieth of a second.
class GameRun
{
public:
    GameRun(); // uses the project's content
    GameRun(const GameRun&) = delete;
    GameRun& operator=(const GameRun&) = delete;

    void Write(const char* file, std::string_view text);        // adds a content file; call it before Play
    void SetDeviceSettings(std::string_view json);              // call it before Play
    void Play(int frames, std::function<void(int frame)> look); // calls `look` after each frame

    std::string link;       // the one that opens the game; without it, the game starts in the menu
    std::string input;      // input events, in the format of --input
    std::string cutFile;    // of the compiled content; the game must refuse to start
    bool isPainted = false; // for tests that check pictures or the graphics driver's memory

    std::filesystem::path GetDocuments() const { return folder / "documents"; }

private:
    void CopyNamesOfDrawings();
    void CopyNamesOfSounds();
    void Compile() const;

    const TestFolder folder;
};
