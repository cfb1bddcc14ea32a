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
struct Loadout;
struct RunRequest;

// Loads everything that a run can show and play, so that no file is read during the run.
class RunAssets
{
public:
    void Begin(const RunRequest& request, const Loadout& loadout);
    bool Keep(); // call it once per frame while the assets are needed; true when everything is loaded
    void LoadScenery(GameplayWorld& world) const; // after the start of a run: loads the scenery for its world

private:
    static Bundle::BundleEntity& PackWardrobe(const Loadout& loadout);

    std::vector<Bundle::BundleEntity*> bundles;
    std::vector<SmartPtr<ShaderInstance>> shaders;
    bool areLoaded = false;
};
}
