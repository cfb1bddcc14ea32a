#pragma once

#include "engine/assets/AssetUse.h"
#include "engine/core/AsciiString.h"
#include "engine/core/SmartPtr.h"
#include "game/defs/DefRef.h"

#include <deque>
#include <memory>
#include <vector>

namespace Tavrel::Bundle
{
class BundleTexture;
}
namespace Tavrel
{
class DefBackground;
class DefSprite;
class GameplayWorld;
class ShaderInstance;
class SpineInstance;
struct RunRequest;

// Everything that a run may show and play, fetched before it begins, so that nothing is loaded while one plays. Workers
// read and decode the pictures; the rest happens here, a little in each frame. What the next run needs, too, stays.
class RunAssets
{
public:
    RunAssets();
    ~RunAssets();

    void Begin(const RunRequest& request);
    bool Continue();                              // once a frame; true when all is there
    void LoadScenery(GameplayWorld& world) const; // whose own it is, after the run has begun

private:
    struct Held
    {
        std::vector<SmartPtr<ShaderInstance>> shaders;
        std::vector<Bundle::AssetUse> pictures;
        std::vector<std::unique_ptr<SpineInstance>> figures;
    };

    void Want(const DefSprite& sprite);
    void Want(const DefBackground& background);
    void WantPicture(const AsciiString& path);

    std::vector<AsciiString> wantedPictures;
    std::deque<SmartPtr<Bundle::BundleTexture>> pictures; // that workers read
    std::deque<DefRef<DefSprite>> sprites;
    std::vector<DefRef<DefBackground>> backgrounds;
    Held held;
    Held previous; // until the new ones are there, which may be the same
};
}
