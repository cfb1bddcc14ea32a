#pragma once

#include "engine/models/SkinnedModel.h"

namespace Tavrel
{
// Turns the contents of a file into a model that can be drawn.
class SkinnedModelBuilder
{
public:
    explicit SkinnedModelBuilder(SkinnedModel& model) : model(model) {}

    void Build(MeshFile file);

private:
    using Mesh = SkinnedModel::Mesh;
    using Vertex = SkinnedModel::Vertex;

    void AddBone(const MeshFile::Bone& bone);
    void ResolveHierarchy();
    std::vector<Vertex> BindVertices(MeshFile::Mesh& source);
    static void TrimInfluences(std::vector<BoneInfluence>& influences);
    static void SplitIntoBatches(Mesh& mesh, const std::vector<Vertex>& vertices);

    SkinnedModel& model;
};
}
