// Like gles1_vertex_unlit, but adds a colour from the vertices, so that the picture glows.
#include <metal_stdlib>
using namespace metal;

struct VertexIn
{
    float3 position [[attribute(0)]];
    float2 uv [[attribute(1)]];
    float4 colour [[attribute(2)]]; // 0 to 255
    float3 added [[attribute(3)]];  // 0 to 1
};

struct VertexOut
{
    float4 position [[position]];
    float2 uv;
    float4 colour;
    float3 added;
};

struct Uniforms
{
    float4x4 worldmatrix;
    float4x4 viewmatrix;
    float4x4 projectionmatrix;
    float4x4 texturematrix;
    float4 displaycolour;
};

vertex VertexOut addColour_v(VertexIn in [[stage_in]], constant Uniforms& uniforms [[buffer(1)]])
{
    VertexOut out;
    float4 worldPosition = uniforms.worldmatrix * float4(in.position, 1.0);
    out.position = uniforms.projectionmatrix * (uniforms.viewmatrix * worldPosition);
    out.uv = (uniforms.texturematrix * float4(in.uv, 0.0, 1.0)).xy;
    out.colour = in.colour / 255.0 * uniforms.displaycolour;
    out.colour.rgb *= out.colour.a;
    out.added = in.added;
    return out;
}

fragment float4 addColour_f(VertexOut in [[stage_in]], texture2d<float> DiffuseMap [[texture(0)]],
                            sampler diffuseSampler [[sampler(0)]])
{
    float4 colour = DiffuseMap.sample(diffuseSampler, in.uv) * in.colour;
    return float4(colour.rgb + in.added * colour.a, colour.a);
}
