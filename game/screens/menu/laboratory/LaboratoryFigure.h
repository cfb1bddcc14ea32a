#pragma once

#include "engine/assets/AssetUse.h"
#include "engine/models/LabModelInstance.h"
#include "engine/models/MeshModelInstance.h"
#include "engine/models/SkinnedModelInstance.h"
#include "game/defs/Def3DModel.h"

namespace Tavrel
{
// A copy of a model from any kind of file: "NAME.binmodel" without bones, "NAME.mesh" with "NAME.anim" for walking and
// "NAME_rest.anim" for resting, or just "NAME" from a modelling program.
class LaboratoryFigure
{
public:
    // Keeps the models loaded that it has returned.
    class Cache
    {
    public:
        SmartPtr<Bundle::ModelContent> Get(const AsciiString& fileName); // null if it can't be read

    private:
        std::vector<Bundle::AssetUse> uses;
    };

    static bool IsFromModellingProgram(const AsciiString& fileName); // the cache then has a LabModel

    LaboratoryFigure(Cache& cache, const AsciiString& fileName, float scale, float alpha);

    void Place(const Matrix44& place);
    void SetMoving(bool isMoving); // for one with bones
    void Update(float seconds);
    void Draw(ModelRenderer& renderer) const;

    LabModelInstance* GetScene() const { return scene.Get(); } // null unless it is from a modelling program

private:
    const float scale;
    SmartPtr<MeshModelInstance> mesh; // one of these three, or none if the file can't be read
    SmartPtr<SkinnedModelInstance> skinned;
    SmartPtr<LabModelInstance> scene;
    size_t restClip = 0;
    bool isMoving = true;
};
}
