#pragma once

#include "engine/core/FileSystem.h"
#include "engine/render/TextureImage.h"

#include <string>

// The same small picture as a file of every format that the engine reads.
struct PictureFile
{
    std::string format;
    Tavrel::FileBytes bytes;
};
std::vector<PictureFile> MakePictureFiles();

// What the files show, as red, green, blue and alpha: an opaque picture whose colours survive 16 bits and compression.
constexpr int PictureSize = 16;
uint32_t PictureColourAt(int x, int y); // 0xAARRGGBB
