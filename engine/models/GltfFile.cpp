/*
 * Loads a glTF file through the tinygltf library and hands it out once its references have been
 * checked. Read turns away texts that are nested too deeply, lets the library parse the rest with
 * callbacks that go to the game's FileSystem, and then has FindFault check indices and byte
 * ranges. ReadNumbers builds on that check and doesn't test the ranges again. Two budgets limit
 * the work: bytes while loading, and numbers while reading, the latter shared by all calls on one
 * GltfFile.
 */
#include "engine/models/GltfFile.h"

#include "engine/core/FileSystem.h"
#include "engine/core/Log.h"

#include <algorithm>
#include <cstring>
#include <exception>

namespace Tavrel
{
namespace
{
// Must stay small enough for the parser's recursion to fit on the stack.
constexpr int DeepestNesting = 64;
constexpr size_t MaxBytes = 256'000'000; // limit for all buffers together

// The library's parser is recursive.
bool IsNestedTooDeeply(std::string_view text)
{
    int depth = 0;
    bool isInText = false;
    for (size_t i = 0; i < text.size(); ++i)
        if (isInText)
        {
            i += text[i] == '\\';
            isInText = i < text.size() && text[i] != '"';
        }
        else if (text[i] == '"')
            isInText = true;
        else if (text[i] == '{' || text[i] == '[')
        {
            // 64 open brackets are accepted; the 65th ends the scan at once.
            if (++depth > DeepestNesting)
                return true;
        }
        else if (text[i] == '}' || text[i] == ']')
            --depth;
    return false;
}

bool FileExists(const std::string& path, void*)
{
    return !GltfFile::LeadsOut(path) && FileSystem::GetInstance().Exists(std::string_view(path));
}

// Leaves the path as it is, since FileSystem takes the same form that the library built from the
// folder and the buffer's name.
std::string KeepPath(const std::string& path, void*) { return path; }

bool ReadWholeFile(std::vector<unsigned char>* bytes, std::string* error, const std::string& path, void* bytesLeft)
{
    const std::optional<FileBytes> file =
        GltfFile::LeadsOut(path) ? std::nullopt : FileSystem::GetInstance().Load(std::string_view(path));
    // Points to Read's counter, which all buffers of one file share. With 256 million bytes at the
    // start, a buffer of 200 million leaves 56 million for the rest. The test comes before the
    // subtraction, as an unsigned counter would wrap around.
    size_t& left = *static_cast<size_t*>(bytesLeft);
    if (!file || file->size() > left)
    {
        *error += "Failed to open file " + path;
        return false;
    }
    left -= file->size();
    const auto* first = reinterpret_cast<const unsigned char*>(file->data());
    bytes->assign(first, first + file->size());
    return true;
}

// The texture library loads pictures by name.
bool SkipImage(tinygltf::Image*, const int, std::string*, std::string*, int, int, const unsigned char*, int, void*)
{
    // Reports success, because a failure here would make the library refuse the whole file.
    return true;
}

bool IsIn(int index, size_t count) { return index >= 0 && size_t(index) < count; }
// glTF references are optional in places, and the library stores -1 for one that isn't given.
bool IsNoneOrIn(int index, size_t count) { return index == -1 || IsIn(index, count); }
}

bool GltfFile::LeadsOut(std::string_view path)
{
    // Plain text search, so a harmless name such as "a..b" is refused too. The colon covers drive
    // letters and schemes, the double slash network paths.
    return path.find("..") != path.npos || path.find(':') != path.npos || path.find("//") != path.npos;
}

std::optional<GltfFile> GltfFile::Read(const AsciiString& path)
{
    const std::optional<FileBytes> bytes = LeadsOut(path) ? std::nullopt : FileSystem::GetInstance().Load(path);
    if (!bytes)
    {
        LogOnce("{0}: the file is missing", path);
        return std::nullopt;
    }
    GltfFile file;
    // "art/3d/lab.gltf" gives "art/3d/". The slash stays, so that names can be appended directly.
    file.folder = path.Substring(0, size_t(std::max(path.LastIndexOf('/'), path.LastIndexOf('\\')) + 1));
    const std::string_view text(reinterpret_cast<const char*>(bytes->data()), bytes->size());

    std::string error;
    std::string warning;
    bool isRead = false;
    if (IsNestedTooDeeply(text))
        error = "its brackets are nested too deeply";
    else
        try
        {
            // An exception from the library or from running out of memory ends up in the same log
            // line as an ordinary parse error.
            tinygltf::TinyGLTF reader;
            size_t bytesLeft = MaxBytes;
            reader.SetFsCallbacks({FileExists, KeepPath, ReadWholeFile, nullptr, &bytesLeft});
            reader.SetImageLoader(SkipImage, nullptr);
            isRead = reader.LoadASCIIFromString(&file.model, &error, &warning, text.data(), unsigned(text.size()),
                                                std::string(file.folder.View()));
        }
        catch (const std::exception& exception)
        {
            error = exception.what();
        }
    // Replaces the library's text, so after a successful parse an empty error means that FindFault
    // found nothing.
    if (isRead)
        error = file.FindFault().View();
    if (isRead && error.empty())
        return file;
    LogOnce("{0}: this isn't a glTF file, or it's damaged: {1}", path, AsciiString(error).Trim());
    return std::nullopt;
}

AsciiString GltfFile::FindFault() const
{
    // Must come before the accessors, whose check trusts the length of their view. The offset is
    // compared first, so that the subtraction can't wrap around.
    for (const tinygltf::BufferView& view : model.bufferViews)
        if (!IsIn(view.buffer, model.buffers.size()) ||
            view.byteOffset > model.buffers[size_t(view.buffer)].data.size() ||
            view.byteLength > model.buffers[size_t(view.buffer)].data.size() - view.byteOffset)
            return "a buffer view leads out of its buffer";
    for (const tinygltf::Accessor& accessor : model.accessors)
        if (AsciiString fault = FindFault(accessor); !fault.IsEmpty())
            return fault;
    for (const tinygltf::Node& node : model.nodes)
    {
        // LabImporter uses these indices without testing them again, so a check removed here has
        // to be added there.
        if (!IsNoneOrIn(node.mesh, model.meshes.size()) || !IsNoneOrIn(node.skin, model.skins.size()) ||
            !IsNoneOrIn(node.camera, model.cameras.size()))
            return Format("the node \"{0}\" names a mesh, skin or camera that isn't there", node.name);
        for (const int child : node.children)
            if (!IsIn(child, model.nodes.size()))
                return Format("a child of the node \"{0}\" isn't there", node.name);
    }
    for (const tinygltf::Skin& skin : model.skins)
        for (const int joint : skin.joints)
            if (!IsIn(joint, model.nodes.size()))
                return Format("a joint of the skin \"{0}\" isn't there", skin.name);
    for (const tinygltf::Animation& animation : model.animations)
        for (const tinygltf::AnimationChannel& channel : animation.channels)
            if (!IsNoneOrIn(channel.target_node, model.nodes.size()) ||
                !IsIn(channel.sampler, animation.samplers.size()))
                return Format("the animation \"{0}\" moves a node that isn't there", animation.name);
    return {};
}

AsciiString GltfFile::FindFault(const tinygltf::Accessor& accessor) const
{
    if (accessor.bufferView == -1)
        return accessor.count == 0
                   ? ""
                   : "an accessor has no buffer view"; // it would mean zeros or sparse values, which tools don't write
    if (!IsIn(accessor.bufferView, model.bufferViews.size()))
        return "an accessor's buffer view isn't there";
    const tinygltf::BufferView& view = model.bufferViews[size_t(accessor.bufferView)];
    // The library returns -1 for a component type or element type that it doesn't know.
    const int size = tinygltf::GetComponentSizeInBytes(uint32_t(accessor.componentType)) *
                     tinygltf::GetNumComponentsInType(uint32_t(accessor.type));
    // The distance between the starts of two elements. It exceeds the size when a view interleaves
    // several attributes.
    const int stride = accessor.ByteStride(view);
    if (size <= 0 || stride < size)
        return "an accessor's type is unknown";
    // The last element needs its size but no full stride. With 12-byte elements at a stride of 16
    // in a view of 44 bytes, (44 - 12) / 16 = 2 steps fit after the first element, so 3 elements
    // pass and 4 don't. Dividing instead of multiplying avoids an overflow with a huge count.
    if (accessor.count > 0 &&
        (accessor.byteOffset > view.byteLength || size_t(size) > view.byteLength - accessor.byteOffset ||
         (accessor.count - 1) > (view.byteLength - accessor.byteOffset - size_t(size)) / size_t(stride)))
        return Format("an accessor counts {0} elements, which its buffer doesn't hold", accessor.count);
    return {};
}

std::vector<float> GltfFile::ReadNumbers(int index, int perElement) const
{
    if (!IsIn(index, model.accessors.size()))
        return {};
    const tinygltf::Accessor& accessor = model.accessors[size_t(index)];
    // An accessor without a view passes FindFault if it has no elements, so it must be caught
    // before the view is looked up. The division keeps the count from overflowing.
    if (accessor.bufferView < 0 || tinygltf::GetNumComponentsInType(uint32_t(accessor.type)) != perElement ||
        accessor.count > numbersLeft / size_t(perElement))
        return {};
    // Never given back, so reading the same accessor twice costs twice. Once the budget is too
    // small, the result is empty, as for a missing accessor.
    numbersLeft -= accessor.count * size_t(perElement);
    const tinygltf::BufferView& view = model.bufferViews[size_t(accessor.bufferView)];
    const unsigned char* start = model.buffers[size_t(view.buffer)].data.data() + view.byteOffset + accessor.byteOffset;
    const size_t stride = size_t(accessor.ByteStride(view));

    std::vector<float> numbers;
    numbers.reserve(accessor.count * size_t(perElement));
    // The first parameter just selects T; its value isn't used.
    const auto read = [&]<typename T>(T, float greatest)
    {
        for (size_t i = 0; i < accessor.count; ++i)
            for (int j = 0; j < perElement; ++j)
            {
                T value;
                // The bytes may not be aligned for T, so they are copied instead of being read
                // through a cast pointer.
                std::memcpy(&value, start + i * stride + size_t(j) * sizeof(T), sizeof(T));
                // Signed types reach one step further down than up: the byte -128 gives -128 /
                // 127, about -1.008, and is raised to -1.
                numbers.push_back(accessor.normalized ? std::max(float(value) / greatest, -1.0f) : float(value));
            }
    };
    switch (accessor.componentType)
    {
    case TINYGLTF_COMPONENT_TYPE_FLOAT: read(0.0f, 1); break;
    case TINYGLTF_COMPONENT_TYPE_BYTE: read(int8_t(), 127); break;
    case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE: read(uint8_t(), 255); break;
    case TINYGLTF_COMPONENT_TYPE_SHORT: read(int16_t(), 32767); break;
    case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT: read(uint16_t(), 65535); break;
    case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT: read(uint32_t(), 4294967295.0f); break;
    // Other component types leave the result empty.
    default: break;
    }
    // NaN and infinity would spread to everything that is computed with them.
    if (!std::all_of(numbers.begin(), numbers.end(), [](float number) { return std::isfinite(number); }))
        return {};
    return numbers;
}
}
