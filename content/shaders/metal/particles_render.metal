// Particles, in world units with y down. Textures have premultiplied alpha.
#include <metal_stdlib>
using namespace metal;

struct VertexIn
{
    float2 position [[attribute(0)]];
    float2 uv [[attribute(1)]];
    float4 colour [[attribute(2)]];
};

struct VertexOut
{
    float4 position [[position]];
    float2 uv;
    float4 colour;
};

struct Uniforms
{
    float4 screenOffset; // xy: added to positions; z: aspect (height / width); w: screens per world unit
    float zValue;
    float4 tint; // multiplies the particles' colours
    float3 tintBlack; // colour for the black parts of the picture
};

vertex VertexOut particles_render_v(VertexIn in [[stage_in]], constant Uniforms& uniforms [[buffer(1)]])
{
    VertexOut out;
    float2 place = (in.position + uniforms.screenOffset.xy) * uniforms.screenOffset.w;
    out.position = float4(place.x * uniforms.screenOffset.z, -place.y, uniforms.zValue, 1.0);
    out.uv = in.uv;
    out.colour = in.colour * uniforms.tint;
    return out;
}

fragment float4 particles_render_f(VertexOut in [[stage_in]], constant Uniforms& uniforms [[buffer(1)]],
                                   texture2d<float> DiffuseMap [[texture(0)]], sampler diffuseSampler [[sampler(0)]])
{
    float4 texel = DiffuseMap.sample(diffuseSampler, in.uv);
    float3 colour = texel.rgb * in.colour.rgb + (texel.a - texel.rgb) * uniforms.tintBlack;
    return float4(colour, texel.a) * in.colour.a;
}
