// One picture of the scenery. The vertices outline its visible part, from (0, 0) at the lower left to (1, 1).
#include <metal_stdlib>
using namespace metal;

struct VertexIn
{
    float2 position [[attribute(0)]];
};

struct VertexOut
{
    float4 position [[position]];
    float2 uv;
    float x;
};

struct Uniforms
{
    // 0: the size on the screen, as a matrix (width, 0, 0, height)
    // 1: x: vertical repeats of the picture
    // 2: xy: centre on the screen
    // 3: colour that multiplies the picture
    // 4: x: depth; y: aspect of the screen (height / width); z, w: left and right edge of the visible part
    // 5: colour that is added
    float4 values[6];
};

vertex VertexOut background_render_v(VertexIn in [[stage_in]], constant Uniforms& uniforms [[buffer(1)]])
{
    VertexOut out;
    float4 size = uniforms.values[0];
    float2 place = in.position - 0.5;
    float2 centre = uniforms.values[2].xy;
    out.position = float4(dot(size.xy, place) + centre.x, dot(size.zw, place) + centre.y, uniforms.values[4].x, 1.0);
    out.uv = float2(in.position.x, (1.0 - in.position.y) * uniforms.values[1].x);
    out.x = out.position.x;
    return out;
}

fragment float4 background_render_f(VertexOut in [[stage_in]], constant Uniforms& uniforms [[buffer(1)]],
                                    texture2d<float> DiffuseMap [[texture(0)]], sampler diffuseSampler [[sampler(0)]])
{
    float4 colour = DiffuseMap.sample(diffuseSampler, in.uv) * uniforms.values[3];
    colour.rgb += uniforms.values[5].rgb * colour.a;
    return colour * step(uniforms.values[4].z, in.x) * step(in.x, uniforms.values[4].w);
}
