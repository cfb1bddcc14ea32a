// A tinted picture that covers the whole screen, for flashes.
#include <metal_stdlib>
using namespace metal;

struct VertexIn
{
    float3 position [[attribute(0)]]; // -1 to 1, y up
    float2 uv [[attribute(1)]];
};

struct VertexOut
{
    float4 position [[position]];
    float2 uv;
};

struct Uniforms
{
    float4 displaycolour;
};

vertex VertexOut simple_vertex_v(VertexIn in [[stage_in]], constant Uniforms& uniforms [[buffer(1)]])
{
    VertexOut out;
    out.position = float4(in.position, 1.0);
    out.uv = in.uv;
    return out;
}

fragment float4 simple_vertex_f(VertexOut in [[stage_in]], constant Uniforms& uniforms [[buffer(1)]],
                                texture2d<float> DiffuseMap [[texture(0)]], sampler diffuseSampler [[sampler(0)]])
{
    float4 colour = uniforms.displaycolour;
    return DiffuseMap.sample(diffuseSampler, in.uv) * float4(colour.rgb * colour.a, colour.a);
}
