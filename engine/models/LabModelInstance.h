#pragma once

#include "engine/core/Delegate.h"
#include "engine/models/LabModel.h"
#include "engine/models/ModelRenderer.h"

namespace Tavrel
{
// One copy of a laboratory's model: it plays its clips and gives the commands of its scripts.
class LabModelInstance final : public RefCountedBase
{
public:
    explicit LabModelInstance(const SmartPtr<LabModel>& model);

    Matrix44 world;
    float opacity = 1;
    Delegate<void(const AsciiString& command)> onCommand;
    Delegate<AsciiString(const AsciiString& variable)> getVariable; // for conditions; without it all of them hold

    void SetShine(float power); // of all materials that take light

    void Start(); // gives the commands for it; clips that wait for no event begin
    void Exit();
    void SendEvent(const AsciiString& name); // starts and stops the clips that wait for it, with the next update
    void Press(int node);
    void Update(float seconds);

    const LabModel& GetModel() const { return *model; }
    const Matrix44& GetNodeMatrix(int node) const { return nodeMatrices[size_t(node)]; } // in the model
    bool GetCamera(ModelCamera& camera) const; // the model's first one, as far as it knows; false without one

    void Draw(ModelRenderer& renderer) const;

private:
    struct Playing
    {
        size_t clip;
        float time = 0;
        int loops = 0;
        bool isOver = false;
    };

    void HandleEvent(const AsciiString& name);
    void Play(size_t clip, bool isAdded);
    void Advance(Playing& playing, float seconds);
    void Run(const LabAction& action) const;
    void Run(const std::vector<LabAction>& actions) const;
    void Pose();

    const SmartPtr<LabModel> model;
    std::vector<AsciiString> events; // to come
    std::vector<AsciiString> handled;
    std::vector<Playing> playing;
    std::vector<BoneKey> keys;
    std::vector<Matrix44> nodeMatrices;
    std::vector<std::vector<Matrix44>> skins;
    std::vector<std::vector<uint32_t>> skinBones; // all of them, in their order
    mutable std::vector<MeshMaterial> materials;  // by primitive
};
}
