/*
 * Stores the player's age as one raw 32-bit number in a file of its own.
 */
#include "game/profile/AgeGate.h"

#include "engine/core/FileSystem.h"
#include "engine/core/Hash.h"

#include <cstring>

namespace Tavrel
{
namespace
{
constexpr const char* File = "agegate.dat";
}

int ReadAgeGate()
{
    int32_t age = 0;
    // Copies four bytes at most, and a shorter file is never read past its end. Without a file the
    // age stays 0.
    if (const auto bytes = FileSystem::GetInstance().Load(File, HashName("save")))
        std::memcpy(&age, bytes->data(), std::min(bytes->size(), sizeof age));
    return age;
}

void WriteAgeGate(int age)
{
    const int32_t number = age;
    FileSystem::GetInstance().Save(File, std::as_bytes(std::span(&number, 1)), HashName("save"));
}
}
