#pragma once

#include "tools/compiler/Job.h"

#include <set>

namespace Tavrel::ContentCompiler
{
class JsonPlaces;
class SourceReading;

std::set<std::string> ReadTextKeys(Job& job);

// Reports what records name and the content doesn't have. The first two check a file, the others all loaded records.
void CheckTextKeys(Job& job, const std::string& path, const JsonPlaces& places, const std::set<std::string>& keys);
void CheckPictures(Job& job, const std::string& path, const JsonPlaces& places);
void CheckHero(Job& job, const SourceReading& reading);
void CheckAlbums(Job& job, const SourceReading& reading); // their screen has a fixed number of places
void CheckSounds(Job& job, const SourceReading& reading);
void CheckEmitters(Job& job, const SourceReading& reading); // when the particles have been compiled
void CheckOverlays(Job& job, const SourceReading& reading);
void CheckAnimations(Job& job, const SourceReading& reading);
}
