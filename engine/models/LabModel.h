#pragma once

#include "engine/assets/ModelReaders.h"
#include "engine/models/MeshBounds.h"
#include "engine/models/ModelGeometry.h"
#include "engine/models/SkeletalAnimation.h"

#include <map>
#include <memory>

namespace Tavrel
{
// A node's transform relative to its parent
struct LabNodeTransform
{
    AsciiString name;
    BoneKey key;
    int parent = -1; // none
};

// Commands of a node or a clip, given if the variable has the value
struct LabAction
{
    std::vector<AsciiString> commands;
    AsciiString conditionVariable; // empty: always
    AsciiString conditionValue;
};

// Instructions that the file's author added to a node
struct LabNodeScript
{
    std::vector<LabAction> onInit;
    std::vector<LabAction> onPress;
    AsciiString loadModel; // another model to place at the node
    float loadModelScale = 1;
    float radius = 0.5f;            // size of the area around the node that can be touched
    std::vector<AsciiString> nodes; // neighbours of a waypoint
    AsciiString nodeType;           // type of a waypoint: "spawn", "normal", "stop" or "rest"
};

struct LabAnimChannel
{
    enum class Kind
    {
        Translation,
        Rotation,
        Scale
    };
    struct Key
    {
        float time = 0;
        Vector4 value;
    };

    Kind kind = Kind::Translation;
    int node = 0;
    bool isStepped = false; // values jump
    std::vector<Key> keys;

    Vector4 GetValue(float time) const;
    static Vector4 MixRotations(Vector4 a, Vector4 b, float share); // turns the shorter way
};

struct LabAnimation
{
    AsciiString name;
    float duration = 0;
    std::vector<LabAnimChannel> channels;

    std::vector<LabAction> onStart;
    std::vector<LabAction> onFinished;
    std::map<int, LabAction> onFrame;
    std::vector<AsciiString> playOn;    // events that start it and stop the others
    std::vector<AsciiString> playAddOn; // events that start it without stopping the others
    std::vector<AsciiString> stopOn;
    bool isLooping = true;
    bool stopAtEnd = false; // keeps the last pose
    int loopTime = -1;      // number of repetitions; -1: endless
    float fadeIn = 0;       // in seconds
};

// The part of a mesh with one material
struct LabPrimitive
{
    size_t mesh = 0;
    MeshMaterial material;
    MeshMaterial::TextureUse lightmap;
    std::vector<ModelVertex> vertices;
    std::vector<uint16_t> indices;
    MeshBounds bounds;
};

struct LabMesh
{
    struct Use
    {
        int node = -1;
        int skin = -1;
    };

    AsciiString name;
    std::vector<Use> uses; // linked copies in a modelling program share a mesh
};

// The nodes that are a mesh's bones, and the transforms from the mesh to each of them
struct LabSkin
{
    std::vector<int> joints;
    std::vector<Matrix44> inverseBindMatrices;
};

struct LabCamera
{
    int node = -1;
    float fieldOfView = 0.7f;
    float nearest = 0.1f;
    float farthest = 100;
};

// A model of the laboratory, exported by a modelling program as glTF 2.0 in text form.
class LabModel final : public Bundle::ModelContent
{
public:
    // Without its textures; the name is without ".gltf". Returns null for a bad file.
    static SmartPtr<LabModel> Import(const AsciiString& fileName);

    int FindNode(std::string_view name) const; // -1 if there is none

    AsciiString name;
    std::vector<LabNodeTransform> nodeTransforms;
    std::vector<LabNodeScript> nodeScripts; // for each node
    std::vector<int> nodeOrder;             // parents before children
    std::vector<int> scriptedNodes;
    std::vector<LabAnimation> animations;
    std::vector<LabMesh> meshes;
    std::vector<LabPrimitive> primitives; // mesh by mesh
    std::vector<LabSkin> skins;
    std::vector<LabCamera> cameras;
    MeshMaterial::TextureUse gradient; // shades for the whole model, from dark to lit

    const std::vector<ModelGeometry>& GetGeometries(); // of all primitives; main thread

    std::vector<AsciiString> GetTextureNames() const override;
    void SetTexture(const AsciiString& textureName, const SmartPtr<Texture2D>& texture) override;

private:
    ModelGeometries geometries;
};
}
