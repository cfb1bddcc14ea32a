#pragma once

#include "game/defs/DefBlocks.h"

namespace Tavrel
{
// How a row of the shop table is shown; the id is the row's.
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
    enum class ItemType
    {
        Regular,
        Offer
    };
    struct Condition // on the player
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

    AsciiString title; // keys of the text tables
    AsciiString description;
    Picture thumbnail;
    Picture icon;
    Picture backing;
    DefRef<DefSprite> sprite;
    AsciiString animation;
    AsciiString animationPopup;
    AsciiString tagText;
    AsciiString tagValue;
    TagType tagType = TagType::Disable;
    ItemType itemType = ItemType::Regular;
    bool isShownOnAppLaunch = false;
    std::vector<Condition> enableOfferConditions;
    std::vector<Condition> disableOfferConditions;
};
}
