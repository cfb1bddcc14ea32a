/*
 * Reads a binary model file as a row of keywords, each followed by its value. Tables map a keyword
 * either to a reading method or straight to a member of the material. A name opens a new mesh, and
 * the values after it go to that mesh until the next name. Values carry no general length, so an
 * unknown keyword or a failed read ends the whole import with no result.
 */
#include "engine/models/MeshFile.h"

#include "engine/core/FileSystem.h"
#include "engine/core/Log.h"
#include "engine/models/MeshText.h"

#include <algorithm>
#include <iterator>

namespace Tavrel
{
namespace
{
// Ties a keyword to the material member that it fills, so a new plain value needs only a new row.
template <typename T>
struct MaterialKeyword
{
    const char* name;
    T MeshMaterial::*member;
};

// The file holds percentages and the material fractions: 50 is stored as 0.5.
constexpr MaterialKeyword<float> Percentages[] = {
    {"reflectlevel", &MeshMaterial::reflectionLevel},
    {"ambientlevel", &MeshMaterial::ambientLevel},
    {"speclevel", &MeshMaterial::specularLevel},
    {"glosslevel", &MeshMaterial::specularPower},
    {"selfilluminationlevel", &MeshMaterial::selfIllumination},
    {"opacitylevel", &MeshMaterial::opacity},
};

constexpr MaterialKeyword<Vector3> Colours[] = {
    {"specular", &MeshMaterial::specularColour},
    {"diffuse", &MeshMaterial::diffuseColour},
    {"ambient", &MeshMaterial::ambientColour},
};

// Returns a pointer into the table, or null if no row has the name. Works for any table whose rows
// have a name member.
template <typename Row, size_t Count>
const Row* Find(const Row (&table)[Count], const AsciiString& name)
{
    const auto row = std::find_if(std::begin(table), std::end(table),
                                  [&](const Row& known) { return EqualsNoCase(name, known.name); });
    return row == std::end(table) ? nullptr : row;
}

class MeshFileReader
{
public:
    MeshFileReader(std::span<const std::byte> bytes, MeshFile::Kind kind) : reader(bytes), kind(kind) {}

    bool Read(const AsciiString& path)
    {
        // Fewer bytes than this can't hold another keyword, so up to four left over at the end are
        // ignored.
        constexpr size_t MinTokenSize = 5;
        while (reader.GetLeft() >= MinTokenSize)
        {
            // Taken before the keyword, so that the message points to the start of the entry that
            // failed.
            const size_t position = reader.GetPosition();
            if (!ReadValue(ReadMeshKeyword(reader)) || reader.HasFailed())
            {
                LogOnce("{0}: can't be read as a {1} model from byte {2} on", path,
                        kind == MeshFile::Kind::Static ? "static" : "skinned", position);
                return false;
            }
        }
        // Done at the end because the skin and the vertices are separate entries. Afterwards a
        // skinned mesh has one list per vertex, empty where the file gave none, and a static mesh
        // has no lists.
        for (MeshFile::Mesh& mesh : file.meshes)
            mesh.influences.resize(kind == MeshFile::Kind::Skinned ? mesh.vertices.size() : 0);
        return true;
    }

    MeshFile file;

private:
    // Bits that can be combined; a keyword is accepted only if all of its conditions hold.
    enum Condition
    {
        BelongsToMesh = 1, // only valid after a name
        ForSkinned = 2
    };
    struct Keyword
    {
        const char* name;
        void (MeshFileReader::*read)();
        int conditions = 0;
    };
    static const Keyword Keywords[];

    bool ReadValue(const AsciiString& name); // false for unknown or misplaced keywords
    // The mesh named last. There must be one, which ReadValue checks before it calls a method that
    // needs it.
    MeshFile::Mesh& GetMesh() { return file.meshes.back(); }
    MeshMaterial& GetMaterial() { return GetMesh().material; }

    // Reads a count, stored as a float, of items that must all fit into the remaining bytes.
    size_t ReadFloatCount(size_t itemSize)
    {
        const float count = reader.ReadFloat();
        // With 100 bytes left and items of 48, two fit and a count of 3 fails. NaN fails both
        // comparisons and is refused as well.
        if (count >= 0 && count <= float(reader.GetLeft() / itemSize))
            return size_t(count);
        reader.Fail();
        return 0;
    }

    // The Skip methods pass over values that aren't needed. They must consume exactly the bytes of
    // the value, or the next keyword would be read from the wrong place.
    void SkipNothing() {}
    void SkipWord() { reader.Skip(4); }
    void SkipText() { ReadMeshText(reader); }
    void SkipFaces() { reader.Skip(ReadFloatCount(16) * 16); }

    void ReadVersion()
    {
        // The number behind the kind is also the version that the file must state.
        if (reader.ReadFloat() != float(kind))
            reader.Fail();
    }
    void ReadName() { file.meshes.emplace_back().name = ReadMeshText(reader); }
    void ReadDiffuseTexture() { GetMaterial().SetTextureName(MeshMaterial::Diffuse, ReadMeshText(reader)); }
    // Adds up over several entries: one positive value is enough, and a later zero doesn't take it
    // back.
    void ReadAlpha() { GetMaterial().hasTextureAlpha |= reader.ReadFloat() > 0; }
    void ReadTwoSided() { GetMaterial().isTwoSided = reader.ReadFloat() > 0; }
    void ReadNodeMatrix() { GetMesh().nodeMatrix = ReadMeshMatrix(reader); }
    void ReadModifiers() { GetMaterial().ReadModifiers(reader); }

