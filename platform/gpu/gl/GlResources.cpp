/*
 * Creates the GL objects behind buffers, textures, samplers, shaders and programs, and moves
 * pixels into and out of textures. The backend's methods call Activate before their GL calls, and
 * the constructor of GlProgram relies on Link having done so. Uploads use bindings that draws do
 * not depend on, which keeps the record in applied true. Link is the exception: it changes the
 * current program and so resets part of the record. Both functions must have been compiled before
 * Link, which reads the names of their shaders.
 */
#include "platform/gpu/gl/GlBackend.h"
#include "platform/gpu/shader/ShaderTranslator.h"

#include <algorithm>
#include <cstring>

namespace Gpu
{

namespace
{

// ApplyTextures records the bindings of the lower units only, so a texture bound here never makes
// that record wrong.
constexpr GLenum UploadUnit = GL_TEXTURE0 + MaxTextures; // draws use lower ones

struct GlFormat
{
    GLenum storage;
    GLenum format;
    GLenum type; // GL_NONE for block formats
};

// Block formats repeat the storage format as the second value, since glCompressedTexSubImage2D
// expects it there. A8 is kept in the red channel, and Bgra8 shares the storage of Rgba8 because
// ReplaceTexture reorders its bytes.
GlFormat FormatOf(PixelFormat format)
{
    switch (format)
    {
    case PixelFormat::A8: return {GL_R8, GL_RED, GL_UNSIGNED_BYTE};
    case PixelFormat::Rgb565: return {GL_RGB565, GL_RGB, GL_UNSIGNED_SHORT_5_6_5};
    case PixelFormat::Rgb5A1: return {GL_RGB5_A1, GL_RGBA, GL_UNSIGNED_SHORT_5_5_5_1};
    case PixelFormat::Rgba4: return {GL_RGBA4, GL_RGBA, GL_UNSIGNED_SHORT_4_4_4_4};
    case PixelFormat::Rgba8:
    case PixelFormat::Bgra8: return {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE};
    case PixelFormat::Etc2Rgb: return {GL_COMPRESSED_RGB8_ETC2, GL_COMPRESSED_RGB8_ETC2, GL_NONE};
    case PixelFormat::Etc2Rgba: return {GL_COMPRESSED_RGBA8_ETC2_EAC, GL_COMPRESSED_RGBA8_ETC2_EAC, GL_NONE};
    case PixelFormat::Astc4x4: return {GL_COMPRESSED_RGBA_ASTC_4x4, GL_COMPRESSED_RGBA_ASTC_4x4, GL_NONE};
    case PixelFormat::Depth32: return {GL_DEPTH_COMPONENT32F, GL_DEPTH_COMPONENT, GL_FLOAT};
    }
    return {};
}

// The driver stores red first. A swizzle would also swap the colours of drawings into the texture.
void ExchangeRedAndBlue(const std::byte* source, std::byte* target, size_t count)
{
    for (size_t i = 0; i < count; ++i)
    {
        uint32_t pixel;
        std::memcpy(&pixel, source + 4 * i, 4);
        // Green and alpha stay while the outer two colours change places: the bytes 11 22 33 44
        // are read as 0x44332211, become 0x44112233 and are written as 33 22 11 44.
        pixel = (pixel & 0xFF00FF00u) | ((pixel >> 16) & 0xFFu) | ((pixel & 0xFFu) << 16);
        std::memcpy(target + 4 * i, &pixel, 4);
    }
}

// Shaders and programs have separate GL functions of the same shape, so the caller passes the
// matching pair.
std::string ReadLog(GLuint object, void (*getValue)(GLuint, GLenum, GLint*),
                    void (*getLog)(GLuint, GLsizei, GLsizei*, GLchar*))
{
    GLint length = 0;
    getValue(object, GL_INFO_LOG_LENGTH, &length);
    std::string log(static_cast<size_t>(std::max(length, 0)), '\0');
    getLog(object, length, nullptr, log.data());
    // The length that GL reports includes the terminating zero, which is cut off here.
    log.resize(std::strlen(log.c_str()));
    return log;
}

}

// Chooses one of three kinds of storage. Fixed bytes are copied once, and must hold at least
// length bytes. Otherwise, with the buffer storage extension, the buffer stays mapped and shared
// receives its address. Without the extension only the name is made, shared is left as it was, and
// the first glBufferData in UploadBuffer creates the storage.
uint32_t GlBackend::NewBuffer(size_t length, std::span<const std::byte> fixedBytes, std::byte*& shared)
{
    Activate();
    GLuint name = 0;
    GLsizeiptr size = static_cast<GLsizeiptr>(length);
    glGenBuffers(1, &name);
    glBindBuffer(GL_COPY_WRITE_BUFFER, name);
    if (!fixedBytes.empty())
    {
        glBufferData(GL_COPY_WRITE_BUFFER, size, fixedBytes.data(), GL_STATIC_DRAW);
    }
    else if (bufferStorage)
    {
        // Persistent lets the mapping stay while the GPU reads the buffer; coherent makes writes
        // visible to it without an explicit flush. Both the storage and the mapping must be given
        // these flags.
        GLbitfield access = GL_MAP_WRITE_BIT | GL_MAP_PERSISTENT_BIT_EXT | GL_MAP_COHERENT_BIT_EXT;
        bufferStorage(GL_COPY_WRITE_BUFFER, size, nullptr, access);
        shared = static_cast<std::byte*>(glMapBufferRange(GL_COPY_WRITE_BUFFER, 0, size, access));
    }
    return name;
}

// Returns 0, which GL never uses as a texture's name, if the storage cannot be made.
uint32_t GlBackend::NewTexture(const TextureDescriptor& descriptor, int levelCount)
{
    Activate();
    GLuint name = 0;
    glGenTextures(1, &name);
    glActiveTexture(UploadUnit);
    glBindTexture(GL_TEXTURE_2D, name);
    glGetError(); // forgets earlier errors
    glTexStorage2D(GL_TEXTURE_2D, levelCount, FormatOf(descriptor.format).storage, descriptor.width, descriptor.height);
    if (glGetError() != GL_NO_ERROR)
    {
        glDeleteTextures(1, &name);
        return 0;
    }
    // Shaders sample this format as (0, 0, 0, value). The swizzle affects sampling only, so
    // ReadTexture has to move the value itself.
    if (descriptor.format == PixelFormat::A8)
    {
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_R, GL_ZERO);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_G, GL_ZERO);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_B, GL_ZERO);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_RED);
    }
    return name;
}

