// 3D models. The defines switch on the features that the material, the skeleton and the lights need.
#include <metal_stdlib>
using namespace metal;

#if defined(BONEWEIGHTS_USED_4)
#define BONEWEIGHTS_USED 4
#elif defined(BONEWEIGHTS_USED_3)
#define BONEWEIGHTS_USED 3
#elif defined(BONEWEIGHTS_USED_2)
#define BONEWEIGHTS_USED 2
#else
#define BONEWEIGHTS_USED 1
#endif

struct VertexIn
{
    float3 position [[attribute(0)]];
    float3 normal [[attribute(1)]];
    float2 uv [[attribute(2)]];
    float2 lightmapUv [[attribute(3)]];
    float4 colour [[attribute(4)]];
    float4 bones [[attribute(5)]]; // indices, divided by 255
    float4 weights [[attribute(6)]];
};

struct VertexOut
{
    float4 position [[position]];
    float3 place;
    float3 normal;
    float2 uv;
    float2 lightmapUv;
    float4 colour;
};

struct Uniforms
{
    float4x4 worldmatrix;
    float4x4 viewprojection;
    float4 eye;
    float4 diffuse;        // a: opacity
    float4 ambient;        // a: strength of the shade texture
    float4 lightdirection; // towards the light
    float4 specular;       // a: exponent
    float4 specularplace;  // position of the light
    float4 rim;            // a: exponent
    float4 scroll;         // offset of the texture
#ifdef USE_PP_LIGHTING
    float4 omniplaces[OMNILIGHT_COUNT]; // w: radius
    float4 omnicolours[OMNILIGHT_COUNT];
#endif
#ifdef USE_SKINNING
    float4 bonesx[MAX_BONES_TOTAL]; // first row of each matrix
    float4 bonesy[MAX_BONES_TOTAL];
    float4 bonesz[MAX_BONES_TOTAL];
#endif
};

#ifdef USE_SKINNING
static float3 Turn(float4 point, float4 x, float4 y, float4 z) { return float3(dot(point, x), dot(point, y), dot(point, z)); }
#endif

vertex VertexOut model_render_v(VertexIn in [[stage_in]], constant Uniforms& uniforms [[buffer(1)]])
{
    VertexOut out;
    float3 position = in.position;
    float3 normal = in.normal;
#ifdef USE_SKINNING
    float4 x = float4(0.0);
    float4 y = float4(0.0);
    float4 z = float4(0.0);
    for (int i = 0; i < BONEWEIGHTS_USED; i++)
    {
        int bone = int(in.bones[i] * 255.0 + 0.5);
        x += uniforms.bonesx[bone] * in.weights[i];
        y += uniforms.bonesy[bone] * in.weights[i];
        z += uniforms.bonesz[bone] * in.weights[i];
    }
    position = Turn(float4(in.position, 1.0), x, y, z);
    normal = Turn(float4(in.normal, 0.0), x, y, z);
#endif
    float4 place = uniforms.worldmatrix * float4(position, 1.0);
    out.position = uniforms.viewprojection * place;
    out.place = place.xyz;
    out.normal = (uniforms.worldmatrix * float4(normal, 0.0)).xyz;
    out.uv = in.uv;
#ifdef USE_UV_ANIMATION
    out.uv += uniforms.scroll.xy;
#endif
    out.lightmapUv = in.lightmapUv;
    out.colour = in.colour;
    return out;
}

fragment float4 model_render_f(VertexOut in [[stage_in]], constant Uniforms& uniforms [[buffer(1)]],
                               texture2d<float> DiffuseMap [[texture(0)]], texture2d<float> SecondMap [[texture(1)]],
                               texture2d<float> ShadeMap [[texture(2)]], texture2d<float> GlossMap [[texture(3)]],
                               texture2d<float> ShineMap [[texture(4)]], texture2d<float> LightMap [[texture(5)]],
                               sampler diffuseSampler [[sampler(0)]])
{
#ifdef USE_WIREFRAME
    return float4(uniforms.diffuse.rgb, 1.0);
#else
    float4 colour = uniforms.diffuse * in.colour;
#ifdef USE_TERRAIN_BLENDING
    colour.a = uniforms.diffuse.a; // the vertices' alpha blends between both textures
#endif
    colour.rgb *= colour.a;
#ifdef USE_TERRAIN_BLENDING
    float4 second = SecondMap.sample(diffuseSampler, in.uv);
#ifdef USE_DIFFUSE_TEXTURE
    colour *= mix(second, DiffuseMap.sample(diffuseSampler, in.uv), in.colour.a);
#else
    colour *= mix(second, float4(1.0), in.colour.a);
#endif
#else
#ifdef USE_DIFFUSE_TEXTURE
    colour *= DiffuseMap.sample(diffuseSampler, in.uv);
#endif
#endif
#ifdef USE_ALPHA_TEST
    if (colour.a < 0.5)
        discard_fragment();
#endif
#ifdef USE_DEPTH_RENDERING
    return colour;
#else
    float3 normal = normalize(in.normal);
    float3 toEye = normalize(uniforms.eye.xyz - in.place);
    float3 light = float3(1.0);
#ifdef USE_LIGHT_MAP
    light *= LightMap.sample(diffuseSampler, in.lightmapUv).rgb * 2.0;
#endif
#ifdef USE_IMAGE_BASED_LIGHTING
    // The shade texture runs from the unlit side to the side that faces the light.
    float facing = clamp(dot(normal, uniforms.lightdirection.xyz) * 0.5 + 0.5, 0.01, 0.99);
    float3 shade = ShadeMap.sample(diffuseSampler, float2(facing, 0.5)).rgb;
    light *= uniforms.ambient.rgb * mix(float3(1.0), shade, uniforms.ambient.a);
#endif
#ifdef USE_PP_LIGHTING
    for (int i = 0; i < OMNILIGHT_COUNT; i++)
    {
        float3 toLight = uniforms.omniplaces[i].xyz - in.place;
        float nearness = clamp(1.0 - length(toLight) / uniforms.omniplaces[i].w, 0.0, 1.0);
        light += uniforms.omnicolours[i].rgb * nearness * max(dot(normal, normalize(toLight)), 0.0);
    }
#endif
    colour.rgb *= light;
#ifdef USE_SPECULAR
#ifdef USE_SPECULAR_SKIPPING
    normal = normalize(cross(dfdy(in.place), dfdx(in.place)));
    normal *= sign(dot(normal, in.normal));
#endif
    float3 between = normalize(normalize(uniforms.specularplace.xyz - in.place) + toEye);
    float shine = pow(max(dot(normal, between), 0.0), uniforms.specular.a);
#ifndef USE_SPECULAR_MATH
    shine = ShineMap.sample(diffuseSampler, float2(clamp(shine, 0.01, 0.99), 0.5)).r * shine;
#endif
#ifdef USE_GLOSS_MAP
    shine *= GlossMap.sample(diffuseSampler, in.uv).r;
#endif
    colour.rgb += uniforms.specular.rgb * shine * colour.a;
#endif
#ifdef USE_RIM_SHADING
    colour.rgb += uniforms.rim.rgb * pow(1.0 - max(dot(normal, toEye), 0.0), uniforms.rim.a) * colour.a;
#endif
    return colour;
#endif
#endif
}
