#include "game/gameplay/world/RunAssets.h"

#include "engine/core/FileSystem.h"
#include "engine/core/Path.h"
#include "engine/core/WorkerPool.h"
#include "engine/render/ShaderInstance.h"
#include "engine/render/TextureLibrary.h"
#include "engine/render/TextureLoader.h"
#include "game/defs/DefBehavior.h"
#include "game/defs/DefBossRush.h"
#include "game/defs/DefCoinPattern.h"
#include "game/defs/DefEffect.h"
#include "game/defs/DefEntity.h"
#include "game/defs/DefEvent.h"
#include "game/defs/DefGFFX.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefItemSpawner.h"
#include "game/defs/DefJetpack.h"
#include "game/defs/DefLoot.h"
#include "game/defs/DefPowerup.h"
#include "game/defs/DefSkin.h"
#include "game/defs/DefSoundCue.h"
#include "game/defs/DefSprite.h"
#include "game/defs/DefSticker.h"
#include "game/defs/DefUpgrade.h"
#include "game/defs/DefWave.h"
#include "game/defs/ScreenSettings.h"
#include "game/gameplay/background/ScrollingBackground.h"
#include "game/gameplay/skeleton/SpineInstance.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/profile/PlayerProfile.h"
#include "platform/formats/Atlas.h"

#include <unordered_set>

namespace Tavrel
{
namespace
{
// Collects all records reachable from some. Writes each record as JSON, and follows the guids in it.
class RecordWalk
{
public:
    void Visit(const DefRecord* record)
    {
        if (record && visited.insert(record).second)
            open.push_back(record);
    }

    void Run()
    {
        for (size_t i = 0; i < open.size(); ++i)
        {
            const JsonPtr written(json_object());
            JsonSerializer json(written.get(), JsonSerializer::Mode::Write);
            const_cast<DefRecord*>(open[i])->Bind(json); // doesn't change the record in write mode
            FindGuids(written.get());
        }
    }

    std::vector<const DefSprite*> sprites;
    std::vector<const DefBackground*> backgrounds;
    std::vector<const DefSoundCue*> soundCues;

private:
    void FindGuids(json_t* value)
    {
        constexpr size_t GuidLength = 36;
        const char* key = nullptr;
        json_t* member = nullptr;
        json_object_foreach(value, key, member) FindGuids(member);
        for (size_t i = 0; i < json_array_size(value); ++i)
            FindGuids(json_array_get(value, i));
        if (json_string_length(value) != GuidLength)
            return;
        const Guid guid = Guid::FromString({json_string_value(value), GuidLength});
        Collect(guid, sprites);
        Collect(guid, backgrounds);
        Collect(guid, soundCues);
        Follow<DefEntity, DefBehavior, DefEffect, DefGFFX, DefLoot, DefPowerup, DefWave, DefWaveFamily, DefCoinPattern,
               DefWowSkin>(guid);
    }

    template <typename T>
    void Collect(const Guid& guid, std::vector<const T*>& found)
    {
        const T* record = GetDefs<T>().Find(guid);
        if (!record || visited.contains(record))
            return;
        found.push_back(record);
        Visit(record);
    }

    template <typename... Records>
    void Follow(const Guid& guid)
    {
        (Visit(GetDefs<Records>().Find(guid)), ...);
    }

    std::unordered_set<const DefRecord*> visited;
    std::vector<const DefRecord*> open;
};

template <typename T>
void VisitAll(RecordWalk& walk)
{
    for (const T& record : GetDefs<T>())
        walk.Visit(&record);
}

void VisitPlace(RecordWalk& walk, const RunRequest& request)
{
    walk.Visit(request.lab);
    walk.Visit(request.gameMode);
    if (request.kind == RunKind::BossRush)
        VisitAll<DefBossRushBoss>(walk);
    if (request.kind == RunKind::Endless)
        for (const EndlessLabEntry& entry : GetDefs<DefLab>().endless.labs)
            walk.Visit(entry.lab.Get());
}

void VisitHero(RecordWalk& walk)
{
    const PlayerProfile& profile = *GetProfile();
    walk.Visit(GetDefs<DefLab>().hero.Get());
    walk.Visit(profile.wardrobe.ResolveHeroSkin());
    walk.Visit(profile.wardrobe.GetJetpackSkin());
    walk.Visit(profile.jetpacks.GetSelected());
    for (const DefPowerup& powerup : GetDefs<DefPowerup>())
        if (profile.powerups.GetLevel(&powerup) >= 0)
            walk.Visit(&powerup);
    for (const DefWowMoment& moment : GetDefs<DefWowMoment>())
        if (profile.wowMoments.GetLevel(&moment) >= 0)
            walk.Visit(profile.wardrobe.GetWowSkin(&moment));
}

void VisitCommonThings(RecordWalk& walk)
{
    const DefLabsList& labs = GetDefs<DefLab>();
    for (const DefRecord* record : std::initializer_list<const DefRecord*>{
             labs.loot.Get(), labs.powerupEntity.Get(), labs.powerupSelectionEntity.Get(), labs.wowMomentWave.Get(),
             labs.powerupSelectionWave.Get(), GetDefs<DefCoinPattern>().coin.Get(), GetDefs<DefUpgrade>().wave.Get(),
             GetDefs<DefWowMoment>().startGFFX.Get(), GetDefs<DefSticker>().stickyLootEntity.Get()})
        walk.Visit(record);
    for (const DefEvent& event : GetDefs<DefEvent>())
        walk.Visit(event.spawnFlyingEntity.Get());
    for (const DefRef<DefSprite>& sprite : {labs.healthBar, labs.healthBarElite, ShadowSettings::Get().sprite})
        if (sprite)
            walk.sprites.push_back(sprite.Get());
    for (const DefRef<DefSoundCue>& cue : {labs.reviveTimerTickDown, labs.reviveTimeUp, labs.resultsScoreBarLoop,
                                           labs.resultsScoreBarStop, labs.resultsXpProgress, labs.arcadeResultsSparkle})
        if (cue)
            walk.soundCues.push_back(cue.Get());
    VisitAll<DefItemSpawner>(walk);
    VisitAll<DefGFFX>(walk);
}
}

// A picture being loaded by a worker.
class RunAssets::Picture final : public PoolTask
{
public:
    explicit Picture(const AsciiString& path) : path(path) {}
    ~Picture() override { Finish(); }

