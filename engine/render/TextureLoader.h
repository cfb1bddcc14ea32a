#pragma once

#include "engine/core/FileSystem.h"
#include "engine/render/TextureSource.h"

namespace Tavrel
{
// The picture in a file, or in a file's contents in memory. It is read on first use and kept while somebody uses it.
// Files without a picture are logged.
class TextureLoader final : public CachedTextureSource
{
public:
    explicit TextureLoader(FileBytes file);
    TextureLoader(const AsciiString& path, FileSystem::RootId root);

    uint32_t GetIdentity() const override { return identity; }
    AsciiString Describe() const override { return "(TextureLoader)" + description; }
    AsciiString GetName() const override { return description; }

protected:
    TextureImage* CreateImage() override;
    void DestroyImage(TextureImage* image) override;

private:
    AsciiString description; // the path
    uint32_t identity = 0;   // the path's hash
    FileSystem::RootId root = FileSystem::AnyRoot;
    bool isFile = false;
    FileBytes bytes; // the image may point into them
    std::unique_ptr<TextureImage> image;
};

// Null if there is no such file.
SmartPtr<TextureSource> CreateTextureLoaderFromFile(const AsciiString& path,
                                                    FileSystem::RootId root = FileSystem::AnyRoot);
SmartPtr<TextureSource> CreateTextureLoaderFromMemory(FileBytes file);
}
