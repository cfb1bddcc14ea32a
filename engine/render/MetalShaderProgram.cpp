/*
 * Compiles a shader's source file and reads from the result what is needed to feed it. Compile
 * finds the file, puts the defines in front, fetches the vertex and fragment functions, and lets
 * Reflect take the uniform block, the standard uniforms and the texture slots from their
 * arguments. WriteStandardUniforms then copies a snapshot into the block. Release drops only the
 * functions, so uniform values survive until Compile runs again, and beyond it if the uniforms are
 * the same.
 */
#include "engine/render/MetalShaderProgram.h"

#include "engine/core/FileSystem.h"
#include "engine/core/Log.h"
#include "engine/core/Path.h"
#include "engine/render/DrawingDevice.h"
#include "platform/gpu/Device.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// Counts up for each new program, so that caches can tell them apart. It isn't atomic, so programs
// must not be made on two threads at once.
uint32_t lastSerial = 0;

const Gpu::Argument* FindBuffer(const Gpu::Function& function)
{
    // The first buffer argument is taken as the uniforms. The pointer is valid only as long as the
    // function.
    const auto found = std::find_if(function.arguments.begin(), function.arguments.end(),
                                    [](const Gpu::Argument& a) { return a.kind == Gpu::ArgumentKind::Buffer; });
    return found == function.arguments.end() ? nullptr : &*found;
}

// One block of bytes serves both functions, so names and offsets must agree in order and number.
bool HaveSameLayout(const Gpu::Argument& a, const Gpu::Argument& b)
{
    return std::equal(a.members.begin(), a.members.end(), b.members.begin(), b.members.end(),
                      [](const Gpu::StructMember& first, const Gpu::StructMember& second)
                      { return first.name == second.name && first.offset == second.offset; });
}

AsciiString FindSource(const AsciiString& name)
{
    // The first folder wins if both have the file.
    for (const char* folder : {"shaders/Metal/", "shaders/Metal/common/"})
        if (const AsciiString path = AsciiString(folder) + name + ".metal"; FileSystem::GetInstance().Exists(path))
            return path;
    return {};
}
}

MetalShaderProgram::MetalShaderProgram(uint32_t programId, const AsciiString& shaderName,
                                       const ShaderDefines& shaderDefines)
    : id(programId), serial(++lastSerial), name(shaderName), defines(shaderDefines)
{
}

bool MetalShaderProgram::Compile()
{
    const std::shared_ptr<Gpu::Device>& device = GetDrawingDevice();
    path = FindSource(name);
    const std::optional<FileBytes> source = path.IsEmpty() ? std::nullopt : FileSystem::GetInstance().Load(path);
    if (!source || !device)
    {
        LogOnce("shaders/Metal/{0}.metal: {1}", name, source ? "there is no graphics device" : "the file is missing");
        return false;
    }

    std::string text;
    for (const AsciiString& define : defines)
        text += "#define " + std::string(define.View()) + "\n";
    // Makes messages count lines from the start of the file. With two defines, its first line
    // would otherwise be the fourth.
    text += "#line 1\n";
    text += AsText(*source);

    std::string messages;
    const std::shared_ptr<Gpu::Library> library = device->NewLibrary(text, path.View(), messages);
    // Messages can come with a library, too, as warnings.
    if (!messages.empty())
        LogOnce("{0}", AsciiString(messages).Trim());
    if (!library)
        return false;

    // Folders in the name don't count: "ui/Blur" needs Blur_v and Blur_f.
    const std::string baseName(name.View().substr(PathGetElements(name).name));
    vertexFunction = library->FindFunction(baseName + "_v");
    fragmentFunction = library->FindFunction(baseName + "_f");
    if (!vertexFunction || !fragmentFunction)
        Log("{0}: the functions {1}_v and {1}_f are expected", path, baseName);
    // Reflect follows both pointers, so it must come last.
    return vertexFunction && fragmentFunction && Reflect();
}

void MetalShaderProgram::Release()
{
    vertexFunction.reset();
    fragmentFunction.reset();
}

bool MetalShaderProgram::Reflect()
{
    const Gpu::Argument* vertexBuffer = FindBuffer(*vertexFunction);
    const Gpu::Argument* fragmentBuffer = FindBuffer(*fragmentFunction);
    if (vertexBuffer && fragmentBuffer && !HaveSameLayout(*vertexBuffer, *fragmentBuffer))
    {
        Log("{0}: both functions must take the same struct as buffer 1", path);
        return false;
    }
    const Gpu::Argument* buffer = vertexBuffer ? vertexBuffer : fragmentBuffer;
    UniformBlock block = buffer ? UniformBlock(buffer->members, buffer->dataSize) : UniformBlock();
    if (block.GetUniforms() != uniforms.GetUniforms()) // otherwise callers may still refer to them
        uniforms = std::move(block);
    isUsedByFragments = fragmentBuffer && fragmentBuffer->isActive;

    // In the order of StandardUniform, whose values index the result.
    static constexpr std::array<std::string_view, StandardUniformCount> Names = {
        "worldmatrix", "viewmatrix", "projectionmatrix", "texturematrix", "worldmatrixrot", "displaycolour",
        "znear",       "zfar"};
    // Looked up again each time, since the uniforms may just have been replaced.
    std::transform(Names.begin(), Names.end(), standard.begin(),
                   [this](std::string_view uniform) { return uniforms.Find(uniform); });

    textureSlots.clear();
    // Textures that the function declares but doesn't use get no slot.
    for (const Gpu::Argument& argument : fragmentFunction->arguments)
        if (argument.kind == Gpu::ArgumentKind::Texture && argument.isActive)
            textureSlots.push_back({AsciiString(argument.name), argument.index});
    return true;
}

namespace
{
// The normalised axes of the matrix, in rows of 16 bytes
std::array<Vector4, 3> RotationOf(const Matrix44& matrix)
{
    std::array<Vector4, 3> rows;
    for (size_t row = 0; row < rows.size(); ++row)
    {
        const float* m = matrix.m + 4 * row;
        // Takes out the scale: a row of (0, 2, 0) becomes (0, 1, 0).
        const Vector3 axis = Vector3{m[0], m[1], m[2]}.Normalised();
        rows[row] = {axis.x, axis.y, axis.z, 0};
    }
    return rows;
}
}

void MetalShaderProgram::WriteStandardUniforms(const RenderStateSnapshot& state)
{
    const auto write = [this](StandardUniform which, const auto& value)
    {
        // A program needn't declare all of them; those it lacks are skipped.
        if (standard[which])
            uniforms.Set(*standard[which], value);
    };
    write(WorldMatrix, state.world);
    write(ViewMatrix, state.view);
    write(ProjectionMatrix, state.projection);
    write(TextureMatrix, state.texture);
    if (standard[WorldMatrixRotation])
        write(WorldMatrixRotation, RotationOf(state.world));
    // Components run to 255 here and to 1 in the shader: 51 becomes 0.2.
    write(DisplayColour, state.displayColour.ToFloats() * (1 / 255.0f));
    write(Znear, state.znear);
    write(Zfar, state.zfar);
}
}
