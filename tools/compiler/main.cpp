#include "engine/core/FileRoots.h"
#include "tools/compiler/Compiler.h"

#include <cstdio>

int main(int argc, char** argv)
{
    using namespace Tavrel;
    if (argc != 3)
    {
        std::fprintf(stderr, "usage: %s SOURCE_DIR OUTPUT_DIR\n", argv[0]);
        return 2;
    }
    std::error_code error;
    std::filesystem::create_directories(argv[2], error);
    FileSystem::GetInstance().Mount(MakeFolderRoot(argv[2], true), "bundle", 0);

    ContentCompiler::Compiler compiler(argv[1], argv[2]);
    const bool isDone = compiler.Run();
    for (const std::string& line : compiler.GetErrors())
        std::fprintf(stderr, "%s\n", line.c_str());
    std::printf("Compiled %d of the content's parts\n", compiler.GetCompiledCount());
    return isDone ? 0 : 1;
}
