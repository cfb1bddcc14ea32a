/*
 * Feeds shader sources to the translator, partly through a device that builds libraries and
 * pipelines from them and partly by calling TranslateShader directly. One long source exercises
 * the accepted language; the tests check the functions, attributes and buffer offsets reported for
 * it, then cut it short at many places. Small faulty sources check that a mistake is reported with
 * its file, line and reason.
 */
#include "platform/gpu/shader/ShaderTranslator.h"

#include "tests/platform/gpu/GpuFixture.h"

using namespace Gpu;

class ShaderTranslatorTest : public GpuFixture
{
protected:
    std::string messages;
};

// LIT is not defined here, so the text takes the #elif branch unless a test puts the definition in
// front. The float9 member must vanish with its #ifdef, as that type would not translate. Offsets,
// attribute order and texture indices in this text are repeated as numbers in the tests below.
static constexpr std::string_view WholeSubset = R"(#include <metal_stdlib>
using namespace metal;
#define BONE_COUNT 3
#if defined(LIT) && BONE_COUNT >= 3 // a comment
#define LIGHTS BONE_COUNT
#elif 1
#define LIGHTS 1
#endif

struct VertexIn
{
    float3 position [[attribute(0)]];
    float2 uv [[attribute(1)]];
#ifdef UNKNOWN
    float9 nothing [[attribute(2)]];
#endif
    float4 colour [[attribute(2)]];
};

struct VertexOut { float4 position [[position]]; half4 colour; float2 uv; };

struct Uniforms
{
    float scale;
    float3 offset;
    float depth;
    float weights[5];
    float2 shifts[3];
    float4x4 bones[BONE_COUNT];
    float3x3 turn;
    float4 tint;
};

constant float levels[2] = {0.25f, 0.5h};
constant float3 grey = float3(0.5);

static inline float Sum(constant float3& a, thread float& count) { count += 1.0; return a.x + a.y + a.z; }

vertex VertexOut subset_v(VertexIn in [[stage_in]], constant Uniforms& u [[buffer(1)]])
{
    VertexOut out;
    float total = 0.0;
    for (int i = 0; i < 5; ++i)
        total += u.weights[i] + u.shifts[i % 3].y;
    float3 placed = u.turn * (in.position * u.scale + u.offset);
    out.position = u.bones[int(in.uv.x)] * float4(placed, 1.0f);
    float count = 0.0;
    out.colour = half4(u.tint * Sum(grey, count) * total * rsqrt(u.depth));
    out.uv = in.uv;
    return out;
}

fragment float4 subset_f(VertexOut in [[stage_in]], texture2d<float> DiffuseMap [[texture(0)]],
                         texture2d<float> Mask [[texture(2)]], sampler s [[sampler(0)]])
{
    float4 texel = DiffuseMap.sample(s, in.uv);
    if (texel.a < levels[0])
        discard_fragment();
    return saturate(texel) * Mask.sample(s, in.uv).a + fmod(dfdx(in.uv.x), 1.0);
}
)";

TEST_F(ShaderTranslatorTest, TranslatesTheWholeSubset)
{
    std::shared_ptr<Library> library =
        device->NewLibrary("#define LIT\n" + std::string(WholeSubset), "subset", messages);
    ASSERT_TRUE(library) << messages;
    EXPECT_EQ(messages, "");
    // A name must match in full; the beginning of subset_v and subset_f is not enough.
    EXPECT_FALSE(library->FindFunction("subset"));

    std::shared_ptr<const Function> function = library->FindFunction("subset_v");
    ASSERT_TRUE(function);
    ASSERT_EQ(function->attributes.size(), 3u);
    EXPECT_EQ(function->attributes[1].name, "uv");
    EXPECT_TRUE(function->attributes[1].isActive);
    // The vertex function never reads in.colour, so its attribute is listed but inactive.
    EXPECT_FALSE(function->attributes[2].isActive);

    PipelineDescriptor descriptor{function, library->FindFunction("subset_f"), {{{VertexFormat::Float3, 0}}, 12}, {}};
    std::string error;
    // The layout supplies only the position, and the error must name uv. With uv added at offset
    // 12 the pipeline succeeds although colour still has no entry, because inactive attributes
    // need none.
    EXPECT_FALSE(device->NewPipeline(descriptor, error));
    EXPECT_NE(error.find("uv"), std::string::npos) << error;
    descriptor.layout = {{{VertexFormat::Float3, 0}, {VertexFormat::Float2, 12}}, 20};
    std::shared_ptr<Pipeline> pipeline = device->NewPipeline(descriptor, error);
    ASSERT_TRUE(pipeline) << error;
    // Mask is the second texture but declares texture(2), so the index must come from the
    // declaration and not from the position in the list.
    EXPECT_EQ(pipeline->FragmentArguments()[1].index, 2);
}

