/*
 * Compiles a content folder once, or again after each change with --watch. The exit status is 0 on
 * success, 1 if compiling or watching fails and 2 for wrong arguments.
 */
#include "engine/core/FileRoots.h"
#include "platform/app/FolderWatcher.h"
#include "tools/compiler/Compiler.h"

#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <cstring>

namespace
{
int Compile(const char* source, const char* output)
{
    using namespace Tavrel;
    std::error_code error;
    std::filesystem::create_directories(output, error);
    FileSystem::GetInstance().Mount(MakeFolderRoot(output, true), "bundle", 0);

    ContentCompiler::Compiler compiler(source, output);
    const bool isDone = compiler.Run();
    for (const std::string& line : compiler.GetErrors())
        std::fprintf(stderr, "%s\n", line.c_str());
    std::printf("Compiled %d of the content's parts\n", compiler.GetCompiledCount());
    // The child process in CompileChanges leaves with _exit, which doesn't flush, so the line
    // would be lost if the output is a pipe or a file.
    std::fflush(stdout);
    return isDone ? 0 : 1;
}

// Runs until the program that has started this one ends. Each compilation is a new process, so that nothing of the old
// content is cached.
int CompileChanges(const char* source, const char* output)
{
    constexpr int SavingMicroseconds = 50'000; // editors write several files, or one several times

    prctl(PR_SET_PDEATHSIG, SIGTERM);
    App::FolderWatcher watcher(source);
    while (watcher.IsWatching())
    {
        watcher.Wait();
        // Sleeping before TakeChanges lets one compilation cover everything saved in that time.
        usleep(SavingMicroseconds);
        if (watcher.TakeChanges().empty())
            continue;
        const pid_t compiler = fork();
        if (compiler == 0)
            _exit(Compile(source, output));
        // Waiting keeps two compilations from writing to the output at once. The status is
        // ignored, so watching goes on after a mistake in the content.
        waitpid(compiler, nullptr, 0);
    }
    std::fprintf(stderr, "%s: can't be watched for changes\n", source);
    return 1;
}
}

int main(int argc, char** argv)
{
    if (argc == 3)
        return Compile(argv[1], argv[2]);
    if (argc == 4 && std::strcmp(argv[1], "--watch") == 0)
        return CompileChanges(argv[2], argv[3]);
    std::fprintf(stderr, "usage: %s [--watch] SOURCE_DIR OUTPUT_DIR\n", argv[0]);
    return 2;
}
