#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace Tavrel
{
// The system's sound device, with a queue of buffers. Only for one thread at a time.
class OpenALDevice
{
public:
    OpenALDevice() = default;
    OpenALDevice(const OpenALDevice&) = delete;
    OpenALDevice& operator=(const OpenALDevice&) = delete;
    ~OpenALDevice() { Close(); }

    bool Open(uint32_t sampleRate); // false if there is none
    void Close();
    bool IsOpen() const { return device != nullptr; }
    bool IsConnected() const; // false once it is unplugged

    void SetPaused(bool isWanted);
    bool HasFreeBuffer();                        // reclaims buffers that have been played
    void Queue(std::span<const int16_t> stereo); // starts playback if necessary

private:
    static constexpr int BufferCount = 5;

    void* device = nullptr;
    void* context = nullptr;
    uint32_t rate = 0;
    uint32_t source = 0;
    uint32_t buffers[BufferCount] = {};
    std::vector<uint32_t> freeBuffers;
    bool isPaused = false;
};
}
