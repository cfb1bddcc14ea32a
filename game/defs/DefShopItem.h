#pragma once

#include "game/defs/DefBlocks.h"

namespace Tavrel
{
// How the shop shows a row of its table. Both have the same id.
class DefShopItem : public DefRecord
{
public:
    enum class TagType
    {
        Disable,
        Red,
        Yellow,
        Green
    };
    struct Condition // about the player's progress
    {
        enum class Type
        {
            StoryLabReached,
            OfferBought
        };
        void Bind(JsonSerializer& json);

        Type type = Type::StoryLabReached;
        DefRef<DefLab> lab;
        DefRef<DefShopItem> offer;
    };

    void Bind(JsonSerializer& json) override;

    AsciiString title; // a key in the text tables
    Picture thumbnail;
    Picture icon;
    Picture backing;
    DefRef<DefSprite> sprite;
    AsciiString animation;
    AsciiString animationPopup;
    AsciiString tagText;
    AsciiString tagValue;
    TagType tagType = TagType::Disable;
    bool isShownOnAppLaunch = false;
    std::vector<Condition> enableOfferConditions;
    std::vector<Condition> disableOfferConditions;
};
}
