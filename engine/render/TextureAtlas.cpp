/*
 * Packs small pictures into pages, and reads and writes the files that describe such an atlas. A
 * new picture goes to the first page that takes it; if none does, a page is added. Loading reads
 * the layout of all pages first, then their pictures, which are embedded or in separate files that
 * can also be loaded later. One mutex guards the pages, and BeginUpdate holds it until EndUpdate,
 * so that a series of additions runs undisturbed on pinned pixels.
 */
#include "engine/render/TextureAtlas.h"

#include "engine/core/BinaryWriter.h"
#include "engine/core/Log.h"
#include "engine/render/DownScaleTextureLoader.h"
#include "engine/render/TextureLoader.h"

namespace Tavrel
{
namespace
{
constexpr uint32_t Version1 = 0xFE000001;
constexpr uint32_t Version3 = 0xFE000003;
constexpr uint32_t LargestPage = 0xFFFF;

// Indexed by the value of Format, which atlas files store as a number, so the order here has to
// stay.
constexpr PixelFormat Formats[] = {
    PixelFormatA8,
    MakePixelFormat("A8L8", 2),
    PixelFormatRgba8,
    PixelFormatRgba4,
    PixelFormatRgb8,
    MakePixelFormat("R8G8B8A8", 1, CompressionKind::Pvr, 4),
    MakePixelFormat("R5G5B5A1", 2),
};
}

struct TextureAtlas::Header
{
    uint32_t pageWidth;
    uint32_t pageHeight;
    uint32_t padding;
    Format format;
    bool hasEmbeddedImages;
    uint32_t pageCount;
};

// A divisor of 0 counts as 1. With 2, pages of 1024 pixels become 512.
TextureAtlas::TextureAtlas(uint32_t pageWidth, uint32_t pageHeight, uint32_t padding, Format format,
                           bool closesFullPages, uint32_t scaleDivisor)
    : pageWidth(pageWidth / std::max(scaleDivisor, 1u)), pageHeight(pageHeight / std::max(scaleDivisor, 1u)),
      padding(padding), format(format), closesFullPages(closesFullPages), scaleDivisor(std::max(scaleDivisor, 1u))
{
}

TextureAtlas::~TextureAtlas() = default;

const PixelFormat& TextureAtlas::GetPixelFormat() const
{
    // The format may be any number from a file. A negative one turns into a huge index and gets
    // Rgba8, like others beyond the table.
    const auto index = size_t(format);
    return Formats[index < std::size(Formats) ? index : size_t(Format::Rgba8)];
}

const AtlasNode* TextureAtlas::AddImage(std::span<const std::byte> pixels, uint32_t width, uint32_t height,
                                        const AtlasKey& key)
{
    return AddImage(pixels, width, height, key, padding);
}

const AtlasNode* TextureAtlas::AddImage(std::span<const std::byte> pixels, uint32_t width, uint32_t height,
                                        const AtlasKey& key, uint32_t imagePadding)
{
    const MutexLock lock(mutex);
    // The pixels have to cover the whole picture: 10 x 20 in a format of 4 bytes needs at least
    // 800.
    if (width == 0 || width > pageWidth || height == 0 || height > pageHeight || key.IsEmpty() ||
        pixels.size() < GetPixelFormat().BytesPerPixel() * width * height)
        return nullptr;
    for (const std::unique_ptr<TextureAtlasPage>& page : pages)
        if (const AtlasNode* node = page->AddImage(pixels, width, height, key, imagePadding))
            return node;
    // Joins the list only after it has taken the picture, so a failure leaves the atlas as it was.
    auto page = std::make_unique<TextureAtlasPage>(*this, pageWidth, pageHeight);
    const AtlasNode* node = page->AddImage(pixels, width, height, key, imagePadding);
    if (!node)
        return nullptr;
    // The new page isn't in the list yet, so this closes only the older ones.
    for (const std::unique_ptr<TextureAtlasPage>& full : pages)
        if (closesFullPages && !full->isClosed)
            full->Close();
    pages.push_back(std::move(page));
    return node;
}

void TextureAtlas::BeginUpdate()
{
    // Stays locked after the return, so EndUpdate has to follow on the same thread. Other threads
    // wait until then.
    mutex.lock();
    isUpdating = true;
    for (const std::unique_ptr<TextureAtlasPage>& page : pages)
        if (!page->isClosed)
            page->PinPixels();
}

void TextureAtlas::EndUpdate()
{
    // Covers all pages, because some may have been closed or added since BeginUpdate. It has to
    // happen before the unlock.
    for (const std::unique_ptr<TextureAtlasPage>& page : pages)
        page->pin = {};
    isUpdating = false;
    mutex.unlock();
}

const AtlasNode* TextureAtlas::Find(const AtlasKey& key) const
{
    const MutexLock lock(mutex);
    for (const std::unique_ptr<TextureAtlasPage>& page : pages)
        if (const AtlasNode* node = page->Find(key))
            return node;
    return nullptr;
}

size_t TextureAtlas::GetPageCount() const
{
    const MutexLock lock(mutex);
    return pages.size();
}

void TextureAtlas::CreateTextures()
{
    const MutexLock lock(mutex);
    for (const std::unique_ptr<TextureAtlasPage>& page : pages)
        page->GetTexture();
}

void TextureAtlas::ReleaseTextures()
{
    const MutexLock lock(mutex);
    for (const std::unique_ptr<TextureAtlasPage>& page : pages)
        page->texture.Reset();
}

void TextureAtlas::SetNoMipMaps(bool isWithout)
{
    const MutexLock lock(mutex);
    if (hasNoMipMaps == isWithout)
        return;
    hasNoMipMaps = isWithout;
    // Locks the mutex again on the same thread, so the mutex has to be recursive. The textures are
    // made anew with the new setting.
    ReleaseTextures();
}

bool TextureAtlas::LoadFromFile(const AsciiString& file)
{
    const std::optional<FileBytes> bytes = FileSystem::GetInstance().Load(file);
    const bool isLoaded = bytes && Load(*bytes, file);
    if (!isLoaded)
        LogOnce("{0}: {1}", file, bytes ? "no texture atlas that can be read" : "the texture atlas is missing");
    return isLoaded;
}

bool TextureAtlas::ReadHeader(BinaryReader& reader, Header& header)
{
    const uint32_t version = reader.ReadU32();
    if (version != Version1 && version != Version3)
        return false;
    if (version == Version3)
        reader.ReadString(); // a name
    header.pageWidth = reader.ReadU32();
    header.pageHeight = reader.ReadU32();
    header.padding = reader.ReadU32();
    header.format = Format(reader.ReadS32());
    // Version 1 stores the flag in one byte, where anything but 0 is true; version 3 uses four
    // bytes, where only 1 is.
    header.hasEmbeddedImages = version == Version1 ? reader.ReadU8() != 0 : reader.ReadU32() == 1;
    header.pageCount = reader.ReadCount();
    // Skipped so that the reader stands at the first page.
    if (version == Version3)
        reader.Skip(size_t(reader.ReadCount(4)) * 4); // unused numbers
    // One check at the end covers all the reads above.
    return !reader.HasFailed() && header.pageWidth <= LargestPage && header.pageHeight <= LargestPage;
}

// Changes nothing if the atlas can't be read.
bool TextureAtlas::Load(std::span<const std::byte> file, const AsciiString& filePath, bool loadsPageImages)
{
    const MutexLock lock(mutex);
    BinaryReader reader(file);
    Header header;
    if (!ReadHeader(reader, header))
        return false;
    std::vector<std::unique_ptr<TextureAtlasPage>> loaded;
    for (uint32_t i = 0; i < header.pageCount; ++i)
    {
        // Sized by the header, because the members describe the previous atlas until every page
        // has been read. A width of 2048 with a divisor of 2 gives 1024.
        loaded.push_back(std::make_unique<TextureAtlasPage>(*this, header.pageWidth / scaleDivisor,
                                                            header.pageHeight / scaleDivisor));
        if (!loaded.back()->Load(reader, scaleDivisor))
            return false;
    }
    path = filePath;
    pageWidth = header.pageWidth / scaleDivisor;
    pageHeight = header.pageHeight / scaleDivisor;
    padding = header.padding;
    format = header.format;
    pages = std::move(loaded);
    // Needs the new `path` and `pages`, and reads on where the last page's layout ended.
    LoadImages(reader, header.hasEmbeddedImages, loadsPageImages);
    return !reader.HasFailed();
}

void TextureAtlas::LoadImages(BinaryReader& reader, bool areEmbedded, bool loadsPageImages)
{
    // Whichever slash comes last ends the folder: "ui/a.atlas" gives "ui/".
    const AsciiString folder = path.Substring(0, size_t(std::max(path.LastIndexOf('/'), path.LastIndexOf('\\')) + 1));
    for (const std::unique_ptr<TextureAtlasPage>& page : pages)
    {
        if (areEmbedded)
        {
            const std::span<const std::byte> image = reader.ReadBytes(reader.ReadU32());
            page->SetSource(CreateTextureLoaderFromMemory(FileBytes(image.begin(), image.end())));
            continue;
        }
        const AsciiString name = reader.ReadString();
        // The folder already ends with a slash, so "ui/" and "/p0.png" become "ui/p0.png".
        const bool hasSlash = name.StartsWith("/") || name.StartsWith("\\");
        if (!name.IsEmpty())
            page->imageFile = folder + name.Substring(hasSlash ? 1 : 0);
    }
    // With embedded pictures the sources are set, and LoadPageTextures has nothing left to do.
    // Otherwise the flag stays false until that method has run.
    hasPageImages = areEmbedded;
    if (loadsPageImages)
        LoadPageTextures();
}

void TextureAtlas::LoadPageTextures()
{
    const MutexLock lock(mutex);
    // Does the work once after each Load, which sets the flag anew.
    if (std::exchange(hasPageImages, true))
        return;
    for (const std::unique_ptr<TextureAtlasPage>& page : pages)
        if (!page->imageFile.IsEmpty())
            page->SetSource(MakeTextureSource(page->imageFile, true, int(scaleDivisor)));
}

// `index` has to be below GetPageCount().
std::unique_ptr<AllocatedTextureImage> TextureAtlas::CopyPage(size_t index)
{
    const MutexLock lock(mutex);
    auto copy = std::make_unique<AllocatedTextureImage>(GetPixelFormat(), int(pageWidth), int(pageHeight));
    // The pixels are read through the pin, so it is released only after the copy.
    pages[index]->PinPixels();
    const std::span<const std::byte> pixels = pages[index]->pin.GetPixels();
    std::copy(pixels.begin(), pixels.end(), copy->GetPixels().begin());
    pages[index]->pin = {};
    return copy;
}

// Writes what ReadHeader and LoadImages read back as version 1: header, page layouts, then one
// picture name per page. `pageImages` therefore needs as many names as there are pages, in the
// same order.
FileBytes TextureAtlas::Save(std::span<const AsciiString> pageImages) const
{
    const MutexLock lock(mutex);
    BinaryWriter writer;
    writer.WriteU32(Version1);
    // The size after division: a page of 2048 loaded with a divisor of 2 is saved as 1024.
    writer.WriteU32(pageWidth);
    writer.WriteU32(pageHeight);
    writer.WriteU32(padding);
    writer.WriteS32(int32_t(format));
    writer.WriteU8(0); // the pages' pictures are separate files
    writer.WriteU32(uint32_t(pages.size()));
    for (const std::unique_ptr<TextureAtlasPage>& page : pages)
        page->Save(writer);
    for (const AsciiString& image : pageImages)
        writer.WriteString(image);
    return writer.TakeBytes();
}
}
