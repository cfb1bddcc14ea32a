#pragma once

#include "engine/core/FileSystem.h"
#include "engine/core/Mutex.h"
#include "engine/render/TextureAtlasPage.h"

namespace Tavrel
{
// Many small pictures in a few large textures, so that they can be drawn together. It is filled at run time, from any
// thread, or loaded from an ".atlas" file.
class TextureAtlas final : public RefCountedBase
{
public:
    enum class Format : int32_t // format of the pages; stored in files by number
    {
        A8,
        A8L8,
        Rgba8,
        Rgba4,
        Rgb8,
        Pvr4,
        Rgb5A1
    };

    // Pages are created when needed, and smaller on devices that use reduced pictures.
    TextureAtlas(uint32_t pageWidth, uint32_t pageHeight, uint32_t padding, Format format, bool closesFullPages = false,
                 uint32_t scaleDivisor = 1);
    ~TextureAtlas() override;

    // Adding pictures. Pixels start with the top row and have the pages' format. Null if the picture is empty or larger
    // than a page. Between BeginUpdate and EndUpdate other threads wait, and pages stay open for writing.
    const AtlasNode* AddImage(std::span<const std::byte> pixels, uint32_t width, uint32_t height, const AtlasKey& key);
    const AtlasNode* AddImage(std::span<const std::byte> pixels, uint32_t width, uint32_t height, const AtlasKey& key,
                              uint32_t imagePadding);
    void BeginUpdate();
    void EndUpdate();

    const AtlasNode* Find(const AtlasKey& key) const; // null if no page has it
    const AtlasNode* FindByName(const AsciiString& name) const { return Find(AtlasKey::FromName(name)); }

    // Files. The pages' pictures are inside the file or next to it.
    bool LoadFromFile(const AsciiString& path);
    bool Load(std::span<const std::byte> file, const AsciiString& path, bool loadsPageImages = true);
    void LoadPageTextures();
    FileBytes
    Save(std::span<const AsciiString> pageImages) const; // with the names of the pages' separate picture files

    // Textures, on the main thread
    void CreateTextures(); // otherwise each is created on first use
    void ReleaseTextures();
    void SetNoMipMaps(bool isWithout);

    size_t GetPageCount() const;
    TextureAtlasPage& GetPage(size_t index) { return *pages[index]; }
    std::unique_ptr<AllocatedTextureImage> CopyPage(size_t index); // its present picture
    const PixelFormat& GetPixelFormat() const;
    const AsciiString& GetPath() const { return path; }

private:
    friend class TextureAtlasPage;

    struct Header;

    static bool ReadHeader(BinaryReader& reader, Header& header);
    void LoadImages(BinaryReader& reader, bool areEmbedded, bool loadsPageImages);

    mutable Mutex mutex; // for the atlas and all its pages
    std::vector<std::unique_ptr<TextureAtlasPage>> pages;
    uint32_t pageWidth;
    uint32_t pageHeight;
    uint32_t padding;
    Format format;
    bool closesFullPages;
    uint32_t scaleDivisor;
    bool hasNoMipMaps = false;
    bool isUpdating = false;
    bool hasPageImages = false;
    AsciiString path;
};
}
