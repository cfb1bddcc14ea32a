#pragma once

#include "game/defs/DefBlocks.h"
#include "game/defs/DefDatabase.h"

namespace Tavrel
{
// Limits for the hero's height, and the camera's way of following, where they differ from the usual.
struct VerticalLimits
{
    enum class Type
    {
        Default,
        Free, // within the limits
        Invalid
    };
    void Bind(JsonSerializer& json);

    Type type = Type::Default;
    float ceilingHeight = -120;
    float groundHeight = 120;
    float cameraEdge = 120; // the camera moves when the hero is this close to the border
    float cameraSpeed = 2;
    float cameraInertia = 0.9f;
    float cameraHeight = 1; // factor
};
template <>
inline constexpr auto NamesOf<VerticalLimits::Type> = MakeNames("default", "free", "invalid");

// A short ride in a vehicle, which plays differently from the rest of the run.
class DefWowMoment : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override;
    float GetDuration(int level) const { return duration + extraDurationPerUpgrade * float(level); }

    AsciiString name; // keys in the text tables
    AsciiString description;
    Picture icon;
    float duration = 0;
    float extraDurationPerUpgrade = 0;
    float timeDamage = 0; // seconds that a hit costs
    float timeAfterFinish = 0;
    int kudosPercent = 100;
    float kudosFactor = 1;
    float extraKudosFactor = 0;
    float coinsFactor = 1;
    float extraCoinsFactor = 0;
    DefRef<DefWowSkin> defaultSkin;
    VerticalLimits verticalLimits;
    bool hasObjectCollisions = false;
    std::array<DefRef<Def3DModel>, 3> displays; // for the 3D laboratory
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

// The look, the sounds and the waves of a vehicle.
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
    Picture icon;
    Picture iconGallery; // for the choice of looks
    Picture iconHealth;  // next to its strength during a ride
    std::vector<DefRef<DefWaveFamily>> waveFamilies;
    Footsteps footsteps;
    std::vector<Sprite> sprites;
};
}
