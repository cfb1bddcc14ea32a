/*
 * Checks glTF models and the files they name, but writes no output. CheckModel parses the source
 * as JSON and gives up if that fails; otherwise it goes on to the buffers, the places of all named
 * files, and the extras of nodes and animations. Missing, short or misplaced files are errors of
 * the job, while extras without effect are only logged.
 */
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/models/GltfFile.h"
#include "tools/compiler/Step.h"

#include <json/reader.h>

#include <sstream>

namespace Tavrel::ContentCompiler
{
namespace
{
// Warns of extras that the game never acts on.
void CheckExtras(const Job& job, const Json::Value& owner)
{
    const Json::Value& extras = owner["extras"];
    // Models without extras end here, since a missing member reads as null.
    if (!extras.isObject())
        return;
    const AsciiString name(owner["name"].isString() ? owner["name"].asString() : "");
    for (const std::string& key : extras.getMemberNames())
        if (key == "on_exit")
            Log("{0}: {1}: on_exit has no effect, because nobody leaves the room", job.GetSource(), name);
        else if (key.find("==") != key.npos)
            Log("{0}: {1}: \"{2}\": the game has no variables for conditions", job.GetSource(), name, key);
}

// The name of another file that belongs to the model, or an empty text
std::string GetFileName(const Json::Value& part)
{
    const std::string uri = part.isObject() && part["uri"].isString() ? part["uri"].asString() : "";
    // A data: address holds the bytes itself, so there is no file to look for.
    return uri.starts_with("data:") ? "" : uri;
}

// The numbers of a model are in a second file.
void CheckBuffers(Job& job, const Json::Value& buffers)
{
    for (const Json::Value& buffer : buffers)
    {
        const std::string name = GetFileName(buffer);
        if (name.empty())
            continue;
        // Names are relative to the model: "art/room.gltf" with "room.bin" gives "art/room.bin".
        const std::string path = std::filesystem::path(job.GetSource()).replace_filename(name).generic_string();
        if (!job.Exists(path))
            job.Error(job.GetSource(), 0, Format("there is no {0}", path));
        else if (buffer["byteLength"].isUInt64() && job.Read(path).size() < buffer["byteLength"].asUInt64())
            job.Error(path, 0, "it is too short for its model");
    }
}

// The copy step puts the file into the bundle.
void CheckModel(Job& job)
{
    Json::Value model;
    std::string problem;
    std::istringstream text(job.ReadText(job.GetSource()));
    if (!Json::parseFromStream(Json::CharReaderBuilder(), text, &model, &problem) || !model.isObject())
        return job.Error(job.GetSource(), 0, "expected a glTF file: " + problem);
    CheckBuffers(job, model["buffers"]);
    for (const char* list : {"buffers", "images"})
        for (const Json::Value& part : model[list])
            if (const std::string name = GetFileName(part); GltfFile::LeadsOut(name))
                job.Error(job.GetSource(), 0, Format("{0} must be in the model's folder", name));
    for (const char* list : {"nodes", "animations"})
        for (const Json::Value& owner : model[list])
            if (owner.isObject())
                CheckExtras(job, owner);
}

const RegisterStep step({.name = "models", .version = 3, .groupOf = ByExtension({".gltf"}), .compile = CheckModel});
}
}