    const AsciiString path;
    SmartPtr<TextureSource> source; // null if there is no such file

private:
    void Run() override
    {
        source = CreateTextureLoaderFromFile(path);
        if (source)
            image.Reset(source); // keeps it decoded
    }

    AcquiredImage image;
};

RunAssets::RunAssets() = default;
RunAssets::~RunAssets() = default;

void RunAssets::Begin(const RunRequest& request)
{
    RecordWalk walk;
    VisitPlace(walk, request);
    VisitHero(walk);
    VisitCommonThings(walk);
    walk.Run();

    previous = std::exchange(held, {});
    for (const char* shader : {"background_render", "particles_render", "fast_vertex_unlit", "simple_vertex"})
        held.shaders.push_back(FindOrAddNamedEntry(shader));
    wantedPictures.clear();
    pictures.clear();
    sprites.clear();
    backgrounds.clear();
    WantPicture("art/textures/misc/flash.tex");
    for (const DefSprite* sprite : walk.sprites)
        Want(*sprite);
    for (const DefBackground* background : walk.backgrounds)
        Want(*background);
    for (const DefSoundCue* cue : walk.soundCues)
        GameSoundManager::GetInstance()->PreloadCue(cue);
}

void RunAssets::Want(const DefSprite& sprite)
{
    sprites.emplace_back(&sprite);
    const std::optional<FileBytes> bytes = FileSystem::GetInstance().Load(sprite.filename + ".atlas");
    std::string error;
    const std::optional<Skeletal::Atlas> atlas =
        bytes ? Skeletal::Atlas::Read(AsText(*bytes), error) : std::optional<Skeletal::Atlas>();
    if (!atlas)
        return; // the figure will log it
    const AsciiString folder = PathGetParent(sprite.filename);
    for (const Skeletal::Atlas::Page& page : atlas->pages)
        if (const AsciiString image(std::string_view(page.image)); image.EndsWith(".png"))
            WantPicture((folder.IsEmpty() ? folder : folder + "/") + image.Substring(0, image.GetLength() - 4) +
                        ".tex");
}

void RunAssets::Want(const DefBackground& background)
{
    backgrounds.emplace_back(&background);
    for (const DefBackgroundLayer& layer : background.layers)
        for (const DefBackgroundChunk& chunk : layer.chunks)
        {
            for (const AsciiString& texture : chunk.textures)
                WantPicture(texture + ".etc");
            if (!chunk.textureTransition.IsEmpty())
                WantPicture(chunk.textureTransition + ".etc");
        }
}

void RunAssets::WantPicture(const AsciiString& path)
{
    if (std::find(wantedPictures.begin(), wantedPictures.end(), path) != wantedPictures.end())
        return;
    wantedPictures.push_back(path);
    pictures.push_back(MakeSmart<Picture>(path));
    GetWorkerPool().Submit(pictures.back());
}

bool RunAssets::Continue()
{
    constexpr int PicturesPerFrame = 3;
    constexpr int FiguresPerFrame = 4;
    for (int i = 0; i < PicturesPerFrame && !pictures.empty(); ++i)
    {
        if (pictures.front()->GetState() <= PoolTask::State::Running)
            return false;
        if (pictures.front()->source)
            held.textures.push_back(GetTextureLibrary().LoadTexture(pictures.front()->path, pictures.front()->source));
        pictures.pop_front();
    }
    if (!pictures.empty())
        return false;
    for (int i = 0; i < FiguresPerFrame && !sprites.empty(); ++i)
    {
        if (const DefRef<DefSprite> sprite = sprites.front())
        {
            held.figures.push_back(std::make_unique<SpineInstance>());
            held.figures.back()->LoadFromDefinition(*sprite);
        }
        sprites.pop_front();
    }
    if (!sprites.empty())
        return false;
    previous = {};
    return true;
}

void RunAssets::LoadScenery(GameplayWorld& world) const
{
    for (const DefRef<DefBackground>& background : backgrounds)
        if (background)
            world.GetBackground().LoadPictures(*background);
}
}
