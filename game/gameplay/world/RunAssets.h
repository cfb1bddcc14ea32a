#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/SmartPtr.h"
#include "game/defs/DefRef.h"

#include <deque>
#include <memory>
#include <vector>

namespace Tavrel
{
class DefBackground;
class DefSprite;
class GameplayWorld;
class ShaderInstance;
class SpineInstance;
class Texture2D;
struct RunRequest;

// Loads everything a run may show or play before it begins, so that nothing loads during play. Workers decode the
// pictures; the main thread does the rest, a little in each frame. Whatever the next run needs, too, stays loaded.
class RunAssets
{
public:
    RunAssets();
    ~RunAssets();

    void Begin(const RunRequest& request);
    bool Continue();                              // once per frame; true when all is there
    void LoadScenery(GameplayWorld& world) const; // which the world owns; after the run has begun

private:
    class Picture;
    struct Held
    {
        std::vector<SmartPtr<ShaderInstance>> shaders;
        std::vector<SmartPtr<Texture2D>> textures;
        std::vector<std::unique_ptr<SpineInstance>> figures;
    };

    void Want(const DefSprite& sprite);
    void Want(const DefBackground& background);
    void WantPicture(const AsciiString& path);

    std::vector<AsciiString> wantedPictures;
    std::deque<SmartPtr<Picture>> pictures; // being decoded
    std::deque<DefRef<DefSprite>> sprites;
    std::vector<DefRef<DefBackground>> backgrounds;
    Held held;
    Held previous; // kept until the new ones are loaded, which may be the same
};
}
