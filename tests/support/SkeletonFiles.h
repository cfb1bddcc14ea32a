#pragma once

#include "engine/core/FileRoots.h"
#include "platform/skeleton/SkeletonFile.h"
#include "platform/skeleton/SkeletonSource.h"

#include <cstdio>

// Compiles a skeleton like the content compiler, but without pictures: every part is a square of 8 pixels around its
// pivot, on the page "page.png". Returns false if the text has an error.
inline bool AddSkeletonFiles(Tavrel::MemoryRoot& files, const std::string& name, std::string_view text)
{
    std::string error;
    std::optional<Skeletal::SkeletonSource> source = Skeletal::SkeletonSource::Read(text, error);
    Skeletal::Atlas atlas;
    atlas.pages.push_back({"page.png", 8, 8, nullptr});
    for (size_t i = 0; source && i < source->data.attachments.size(); ++i)
        if (const std::string& part = source->data.attachments[i].part; !part.empty())
            atlas.parts.push_back({part, 0, 0, 0, 8, 8, -4, -4, 1});
    if (!source || !source->FitTo(atlas, error))
    {
        std::fprintf(stderr, "%s: %s\n", name.c_str(), error.c_str());
        return false;
    }
    const std::string packed = atlas.Write();
    const auto bytes = std::as_bytes(std::span(packed));
    files.Add(std::string_view(name + ".atlas"), {bytes.begin(), bytes.end()});
    files.Add(std::string_view(name + ".skel"), Skeletal::WriteSkeleton(source->data));
    return true;
}
