/*
 * Spreads a file's bytes over equally large pages, so that growing it only adds pages. Read and
 * Write share ForEachPart, which splits a run at page borders and moves the position; Write calls
 * Grow first, so that the pages it needs exist. Seek clamps the position to the size, and Read's
 * subtraction relies on that.
 */
#include "engine/core/PagedMemoryStream.h"

#include <algorithm>

namespace Tavrel
{
bool PagedMemoryStream::Close()
{
    pages.clear();
    size = position = 0;
    return true;
}

void PagedMemoryStream::Grow(size_t newSize)
{
    const size_t pageSize = size_t(1) << pageBits;
    // Overwriting bytes in the middle asks for less than the present size, which must not shrink
    // the file.
    size = std::max(size, newSize);
    while (pages.size() * pageSize < size)
        pages.push_back(std::make_unique<std::byte[]>(pageSize));
}

// Calls copy for the part of each page that the next bytes are in, and moves the position past them.
template <typename Copy>
void PagedMemoryStream::ForEachPart(size_t count, const Copy& copy)
{
    const size_t pageSize = size_t(1) << pageBits;
    for (size_t done = 0; done < count;)
    {
        // With pages of 16 bytes, 10 bytes at position 12 become parts of 4 and 6.
        const size_t inPage = position % pageSize;
        const size_t part = std::min(count - done, pageSize - inPage);
        copy(pages[position / pageSize].get() + inPage, done, part);
        done += part;
        position += part;
    }
}

size_t PagedMemoryStream::Read(std::span<std::byte> to)
{
    const size_t count = std::min(to.size(), size - position);
    ForEachPart(count,
                [&](const std::byte* page, size_t done, size_t part) { std::copy_n(page, part, to.data() + done); });
    return count;
}

size_t PagedMemoryStream::Write(std::span<const std::byte> bytes)
{
    Grow(position + bytes.size());
    ForEachPart(bytes.size(),
                [&](std::byte* page, size_t done, size_t part) { std::copy_n(bytes.data() + done, part, page); });
    return bytes.size();
}

bool PagedMemoryStream::Seek(SeekOrigin origin, int64_t offset, bool staysWithin)
{
    // From the end, the offset counts backwards: 3 in a file of 10 bytes gives 7.
    const int64_t target = origin == SeekOrigin::Start     ? offset
                           : origin == SeekOrigin::Current ? Tell() + offset
                                                           : GetSize() - offset;
    const bool isBeyond = target > GetSize();
    if (isBeyond && !staysWithin)
        Grow(size_t(target));
    // A target before the start leaves the position at 0 and returns false.
    position = size_t(std::clamp<int64_t>(target, 0, GetSize()));
    return target >= 0 && !(isBeyond && staysWithin);
}
}
