// Shapes and lines without a texture.
#include <metal_stdlib>
using namespace metal;

struct VertexIn
{
    float3 position [[attribute(0)]];
    float4 colour [[attribute(2)]]; // 0 to 255
};

struct VertexOut
{
    float4 position [[position]];
    float4 colour;
};

struct Uniforms
{
    float4x4 worldmatrix;
    float4x4 viewmatrix;
    float4x4 projectionmatrix;
    float4 displaycolour;
};

vertex VertexOut gles1_vertex_unlit_notexture_v(VertexIn in [[stage_in]], constant Uniforms& uniforms [[buffer(1)]])
{
    VertexOut out;
    float4 worldPosition = uniforms.worldmatrix * float4(in.position, 1.0);
    out.position = uniforms.projectionmatrix * (uniforms.viewmatrix * worldPosition);
    out.colour = in.colour / 255.0 * uniforms.displaycolour;
    out.colour.rgb *= out.colour.a;
    return out;
}

fragment float4 gles1_vertex_unlit_notexture_f(VertexOut in [[stage_in]])
{
    return in.colour;
}
