#include "engine/core/FileRoots.h"
#include "engine/core/Guid.h"
#include "engine/core/Timing.h"
#include "engine/platform/ios/ServiceSettings.h"
#include "engine/platform/ios/SignedConfiguration.h"
#include "tools/signing/SignedDocuments.h"

#include <cstdio>
#include <cstdlib>

using namespace Tavrel;
using Signing::PrivateKey;

namespace
{
constexpr const char* Usage = "sign new-key KEY_FILE                  makes a key and prints its public half\n"
                              "sign configuration KEY_FILE JSON_FILE [SECONDS]    for a web server, or as an override\n"
                              "sign records KEY_FILE JSON_FILE NAME   for a name server\n"
                              "sign patch KEY_FILE ARCHIVE CONTENT    the database's answer that offers a patch\n"
                              "sign answer KEY_FILE JSON_FILE CONTENT any other answer of the database\n";

int Complain(const char* text, const char* file)
{
    std::fprintf(stderr, "%s: %s\n", file, text);
    return 1;
}

void PrintNumber(const char* name, const FileBytes& bytes)
{
    std::printf("%s\n", name);
    for (size_t i = 0; i < bytes.size(); ++i)
        std::printf("0x%02x,%s", int(bytes[i]), i % 16 == 15 || i + 1 == bytes.size() ? "\n" : " ");
}

int MakeKey(const char* file)
{
    const PrivateKey key = PrivateKey::Generate();
    if (!key.Save(file))
        return Complain("can't be written, or there is one already", file);
    PrintNumber("modulus", key.GetModulus());
    PrintNumber("exponent", key.GetExponent());
    return 0;
}

std::optional<FileBytes> Load(const char* path)
{
    const std::filesystem::path file = std::filesystem::absolute(path);
    return MakeFolderRoot(AsciiString(file.parent_path().string()), true)->Load(AsciiString(file.filename().string()));
}

int SignAnswer(const PrivateKey& key, const Json::Value& answer, const char* content)
{
    if (!Guid::FromString(content).IsValid())
        return Complain("this isn't a guid", content);
    const int64_t now = Timing::GetWallClockSeconds();
    std::printf("%s\n", Signing::MakeAnswer(key, MakersKeys::Get().configuration, answer, content, now).c_str());
    return 0;
}

int SignPatch(const PrivateKey& key, const char* archive, const FileBytes& bytes, const char* content)
{
    const std::unique_ptr<FileRoot> members = MakeZipRoot(archive);
    const std::optional<FileBytes> guid = members ? members->Load("guid") : std::nullopt;
    const Guid patch = guid ? Guid::FromString(AsciiString(AsText(*guid)).Trim().View()) : Guid();
    if (!patch.IsValid())
        return Complain("this patch has no file \"guid\"", archive);
    return SignAnswer(key, Signing::OfferPatch(key, bytes, patch.ToString().View(), content), content);
}

int SignRecords(const PrivateKey& key, std::string_view configuration, const char* name)
{
    for (const auto& [record, text] :
         Signing::MakeTextRecords(key, MakersKeys::Get().configuration, configuration, name))
        std::printf("%s IN TXT \"%s\"\n", record.c_str(), text.c_str());
    return 0;
}
}

int main(int count, char** arguments)
{
    const std::string_view order = count > 2 ? arguments[1] : "";
    if (order == "new-key" && count == 3)
        return MakeKey(arguments[2]);
    if (count < 4 || (order != "configuration" && count != 5))
    {
        std::fputs(Usage, stderr);
        return 2;
    }
    const std::optional<PrivateKey> key = PrivateKey::Load(arguments[2]);
    if (!key)
        return Complain("there is no key in it", arguments[2]);
    const std::optional<FileBytes> bytes = Load(arguments[3]);
    if (!bytes)
        return Complain("can't be read", arguments[3]);
    if (order == "patch")
        return SignPatch(*key, arguments[3], *bytes, arguments[4]);
    if (order == "answer")
    {
        Json::Value answer;
        return ParseJsonText(AsText(*bytes), answer) && answer.isObject() && answer["groups"].isObject()
                   ? SignAnswer(*key, answer, arguments[4])
                   : Complain("this isn't a JSON object with \"groups\"", arguments[3]);
    }
    if (order == "records")
        return SignRecords(*key, AsText(*bytes), arguments[4]);
    const int lifetime = count > 4 ? std::atoi(arguments[4]) : 3600;
    const BlockCipher& cipher = MakersKeys::Get().configuration;
    std::printf("%s\n", Signing::MakeDocument(*key, cipher, AsText(*bytes), lifetime).c_str());
    return 0;
}