// Passes the pixels straight on if their rows are tightly packed and their colours are in GL's
// order; otherwise it first builds such a copy in converted, whose memory is reused by later
// calls.
void GlBackend::ReplaceTexture(const Texture& texture, int level, Rectangle area, const std::byte* pixels,
                               size_t bytesPerRow)
{
    Activate();
    GlFormat format = FormatOf(texture.Format());
    PixelLayout layout = LayoutOf(texture.Format());
    size_t rowLength = layout.RowLength(area.width);
    size_t rowCount = static_cast<size_t>(layout.RowCount(area.height));

    // A Bgra8 area 100 pixels wide has rows of 400 bytes; with bytesPerRow at 512, each copied row
    // drops the 112 bytes of padding.
    if (texture.Format() == PixelFormat::Bgra8 || bytesPerRow != rowLength)
    {
        converted.resize(rowLength * rowCount);
        for (size_t row = 0; row < rowCount; ++row)
        {
            const std::byte* source = pixels + row * bytesPerRow;
            std::byte* target = converted.data() + row * rowLength;
            if (texture.Format() == PixelFormat::Bgra8)
                ExchangeRedAndBlue(source, target, static_cast<size_t>(area.width));
            else
                std::memcpy(target, source, rowLength);
        }
        pixels = converted.data();
    }

    glActiveTexture(UploadUnit);
    glBindTexture(GL_TEXTURE_2D, texture.Name());
    // For block formats rowCount must count rows of blocks, because GL rejects a size that does
    // not fit the area's blocks exactly.
    if (format.type == GL_NONE)
        glCompressedTexSubImage2D(GL_TEXTURE_2D, level, area.x, area.y, area.width, area.height, format.format,
                                  static_cast<GLsizei>(rowLength * rowCount), pixels);
    else
        glTexSubImage2D(GL_TEXTURE_2D, level, area.x, area.y, area.width, area.height, format.format, format.type,
                        pixels);
}

