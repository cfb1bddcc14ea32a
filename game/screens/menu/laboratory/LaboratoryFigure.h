#pragma once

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
    // Models by file name. A file that failed isn't tried again.
    class Cache
    {
    public:
        SmartPtr<RefCountedBase> Get(const AsciiString& fileName);

    private:
        std::map<AsciiString, SmartPtr<RefCountedBase>> models;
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
