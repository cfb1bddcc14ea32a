/*
 * Opens Ogg Vorbis sounds and decodes them on demand through a sliding window of 16-bit samples.
 * Open reads the header once and hands out a stream only if its format can be played. Afterwards
 * Read moves the window to the wanted frames, and DecodeUpTo fills it. The decoder stands at the
 * window's end, so reading on needs no seek. After a decoding error the decoder is left alone, and
 * Read delivers silence for whatever the window lacks.
 */
#include "engine/audio/OggSampleStream.h"

#include "engine/core/Log.h"

#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <charconv>
#include <cstring>
#include <string_view>

namespace Tavrel
{
namespace
{
// Compared without case. The rest of the comment is the frame at which a repetition starts.
constexpr std::string_view LoopTag = "LOOPSAMPLES=";

// Callbacks for the decoder.
size_t ReadFile(void* to, size_t size, size_t count, void* file)
{
    // The decoder expects a number of whole items, as from fread, so the byte count is divided by
    // the item size.
    return size ? static_cast<FileStream*>(file)->Read({static_cast<std::byte*>(to), size * count}) / size : 0;
}

int SeekFile(void* file, ogg_int64_t offset, int origin)
{
    // The decoder follows fseek, where an offset from the end is zero or negative. Its sign is
    // turned for FileStream.
    FileStream& stream = *static_cast<FileStream*>(file);
    const bool isDone = origin == SEEK_SET   ? stream.Seek(SeekOrigin::Start, offset)
                        : origin == SEEK_CUR ? stream.Seek(SeekOrigin::Current, offset)
                                             : stream.Seek(SeekOrigin::End, -offset);
    return isDone ? 0 : -1;
}

// The decoder divides by the vector length of a code book without checking it. Code books can start at any bit, with a
// 24-bit mark before their length.
bool HasSoundCodeBooks(FileStream& file, ogg_int64_t headerSize)
{
    // The code tries every bit offset in the header. Vorbis packs the lowest bit first, so each
    // shift to the right moves on by one bit; then the low 24 bits are compared with the mark, and
    // the next 16 are the vector length.
    constexpr uint64_t Mark = 0x564342;
    if (headerSize < 0)
        return false;
    const int64_t place = file.Tell();
    // The extra bytes let the last positions load a full 64-bit value without reading past the
    // buffer.
    FileBytes header(size_t(headerSize) + sizeof(uint64_t));
    file.Seek(SeekOrigin::Start, 0);
    file.Read(std::span(header).first(size_t(headerSize)));
    // The decoder shares this file and relies on its position, so it must be put back.
    file.Seek(SeekOrigin::Start, place);
    for (size_t i = 0; i < size_t(headerSize); ++i)
    {
        // The mark and length take 40 bits, and up to 7 are shifted out before them, so 64 are
        // enough for one byte's positions.
        uint64_t bits = 0;
        std::memcpy(&bits, header.data() + i, sizeof bits);
        for (int bit = 0; bit < 8; ++bit, bits >>= 1)
            if ((bits & 0xFFFFFF) == Mark && (bits >> 24 & 0xFFFF) == 0)
                return false;
    }
    return true;
}

long TellFile(void* file) { return long(static_cast<FileStream*>(file)->Tell()); }
}

// Owns the file together with the decoder's state. The destructor's body runs before the members
// are destroyed, so ov_clear is finished before the file goes.
struct OggSampleStream::Decoder
{
    std::unique_ptr<FileStream> source;
    OggVorbis_File file{};
    // Set only after a successful opening; ov_clear must not run for a file that the decoder
    // didn't accept.
    bool isOpen = false;
    bool hasFailed = false; // it can crash if it is used after an error

