/*
 * Runs chosen steps of the content compiler into a temporary folder named after the process,
 * mounts that folder for the lifetime of the object, and unmounts and deletes it afterwards. Tests
 * can also parse extra records straight into the database.
 */
#include "tests/support/CompiledRecords.h"

#include "engine/core/FileRoots.h"
#include "game/defs/DefDatabase.h"
#include "game/defs/JsonFiles.h"
#include "tools/compiler/Compiler.h"
#include "tools/compiler/SourceReading.h"

#include <unistd.h>

#include <stdexcept>

using namespace Tavrel;

CompiledRecords::CompiledRecords(const std::filesystem::path& content, const std::set<std::string>& stepNames)
    : bundle(std::filesystem::temp_directory_path() / ("records-" + std::to_string(getpid())))
{
    std::vector<ContentCompiler::Step> steps = ContentCompiler::GetSteps();
    std::erase_if(steps, [&](const ContentCompiler::Step& step) { return !stepNames.contains(step.name); });
    std::filesystem::create_directories(bundle);
    ContentCompiler::Compiler compiler(content, bundle);
    compiler.Run(steps);
    // The cut removes the content folder's path and the separator after it: with the folder
    // /a/content, an error about /a/content/json/x.json begins with json/x.json.
    for (const std::string& error : compiler.GetErrors())
        if (!error.ends_with("no step compiles files of this kind")) // other steps aren't included here
            errors.push_back(error.substr(content.string().size() + 1));
    FileSystem::GetInstance().Mount(MakeFolderRoot(bundle.c_str(), true), "bundle", 10); // before the sources
}

CompiledRecords::~CompiledRecords()
{
    FileSystem::GetInstance().Unmount("bundle");
    std::error_code ignored;
    std::filesystem::remove_all(bundle, ignored);
    std::filesystem::remove(bundle.string() + ".records", ignored);
}

void AddRecords(std::string_view list, const AsciiString& text)
{
    ContentCompiler::SourceReading reading;
    // If no entry has this name, nothing is read and nothing is thrown; only faults found while
    // reading throw.
    for (const DefDatabase::Entry& entry : GetDefDatabase()->GetEntries())
        if (entry.name == list)
            GetDefDatabase()->Read(entry, ParseJson(text.View(), list).get(), reading);
    if (!reading.GetFaults().empty())
        throw std::runtime_error("Records of a test are faulty: " + std::string(text.View()));
}
