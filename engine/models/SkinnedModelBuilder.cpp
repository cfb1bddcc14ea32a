/*
 * Turns the contents of a mesh file into a skinned model that can be drawn. Bones are added first;
 * then each mesh is bound to them and split into batches with a limited number of bones, and the
 * hierarchy is resolved last. Influences hold bone numbers of the whole model until a batch is
 * written, and from then on positions in that batch's own list. Bone 0 is the scene's root and the
 * fallback for missing bones and parents.
 */
#include "engine/models/SkinnedModelBuilder.h"

#include "engine/core/MathHelpers.h"

#include <algorithm>
#include <map>

namespace Tavrel
{
namespace
{
// Merges equal vertices.
class VertexWelder
{
public:
    explicit VertexWelder(std::vector<SkinnedModel::Vertex>& vertices) : vertices(vertices) {}

    uint16_t Add(const SkinnedModel::Vertex& vertex)
    {
        // Only vertices with exactly the same x and y are compared, which keeps the search short.
        // The tolerance then decides about z and the other values.
        std::vector<uint16_t>& candidates = byPlace[{vertex.position.x, vertex.position.y}];
        for (const uint16_t index : candidates)
            if (AreAlike(vertices[index], vertex))
                return index;
        vertices.push_back(vertex);
        return candidates.emplace_back(uint16_t(vertices.size() - 1));
    }

private:
    static bool AreAlike(const SkinnedModel::Vertex& a, const SkinnedModel::Vertex& b)
    {
        constexpr float Tolerance = 0.001f;
        return a.influences == b.influences && NearlyEqual(a.position, b.position, Tolerance) &&
               NearlyEqual(a.normal, b.normal, Tolerance) && NearlyEqual(a.texCoord, b.texCoord, Tolerance) &&
               NearlyEqual(Vector3{a.colour.x, a.colour.y, a.colour.z}, {b.colour.x, b.colour.y, b.colour.z},
                           Tolerance) &&
               NearlyEqual(a.colour.w, b.colour.w, Tolerance);
    }

