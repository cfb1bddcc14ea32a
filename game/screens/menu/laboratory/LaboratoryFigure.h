#pragma once

#include "engine/models/LabModelInstance.h"
#include "engine/models/MeshModelInstance.h"
#include "engine/models/SkinnedModelInstance.h"
#include "game/defs/Def3DModel.h"

namespace Tavrel
{
// A copy of a model, whatever its file is: "NAME.binmodel" for one without bones, "NAME.mesh" with its "NAME.anim" for
// one that moves, and the name alone for one from a modelling program.
class LaboratoryFigure
{
public:
    // Files that were read before are shared; one that failed isn't tried again.
    class Cache
    {
    public:
        SmartPtr<RefCountedBase> Get(const AsciiString& fileName);

    private:
        std::map<AsciiString, SmartPtr<RefCountedBase>> models;
    };

    static bool IsFromModellingProgram(const AsciiString& fileName); // then the cache has a LabModel

    LaboratoryFigure(Cache& cache, const AsciiString& fileName, float scale, float alpha);

    void Place(const Matrix44& place);
    void Update(float seconds);
    void Draw(ModelRenderer& renderer) const;

    bool isMoving = true;                                      // for one with bones
    LabModelInstance* GetScene() const { return scene.Get(); } // of a modelling program; else none

private:
    const float scale;
    SmartPtr<MeshModelInstance> mesh; // one of the three, or none when the file can't be read
    SmartPtr<SkinnedModelInstance> skinned;
    SmartPtr<LabModelInstance> scene;
};
}
