#pragma once

#include "engine/render/ShaderInstance.h"

#include <vector>

namespace Tavrel::Bundle
{
class BundleEntity;
}

namespace Tavrel
{
class GameplayWorld;
struct RunRequest;

// Has everything loaded that a run may show and play, so that no file is read while one plays.
class RunAssets
{
public:
    void Begin(const RunRequest& request);
    bool Keep();                                  // once a frame, as long as it is needed; true when all is there
    void LoadScenery(GameplayWorld& world) const; // whose own it is, after the run has begun

private:
    static Bundle::BundleEntity& PackWardrobe();

    std::vector<Bundle::BundleEntity*> bundles;
    std::vector<SmartPtr<ShaderInstance>> shaders;
};
}
