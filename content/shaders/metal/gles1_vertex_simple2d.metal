// Pictures with vertices in clip space.
#include <metal_stdlib>
using namespace metal;

struct VertexIn
{
    float3 position [[attribute(0)]]; // -1 to 1, y up
    float2 uv [[attribute(1)]];
    float4 colour [[attribute(2)]]; // 0 to 255
};

struct VertexOut
{
    float4 position [[position]];
    float2 uv;
    float4 colour;
};

struct Uniforms
{
    float4 displaycolour;
};

vertex VertexOut gles1_vertex_simple2d_v(VertexIn in [[stage_in]], constant Uniforms& uniforms [[buffer(1)]])
{
    VertexOut out;
    out.position = float4(in.position, 1.0);
    out.uv = in.uv;
    out.colour = in.colour / 255.0 * uniforms.displaycolour;
    out.colour.rgb *= out.colour.a;
    return out;
}

fragment float4 gles1_vertex_simple2d_f(VertexOut in [[stage_in]], texture2d<float> DiffuseMap [[texture(0)]],
                                        sampler diffuseSampler [[sampler(0)]])
{
    return DiffuseMap.sample(diffuseSampler, in.uv) * in.colour;
}
