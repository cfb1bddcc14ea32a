// For skeletons. Vertices are in screen coordinates, textures have premultiplied alpha. The light colour multiplies the
// bright parts of the picture, the dark colour tints the black ones.
#include <metal_stdlib>
using namespace metal;

struct VertexIn
{
    float3 position [[attribute(0)]];
    float2 uv [[attribute(1)]];
    float4 light [[attribute(2)]];
    float4 dark [[attribute(3)]];
};

struct VertexOut
{
    float4 position [[position]];
    float2 uv;
    float4 light;
    float4 dark;
};

vertex VertexOut fast_vertex_unlit_v(VertexIn in [[stage_in]])
{
    VertexOut out;
    out.position = float4(in.position, 1.0);
    out.uv = in.uv;
    out.light = in.light;
    out.dark = in.dark;
    return out;
}

fragment float4 fast_vertex_unlit_f(VertexOut in [[stage_in]], texture2d<float> DiffuseMap [[texture(0)]],
                                    sampler diffuseSampler [[sampler(0)]])
{
    float4 texel = DiffuseMap.sample(diffuseSampler, in.uv);
    float3 colour = texel.rgb * in.light.rgb + (texel.a - texel.rgb) * in.dark.rgb;
    return float4(colour, texel.a) * in.light.a;
}