// Returns four bytes per pixel, red first, whatever the texture's format. The framebuffer stays
// bound, which does no harm to drawing because BeginPass binds its own.
std::vector<std::byte> GlBackend::ReadTexture(const Texture& texture)
{
    Activate();
    std::vector<std::byte> pixels(static_cast<size_t>(texture.Width()) * static_cast<size_t>(texture.Height()) * 4);
    glBindFramebuffer(GL_FRAMEBUFFER, FindFramebuffer(texture, nullptr));
    glReadPixels(0, 0, texture.Width(), texture.Height(), GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    // An A8 pixel arrives as (200, 0, 0, 255). Alpha is set to 0 and then swapped with red, which
    // gives (0, 0, 0, 200), as a shader would see it.
    for (size_t i = 0; texture.Format() == PixelFormat::A8 && i < pixels.size(); i += 4)
        std::swap(pixels[i], pixels[i + 3] = std::byte{0});
    return pixels;
}

uint32_t GlBackend::NewSampler(const SamplerDescriptor& descriptor)
{
    Activate();
    GLint magFilter = descriptor.magFilter == Filter::Linear ? GL_LINEAR : GL_NEAREST;
    // Linear also blends between mipmap levels, while the other choice reads the base level only.
    GLint minFilter = descriptor.minFilter == Filter::Linear ? GL_LINEAR_MIPMAP_LINEAR : GL_NEAREST;
    auto wrap = [](AddressMode value) { return value == AddressMode::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE; };
    GLuint name = 0;
    glGenSamplers(1, &name);
    glSamplerParameteri(name, GL_TEXTURE_MIN_FILTER, minFilter);
    glSamplerParameteri(name, GL_TEXTURE_MAG_FILTER, magFilter);
    glSamplerParameteri(name, GL_TEXTURE_WRAP_S, wrap(descriptor.horizontal));
    glSamplerParameteri(name, GL_TEXTURE_WRAP_T, wrap(descriptor.vertical));
    return name;
}

bool GlBackend::Supports(PixelFormat format) const { return format != PixelFormat::Astc4x4 || hasAstc; }

// Needs the translated text to be ready. The log goes into messages even on success, so warnings
// reach the caller too; null tells of failure.
std::shared_ptr<Resource> GlBackend::Compile(const Function& function, std::string& messages)
{
    Activate();
    const char* text = function.translated.c_str();
    GLuint name = glCreateShader(function.stage == Stage::Vertex ? GL_VERTEX_SHADER : GL_FRAGMENT_SHADER);
    glShaderSource(name, 1, &text, nullptr);
    glCompileShader(name);
    messages = ReadLog(name, glGetShaderiv, glGetShaderInfoLog);

    // The resource takes the name before the status is read, so a shader that failed to compile
    // has an owner as well.
    auto shader = std::make_shared<Resource>(shared_from_this(), ResourceKind::Shader, name);
    GLint isCompiled = 0;
    glGetShaderiv(name, GL_COMPILE_STATUS, &isCompiled);
    return isCompiled ? shader : nullptr;
}

// Returns the living program of the same two shaders if there is one, and leaves messages alone
// unless linking fails. The shaders stay attached, so GL cannot give their names to new shaders
// while the program exists.
std::shared_ptr<Resource> GlBackend::Link(const Function& vertex, const Function& fragment, std::string& messages)
{
    // The loop below uses the result of lock() without a null test, so expired entries have to go
    // first.
    std::erase_if(programs, [](const std::weak_ptr<GlProgram>& program) { return program.expired(); });
    for (const std::weak_ptr<GlProgram>& candidate : programs)
    {
        std::shared_ptr<GlProgram> program = candidate.lock();
        if (program->vertexName == vertex.compiled->Name() && program->fragmentName == fragment.compiled->Name())
            return program;
    }

    Activate();
    GLuint name = glCreateProgram();
    glAttachShader(name, vertex.compiled->Name());
    glAttachShader(name, fragment.compiled->Name());
    glLinkProgram(name);
    GLint isLinked = 0;
    glGetProgramiv(name, GL_LINK_STATUS, &isLinked);
    if (!isLinked)
    {
        messages = ReadLog(name, glGetProgramiv, glGetProgramInfoLog);
        // No GlProgram owns the name yet, so it is deleted by hand.
        glDeleteProgram(name);
        return nullptr;
    }
    auto program = std::make_shared<GlProgram>(shared_from_this(), name, vertex, fragment);
    applied.program = nullptr; // because the constructor has used the new program
    // ApplyPipeline returns early on an equal serial number, before it looks at the program, so
    // clearing the program alone would not bring glUseProgram back.
    applied.pipeline = 0;
    programs.push_back(program);
    return program;
}

// Without a buffer argument the location stays -1, and SendData then sends nothing for this
// function.
static GlProgram::Data FindData(GLuint program, const Function& function, std::string_view name)
{
    GlProgram::Data data;
    for (const Argument& argument : function.arguments)
    {
        if (argument.kind != ArgumentKind::Buffer)
            continue;
        data.location = glGetUniformLocation(program, std::string(name).c_str());
        // Rounds up to whole vectors of 16 bytes: a size of 20 gives 35 / 16 = 2 vectors, so 32
        // bytes.
        data.length = static_cast<uint32_t>((argument.dataSize + 15) / 16 * 16);
    }
    return data;
}

GlProgram::GlProgram(std::shared_ptr<Backend> owner, GLuint program, const Function& vertex, const Function& fragment)
    : Resource(std::move(owner), ResourceKind::Program, program), vertexData(FindData(program, vertex, VertexDataName)),
      fragmentData(FindData(program, fragment, FragmentDataName)), vertexName(vertex.compiled->Name()),
      fragmentName(fragment.compiled->Name())
{
    // glUniform1i acts on the current program. Sampler units are part of the program's own state,
    // so setting them once is enough.
    glUseProgram(program);
    for (int unit = 0; unit < MaxTextures; ++unit)
    {
        GLint location = glGetUniformLocation(program, ("texture" + std::to_string(unit)).c_str());
        // GL gives no location to a uniform that the shader does not use, so textures ends up with
        // just the units that ApplyTextures must fill.
        if (location < 0)
            continue;
        glUniform1i(location, unit);
        textures.push_back(unit);
    }
}

}
