#pragma once

#include "engine/core/Matrix44.h"
#include "engine/models/ModelGeometry.h"
#include "engine/models/ModelVariant.h"

#include <array>
#include <map>

namespace Tavrel
{
// It looks along its own -z axis; y points up.
struct ModelCamera
{
    Matrix44 place;           // must not scale
    float fieldOfView = 0.7f; // vertical, in radians
    float aspect = 1;         // width / height
    float nearest = 0.1f;
    float farthest = 100;
    Vector2 shift = {}; // moves the picture, in halves of its size, for views through a window beside the camera's axis

    static Matrix44 LookAt(Vector3 eye, Vector3 target);

    Vector3 GetEye() const { return {place.m[12], place.m[13], place.m[14]}; }
    Vector3 GetDirection() const { return {-place.m[8], -place.m[9], -place.m[10]}; }
    Matrix44 GetView() const;
    Matrix44 GetProjection() const;
};

struct ModelLights
{
    struct Omni
    {
        Vector3 place;
        float reach = 1;
        Vector3 colour;
    };

    Vector3 direction = {-0.5f, -1, -0.5f}; // direction of the light
    SmartPtr<Texture2D> shades;             // from the dark side to the lit one; null: everything is lit
    float shadeLevel = 0.4f;                // their strength
    SmartPtr<Texture2D> shine;              // like `shades`, but for reflections
    bool isShineOn = true;
    Vector3 shineColour = Vector3::One;
    Vector3 shinePlace = {0, 3, -7}; // position of the reflected light
    std::array<Omni, ModelLook::MaxOmniLights> omnis;
    int omniCount = 0;

    static ModelLights MakeOutdoor(); // with the shades of a bright sky
};

// Draws models into the current pass: first everything opaque, then the rest from back to front. Main thread.
class ModelRenderer
{
public:
    // One draw. Everything it points to must exist until End.
    struct Part
    {
        const ModelGeometry* geometry = nullptr;
        const MeshMaterial* material = nullptr;
        Texture2D* lightmap = nullptr;
        Matrix44 world;
        Vector3 centre; // in world coordinates
        uint32_t firstIndex = 0;
        uint32_t indexCount = 0;

        std::span<const Matrix44> skin = {};      // matrices of all bones; empty without bones
        std::span<const uint32_t> skinBones = {}; // the bones that the draw's vertices refer to
        int boneWeights = 0;
    };

    void Begin(const ModelCamera& camera, const ModelLights& lights, float seconds); // the time is for moving textures
    void Add(const Part& part);
    void End(ModelPass pass = ModelPass::Colour);

    const ModelCamera& GetCamera() const { return camera; }

private:
    enum Value
    {
        World,
        ViewProjection,
        Eye,
        Diffuse,
        Ambient,
        LightDirection,
        Specular,
        SpecularPlace,
        Rim,
        Scroll,
        OmniPlaces,
        OmniColours,
        BonesX,
        BonesY,
        BonesZ,
        ValueCount
    };
    struct Variant
    {
        MetalShaderProgram* program = nullptr;
        std::array<const Uniform*, ValueCount> values{};
    };
    struct Item
    {
        Part part;
        float depth;
        bool isTranslucent;
    };

    const Variant& FindVariant(ModelVariantKey key);
    void Draw(const Part& part, ModelPass pass, bool isTranslucent);
    void SetValues(const Variant& variant, const Part& part);
    void SetBones(const Variant& variant, const Part& part);
    void BindTextures(Gpu::RenderEncoder& encoder, const Part& part) const;

    std::map<ModelVariantKey, Variant> variants;
    std::weak_ptr<Gpu::Device> device; // device for which the variants were created
    std::vector<Item> items;
    ModelCamera camera;
    ModelLights lights;
    Matrix44 viewProjection;
    float time = 0;
};
}
