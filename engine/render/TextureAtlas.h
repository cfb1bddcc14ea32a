#pragma once

#include "engine/core/FileSystem.h"
#include "engine/core/Mutex.h"
#include "engine/render/TextureAtlasPage.h"

namespace Tavrel
{
// Many small pictures in a few large textures, so that they can be drawn together. Either filled while the program
// runs, from any thread, or made beforehand and loaded from an ".atlas" file.
class TextureAtlas final : public RefCountedBase
{
public:
    enum class Format : int32_t // of the pages; files hold the number
    {
        A8,
        A8L8,
        Rgba8,
        Rgba4,
        Rgb8,
        Pvr4,
        Rgb5A1
    };

    // Pages are made when they are needed, and divided in size when the device takes smaller pictures.
    TextureAtlas(uint32_t pageWidth, uint32_t pageHeight, uint32_t padding, Format format, bool closesFullPages = false,
                 uint32_t scaleDivisor = 1);
    ~TextureAtlas() override;

    // Adding. The pixels come in rows from the top, in the pages' format. None when the picture is empty or larger than
    // a page. Between BeginUpdate and EndUpdate other threads wait, and the pages are ready to be written.
    const AtlasNode* AddImage(std::span<const std::byte> pixels, uint32_t width, uint32_t height, const AtlasKey& key);
    const AtlasNode* AddImage(std::span<const std::byte> pixels, uint32_t width, uint32_t height, const AtlasKey& key,
                              uint32_t imagePadding);
    void BeginUpdate();
    void EndUpdate();

    const AtlasNode* Find(const AtlasKey& key) const; // none when no page has it
    const AtlasNode* FindByName(const AsciiString& name) const { return Find(AtlasKey::FromName(name)); }

    // Files. The pictures of the pages lie in the file itself or beside it.
    bool LoadFromFile(const AsciiString& path);
    bool Load(std::span<const std::byte> file, const AsciiString& path, bool loadsPageImages = true);
    void LoadPageTextures();
    FileBytes Save(std::span<const AsciiString> pageImages) const; // the pages' picture files, which lie beside it

    // Textures, on the main thread
    void CreateTextures(); // otherwise they are made when they are asked for
    void ReleaseTextures();
    void SetNoMipMaps(bool isWithout);

    size_t GetPageCount() const;
    TextureAtlasPage& GetPage(size_t index) { return *pages[index]; }
    std::unique_ptr<AllocatedTextureImage> CopyPage(size_t index); // its picture as it is now
    const PixelFormat& GetPixelFormat() const;
    const AsciiString& GetPath() const { return path; }

private:
    friend class TextureAtlasPage;

    struct Header;

    static bool ReadHeader(BinaryReader& reader, Header& header);
    void LoadImages(BinaryReader& reader, bool areEmbedded, bool loadsPageImages);
    SmartPtr<TextureSource> MakePageSource(const AsciiString& file) const;

    mutable Mutex mutex; // of the atlas and all its pages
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
