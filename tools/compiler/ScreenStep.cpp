/*
 * Checks the interface's XML sources with the game's own classes and compiles screens. Screens,
 * styles and prefabs go through ReadDescription, which parses the file, reads it into a
 * description, checks it and notes the definitions it depends on; definitions and settings have
 * checks of their own. Mistakes are collected in the job, and screens, styles and prefabs are
 * written only if there are none. Jobs run in parallel but share the SKUs and the definitions'
 * folder, so UseProject sets these up under a lock before a component is read.
 */
#include "engine/core/Format.h"
#include "engine/core/XmlFile.h"
#include "engine/ui/files/ComponentDefinition.h"
#include "engine/ui/files/ComponentXmlReader.h"
#include "engine/ui/files/ScreenFileWriter.h"
#include "engine/ui/files/VelloUIProjectConfiguration.h"
#include "tools/compiler/ScreenCheck.h"
#include "tools/compiler/ShownPictures.h"
#include "tools/compiler/Step.h"
#include "tools/compiler/XmlStep.h"

#include <mutex>

namespace Tavrel::ContentCompiler
{
// False means that an error has been reported, so callers can simply return. With a second root
// element the document is filled nonetheless.
bool ReadXml(Job& job, const std::string& path, TiXmlDocument& document)
{
    const FileBytes bytes = job.Read(path);
    if (!XmlFile::IsBinary(bytes))
        job.ReadText(path); // reports text that isn't UTF-8
    if (const std::optional<XmlFile::Fault> fault = XmlFile::Read(bytes, document))
    {
        job.Error(path, fault->line, fault->text);
        return false;
    }
    const bool isBundleList = document.FirstChildElement("BundleManager"); // may have several parts
    // Only the root's next sibling is looked at, so a file with three roots gets one error, at the
    // second.
    const TiXmlElement* second = isBundleList ? nullptr : document.RootElement()->NextSiblingElement();
    if (second)
        job.Error(path, second->Row(),
                  Format("<{0}> is a second root element; a file can only have one", second->Value()));
    return !second;
}

namespace
{
constexpr const char* ProjectFile = "xml/dtm_velloui.xml";
// Steps that give no stage have 0, so they are finished before these begin.
constexpr int AfterDefinitions = 1;

// Screens have values for the project's SKUs. In tests, a game may have set up its own already.
VelloUIProjectConfiguration UseProject(Job& job)
{
    TiXmlDocument document;
    const bool isRead = ReadXml(job, ProjectFile, document);
    static std::mutex mutex;
    // Parsing comes before the lock, so jobs wait for each other only while the shared SKUs are
    // looked at and set up.
    const std::lock_guard guard(mutex);
    VelloUIProjectConfiguration own;
    if (isRead)
        own.LoadFromXml(*document.RootElement());
    Skus& skus = Skus::GetInstance();
    // If the primary SKU isn't the default, the SKUs are in use already and mustn't change under
    // the jobs that read them.
    if (!isRead || skus.GetPrimary() != skus.GetDefault())
        return own;
    // Static, so that the definitions handed to Skus exist until the program ends.
    static VelloUIProjectConfiguration project;
    project = own;
    ComponentDefinitions::GetInstance().SetFolder(project.rootPath);
    skus.Use(project.skuDefinitions, project.primarySku, project.primarySku);
    return own;
}

// How a description is read depends on the definitions of its types.
void DependOnDefinitions(Job& job, const ComponentInstantiationDefinition& description)
{
    // Goes from the type up through its parents; without a definition the loop ends at once. The
    // bytes that ReadBuilt returns aren't needed here.
    for (const ComponentDefinition* type = description.GetDefinition(); type; type = type->GetParent())
        job.ReadBuilt(std::string(ComponentDefinitions::GetInstance().GetPath(type->GetType())));
    for (const auto& child : description.children)
        DependOnDefinitions(job, *child);
}

// Never returns null: an unreadable file gives an empty description, so callers have to ask
// job.HasErrors().
std::unique_ptr<ComponentInstantiationDefinition> ReadDescription(Job& job)
{
    const VelloUIProjectConfiguration project = UseProject(job);
    const std::string path = job.GetSource();
    TiXmlDocument document;
    auto description = std::make_unique<ComponentInstantiationDefinition>();
    if (!ReadXml(job, path, document))
        return description;
    ComponentXmlReader reader([&](int line, const AsciiString& text) { job.Error(path, line, text); });
    reader.Read(*document.RootElement(), *description);
    ScreenCheck(job, project).CheckComponent(*document.RootElement());
    DependOnDefinitions(job, *description);
    return description;
}

void CompileScreen(Job& job)
{
    const auto screen = ReadDescription(job);
    if (job.HasErrors())
        return;
    job.Write(WithExtension(job.GetSource(), ".uiscreen"), ScreenFileWriter::Write(*screen));

    TiXmlDocument document;
    // ReadDescription has parsed the same source without an error, so the result needs no check.
    ReadXml(job, job.GetSource(), document);
    BundleFile bundle;
    // ShownPictures keeps a reference to the project, and this temporary lives only until the end
    // of the statement. Creating the object and using it must therefore stay in one statement.
    ShownPictures(job, UseProject(job), bundle).AddComponent(*document.RootElement());
    // "ui/screens/shop/Offer.xml" gives "UIScreen_Bundle_Offer"; the folder isn't part of the
    // name.
    bundle.Write(job, "UIScreen_Bundle_" + std::filesystem::path(job.GetSource()).stem().string());
}

// Serves styles and prefabs alike. The description is read only to find mistakes; the output is a
// copy of the source.
void CheckStyle(Job& job)
{
    ReadDescription(job);
    if (!job.HasErrors())
        job.Write(job.GetSource(), job.Read(job.GetSource()));
}

// DefinitionStep writes the definition itself. This only checks the defaults and the components in the file.
void CheckDefinition(Job& job)
{
    const VelloUIProjectConfiguration project = UseProject(job);
    TiXmlDocument document;
    if (!ReadXml(job, job.GetSource(), document))
        return;
    ComponentXmlReader reader([&](int line, const AsciiString& text) { job.Error(job.GetSource(), line, text); });
    // Looks only for direct children, as DependOnDefinitions goes through a component's own
    // children itself.
    const auto check = [&](const TiXmlElement& parent)
    {
        for (const TiXmlElement& child : XmlFile::Children(parent))
            if (XmlFile::IsNamed(child, "component"))
            {
                ComponentInstantiationDefinition description;
                reader.Read(child, description);
                ScreenCheck(job, project).CheckComponent(child);
                DependOnDefinitions(job, description);
            }
    };
    check(*document.RootElement());
    const std::string path = job.GetSource();
    // In "ui/components/Button.xml" the last slash is at 13 and the last dot at 20, so 20 - 13 - 1
    // = 6 characters from 14 on give "Button".
    const std::string typeName = path.substr(path.rfind('/') + 1, path.rfind('.') - path.rfind('/') - 1);
    // If no definition has the file's name, the defaults stay unchecked, but the components are
    // still looked at.
    if (const ComponentDefinition* type = ComponentDefinitions::GetInstance().Find(ComponentTypeId(typeName.c_str())))
        ScreenCheck(job, project).CheckDefaults(*document.RootElement(), *type);
    if (const TiXmlElement* prefabs = XmlFile::FindChild(*document.RootElement(), "editorPrefabs"))
        check(*prefabs);
}

void CheckSettings(Job& job)
{
    TiXmlDocument document;
    if (!ReadXml(job, job.GetSource(), document))
        return;
    // A temporary configuration is loaded just for its result, so the SKUs in use stay as they
    // are.
    if (job.GetSource() == ProjectFile && VelloUIProjectConfiguration().LoadFromXml(*document.RootElement()) !=
                                              VelloUIProjectConfiguration::Result::Loaded)
        job.Error(ProjectFile, 0, "a name, a path or a size is missing in the project, a SKU or a layer");
    if (const TiXmlElement* layers = XmlFile::FindChild(*document.RootElement(), "layers"))
        for (const TiXmlElement& layer : XmlFile::Children(*layers))
            if (!XmlFile::FindChild(layer, "number"))
                job.Error(ProjectFile, layer.Row(), "this layer has no <number>, which says what is in front of it");
    job.Write(job.GetSource(), job.Read(job.GetSource()));
}

// These objects register their steps while the program starts. The first four take the program's
// version, so a new build checks unchanged sources again; the settings' number is raised by hand.
const RegisterStep steps[] = {
    RegisterStep({.name = "screen",
                  .version = GetProgramVersion(),
                  .stage = AfterDefinitions,
                  .groupOf = ByExtension({".xml"}, "ui/screens/"),
                  .compile = CompileScreen}),
    RegisterStep({.name = "style",
                  .version = GetProgramVersion(),
                  .stage = AfterDefinitions,
                  .groupOf = ByExtension({".uistyle"}, "ui/styles/"),
                  .compile = CheckStyle}),
    RegisterStep({.name = "prefab",
                  .version = GetProgramVersion(),
                  .stage = AfterDefinitions,
                  .groupOf = ByExtension({".prefab"}, "ui/prefabs/"),
                  .compile = CheckStyle}),
    RegisterStep({.name = "components of definitions",
                  .version = GetProgramVersion(),
                  .stage = AfterDefinitions,
                  .groupOf = ByExtension({".xml"}, "ui/components/"),
                  .compile = CheckDefinition}),
    RegisterStep(
        {.name = "settings", .version = 2, .groupOf = ByExtension({".xml"}, "xml/"), .compile = CheckSettings}),
};
}
}
