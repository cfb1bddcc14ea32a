#include "engine/core/Compression.h"

#include <zlib.h>

#include <algorithm>

namespace Tavrel
{
namespace
{
constexpr size_t ChunkSize = 16384;

// zlib counts in 32 bits, so long buffers are passed in pieces.
void Feed(z_stream& stream, std::span<const std::byte>& rest)
{
    const size_t count = std::min(rest.size(), ChunkSize);
    stream.next_in = const_cast<Bytef*>(reinterpret_cast<const Bytef*>(rest.data()));
    stream.avail_in = uInt(count);
    rest = rest.subspan(count);
}

// Runs one step of zlib with a new piece of output.
template <typename Step>
int Drain(z_stream& stream, FileBytes& output, Step step)
{
    const size_t used = output.size();
    output.resize(used + ChunkSize);
    stream.next_out = reinterpret_cast<Bytef*>(output.data() + used);
    stream.avail_out = uInt(ChunkSize);
    const int result = step();
    output.resize(used + ChunkSize - stream.avail_out);
    return result;
}
}

FileBytes CompressBuffer(std::span<const std::byte> bytes)
{
    FileBytes output;
    z_stream stream{};
    if (deflateInit(&stream, Z_BEST_COMPRESSION) != Z_OK)
        return output;
    int result = Z_OK;
    while (result == Z_OK || result == Z_BUF_ERROR)
    {
        if (stream.avail_in == 0)
            Feed(stream, bytes);
        result = Drain(stream, output, [&] { return deflate(&stream, bytes.empty() ? Z_FINISH : Z_NO_FLUSH); });
    }
    deflateEnd(&stream);
    return output;
}

std::optional<FileBytes> DecompressBuffer(std::span<const std::byte> bytes, size_t limit)
{
    FileBytes output;
    z_stream stream{};
    if (inflateInit(&stream) != Z_OK)
        return {};
    int result = Z_OK;
    while (result == Z_OK && output.size() <= limit)
    {
        if (stream.avail_in == 0)
            Feed(stream, bytes);
        result = Drain(stream, output, [&] { return inflate(&stream, Z_NO_FLUSH); }); // without input: Z_BUF_ERROR
    }
    inflateEnd(&stream);
    if (result != Z_STREAM_END || output.size() > limit)
        return {};
    return output;
}
}
