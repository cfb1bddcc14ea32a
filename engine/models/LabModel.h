#pragma once

#include "engine/models/MeshBounds.h"
#include "engine/models/ModelGeometry.h"
#include "engine/models/SkeletalAnimation.h"

#include <map>
#include <memory>

namespace Tavrel
{
// Where a node stands, seen from its parent
struct LabNodeTransform
{
    AsciiString name;
    BoneKey key;
    int parent = -1; // none
};

// Commands that a node or a clip gives, if the variable has the value.
struct LabAction
{
    std::vector<AsciiString> commands;
    AsciiString conditionVariable; // empty: always
    AsciiString conditionValue;
};

// What a file's author wrote beside a node.
struct LabNodeScript
{
    std::vector<LabAction> onInit;
    std::vector<LabAction> onExit;
    std::vector<LabAction> onPress;
    AsciiString loadModel; // another one that stands at the node
    float loadModelScale = 1;
    float radius = 0.5f;            // around the node, where it can be touched
    std::vector<AsciiString> nodes; // where a way leads from here
    AsciiString nodeType;           // "spawn", "normal", "stop" or "rest" on such ways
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
    static Vector4 MixRotations(Vector4 a, Vector4 b, float share); // on the shorter way
};

struct LabAnimation
{
    AsciiString name;
    float duration = 0;
    std::vector<LabAnimChannel> channels;

    std::vector<LabAction> onStart;
    std::vector<LabAction> onFinished;
    std::map<int, LabAction> onFrame;
    std::vector<AsciiString> playOn;    // events that start it
    std::vector<AsciiString> playAddOn; // and those that let the others go on
    std::vector<AsciiString> stopOn;
    bool isLooping = true;
    bool stopAtEnd = false; // keeps the last pose
    int loopTime = -1;      // how often it is played; -1: without end
    float fadeIn = 0;       // in seconds
};

// What is drawn with one material
struct LabPrimitive
{
    size_t mesh = 0;
    MeshMaterial material;
    SmartPtr<Texture2D> lightmap;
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
    std::vector<Use> uses; // where it stands; copies in a modelling program share their mesh
};

// The bones that a mesh follows: nodes, each with what leads from the mesh to the bone.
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

// A model of the laboratory as a modelling program has exported it: the text form of glTF 2.0.
class LabModel final : public RefCountedBase
{
public:
    static SmartPtr<LabModel> Import(const AsciiString& fileName); // without its ".gltf"; none for a bad file

    int FindNode(std::string_view name) const; // -1 when there is none

    AsciiString name;
    std::vector<LabNodeTransform> nodeTransforms;
    std::vector<LabNodeScript> nodeScripts; // of each node
    std::vector<int> nodeOrder;             // parents before children
    std::vector<int> scriptedNodes;
    std::vector<LabAnimation> animations;
    std::vector<LabMesh> meshes;
    std::vector<LabPrimitive> primitives; // mesh by mesh
    std::vector<LabSkin> skins;
    std::vector<LabCamera> cameras;
    SmartPtr<Texture2D> gradient; // the shades of everything in it

    const std::vector<ModelGeometry>& GetGeometries(); // of all primitives; main thread

private:
    ModelGeometries geometries;
};
}