    void ReadVertices()
    {
        // Position 3, normal 3, texture coordinates 2 and colour 4 make 12 floats of 4 bytes.
        constexpr size_t VertexSize = 48;
        constexpr size_t MaxVertices = 65536; // triangles have indices of 16 bits
        const size_t count = ReadFloatCount(VertexSize);
        // This value isn't used, but it stands between the count and the first vertex.
        reader.ReadFloat();
        if (count > MaxVertices)
            reader.Fail();
        // Leaves before any memory is reserved for a count that was refused.
        if (reader.HasFailed())
            return;
        MeshMaterial& material = GetMaterial();
        GetMesh().vertices.resize(count);
        for (MeshVertex& vertex : GetMesh().vertices)
        {
            vertex.position = ReadMeshVector(reader);
            vertex.normal = ReadMeshVector(reader);
            vertex.texCoord.x = ReadMeshFloat(reader);
            // The vertical texture coordinate is turned over: 0.25 in the file becomes 0.75.
            vertex.texCoord.y = 1 - ReadMeshFloat(reader);
            for (int i = 0; i < 4; ++i)
                vertex.colour[i] = ReadMeshFloat(reader);
            // One vertex with an alpha below 1 is enough, unless the material has a second diffuse
            // texture by this point.
            material.hasVertexAlpha |=
                vertex.colour.w < 1 && material.textures[MeshMaterial::SecondDiffuse].name.IsEmpty();
        }
    }

    // For each vertex there is a count and then that many pairs of a bone's index and its weight,
    // 4 bytes each.
    void ReadSkin()
    {
        GetMesh().influences.resize(reader.ReadCount(4));
        for (std::vector<BoneInfluence>& influences : GetMesh().influences)
        {
            influences.resize(reader.ReadCount(8));
            for (BoneInfluence& influence : influences)
            {
                influence.bone = reader.ReadU32();
                influence.weight = ReadMeshFloat(reader);
            }
        }
    }

    void ReadBones()
    {
        constexpr size_t MinSize = 106;
        const size_t count = ReadFloatCount(MinSize);
        // Names vary in length, so bones can be larger than the minimum that the count was checked
        // against; the loop therefore also stops when the reader fails.
        for (size_t i = 0; i < count && !reader.HasFailed(); ++i)
        {
            MeshFile::Bone bone;
            bone.name = ReadMeshText(reader);
            bone.parent = ReadMeshText(reader);
            bone.matrix = ReadMeshMatrix(reader);
            bone.inverseBindMatrix = ReadMeshMatrix(reader);
            file.bones.push_back(bone);
        }
    }

    BinaryReader reader;
    const MeshFile::Kind kind;
};

// Rows without BelongsToMesh may come before the first name. Bones are among them because they
// belong to the file, not to a mesh.
constexpr MeshFileReader::Keyword MeshFileReader::Keywords[] = {
    {"TessarineMesh", &MeshFileReader::SkipNothing},
    {"Version", &MeshFileReader::ReadVersion},
    {"MeshCount", &MeshFileReader::SkipWord},
    {"Name", &MeshFileReader::ReadName},
    {"Parent", &MeshFileReader::SkipText},
    {"Matcount", &MeshFileReader::SkipWord},
    {"matname", &MeshFileReader::SkipText},
    {"diffusetex", &MeshFileReader::ReadDiffuseTexture, BelongsToMesh},
    {"alpha", &MeshFileReader::ReadAlpha, BelongsToMesh},
    {"twosided", &MeshFileReader::ReadTwoSided, BelongsToMesh},
    {"faces", &MeshFileReader::SkipFaces},
    {"verts", &MeshFileReader::ReadVertices, BelongsToMesh},
    {"matrix0", &MeshFileReader::ReadNodeMatrix, BelongsToMesh},
    {"TavrelMat", &MeshFileReader::ReadModifiers, BelongsToMesh},
    {"SKINMODIFIER", &MeshFileReader::ReadSkin, BelongsToMesh | ForSkinned},
    {"BONES", &MeshFileReader::ReadBones, ForSkinned},
};

bool MeshFileReader::ReadValue(const AsciiString& name)
{
    if (const Keyword* keyword = Find(Keywords, name))
    {
        if (((keyword->conditions & BelongsToMesh) && file.meshes.empty()) ||
            ((keyword->conditions & ForSkinned) && kind != MeshFile::Kind::Skinned))
            return false;
        (this->*keyword->read)();
        // True means only that the keyword was known and allowed; Read asks the reader whether the
        // value itself could be read.
        return true;
    }
    // What remains are material values, which need a mesh to go to.
    if (file.meshes.empty())
        return false;
    if (const auto* percentage = Find(Percentages, name))
        GetMaterial().*percentage->member = reader.ReadFloat() / 100;
    else if (const auto* colour = Find(Colours, name))
        GetMaterial().*colour->member = ReadMeshColour(reader);
    else
        return false;
    return true;
}
}

std::optional<MeshFile> MeshFile::Read(const AsciiString& path, Kind kind)
{
    // The reader works on a span of these bytes, so they must outlive it.
    const std::optional<FileBytes> bytes = FileSystem::GetInstance().Load(path);
    if (!bytes)
        return std::nullopt;
    MeshFileReader reader(*bytes, kind);
    if (!reader.Read(path))
        return std::nullopt;
    // A member isn't moved implicitly on return, so without the move all meshes would be copied.
    return std::move(reader.file);
}
}
