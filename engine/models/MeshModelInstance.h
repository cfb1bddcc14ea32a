#pragma once

#include "engine/models/MeshModel.h"
#include "engine/models/ModelRenderer.h"

namespace Tavrel
{
// One drawn copy of a model without bones. Its materials are its own.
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