TEST_F(ShaderTranslatorTest, LaysBuffersOutAsTheShadingLanguageDoes)
{
    ShaderError error;
    std::vector<std::shared_ptr<Function>> functions = TranslateShader(WholeSubset, error);
    ASSERT_EQ(functions.size(), 2u) << error.line << error.text;
    // The stage_in parameter is not counted among the arguments, which makes the uniforms the
    // first one.
    const Argument& uniforms = functions[0]->arguments[0];

    std::vector<size_t> offsets;
    for (const StructMember& member : uniforms.members)
        offsets.push_back(member.offset);
    // A float3 is aligned to 16 bytes and takes 16, so offset moves from 4 to 16 and depth follows
    // at 32. Five floats from 36 end at 56, three float2 values end at 80, three matrices of 64
    // bytes end at 272, and the float3x3 takes three columns of 16 bytes up to 320. The final
    // float4 brings the size to 336.
    EXPECT_EQ(offsets, (std::vector<size_t>{0, 16, 32, 36, 56, 80, 272, 320}));
    EXPECT_EQ(uniforms.dataSize, 336u);
}

TEST_F(ShaderTranslatorTest, ReportsFileAndLineOfMistakes)
{
    struct Case
    {
        std::string_view source;
        std::string_view place;
        std::string_view reason;
    };
    const Case cases[] = {
        {"\n#if 1\n", "a.metal:2: ", "#endif"},
        {"#include \"other.h\"\n", "a.metal:1: ", "included"},
        {"#define F(x) x\n", "a.metal:1: ", "parameters"},
        {"struct A { float4 p [[position]]; };\nvertex A a_v() {\n  A a;\n  a.p = float4(1);\n  return b;\n}\n",
         "a.metal:5: ", "b"},
        {"struct A { float4 p [[position]]; };\nvertex A a_v() {\n  A a;\n", "a.metal:3: ", "'}'"},
        {"struct U { int a; };\nfragment float4 a_f(constant U& u [[buffer(1)]]) { return float4(1); }\n",
         "a.metal:1: ", "int"},
        {"struct U { float a; };\nfragment float4 a_f(constant U& u [[buffer(1)]]) {\n\n return float4(u.b); }\n",
         "a.metal:4: ", "b"},
        {"fragment float4 a_f() { return $; }\n", "a.metal:1: ", "$"},
        {"#define X\n#line 1\nfragment float4 a_f() {\n return 1; }\n", "a.metal:2: ", ""},
    };
    for (const Case& wrong : cases)
    {
        // Without this, text left from an earlier case could satisfy the checks of this one.
        messages.clear();
        EXPECT_FALSE(device->NewLibrary(wrong.source, "a.metal", messages)) << wrong.source;
        EXPECT_TRUE(messages.starts_with(wrong.place)) << messages << "for\n" << wrong.source;
        EXPECT_NE(messages.find(wrong.reason), std::string::npos) << messages;
    }
}

TEST_F(ShaderTranslatorTest, SurvivesTruncatedSources)
{
    for (size_t length = 0; length < WholeSubset.size(); length += 7)
    {
        ShaderError error;
        // Either outcome is fine as long as the call returns. The view does not end in a zero
        // byte, and the rest of the text follows it in memory, so the translator has to go by the
        // length.
        TranslateShader(WholeSubset.substr(0, length), error);
    }
}
