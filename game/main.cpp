#include "engine/core/WorkerPool.h"
#include "engine/platform/ios/TavrelAppDelegate.h"
#include "game/app/GameApp.h"
#include "game/app/TestCard.h"
#include "platform/app/Folders.h"
#include "platform/app/LinkPort.h"

#include <malloc.h>

#include <cstdio>

namespace
{
std::unique_ptr<Tavrel::TavrelGame> CreateGame(const std::string& screen) // the one to show alone; empty for the game
{
    if (screen == "testcard")
        return std::make_unique<Tavrel::TestCard>();
    return std::make_unique<Tavrel::GameApp>(Tavrel::AsciiString(screen));
}
}

int main(int count, char** arguments)
{
    // Otherwise glibc soon puts pictures between small blocks, and can't give their memory back when they are freed.
    mallopt(M_MMAP_THRESHOLD, 128 * 1024);
    mallopt(M_TRIM_THRESHOLD, 32 * 1024 * 1024); // a small one costs half a millisecond a frame

    std::string problem;
    const std::optional<App::Options> options = App::Options::Parse(count, arguments, problem);
    if (!options)
    {
        std::fprintf(stderr, "%s\n%s", problem.c_str(), App::Options::Usage());
        return 2;
    }
    const std::filesystem::path folder = App::Folders::Find(*options).documents;
    if (!options->HasFixedSteps() && App::LinkPort::Send(folder, options->openedUrl))
        return 0; // the game runs already: it comes to the front and opens the link
    App::FolderLock documents;
    if (!documents.Take(folder))
    {
        App::Application::ShowMessage(*options, "The game is running already.");
        return 1;
    }
    const std::unique_ptr<App::Application> application = App::Application::Start(*options, problem);
    if (!application)
    {
        App::Application::ShowMessage(*options, problem);
        return 1;
    }

    Tavrel::TavrelAppDelegate delegate(*application, CreateGame(options->screen));
    const int status = delegate.didFinishLaunching() ? application->Run(delegate) : 1;
    Tavrel::GetWorkerPool().Shutdown(); // jobs that still run use what is destroyed after main
    return status;
}