    ~Decoder()
    {
        if (isOpen)
            ov_clear(&file);
    }
};

SmartPtr<OggSampleStream> OggSampleStream::Open(const AsciiString& path)
{
    std::unique_ptr<FileStream> file = FileSystem::GetInstance().Open(path, FileMode::Read);
    if (!file)
    {
        LogOnce("{0}: no such sound", path);
        return nullptr;
    }
    SmartPtr<OggSampleStream> stream(new OggSampleStream(path, std::move(file)));
    if (const char* fault = stream->ReadHeader())
    {
        LogOnce("{0}: {1}", path, fault);
        return nullptr;
    }
    return stream;
}

OggSampleStream::OggSampleStream(const AsciiString& filePath, std::unique_ptr<FileStream> file)
    : path(filePath), decoder(std::make_unique<Decoder>())
{
    decoder->source = std::move(file);
}

// Defined here because the header only declares Decoder, and unique_ptr needs the complete type to
// delete it.
OggSampleStream::~OggSampleStream() = default;

const char* OggSampleStream::ReadHeader()
{
    // There is no callback for closing, since Decoder's unique_ptr owns the file.
    const ov_callbacks callbacks = {ReadFile, SeekFile, nullptr, TellFile};
    if (ov_open_callbacks(decoder->source.get(), &decoder->file, nullptr, 0, callbacks) != 0)
        return "expected an Ogg Vorbis sound";
    decoder->isOpen = true;
    if (!HasSoundCodeBooks(*decoder->source, decoder->file.dataoffsets ? decoder->file.dataoffsets[0] : 0))
        return "the sound's header is damaged";

    // With a single stream, the rate and channel count hold for the whole file, so they are read
    // just once.
    const vorbis_info* info = ov_info(&decoder->file, -1);
    const ogg_int64_t frames = ov_pcm_total(&decoder->file, -1);
    if (ov_streams(&decoder->file) != 1 || !info || info->channels < 1 || info->channels > 2 || info->rate <= 0)
        return "expected one stream with one or two channels";
    // ov_pcm_total returns a negative number on failure, which is refused here too.
    if (frames <= 0 || frames >= INT32_MAX)
        return "the sound is empty, or too long";
    sampleRate = uint32_t(info->rate);
    channelCount = uint32_t(info->channels);
    length = uint32_t(frames);

    const vorbis_comment* comments = ov_comment(&decoder->file, -1);
    for (int i = 0; comments && i < comments->comments; ++i)
    {
        const std::string_view comment(comments->user_comments[i], size_t(comments->comment_lengths[i]));
        uint32_t frame = 0;
        if (!EqualsNoCase(comment.substr(0, LoopTag.size()), LoopTag))
            continue;
        const char* number = comment.data() + LoopTag.size();
        // LOOPSAMPLES=44100 sets the loop point to 44100 if the sound is longer than that. An
        // invalid number leaves loopPoint as it was, and a later valid comment replaces an earlier
        // one.
        if (std::from_chars(number, comment.data() + comment.size(), frame).ec == std::errc() && frame < length)
            loopPoint = frame;
        else
            Log("{0}: expected a frame below {1} after LOOPSAMPLES=", path, length);
    }
    return nullptr;
}

// Keeps the part of the window from first on and decodes only what is missing. If the window holds
// frames 1000 to 4999 and first is 3000, 2000 frames are dropped and nothing is decoded again. If
// first is 5000, the window becomes empty, but the decoder is already in place. Any other position
// clears the window and seeks.
void OggSampleStream::Read(int16_t* to, uint32_t first, uint32_t last)
{
    last = std::min(last, length);
    if (first >= last)
        return;
    const uint32_t windowEnd = windowStart + uint32_t(window.size() / channelCount);
    if (first >= windowStart && first <= windowEnd)
        window.erase(window.begin(), window.begin() + ptrdiff_t((first - windowStart) * channelCount));
    else
    {
        window.clear();
        if (!decoder->hasFailed)
            ov_pcm_seek(&decoder->file, first);
    }
    windowStart = first;
    DecodeUpTo(last);
    std::copy_n(window.begin(), size_t(last - first) * channelCount, to);
}

void OggSampleStream::DecodeUpTo(uint32_t last)
{
    const size_t wanted = size_t(last - windowStart) * channelCount;
    // One call of ov_read often returns less than requested, so this repeats until the window is
    // long enough.
    while (window.size() < wanted)
    {
        if (decoder->hasFailed)
            return window.resize(wanted); // silence
        const size_t had = window.size();
        // Makes room for at least 4096 more samples, so that short reads still decode a useful
        // amount ahead. The window is cut to what really arrived afterwards.
        window.resize(std::max(wanted, had + 4096));
        const long bytes = ov_read(&decoder->file, reinterpret_cast<char*>(window.data() + had),
                                   int((window.size() - had) * sizeof(int16_t)), 0, sizeof(int16_t), 1, nullptr);
        window.resize(had + size_t(std::max(bytes, 0L)) / sizeof(int16_t));
        if (bytes == OV_HOLE) // a gap in the data; the decoder continues after it
            continue;
        // Zero means the end of the data. Read never asks for frames beyond length, so an end here
        // is an error as well.
        if (bytes <= 0)
        {
            LogOnce("{0}: the sound is damaged", path);
            decoder->hasFailed = true;
        }
    }
}
}
