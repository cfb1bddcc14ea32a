/*
 * Describes what can be worn in the game: hero skins and jetpack skins, which share their shop
 * data through DefSkin, and the characters behind the hero skins. References tie the records
 * together, so a hero skin reaches its character, sprites and sounds without owning them.
 * JetpackFx and the smaller structs are held by value inside their skin and live as long as it
 * does. The defaults written here matter as data, for a file that leaves out a key gets them.
 */
#pragma once

#include "game/defs/DefBlocks.h"

namespace Tavrel
{
enum class SkinRarity
{
    Uncommon,
    Rare,
    Epic,
    Legendary
};
// Paired by position, so keep both in the same order: Epic is value 2 and takes the third name.
template <>
inline constexpr auto NamesOf<SkinRarity> = MakeNames("Uncommon", "Rare", "Epic", "Legendary").OrElse(5);

enum class SkinGetBy
{
    DailyLogin,
    HC,
    Prestige,
    SeasonEvent,
    BossRush,
    XPromo,
    Challenge,
    StickerAlbum
};
// The order must follow SkinGetBy: BossRush is value 4 and takes the fifth name.
template <>
inline constexpr auto NamesOf<SkinGetBy> = MakeNames("daily_login", "hc", "prestige", "season_event", "boss_rush",
                                                     "xpromo", "challenge", "sticker_album");

// The base of hero and jetpack skins: how they are shown and how the player gets them.
class DefSkin : public DefRecord
{
public:
    bool isUnlockedByDefault = false;
    bool isReleased = false;
    bool isRandom = false; // means a random skin, chosen for each run
    AsciiString name;      // keys in the text tables
    AsciiString description;
    Picture icon;
    SkinRarity rarity = SkinRarity::Uncommon;
    // Without a get_by key a skin counts as a daily login reward, unless the older get_by_hc flag
    // is set.
    SkinGetBy getBy = SkinGetBy::DailyLogin;
    int priceHC = 0;
    struct SeasonEventLock
    {
        AsciiString message;
        Picture icon;
        DefRef<DefEvent> xpromoEvent; // for hero skins only
    } seasonEvent;

protected:
    // DefSkin has no Bind of its own, so a skin class must call both from its Bind. They are two
    // functions, which lets a class bind other fields in between.
    void BindFlags(JsonSerializer& json);
    void BindShop(JsonSerializer& json);
};

class DefHeroSkin : public DefSkin
{
public:
    struct DieSprite // parts that fall off the hero
    {
        void Bind(JsonSerializer& json);

        DefRef<DefSprite> sprite;
        AsciiString anim;
        AsciiString bone;
        int angle = 0;
        float collisionHeight = 0;
        Vector2 shadowOffset;
    };

    void Bind(JsonSerializer& json) override;
    const Picture& GetHead() const; // the character's; if it has none, the skin's icon

    DefRef<DefCharacterSkin> character;
    DefRef<DefSprite> sprite;
    EntityEffectAttachment effect;
    DefRef<DefSoundCue> missionCompleteSoundCue;
    DefRef<DefSoundCue> flinchSoundCue;
    Footsteps footsteps;
    std::vector<DieSprite> dieSprites;
};

// One effect of a jetpack's exhaust. There are several ways to draw it; most settings begin with the name of theirs.
struct JetpackFx
{
    enum class Type
    {
        Texture
    };
    enum class Origin
    {
        Jetpack,
        Ground,
        PreviousFx
    };
    // The tiled, quads and stream values have matching field prefixes below: Quads goes with
    // quadsSpeed, Stream with streamSpeed. No field begins with trail.
    enum class TextureHeight
    {
        Fixed,
        Tiled,
        Trail,
        Quads,
        Stream
    };
    struct Spread
    {
        float value = 0;
        float spread = 0;
    };
    struct GroundCollision
    {
        // The prefix keeps the keys apart, as one JetpackFx holds two of these, quadsGround and
        // streamGround.
        void Bind(JsonSerializer& json, const char* prefix);

        bool isOn = false;
        float offset = 0;
        DefRef<DefEffect> effect;
        float effectScale = 1;
    };

