/*
 * Chooses a reader by the files that exist and the path's ending, and registers it with Bundle
 * during static initialisation.
 */
#include "engine/core/FileSystem.h"
#include "engine/models/LabModel.h"
#include "engine/models/MeshModel.h"
#include "engine/models/SkinnedModel.h"

namespace Tavrel
{
namespace
{
SmartPtr<Bundle::ModelContent> ReadModel(const AsciiString& path, const Bundle::ModelSettings& settings)
{
    // This comes first, so a file "a.binmodel.gltf" takes precedence over "a.binmodel" itself.
    if (FileSystem::GetInstance().Exists(path + ".gltf"))
        return LabModel::Import(path);
    if (!path.EndsWithNoCase(".binmodel"))
        return SkinnedModel::Read(path, settings.crowdRender);
    const SmartPtr<MeshModel> model = MeshModel::Read(path);
    if (model && settings.translateBinModel)
        model->BakeNodeTransforms();
    return model;
}

SmartPtr<RefCountedBase> ReadAnimation(const AsciiString& path) { return SkeletalAnimation::Read(path); }

// The variable exists only so that its initialiser assigns the readers.
[[maybe_unused]] const bool isRegistered =
    (Bundle::modelReaders = {.readModel = ReadModel, .readAnimation = ReadAnimation}, true);
}
}
