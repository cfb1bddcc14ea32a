/*
 * Loads the particle file and its atlas once, in the constructor, and then creates emitters from
 * it by name. A failure in either file, or in fitting them together, is logged and leaves an empty
 * ParticleFile rather than null, so CreateEmitter can search it without a check and simply finds
 * nothing.
 */
#include "game/gameplay/particles/ParticleSystem.h"

#include "engine/core/FileSystem.h"
#include "engine/core/Log.h"
#include "engine/core/Path.h"
#include "engine/render/TextureLibrary.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// Loads and parses a file; logs why it can't.
template <typename Read>
auto LoadText(const AsciiString& path, Read read)
{
    // This reason stands if the file can't be loaded; otherwise the reader gets the string to fill
    // in its own.
    std::string error = "there is no such file";
    const std::optional<FileBytes> bytes = FileSystem::GetInstance().Load(path);
    auto result = bytes ? read(AsText(*bytes), error) : std::nullopt;
    if (!result)
        Log("{0}: {1}", path, AsciiString(std::string_view(error)));
    return result;
}

SmartPtr<Texture2D> LoadAtlasTexture(const AsciiString& path)
{
    SmartPtr<Texture2D> texture = GetTextureLibrary().LoadTextureByPath(path);
    if (!texture)
        Log("{0}: there is no such picture for particles", path);
    return texture;
}

SmartPtr<const ParticleFile> LoadParticleFile(const AsciiString& path)
{
    auto file = MakeSmart<ParticleFile>();
    const std::optional<Formats::Atlas> atlas =
        LoadText(path.Substring(0, PathGetElements(path).extension) + ".atlas", &Formats::Atlas::Read);
    std::optional<std::vector<Particles::EmitterData>> emitters = LoadText(path, &Particles::ReadEmitters);
    // Checked only after both have been read, so that problems in both files are logged in one go.
    if (!atlas || !emitters)
        return file;
    std::string error;
    if (!FitTo(*atlas, *emitters, error))
    {
        Log("{0}: {1}", path, AsciiString(std::string_view(error)));
        return file;
    }
    // A missing picture still takes its place as null, because particle runs refer to pages by
    // number. Leaving it out would give all later pages the wrong number.
    for (const Formats::Atlas::Page& page : atlas->pages)
        file->atlases.push_back(LoadAtlasTexture(PathGetParent(path) + "/" + page.image));
    file->emitters = std::move(*emitters);
    return file;
}
}

ParticleSystem::ParticleSystem(const AsciiString& path) : file(LoadParticleFile(path)) {}

SmartPtr<ParticleEmitter> ParticleSystem::CreateEmitter(const AsciiString& name, ParticleOwner* owner)
{
    const auto isNamed = [&](const Particles::EmitterData& emitter) { return name == std::string_view(emitter.name); };
    const std::vector<Particles::EmitterData>& emitters = file->emitters;
    // If several emitters have the same name, the first one is used.
    const auto data = std::find_if(emitters.begin(), emitters.end(), isNamed);
    // The emitter shares the file, which keeps the pages it draws with.
    if (data != emitters.end())
        return MakeSmart<ParticleEmitter>(file, *data, owner);
    LogOnce("particles: there is no emitter \"{0}\"", name);
    return nullptr;
}
}
