#pragma once

#include "engine/core/FileSystem.h"
#include "engine/render/TextureImage.h"

#include <string>

// The same small picture in every file format that the engine reads.
struct PictureFile
{
    std::string format;
    Tavrel::FileBytes bytes;
};
std::vector<PictureFile> MakePictureFiles();

// The contents of the files: an opaque picture whose colours survive 16-bit formats and compression.
constexpr int PictureSize = 16;
uint32_t PictureColourAt(int x, int y); // 0xAARRGGBB