    void Bind(JsonSerializer& json);

    AsciiString id = "id";
    Type type = Type::Texture;
    AsciiString fileName;
    Origin origin = Origin::Jetpack;
    Vector2 offset;
    float scale = 1;
    float rotation = 0; // radians
    TextureHeight textureHeight = TextureHeight::Fixed;
    float groundOffset = 0;
    Vector2 frameSize;
    float frameDuration = 0.05f;
    // Frame numbers in x and y, so 0 and 7 cover eight frames, which take 8 * 0.05 = 0.4 at the
    // default frameDuration.
    Vector2 animInFrames; // first and last frame
    Vector2 animLoopFrames;
    Vector2 animOutFrames;
    DefRef<DefEffect> fixedEffect;
    float fixedEffectScale = 1;

    float tiledFadeInTime = 0;
    float tiledFadeOutTime = 0;
    bool tiledIsThunder = false;
    float tiledThunderSectionHeight = 0;
    DefRef<DefEntity> tiledEntity;

    Spread quadsSpawnTime;
    Spread quadsLifeTime;
    // Starts at value 1 with spread 0, while the other pairs start at 0.
    Spread quadsAlpha{1, 0};
    Spread quadsFadeInTime;
    Spread quadsFadeOutTime;
    Spread quadsSpeed;
    Spread quadsSize;
    Spread quadsSizeIncrease;
    Spread quadsRotationSpeed;
    // Degrees, whereas rotation above is in radians: 90 here equals about 1.57 there.
    int quadsAngle = 0; // degrees
    int quadsAngleSpread = 0;
    int quadsRotation = 0;
    int quadsRotationSpread = 0;
    GroundCollision quadsGround;

    float streamSpeed = 0;
    int streamAngle = 0;
    float streamStartSize = 0;
    float streamSizeIncrease = 0;
    float streamFadeInTime = 0;
    float streamFadeOutTime = 0;
    Vector2 streamOscillation;
    Vector2 streamOscillationSpread;
    float streamOscillationInertia = 0;
    Vector2 streamOscillationSpeed;
    Vector2 streamOscillationSpeedSpread;
    GroundCollision streamGround;
    bool streamIsRainbow = false;
    float streamRainbowLeftSpeed = 0;
};

class DefJetpackSkin : public DefSkin
{
public:
    enum class SpawnMode // how the jetpack drops things
    {
        Time,
        Event
    };

    void Bind(JsonSerializer& json) override;

    DefRef<DefSprite> sprite;
    DefRef<DefEntity> cannonDownEntity;
    SpawnMode cannonDownSpawnMode = SpawnMode::Time;
    float cannonDownTimeMin = 0;
    float cannonDownTimeMax = 0;
    AsciiString cannonDownEvent;
    AsciiString cannonDownBone;
    EntityEffectAttachment cannonDownEffect;
    EntityEffectAttachment effect;
    bool showsBar = true;
    bool isAlwaysOn = false;
    float groundCollisionHeight = 0;
    AsciiString animMainIdle;
    AsciiString animUpgradeIdle;
    AsciiString animUpgradeStat;
    AsciiString animUpgradeCore;
    // When the vector grows, the references inside are copied, not moved, and each copy enters its
    // record's list anew.
    std::vector<JetpackFx> effects;
    struct Sounds
    {
        void Bind(JsonSerializer& json);

        DefRef<DefSoundCue> tap;
        DefRef<DefSoundCue> boost;
        DefRef<DefSoundCue> slide;
        DefRef<DefSoundCue> bounce;
        DefRef<DefSoundCue> jetpackSlide;
    } sounds;
};

// The character that wears a hero skin.
class DefCharacterSkin : public DefRecord
{
public:
    enum class Character
    {
        Telmo,
        Wenna,
        Robotelmo,
        Dorsk
    };

    void Bind(JsonSerializer& json) override;

    Picture head;
    // Without the key, a character falls under Telmo.
    Character filter = Character::Telmo; // the skins screen's filter for it
    DefRef<DefSoundCue> deathSoundCue;   // its voice when it falls, whatever it wears
};
}
