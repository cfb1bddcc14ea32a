#pragma once

#include "engine/models/MeshModel.h"
#include "engine/models/ModelRenderer.h"

namespace Tavrel
{
// A visible copy of a model without bones, with its own materials
class MeshModelInstance final : public RefCountedBase
{
public:
    explicit MeshModelInstance(const SmartPtr<MeshModel>& model);

    Matrix44 world;
    bool isVisible = true;
    std::vector<MeshMaterial> materials; // by mesh

    void Draw(ModelRenderer& renderer) const;

private:
    const SmartPtr<MeshModel> model;
};
}
