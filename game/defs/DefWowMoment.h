#pragma once

#include "game/defs/DefBlocks.h"
#include "game/defs/DefDatabase.h"

namespace Tavrel
{
// How high and low the hero may go, and how the camera follows, when it is not the usual way.
struct VerticalLimits
{
    enum class Type
    {
        Default,
        Free, // the limits count
        Invalid
    };
    void Bind(JsonSerializer& json);

    Type type = Type::Default;
    float ceilingHeight = -120;
    float groundHeight = 120;
    float cameraEdge = 120; // distance from the border at which the camera moves
    float cameraSpeed = 2;
    float cameraInertia = 0.9f;
    float cameraHeight = 1; // factor
};
template <>
inline constexpr auto NamesOf<VerticalLimits::Type> = MakeNames("default", "free", "invalid");

// A short ride in a vehicle that changes how a run plays.
class DefWowMoment : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override;
    float GetDuration(int level) const { return duration + extraDurationPerUpgrade * float(level); }

    AsciiString name; // keys of the text tables
    AsciiString description;
    Picture icon;
    float duration = 0;
    float extraDurationPerUpgrade = 0;
    float timeDamage = 0; // a hit takes that long off the ride
    float timeAfterFinish = 0;
    int kudosPercent = 100;
    float kudosFactor = 1;
    float extraKudosFactor = 0;
    float coinsFactor = 1;
    float extraCoinsFactor = 0;
    DefRef<DefWowSkin> defaultSkin;
    VerticalLimits verticalLimits;
    bool hasObjectCollisions = false;
    std::array<DefRef<Def3DModel>, 3> displays; // that the 3D laboratory shows
};

class DefWowMomentsList : public DefList<DefWowMoment>
{
public:
    DefRef<DefGFFX> startGFFX;

private:
    void BindSettings(JsonSerializer& json) override;
};
template <>
struct DefListOf<DefWowMoment>
{
    using Type = DefWowMomentsList;
};

// How a vehicle looks and sounds, and the waves that come with it.
class DefWowSkin : public DefRecord
{
public:
    struct Sprite
    {
        void Bind(JsonSerializer& json);

        DefRef<DefCharacterSkin> character;
        DefRef<DefSprite> sprite;
    };

    void Bind(JsonSerializer& json) override;
    const DefSprite* GetSpriteForCharacter(const DefCharacterSkin* character) const;

    bool isUnlockedByDefault = false;
    bool isReleased = false;
    DefRef<DefWowMoment> wowMoment;
    DefRef<DefEntity> vehicle;
    DefRef<DefMusicTrack> music;
    DefRef<DefBackground> background;
    bool clearsBackgroundAtBegin = false;
    bool clearsBackgroundAtEnd = false;
    AsciiString name;
    AsciiString description;
    Picture icon;
    Picture iconGallery;
    Picture iconHealth;
    std::vector<DefRef<DefWaveFamily>> waveFamilies;
    Footsteps footsteps;
    std::vector<Sprite> sprites;
};
}
