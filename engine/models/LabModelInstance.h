#pragma once

#include "engine/core/Delegate.h"
#include "engine/models/LabModel.h"
#include "engine/models/ModelRenderer.h"

namespace Tavrel
{
// A visible copy of a laboratory's model. It plays clips and runs scripts.
class LabModelInstance final : public RefCountedBase
{
public:
    explicit LabModelInstance(const SmartPtr<LabModel>& model);

    Matrix44 world;
    float opacity = 1;
    Delegate<void(const AsciiString& command)> onCommand;
    Delegate<AsciiString(const AsciiString& variable)> getVariable; // for conditions; if it isn't set, all are true

    void SetShine(float power); // for all lit materials

    void Start();                            // runs "on_init" and starts all clips that don't wait for an event
    void SendEvent(const AsciiString& name); // the next update starts and stops the clips that wait for it
    void Press(int node);
    void Update(float seconds);

    const LabModel& GetModel() const { return *model; }
    const Matrix44& GetNodeMatrix(int node) const { return nodeMatrices[size_t(node)]; } // relative to the model
    bool GetCamera(ModelCamera& camera) const; // the model's first camera; it doesn't set the aspect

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
    std::vector<AsciiString> events; // events for the next update
    std::vector<AsciiString> handled;
    std::vector<Playing> playing;
    std::vector<BoneKey> keys;
    std::vector<Matrix44> nodeMatrices;
    std::vector<std::vector<Matrix44>> skins;
    std::vector<std::vector<uint32_t>> skinBones; // simply 0, 1, 2...
    mutable std::vector<MeshMaterial> materials;  // by primitive
};
}
