#include "engine/core/FileRoots.h"
#include "engine/core/Log.h"
#include "engine/render/MetalShaderManager.h"
#include "engine/render/ShaderInstance.h"
#include "tests/engine/render/RendererFixture.h"

#include <filesystem>

using namespace Tavrel;

class ShaderProgramTest : public RendererFixture
{
protected:
    void SetUp() override
    {
        RendererFixture::SetUp();
        std::unique_ptr<MemoryRoot> root = MakeMemoryRoot();
        files = root.get();
        FileSystem::GetInstance().Mount(std::move(root), "test shaders", 10);
        SetLogSink([](std::string_view line) { log += line; });
        log.clear();
    }

    void TearDown() override
    {
        SetLogSink(nullptr);
        FileSystem::GetInstance().Unmount("test shaders");
        RendererFixture::TearDown();
    }

    void AddFile(const char* path, std::string_view text)
    {
        const std::span<const std::byte> bytes = std::as_bytes(std::span(text));
        files->Add(path, {bytes.begin(), bytes.end()});
    }

    MemoryRoot* files = nullptr;
    static inline std::string log;
};

TEST_F(ShaderProgramTest, CompilesEveryShaderOfTheContent)
{
    for (const auto& entry : std::filesystem::directory_iterator(PROJECT_FOLDER "/content/shaders/metal"))
    {
        std::string name = entry.path().stem().string();
        if (name == "addcolour")
            name = "addColour"; // as callers write it
        EXPECT_TRUE(FindOrAddNamedEntry(AsciiString(name))) << log;
    }
}

TEST_F(ShaderProgramTest, IsSharedByNameAndDefines)
{
    AddFile("shaders/metal/variant.metal", R"(
struct In { float3 position [[attribute(0)]]; };
struct Out { float4 position [[position]]; };
struct Uniforms
{
    float zfar;
    float levels[COUNT];
    float4x4 worldmatrix;
};
vertex Out variant_v(In in [[stage_in]], constant Uniforms& u [[buffer(1)]])
{
    Out out;
    out.position = u.worldmatrix * float4(in.position, u.zfar + u.levels[1]);
    return out;
}
fragment float4 variant_f() { return float4(1.0); }
)");
    MetalShaderManager& manager = MetalShaderManager::GetInstance();
    const ShaderDefines two = {"COUNT 2"};
    const ShaderDefines three = {"COUNT 3"};
    MetalShaderProgram* program = manager.GetProgram("variant", MetalShaderManager::AnyProgram, two);
    ASSERT_TRUE(program) << log;
    EXPECT_EQ(manager.GetProgram("variant", MetalShaderManager::AnyProgram, two), program);
    EXPECT_NE(manager.GetProgram("variant", MetalShaderManager::AnyProgram, three), program);

    // Setting a value mustn't change its neighbour.
    UniformBlock& uniforms = program->GetUniformBlock();
    uniforms.Set(*uniforms.Find("levels"), std::array<float, 2>{7, 8});
    uniforms.Set(*uniforms.Find("zfar"), Vector4{1, 2, 3, 4});
    const float* values = reinterpret_cast<const float*>(uniforms.GetBytes().data());
    EXPECT_EQ(std::vector<float>(values, values + 3), (std::vector<float>{1, 7, 8}));

    manager.SetWorldMatrix(Matrix44::Translation({5, 6, 7}));
    program->WriteStandardUniforms(manager.GetUniformSnapshot());
    EXPECT_EQ(values[4 + 13], 6);
}

TEST_F(ShaderProgramTest, ReportsMistakesWithFileAndLine)
{
    AddFile("shaders/metal/broken.metal", "\nfragment float4 broken_f() { return nothing; }");
    EXPECT_FALSE(FindOrAddNamedEntry("broken"));
    EXPECT_NE(log.find("shaders/Metal/broken.metal:2:"), std::string::npos) << log;
    EXPECT_FALSE(FindOrAddNamedEntry("absent"));
    EXPECT_NE(log.find("absent.metal"), std::string::npos) << log;
}