    std::vector<SkinnedModel::Vertex>& vertices;
    std::map<std::pair<float, float>, std::vector<uint16_t>> byPlace;
};
}

void SkinnedModelBuilder::Build(MeshFile file)
{
    // The root has to be bone 0, because a parent of 0 and a replaced influence both refer to it.
    AddBone({SkinnedModel::SceneRoot, SkinnedModel::SceneRoot, {}, {}});
    for (const MeshFile::Bone& bone : file.bones)
        AddBone(bone);
    for (MeshFile::Mesh& source : file.meshes)
    {
        Mesh& mesh = model.meshes.emplace_back();
        mesh.name = source.name;
        mesh.material = std::move(source.material);
        mesh.nodeMatrix = source.nodeMatrix;
        for (const MeshVertex& vertex : source.vertices)
            mesh.bounds.Add(vertex.position);
        const std::vector<Vertex> vertices = BindVertices(source);
        for (const Vertex& vertex : vertices)
            mesh.boneWeights = std::max(mesh.boneWeights, int(vertex.influences.size()));
        SplitIntoBatches(mesh, vertices);
    }
    // This waits for the meshes, since BindVertices can add bones.
    ResolveHierarchy();
}

// A known bone only gets new matrices.
void SkinnedModelBuilder::AddBone(const MeshFile::Bone& bone)
{
    auto known = std::find_if(model.bones.begin(), model.bones.end(),
                              [&](const SkinnedModel::Bone& other) { return other.name == bone.name; });
    if (known == model.bones.end())
        known = model.bones.insert(known, {bone.name, bone.parent, {}, 0});
    known->inverseBindMatrix = bone.inverseBindMatrix;
}

// A bone without a valid parent, or in a circle, becomes a child of the scene's root.
void SkinnedModelBuilder::ResolveHierarchy()
{
    std::vector<SkinnedModel::Bone>& bones = model.bones;
    // Here 0 also means "not found yet". The first other bone with the right name becomes the
    // parent, and an unknown name leaves the bone at the root.
    for (SkinnedModel::Bone& bone : bones)
        for (size_t i = 0; i < bones.size() && bone.parent == 0; ++i)
            if (&bones[i] != &bone && bones[i].name == bone.parentName)
                bone.parent = i;

    std::vector<bool> isPlaced(bones.size());
    const auto place = [&](size_t bone)
    {
        isPlaced[bone] = true;
        model.boneOrder.push_back(bone);
    };
    place(0);
    // Each pass places bones whose parent is already placed, so parents precede their children in
    // boneOrder. A pass that places none has met a circle, and the first bone left over is moved
    // to the root. If bones 1 and 2 are each other's parent, 1 gets parent 0 and the next pass
    // places 1, then 2.
    while (model.boneOrder.size() < bones.size())
    {
        const size_t before = model.boneOrder.size();
        for (size_t i = 1; i < bones.size(); ++i)
            if (!isPlaced[i] && isPlaced[bones[i].parent])
                place(i);
        if (model.boneOrder.size() == before)
            bones[size_t(std::find(isPlaced.begin(), isPlaced.end(), false) - isPlaced.begin())].parent = 0;
    }
}

// A mesh without a skin gets its own bone.
std::vector<SkinnedModel::Vertex> SkinnedModelBuilder::BindVertices(MeshFile::Mesh& source)
{
    const bool isBound = std::any_of(source.influences.begin(), source.influences.end(),
                                     [](const auto& influences) { return !influences.empty(); });
    // In a mesh with a skin, single vertices without influences follow the root. Otherwise they
    // all follow the new bone, whose index is the size before it is added.
    const size_t ownBone = isBound ? 0 : model.bones.size();
    if (!isBound)
        model.bones.push_back({source.name, SkinnedModel::SceneRoot, {}, 0});

    std::vector<Vertex> vertices(source.vertices.size());
    for (size_t i = 0; i < vertices.size(); ++i)
    {
        static_cast<MeshVertex&>(vertices[i]) = source.vertices[i];
        std::vector<BoneInfluence>& influences = vertices[i].influences = std::move(source.influences[i]);
        if (influences.empty())
            influences.push_back({uint32_t(ownBone), 1});
        for (BoneInfluence& influence : influences)
            if (influence.bone >= model.bones.size())
                influence.bone = 0;
        TrimInfluences(influences);
    }
    return vertices;
}

void SkinnedModelBuilder::TrimInfluences(std::vector<BoneInfluence>& influences)
{
    // The search runs backwards, so the last of several equal weights goes. Its weight is shared
    // out evenly to keep the sum: if one of 0.5, 0.3, 0.1 and 0.1 must go, the others gain about
    // 0.033 each.
    while (influences.size() > SkinnedModel::MaxInfluences)
    {
        const auto weakest = std::min_element(influences.rbegin(), influences.rend(),
                                              [](const auto& a, const auto& b) { return a.weight < b.weight; });
        const float weight = weakest->weight;
        influences.erase(std::next(weakest).base());
        for (BoneInfluence& influence : influences)
            influence.weight += weight / float(influences.size());
    }
}

// Puts each triangle into the first batch with room for its bones.
void SkinnedModelBuilder::SplitIntoBatches(Mesh& mesh, const std::vector<Vertex>& vertices)
{
    std::vector<std::vector<size_t>> triangles; // first vertices, by batch
    // Three vertices in a row form a triangle. One or two left at the end are ignored, so 8
    // vertices give 2 triangles.
    for (size_t first = 0; first + 2 < vertices.size(); first += 3)
    {
        std::vector<uint32_t> joined;
        // Besides answering, this leaves the bones of batch and triangle together in joined, and
        // the code below relies on that. With a limit of 4, a batch with bones 0, 1 and 2 would
        // accept a triangle with 2 and 5.
        const auto hasRoom = [&](const SkinnedModel::Batch& batch)
        {
            joined = batch.bones;
            for (size_t i = first; i < first + 3; ++i)
                for (const BoneInfluence& influence : vertices[i].influences)
                    if (std::find(joined.begin(), joined.end(), influence.bone) == joined.end())
                        joined.push_back(influence.bone);
            return joined.size() <= SkinnedModel::MaxBonesInBatch;
        };
        size_t place = size_t(std::find_if(mesh.batches.begin(), mesh.batches.end(), hasRoom) - mesh.batches.begin());
        if (place == mesh.batches.size())
        {
            triangles.emplace_back();
            hasRoom(mesh.batches.emplace_back());
        }
        mesh.batches[place].bones = joined;
        triangles[place].push_back(first);
    }

    for (size_t i = 0; i < mesh.batches.size(); ++i)
    {
        // Each batch needs a new welder: the same bone number can mean different bones in two
        // batches, so their vertices must not be merged.
        VertexWelder welder(mesh.vertices);
        SkinnedModel::Batch& batch = mesh.batches[i];
        batch.firstIndex = mesh.indices.size();
        batch.indexCount = 3 * triangles[i].size();
        for (const size_t first : triangles[i])
            for (size_t corner = 0; corner < 3; ++corner)
            {
                Vertex vertex = vertices[first + corner];
                // Renumbered before welding, so that influences are compared as they are stored.
                // With batch bones 4, 9 and 2, bone 9 becomes 1.
                for (BoneInfluence& influence : vertex.influences)
                    influence.bone = uint32_t(std::find(batch.bones.begin(), batch.bones.end(), influence.bone) -
                                              batch.bones.begin());
                mesh.indices.push_back(welder.Add(vertex));
            }
    }
}
}
