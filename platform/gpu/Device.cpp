/*
 * Creates buffers, textures, samplers, libraries and pipelines on top of a Backend, which the
 * device shares with its queues and with most of what it makes. Sizes, formats and vertex layouts
 * are checked here before the driver is asked, and a failure is returned as null. Shaders take two
 * steps: NewLibrary translates the source and compiles each function, and NewPipeline links two of
 * these functions into a program.
 */
#include "platform/gpu/Device.h"

#include "platform/gpu/Backend.h"
#include "platform/gpu/shader/ShaderTranslator.h"

#include <algorithm>

namespace Gpu
{

std::shared_ptr<const Function> Library::FindFunction(std::string_view name) const
{
    // If several functions have the name, the first one is returned.
    auto found =
        std::find_if(functions.begin(), functions.end(),
                     [name](const std::shared_ptr<const Function>& function) { return function->name == name; });
    return found == functions.end() ? nullptr : *found;
}

std::shared_ptr<Device> Device::Create(Surface& surface, std::string& error)
{
    std::shared_ptr<Backend> backend = CreateGlBackend(surface, error);
    // Without a backend there is no device, and `error` is left as CreateGlBackend set it.
    return backend ? std::shared_ptr<Device>(new Device(std::move(backend))) : nullptr;
}

std::shared_ptr<Device> Device::CreateRecording()
{
    return std::shared_ptr<Device>(new Device(CreateRecordingBackend()));
}

void Device::WatchPasses(std::function<void(const Pass&)> watcher) { backend->watcher = std::move(watcher); }

const std::string& Device::DriverName() const { return backend->driverName; }

std::shared_ptr<CommandQueue> Device::NewCommandQueue() { return std::make_shared<CommandQueue>(backend); }

std::shared_ptr<Buffer> Device::NewBuffer(size_t length)
{
    // This stays null if the driver can't share the buffer's memory.
    std::byte* shared = nullptr;
    uint32_t name = backend->NewBuffer(length, {}, shared);
    return std::make_shared<Buffer>(backend, name, length, shared, false);
}

std::shared_ptr<Buffer> Device::NewBuffer(std::span<const std::byte> bytes)
{
    std::byte* shared = nullptr;
    uint32_t name = backend->NewBuffer(bytes.size(), bytes, shared);
    // Even if the driver shares the memory, the buffer gets null instead of `shared`, since its
    // bytes are fixed.
    return std::make_shared<Buffer>(backend, name, bytes.size(), nullptr, true);
}

std::shared_ptr<Texture> Device::NewTexture(const TextureDescriptor& descriptor) { return NewTexture(descriptor, 1); }

std::shared_ptr<Texture> Device::NewTexture(const TextureDescriptor& descriptor, int levelCount)
{
    int limit = backend->MaxTextureSize();
    bool fits =
        descriptor.width > 0 && descriptor.height > 0 && descriptor.width <= limit && descriptor.height <= limit;
    // The name 0 stands for all failures: a size out of range, an unsupported format or a refusal
    // by the driver. The driver is only asked if the first two are ruled out.
    uint32_t name = fits && backend->Supports(descriptor.format) ? backend->NewTexture(descriptor, levelCount) : 0;
    return name ? std::make_shared<Texture>(backend, name, descriptor) : nullptr;
}

std::shared_ptr<Texture> Device::NewPicture(const TextureDescriptor& descriptor,
                                            std::span<const std::span<const std::byte>> levels)
{
    std::shared_ptr<Texture> texture = NewTexture(descriptor, static_cast<int>(levels.size()));
    PixelLayout layout = LayoutOf(descriptor.format);
    // If the texture was refused, the loop doesn't run and null is returned.
    for (int level = 0; texture && level < static_cast<int>(levels.size()); ++level)
    {
        std::span<const std::byte> pixels = levels[static_cast<size_t>(level)];
        // Each level halves the sides, rounded down, but never below 1. A picture of 20 by 5 is
        // followed by 10 by 2, 5 by 1, 2 by 1 and 1 by 1.
        int width = std::max(descriptor.width >> level, 1);
        int height = std::max(descriptor.height >> level, 1);
        size_t rowLength = layout.RowLength(width);
        // This keeps the driver from reading past the end of `pixels`. One level that is too short
        // gives up the whole picture.
        if (pixels.size() < rowLength * static_cast<size_t>(layout.RowCount(height)))
            return nullptr;
        backend->ReplaceTexture(*texture, level, {0, 0, width, height}, pixels.data(), rowLength);
    }
    return texture;
}

bool Device::Supports(PixelFormat format) const { return backend->Supports(format); }
int Device::MaxTextureSize() const { return backend->MaxTextureSize(); }

std::shared_ptr<Sampler> Device::NewSampler(const SamplerDescriptor& descriptor)
{
    return std::make_shared<Sampler>(backend, backend->NewSampler(descriptor), descriptor);
}

// Drivers write "0:12(5): error: text", "0(12) : error C1: text" or "ERROR: 0:12: text".
static std::string NameLines(std::string_view driverMessages, std::string_view fileName)
{
    std::string result;
    while (!driverMessages.empty())
    {
        std::string_view line = driverMessages.substr(0, driverMessages.find('\n'));
        driverMessages.remove_prefix(std::min(line.size() + 1, driverMessages.size()));
        // The line number follows "0:" or "0(". For the file "a", the three forms above become
        // "a:12: error: text", "a:12: error C1: text" and "a:12: text".
        size_t place = line.find("0:");
        place = place == std::string_view::npos ? line.find("0(") : place;
        size_t end = place == std::string_view::npos ? place : line.find_first_not_of("0123456789", place + 2);
        if (line.empty())
            continue;
        // Without a number, or with nothing after it, the line is kept whole behind the file name.
        if (end == std::string_view::npos || end == place + 2)
        {
            result += std::string(fileName) + ": " + std::string(line) + "\n";
            continue;
        }
        // In the first form a column in brackets follows, and the search for the text starts at
        // its closing bracket. If no text is left, this is npos, which the minimum below turns
        // into an empty rest.
        size_t text = line.find_first_not_of(" ):", line[end] == '(' ? line.find(')', end) : end);
        result += std::string(fileName) + ":" + std::string(line.substr(place + 2, end - place - 2)) + ": " +
                  std::string(line.substr(std::min(text, line.size()))) + "\n";
    }
    return result;
}

std::shared_ptr<Library> Device::NewLibrary(std::string_view source, std::string_view fileName, std::string& messages)
{
    ShaderError error;
    std::vector<std::shared_ptr<Function>> translated = TranslateShader(source, error);
    // The translator's error already has a line number, so it needs no NameLines, and nothing is
    // compiled.
    if (error.IsSet())
    {
        messages = std::string(fileName) + ":" + std::to_string(error.line) + ": " + error.text + "\n";
        return nullptr;
    }

    std::vector<std::shared_ptr<const Function>> functions;
    for (const std::shared_ptr<Function>& function : translated)
    {
        std::string driverMessages;
        function->compiled = backend->Compile(*function, driverMessages);
        // Messages are added even if the function compiles, so the caller can get both a library
        // and messages.
        messages += NameLines(driverMessages, fileName);
        // One function that doesn't compile is enough to give up the library.
        if (!function->compiled)
            return nullptr;
        functions.push_back(function);
    }
    return std::make_shared<Library>(std::move(functions));
}

// Returns an empty text if there is no fault. Both functions are checked first, because the loop
// uses the vertex function.
static std::string FindFault(const PipelineDescriptor& descriptor)
{
    if (!descriptor.vertexFunction || descriptor.vertexFunction->stage != Stage::Vertex)
        return "the vertex function is missing";
    if (!descriptor.fragmentFunction || descriptor.fragmentFunction->stage != Stage::Fragment)
        return "the fragment function is missing";
    for (const VertexAttribute& attribute : descriptor.vertexFunction->attributes)
    {
        // A negative index becomes a huge one here and so fails the comparison with the size.
        size_t index = static_cast<size_t>(attribute.index);
        bool isFed = index < descriptor.layout.elements.size() &&
                     descriptor.layout.elements[index].format != VertexFormat::Invalid;
        // An attribute that isn't active may be missing from the layout.
        if (attribute.isActive && !isFed)
            return descriptor.vertexFunction->name + " reads " + attribute.name + ", which the vertices lack";
    }
    return {};
}

std::shared_ptr<Pipeline> Device::NewPipeline(const PipelineDescriptor& descriptor, std::string& error)
{
    // Without a fault this also clears what the caller had in `error`, so that afterwards it holds
    // only what Link reports.
    error = FindFault(descriptor);
    if (!error.empty())
        return nullptr;
    std::shared_ptr<Resource> program = backend->Link(*descriptor.vertexFunction, *descriptor.fragmentFunction, error);
    return program ? std::make_shared<Pipeline>(descriptor, std::move(program)) : nullptr;
}

}
