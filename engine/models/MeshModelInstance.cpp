/*
 * Places a shared model in the world and adds its meshes to a renderer, each with the triangle
 * order that suits the view. Geometries, meshes and materials go by the same index. The materials
 * are copied on construction, so textures that the model gets later don't reach an existing
 * instance.
 */
#include "engine/models/MeshModelInstance.h"

namespace Tavrel
{
MeshModelInstance::MeshModelInstance(const SmartPtr<MeshModel>& model) : model(model)
{
    for (const MeshModel::Mesh& mesh : model->GetMeshes())
        materials.push_back(mesh.material);
}

void MeshModelInstance::Draw(ModelRenderer& renderer) const
{
    if (!isVisible)
        return;
    const std::vector<ModelGeometry>& geometries = model->GetGeometries();
    for (size_t i = 0; i < geometries.size(); ++i)
    {
        const MeshModel::Mesh& mesh = model->GetMeshes()[i];
        // Baked vertices already include the node matrix; otherwise it applies first, then the
        // world matrix.
        const Matrix44 place = model->IsBaked() ? world : mesh.nodeMatrix * world;

        // The list for the direction of view in the mesh's own coordinates
        const Vector3 view = renderer.GetCamera().GetDirection();
        // The rows of place are the mesh's axes in the world. A view against the first and third
        // axes gives 4 + 1 = 5; with 12 triangles, that list has 36 indices and starts at 180.
        unsigned octant = 0;
        for (int axis = 0; axis < 3; ++axis)
            if (view.Dot({place.m[4 * axis], place.m[4 * axis + 1], place.m[4 * axis + 2]}) < 0)
                octant |= 4u >> axis;
        const uint32_t indexCount = uint32_t(mesh.trianglesByOctant[octant].size() * 3);
        renderer.Add({.geometry = &geometries[i],
                      .material = &materials[i],
                      .world = place,
                      .centre = place.TransformPoint((mesh.bounds.min + mesh.bounds.max) / 2),
                      .firstIndex = octant * indexCount,
                      .indexCount = indexCount});
    }
}
}
