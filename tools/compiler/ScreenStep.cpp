#include "engine/ui/files/ComponentDefinition.h"
#include "engine/ui/files/ComponentXmlReader.h"
#include "engine/ui/files/ScreenFileWriter.h"
#include "engine/ui/files/VelloUIProjectConfiguration.h"
#include "engine/ui/files/XmlFile.h"
#include "tools/compiler/Step.h"
#include "tools/compiler/XmlStep.h"

#include <mutex>

namespace Tavrel::ContentCompiler
{
bool ReadXml(Job& job, const std::string& path, TiXmlDocument& document)
{
    document.Parse(job.ReadText(path).c_str(), nullptr, TIXML_ENCODING_UTF8);
    if (document.Error())
        job.Error(path, document.ErrorRow(), document.ErrorDesc());
    else if (!document.RootElement())
        job.Error(path, 0, "there is no element in it");
    return !document.Error() && document.RootElement();
}

namespace
{
constexpr const char* ProjectFile = "xml/dtm_velloui.xml";
constexpr int AfterDefinitions = 1;

// Screens have values for the project's SKUs.
void UseProject(Job& job)
{
    TiXmlDocument document;
    const bool isRead = ReadXml(job, ProjectFile, document);
    static std::once_flag once;
    std::call_once(once,
                   [&]
                   {
                       static VelloUIProjectConfiguration project;
                       if (isRead)
                           project.LoadFromXml(*document.RootElement());
                       ComponentDefinitions::GetInstance().SetFolder(project.rootPath);
                       Skus::GetInstance().Use(project.skuDefinitions, project.primarySku, project.primarySku);
                   });
}

// What the definitions say decides how a description is read.
void DependOnDefinitions(Job& job, const ComponentInstantiationDefinition& description)
{
    for (const ComponentDefinition* type = description.GetDefinition(); type; type = type->GetParent())
        job.ReadBuilt(std::string(ComponentDefinitions::GetInstance().GetPath(type->GetType())));
    for (const auto& child : description.children)
        DependOnDefinitions(job, *child);
}

std::unique_ptr<ComponentInstantiationDefinition> ReadDescription(Job& job)
{
    UseProject(job);
    const std::string path = job.GetSource();
    TiXmlDocument document;
    auto description = std::make_unique<ComponentInstantiationDefinition>();
    if (!ReadXml(job, path, document))
        return description;
    ComponentXmlReader reader([&](int line, const AsciiString& text) { job.Error(path, line, text); });
    reader.Read(*document.RootElement(), *description);
    DependOnDefinitions(job, *description);
    return description;
}

void CompileScreen(Job& job)
{
    const auto screen = ReadDescription(job);
    if (!job.HasErrors())
        job.Write(WithExtension(job.GetSource(), ".uiscreen"), ScreenFileWriter::Write(*screen));
}

void CheckStyle(Job& job)
{
    ReadDescription(job);
    if (!job.HasErrors())
        job.Write(job.GetSource(), job.Read(job.GetSource()));
}

void CheckSettings(Job& job)
{
    TiXmlDocument document;
    if (!ReadXml(job, job.GetSource(), document))
        return;
    if (job.GetSource() == ProjectFile && VelloUIProjectConfiguration().LoadFromXml(*document.RootElement()) !=
                                              VelloUIProjectConfiguration::Result::Loaded)
        job.Error(ProjectFile, 0, "a name, a path or a size is missing in the project, a SKU or a layer");
    job.Write(job.GetSource(), job.Read(job.GetSource()));
}

const RegisterStep steps[] = {
    RegisterStep({.name = "screen",
                  .stage = AfterDefinitions,
                  .groupOf = ByExtension(".xml", "ui/screens/"),
                  .compile = CompileScreen}),
    RegisterStep({.name = "style",
                  .stage = AfterDefinitions,
                  .groupOf = ByExtension(".uistyle", "ui/styles/"),
                  .compile = CheckStyle}),
    RegisterStep({.name = "settings", .groupOf = ByExtension(".xml", "xml/"), .compile = CheckSettings}),
};
}
}
