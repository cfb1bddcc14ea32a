/*
 * Builds a LabModel from a validated glTF file. LabModel::Import reads the file and hands it to a
 * LabImporter, which fills the model in a fixed order: nodes and their tree, animations, skins,
 * cameras, and finally meshes with their materials. Nodes and skins keep their glTF indices, so
 * references carry over unchanged, whereas meshes can be left out and are numbered anew. Damaged
 * tracks are logged and dropped, but a broken tree or mesh refuses the whole model.
 */
#include "engine/core/FileSystem.h"
#include "engine/core/Log.h"
#include "engine/models/GltfFile.h"
#include "engine/models/LabExtras.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace Tavrel
{
namespace
{
// "two%20colours.png" is a file with a space in its name.
std::string DecodeUri(std::string_view uri)
{
    std::string path;
    for (size_t i = 0; i < uri.size(); ++i)
    {
        unsigned char code = 0;
        const char* end = uri.data() + std::min(i + 3, uri.size());
        // Both digits must be read for the end to lie three characters on. "%20" becomes a space,
        // while "%2" at the end and "%zz" stay as they are.
        if (uri[i] != '%' || std::from_chars(uri.data() + i + 1, end, code, 16).ptr != uri.data() + i + 3)
            path += uri[i];
        else
        {
            path += char(code);
            // The loop's own step passes the third character.
            i += 2;
        }
    }
    return path;
}

// Converts linear colours to the screen's colour space.
float ToScreen(float light)
{
    // The sRGB curve: 0.5 becomes about 0.735. Values above 1 count as 1, and negative ones take
    // the straight part, so pow never gets a negative base.
    return light <= 0.0031308f ? light * 12.92f : 1.055f * std::pow(std::min(light, 1.0f), 1 / 2.4f) - 0.055f;
}

// The path if there is such a file, else an empty text
AsciiString FindFile(const AsciiString& path)
{
    if (GltfFile::LeadsOut(path))
    {
        LogOnce("{0}: this picture lies outside of its model's folder", path);
        return {};
    }
    return FileSystem::GetInstance().Exists(path) ? path : AsciiString();
}

// Prefers the game's own format.
AsciiString FindPicture(const AsciiString& name)
{
    // For "lab/red.png" this tries "lab/red.tex" first and then the picture itself. Names without
    // ".png" are looked up just as they are.
    const size_t extension = name.View().find(".png");
    const AsciiString own =
        extension == std::string_view::npos ? AsciiString() : FindFile(name.Substring(0, extension) + ".tex");
    return own.IsEmpty() ? FindFile(name) : own;
}

class LabImporter
{
public:
    LabImporter(const GltfFile& file, LabModel& model) : file(file), gltf(file.GetModel()), model(model) {}

    bool Import()
    {
        // Later steps depend on this order: OrderNodes needs the parents from ReadNodes, and
        // ReadMeshes needs the ignored nodes and the skins' joint counts.
        ReadNodes();
        if (!OrderNodes())
            return Refuse("its nodes aren't a tree");
        ReadAnimations();
        ReadSkins();
        ReadCameras();
        const AsciiString& folder = file.GetFolder();
        model.gradient.name = FindFile(folder + "gradient.tex");
        if (model.gradient.name.IsEmpty())
            model.gradient.name = FindPicture("art/3d/textures/gradient.png");
        return ReadMeshes();
    }

private:
    bool Refuse(const char* reason) const
    {
        LogOnce("{0}.gltf: {1}", model.name, reason);
        return false;
    }

    void ReadNodes()
    {
        // Sized in advance, because a node enters itself as parent in its children, which may come
        // later in the list.
        model.nodeTransforms.resize(gltf.nodes.size());
        model.nodeScripts.resize(gltf.nodes.size());
        isIgnored.resize(gltf.nodes.size());
        for (size_t i = 0; i < gltf.nodes.size(); ++i)
        {
            const tinygltf::Node& node = gltf.nodes[i];
            LabNodeTransform& transform = model.nodeTransforms[i];
            transform.name = node.name.c_str();
            BoneKey& key = transform.key;
            if (node.translation.size() == 3)
                key.translation = ToVector(node.translation);
            if (node.scale.size() == 3)
                key.scale = ToVector(node.scale);
            // The negated x, y and z turn the rotation the other way round. ReadChannel does the
            // same, and the two must agree, or nodes would jump when a clip starts.
            if (node.rotation.size() == 4)
                key.rotation = {-float(node.rotation[0]), -float(node.rotation[1]), -float(node.rotation[2]),
                                float(node.rotation[3])};
            // Comes last, so a matrix replaces the separate parts.
            if (node.matrix.size() == 16)
                ReadMatrix(node, key);
            // The exchange returns the former parent, which is -1 the first time. Anything else
            // means that a second node claims the child, or that one node lists it twice.
            for (const int child : node.children)
                hasTwoParents |= std::exchange(model.nodeTransforms[size_t(child)].parent, int(i)) != -1;

            const std::vector<LabExtra> extras = ReadLabExtras(node.extras);
            if (ApplyLabExtras(model.nodeScripts[i], extras))
                model.scriptedNodes.push_back(int(i));
            // Needs the value true; "ignore_mesh" with 1 or a text has no effect.
            isIgnored[i] =
                std::any_of(extras.begin(), extras.end(),
                            [](const LabExtra& extra) { return extra.words[0] == "ignore_mesh" && extra.isTrue; });
        }
    }

    void ReadMatrix(const tinygltf::Node& node, BoneKey& key) const
    {
        Matrix44 matrix;
        std::copy(node.matrix.begin(), node.matrix.end(), matrix.m);
        key = BoneKey::FromMatrix(matrix);
        // A key holds just translation, rotation and scale. Building the matrix again and
        // comparing shows whether something was lost, such as a shear. The node is used anyway, in
        // the form that the key can express.
        const Matrix44 read = key.ToMatrix();
        const float size = std::max({std::abs(key.scale.x), key.scale.y, key.scale.z});
        // The tolerance grows with the scale: at a scale of 10, entries may differ by 0.01.
        if (!std::equal(std::begin(matrix.m), std::end(matrix.m), std::begin(read.m),
                        [size](float a, float b) { return std::abs(a - b) <= 0.001f * size; }))
            LogOnce("{0}.gltf: the node \"{1}\" is slanted, which can't be shown", model.name, node.name);
    }

    bool OrderNodes()
    {
        // Starts with the roots. The second loop appends the children of nodes already listed, so
        // parents always come before their children.
        for (size_t i = 0; i < model.nodeTransforms.size(); ++i)
            if (model.nodeTransforms[i].parent == -1)
                model.nodeOrder.push_back(int(i));
        // The list grows while it is walked, so it is indexed afresh each time. Nodes with two
        // parents must stop the loop: a circle that hangs on a root would otherwise be followed
        // forever.
        for (size_t i = 0; i < model.nodeOrder.size() && !hasTwoParents; ++i)
            for (const int child : gltf.nodes[size_t(model.nodeOrder[i])].children)
                model.nodeOrder.push_back(child);
        // Nodes in a circle have parents but can't be reached from a root. If 1 and 2 are each
        // other's children and 0 stands alone, the list has one entry for three nodes.
        return !hasTwoParents && model.nodeOrder.size() == model.nodeTransforms.size(); // otherwise some form a circle
    }

    static Vector3 ToVector(const std::vector<double>& numbers)
    {
        return {float(numbers[0]), float(numbers[1]), float(numbers[2])};
    }

    // Animations

    void ReadAnimations()
    {
        for (const tinygltf::Animation& source : gltf.animations)
        {
            LabAnimation& clip = model.animations.emplace_back();
            clip.name = source.name.c_str();
            ApplyLabExtras(clip, ReadLabExtras(source.extras));
            // Samplers were checked by GltfFile, but a channel without a node passes that check
            // and is skipped here.
            for (const tinygltf::AnimationChannel& channel : source.channels)
                if (channel.target_node >= 0)
                    ReadChannel(clip, channel, source.samplers[size_t(channel.sampler)]);

            // Moves the clip to begin at 0. Tracks from 0.5 to 2 and from 1 to 3 seconds give a
            // start of 0.5 and a duration of 2.5, and the second track then begins at 0.5.
            float start = 999999;
            for (const LabAnimChannel& channel : clip.channels)
            {
                // front and back need at least one key, which ReadChannel ensures by leaving out
                // empty tracks.
                start = std::min(start, channel.keys.front().time);
                clip.duration = std::max(clip.duration, channel.keys.back().time);
            }
            // Without this, the duration would become a large negative number. The clip stays in
            // the list with its extras.
            if (clip.channels.empty())
                continue;
            clip.duration -= start;
            for (LabAnimChannel& channel : clip.channels)
                for (LabAnimChannel::Key& key : channel.keys)
                    key.time -= start;
        }
    }

    void ReadChannel(LabAnimation& clip, const tinygltf::AnimationChannel& source,
                     const tinygltf::AnimationSampler& sampler) const
    {
        // The position in this list becomes the Kind, so its order must match that enumeration.
        // Other targets, such as "weights", are ignored.
        static constexpr std::string_view Paths[] = {"translation", "rotation", "scale"};
        const auto path = std::find(std::begin(Paths), std::end(Paths), source.target_path);
        if (path == std::end(Paths))
            return;
        LabAnimChannel channel;
        channel.kind = LabAnimChannel::Kind(path - std::begin(Paths));
        channel.node = source.target_node;
        channel.isStepped = sampler.interpolation == "STEP";
        const bool isRotation = channel.kind == LabAnimChannel::Kind::Rotation;
        const size_t size = isRotation ? 4 : 3;
        const std::vector<float> times = file.ReadNumbers(sampler.input, 1);
        const std::vector<float> values = file.ReadNumbers(sampler.output, int(size));

        // Keys of curves have a tangent on both sides of the value.
        const size_t perKey = sampler.interpolation == "CUBICSPLINE" ? 3 : 1;
        // Catches missing accessors too, since ReadNumbers returns nothing for them. Two curved
        // translation keys need 2 * 3 * 3 = 18 numbers. Times may repeat but not go back.
        if (times.empty() || values.size() != times.size() * size * perKey ||
            !std::is_sorted(times.begin(), times.end()))
        {
            LogOnce("{0}.gltf: a track of the animation \"{1}\" is damaged and left out", model.name, clip.name);
            return;
        }
        for (size_t i = 0; i < times.size(); ++i)
        {
            // perKey / 2 picks the value between the two tangents, which aren't kept. For key 2 of
            // a rotation the offset is (2 * 3 + 1) * 4 = 28 with curves and 2 * 4 = 8 without.
            const float* value = &values[(i * perKey + perKey / 2) * size];
            // Turned round like the rotations in ReadNodes.
            channel.keys.push_back({times[i], isRotation ? Vector4{-value[0], -value[1], -value[2], value[3]}
                                                         : Vector4{value[0], value[1], value[2], 0}});
        }
        clip.channels.push_back(std::move(channel));
    }

    void ReadSkins()
    {
        for (const tinygltf::Skin& source : gltf.skins)
        {
            LabSkin& skin = model.skins.emplace_back();
            skin.joints = source.joints;
            skin.inverseBindMatrices.resize(skin.joints.size());
            const std::vector<float> numbers = file.ReadNumbers(source.inverseBindMatrices, 16);
            // Joints without a matrix in the file keep the one that resize gave them.
            for (size_t i = 0; i < skin.joints.size() && (i + 1) * 16 <= numbers.size(); ++i)
                std::copy_n(&numbers[i * 16], 16, skin.inverseBindMatrices[i].m);
        }
    }

    void ReadCameras()
    {
        // Goes through the nodes, not the cameras, so a camera used by two nodes is entered twice,
        // each time with its node.
        for (size_t i = 0; i < gltf.nodes.size(); ++i)
            if (const int camera = gltf.nodes[i].camera; camera >= 0)
                if (const tinygltf::PerspectiveCamera& lens = gltf.cameras[size_t(camera)].perspective;
                    lens.yfov > 0 && lens.yfov < 3 && lens.znear > 0)
                    model.cameras.push_back({int(i), float(lens.yfov), float(lens.znear),
                                             lens.zfar > lens.znear ? float(lens.zfar) : 1000.0f});
    }

    // Meshes

    bool ReadMeshes()
    {
        for (size_t i = 0; i < gltf.meshes.size(); ++i)
        {
            LabMesh mesh{.name = gltf.meshes[i].name.c_str(), .uses = {}};
            for (size_t node = 0; node < gltf.nodes.size(); ++node)
                if (gltf.nodes[node].mesh == int(i))
                    mesh.uses.push_back({int(node), gltf.nodes[node].skin});
            // The first node that uses a mesh decides: if it is ignored, the mesh is left out
            // altogether. Otherwise just the uses by ignored nodes are removed below.
            if (!mesh.uses.empty() && isIgnored[size_t(mesh.uses.front().node)])
                continue;
            std::erase_if(mesh.uses, [this](const LabMesh::Use& use) { return isIgnored[size_t(use.node)]; });
            // Added before its primitives, because ReadPrimitive works on the last mesh of the
            // model.
            model.meshes.push_back(std::move(mesh));
            for (const tinygltf::Primitive& primitive : gltf.meshes[i].primitives)
                if (!ReadPrimitive(primitive))
                    return false;
        }
        return true;
    }

    bool ReadPrimitive(const tinygltf::Primitive& source)
    {
        // The library stores -1 if the file gives no mode, and glTF then means triangles.
        if (source.mode != TINYGLTF_MODE_TRIANGLES && source.mode != -1)
            return true; // points and lines
        const LabMesh& mesh = model.meshes.back();
        LabPrimitive& primitive = model.primitives.emplace_back();
        // The index in the model, which is lower than the one in the file once a mesh has been
        // left out.
        primitive.mesh = model.meshes.size() - 1;
        // Gives no numbers if the attribute is missing or has another number of components.
        const auto read = [&](const char* attribute, int size)
        {
            const auto found = source.attributes.find(attribute);
            return found == source.attributes.end() ? std::vector<float>() : file.ReadNumbers(found->second, size);
        };
        const std::vector<float> positions = read("POSITION", 3);
        const size_t count = positions.size() / 3;
        constexpr size_t MaxVertices = 65536; // indices have 16 bits
        constexpr size_t MaxTotal = 4'000'000;
        // Counts up across all primitives of the file, unlike count, which is for this one.
        vertexCount += count;
        if (count > MaxVertices || vertexCount > MaxTotal)
            return Refuse("a mesh has more than 65536 vertices, or all have more than 4 million");

        const std::vector<float> indices = file.ReadNumbers(source.indices, 1);
        for (const float index : indices)
        {
            // Checked before the cast, so the index is below 65536 and fits into 16 bits. Floats
            // hold whole numbers of that size exactly.
            if (index >= float(count))
                return Refuse("a triangle has a corner that isn't there");
            primitive.indices.push_back(uint16_t(index));
        }
        // Without an index list the vertices form triangles in the order in which they are stored,
        // so they are numbered 0, 1, 2 and so on.
        for (size_t i = 0; source.indices < 0 && i < count; ++i)
            primitive.indices.push_back(uint16_t(i));
        // Drops an incomplete last triangle: 8 indices become 6.
        primitive.indices.resize(primitive.indices.size() / 3 * 3);

        primitive.vertices.resize(count);
        std::vector<ModelVertex>& vertices = primitive.vertices;
        const auto fill = [&](const std::vector<float>& numbers, size_t size, auto set)
        {
            // An attribute may cover fewer vertices than the positions do, or none. The others
            // keep their default.
            for (size_t i = 0; i < std::min(count, numbers.size() / size); ++i)
                set(vertices[i], &numbers[i * size]);
        };
        fill(positions, 3, [](ModelVertex& vertex, const float* n) { vertex.position = {n[0], n[1], n[2]}; });
        fill(read("NORMAL", 3), 3, [](ModelVertex& vertex, const float* n) { vertex.normal = {n[0], n[1], n[2]}; });
        fill(read("TEXCOORD_0", 2), 2, [](ModelVertex& vertex, const float* n) { vertex.texCoord = {n[0], n[1]}; });
        fill(read("TEXCOORD_1", 2), 2,
             [](ModelVertex& vertex, const float* n) {
                 vertex.lightmapCoord = {n[0], n[1]};
             });
        // The attribute is asked for with three and then with four components. At most one of the
        // two reads returns numbers, so the other one changes nothing.
        fill(read("COLOR_0", 3), 3,
             [](ModelVertex& vertex, const float* n) {
                 vertex.SetColour({ToScreen(n[0]), ToScreen(n[1]), ToScreen(n[2]), 1});
             });
        fill(read("COLOR_0", 4), 4,
             [](ModelVertex& vertex, const float* n) {
                 // The fourth component is opacity, not light, so it isn't converted.
                 vertex.SetColour({ToScreen(n[0]), ToScreen(n[1]), ToScreen(n[2]), n[3]});
             });
        for (const ModelVertex& vertex : vertices)
            primitive.bounds.Add(vertex.position);
        ReadMaterial(primitive, source.material);
        // Tests the weights against the skin of each use, as the same mesh can hang on skins with
        // different numbers of joints. Uses without a skin always pass.
        return std::all_of(mesh.uses.begin(), mesh.uses.end(),
                           [&](const LabMesh::Use& use) {
                               return use.skin < 0 || ReadWeights(primitive, size_t(use.skin), read("JOINTS_0", 4),
                                                                  read("WEIGHTS_0", 4));
                           });
    }

    bool ReadWeights(LabPrimitive& primitive, size_t skin, const std::vector<float>& joints,
                     const std::vector<float>& weights) const
    {
        constexpr size_t MaxJoints = 60;
        const size_t jointCount = model.skins[skin].joints.size();
        // The upper limit also ensures that a joint's number fits into the uint8_t below.
        if (jointCount == 0 || jointCount > MaxJoints)
            return Refuse("a skin has no joints, or more than 60");
        for (size_t i = 0; i < primitive.vertices.size(); ++i)
            for (size_t j = 0; j < 4 && 4 * i + j < std::min(joints.size(), weights.size()); ++j)
            {
                if (joints[4 * i + j] >= float(jointCount))
                    return Refuse("a vertex follows a joint that isn't there");
                primitive.vertices[i].bones[j] = uint8_t(joints[4 * i + j]);
                primitive.vertices[i].weights[int(j)] = weights[4 * i + j];
            }
        return true;
    }

    void ReadMaterial(LabPrimitive& primitive, int index)
    {
        const AsciiString& folder = file.GetFolder();
        // "lab/hall_lightmap" uses "lab/hall_lightmap.tex", whereas "lab/hall" uses
        // "lab/lightmap.tex", which all such models in the folder share.
        const AsciiString lightmap =
            (model.name.View().find("_lightmap") != std::string_view::npos ? model.name : folder + "lightmap") + ".tex";
        primitive.lightmap.name = FindFile(lightmap);
        if (primitive.lightmap.name.IsEmpty())
            primitive.lightmap.name = FindPicture("art/3d/textures/grey.png");
        // A primitive may have no material. The lightmap is set above this line so that it has one
        // all the same.
        if (index < 0 || size_t(index) >= gltf.materials.size())
            return;

        const tinygltf::Material& source = gltf.materials[size_t(index)];
        MeshMaterial& material = primitive.material;
        material.name = source.name.c_str();
        material.isTwoSided = source.doubleSided;
        material.hasAlphaTest = source.alphaMode == "MASK";
        const std::vector<double>& colour = source.pbrMetallicRoughness.baseColorFactor;
        if (colour.size() == 4)
            material.diffuseColour = {ToScreen(float(colour[0])), ToScreen(float(colour[1])),
                                      ToScreen(float(colour[2]))};
        // The factor's fourth number counts just in this mode; otherwise the opacity stays at its
        // default.
        if (source.alphaMode == "BLEND")
        {
            material.opacity = colour.size() == 4 ? float(colour[3]) : 1;
            material.isTranslucent = true;
        }
        if (source.extensions.contains("KHR_materials_unlit"))
            material.selfIllumination = 1;

        // Comes before the extras, which fill the slots after this one.
        material.textures[MeshMaterial::Diffuse].name = FindTexture(source.pbrMetallicRoughness.baseColorTexture.index);
        for (const LabExtra& extra : ReadLabExtras(source.extras))
            if (extra.words[0] == "lightmap" && extra.isText)
            {
                // Replaces the lightmap chosen above if the file exists; otherwise that one stays.
                if (const AsciiString own = FindFile(folder + extra.text + ".tex"); !own.IsEmpty())
                    primitive.lightmap.name = own;
            }
            else if (extra.words[0] == "extra_textures" && extra.isText)
                ReadExtraTextures(material, extra.text);
    }

    // Fills the slots after the material's own picture in order. A missing file leaves its slot empty.
    void ReadExtraTextures(MeshMaterial& material, const AsciiString& names) const
    {
        size_t slot = MeshMaterial::Diffuse;
        for (const AsciiString& name : SplitLabText(names, ";"))
            if (++slot < MeshMaterial::TextureSlotCount)
                material.textures[slot].name = FindFile(file.GetFolder() + name + ".tex");
    }

    AsciiString FindTexture(int index) const
    {
        // A material names a texture, and that names an image. GltfFile doesn't check either
        // index, so both are tested here, and -1 for "none" fails the test as well.
        if (index >= 0 && size_t(index) < gltf.textures.size())
            if (const int image = gltf.textures[size_t(index)].source; image >= 0 && size_t(image) < gltf.images.size())
                if (const AsciiString picture =
                        FindPicture(file.GetFolder() + DecodeUri(gltf.images[size_t(image)].uri));
                    !picture.IsEmpty())
                    return picture;
        // Replaces a picture that isn't named or can't be found, so a material always asks for
        // one.
        return FindPicture("art/3d/textures/cmec.png");
    }

    // References, so the file and the model must outlive the importer.
    const GltfFile& file;
    const tinygltf::Model& gltf;
    LabModel& model;
    std::vector<bool> isIgnored; // nodes whose meshes aren't shown
    bool hasTwoParents = false;
    size_t vertexCount = 0;
};
}

SmartPtr<LabModel> LabModel::Import(const AsciiString& fileName)
{
    // The name comes without its extension. GltfFile has already logged the reason if this fails.
    const std::optional<GltfFile> file = GltfFile::Read(fileName + ".gltf");
    if (!file)
        return nullptr;
    const auto model = MakeSmart<LabModel>();
    model->name = fileName;
    // The importer writes straight into the model, so after a refusal the model is half filled and
    // is dropped.
    return LabImporter(*file, *model).Import() ? model : nullptr;
}
}
