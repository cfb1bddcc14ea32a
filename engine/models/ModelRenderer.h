#pragma once

#include "engine/core/Matrix44.h"
#include "engine/models/ModelGeometry.h"
#include "engine/models/ModelVariant.h"

#include <array>
#include <map>

namespace Tavrel
{
// From where models are seen. It looks along its own -z, with y up.
struct ModelCamera
{
    Matrix44 place;           // turned and moved, never scaled
    float fieldOfView = 0.7f; // from bottom to top, in radians
    float aspect = 1;         // width / height
    float nearest = 0.1f;
    float farthest = 100;
    Vector2 shift = {}; // of the picture, in halves of its size: so that the camera can look past its middle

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

    Vector3 direction = {-0.5f, -1, -0.5f}; // in which the light shines
    SmartPtr<Texture2D> shades;             // from the side without light to the one that faces it; none: all is lit
    float shadeLevel = 0.4f;                // how much of them is seen
    SmartPtr<Texture2D> shine;              // likewise for what reflects the light
    bool isShineOn = true;
    Vector3 shineColour = Vector3::One;
    Vector3 shinePlace = {0, 3, -7}; // of the light that is reflected
    std::array<Omni, ModelLook::MostOmniLights> omnis;
    int omniCount = 0;

    static ModelLights MakeOutdoor(); // with the pictures of the sky, if the content has them
};

// Draws models into the current pass: what covers everything first, then the rest from back to front. Main thread.
class ModelRenderer
{
public:
    // One draw. What it points to must stay until End.
    struct Part
    {
        const ModelGeometry* geometry = nullptr;
        const MeshMaterial* material = nullptr;
        Texture2D* lightmap = nullptr;
        Matrix44 world;
        Vector3 centre; // in the world
        uint32_t firstIndex = 0;
        uint32_t indexCount = 0;

        std::span<const Matrix44> skin = {};      // of all bones; none for a model without
        std::span<const uint32_t> skinBones = {}; // those that the draw's vertices count by
        int boneWeights = 0;
    };

    void Begin(const ModelCamera& camera, const ModelLights& lights, float seconds); // the time moves textures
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
    std::weak_ptr<Gpu::Device> device; // that the variants were made for
    std::vector<Item> items;
    ModelCamera camera;
    ModelLights lights;
    Matrix44 viewProjection;
    float time = 0;
};
}
