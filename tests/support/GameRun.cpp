#include "tests/support/GameRun.h"

#include "engine/core/FileRoots.h"
#include "engine/core/MainThreadQueue.h"
#include "engine/entity/SkuDefinition.h"
#include "engine/platform/ios/FrameDriver.h"
#include "engine/platform/ios/TavrelAppDelegate.h"
#include "game/app/GameApp.h"
#include "tools/compiler/Compiler.h"

#include <fstream>

using namespace Tavrel;

namespace
{
// Runs in every frame until it is destroyed or the last frame is over, although the game's farewell runs the queue,
// too.
class FrameWatcher
{
public:
    explicit FrameWatcher(std::function<void(int)> look) : look(std::make_shared<std::function<void(int)>>(look))
    {
        Wait(this->look, 1);
    }

private:
    using Look = std::shared_ptr<std::function<void(int)>>;

    static void Wait(std::weak_ptr<std::function<void(int)>> weak, int frame)
    {
        MainThreadQueue::GetInstance().Post(
            [weak, frame]
            {
                const Look living = weak.lock();
                if (!living || !FrameDriver::FindInstance())
                    return;
                (*living)(frame);
                Wait(weak, frame + 1);
            });
    }

    Look look;
};
}

GameRun::GameRun()
{
    for (const char* part : {"bundle", "content"})
        std::filesystem::create_directory(folder / part);
    for (const char* part :
         {"config", "csv", "json", "languages", "shaders", "fonts", "skeletons", "stringtables", "ui", "xml"})
        if (const std::filesystem::path source = std::filesystem::path(PROJECT_FOLDER "/content") / part;
            std::filesystem::exists(source))
            std::filesystem::copy(source, folder / "content" / part, std::filesystem::copy_options::recursive);
    CopyNamesOfDrawings();
    CopyNamesOfSounds();
}

// While a sound is missing, the game looks for it again and again. One short sound is enough for all of them.
void GameRun::CopyNamesOfSounds()
{
    const std::filesystem::path content = PROJECT_FOLDER "/content";
    for (const char* part : {"sound", "music"})
    {
        std::filesystem::create_directory(folder / "content" / part);
        for (const auto& entry : std::filesystem::directory_iterator(content / part))
            if (entry.path().extension() == ".ogg")
                std::filesystem::copy_file(content / "sound/ui_tap_1.ogg",
                                           folder / "content" / part / entry.path().filename());
    }
}

// The game refuses screens whose pictures are missing. Drawing them takes long, so they are replaced with empty files.
void GameRun::CopyNamesOfDrawings()
{
    const std::filesystem::path content = PROJECT_FOLDER "/content";
    for (const auto& entry : std::filesystem::recursive_directory_iterator(content / "art"))
    {
        const std::filesystem::path copy = folder / "content" / entry.path().lexically_relative(content);
        if (entry.is_directory())
            std::filesystem::create_directories(copy);
        else if (copy.extension() == ".svg")
            std::ofstream(copy) << "<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 4 4'/>";
        else if (copy.extension() != ".md")
            std::filesystem::copy_file(entry.path(), copy);
    }
}

void GameRun::Write(const char* file, std::string_view text) { std::ofstream(folder / "content" / file) << text; }

void GameRun::SetDeviceSettings(std::string_view json)
{
    std::filesystem::create_directory(GetDocuments());
    std::ofstream(GetDocuments() / "TavrelUserDeviceSettings.json") << json;
}

void GameRun::Compile() const
{
    FileSystem::GetInstance().UnmountAll();
    FileSystem::GetInstance().Mount(MakeFolderRoot((folder / "bundle").c_str(), true), "compiled", 0);
    Skus::GetInstance().Reset(); // removes those from another test's interface
    ContentCompiler::Compiler compiler(folder / "content", folder / "bundle");
    EXPECT_TRUE(compiler.Run()) << testing::PrintToString(compiler.GetErrors());
}

void GameRun::Play(int frames, std::function<void(int frame)> look)
{
    Compile();
    if (const std::filesystem::path file = folder / "bundle" / cutFile; !cutFile.empty())
        std::filesystem::resize_file(file, std::filesystem::file_size(file) - 10);
    std::ofstream(folder / "input.txt") << input; // even with an empty one, time goes in equal steps

    App::Options options;
    options.isOffscreen = true;
    options.isPainted = isPainted;
    options.frames = isPainted ? 0 : frames; // if the number of frames is known, only the last one is painted
    options.bundle = folder / "bundle";
    options.documents = folder / "documents";
    options.input = folder / "input.txt";
    options.openedUrl = link;
    std::string problem;
    const std::unique_ptr<App::Application> application = App::Application::Start(options, problem);
    ASSERT_TRUE(application) << problem;
    TavrelAppDelegate delegate(*application, std::make_unique<GameApp>(""));
    ASSERT_TRUE(delegate.didFinishLaunching());
    bool isOver = false; // while the game is destroyed, the queue may run a few more times
    const FrameWatcher watcher(
        [&](int frame)
        {
            if (isOver)
                return;
            look(frame);
            if (frame == frames)
                application->Quit();
            isOver = frame == frames || !FrameDriver::GetInstance().IsRunning();
        });
    EXPECT_EQ(application->Run(delegate), cutFile.empty() ? 0 : 1);
}
