#pragma once

#include "engine/models/LabModelInstance.h"
#include "engine/models/MeshModelInstance.h"
#include "engine/models/SkinnedModelInstance.h"
#include "game/defs/Def3DModel.h"

namespace Tavrel
{
// A copy of a model, whatever its file is: "NAME.binmodel" for one without bones, "NAME.mesh" for one that walks as
// "NAME.anim" says and rests as "NAME_rest.anim" does, and the name alone for one from a modelling program.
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
    void SetMoving(bool isMoving); // for one with bones
    void Update(float seconds);
    void Draw(ModelRenderer& renderer) const;

    LabModelInstance* GetScene() const { return scene.Get(); } // of a modelling program; else none

private:
    const float scale;
    SmartPtr<MeshModelInstance> mesh; // one of the three, or none when the file can't be read
    SmartPtr<SkinnedModelInstance> skinned;
    SmartPtr<LabModelInstance> scene;
    size_t restClip = 0;
    bool isMoving = true;
};
}
