#pragma once

#include "engine/core/Vector.h"

#include <memory>
#include <span>
#include <vector>

namespace Tavrel
{
class GameEntity;

// Lists of entities that are needed many times in a step, such as everything a kind of shot can hit. Each is built once
// and kept until the step is over.
class EntityLists
{
public:
    using Entities = std::vector<std::unique_ptr<GameEntity>>;

    explicit EntityLists(const Entities& entities) : entities(entities) {}
    void Clear() { used = 0; }

    // The entities that pass the test, oldest first. The key identifies the test: always use the same key for the same
    // test, and another one for each other test.
    template <typename Test>
    std::span<GameEntity* const> Find(const void* key, Test passes)
    {
        return Get(key, passes).entities;
    }

    // Those that may touch something with this reach at the position, sorted by x. Positions are read once per step, so
    // an entity that jumps is found a step later.
    struct Place
    {
        GameEntity* entity;
        Vector2 position;
        float reach;
        bool IsNear(Vector2 point, float otherReach) const
        {
            const float most = reach + otherReach + Slack;
            return std::abs(position.x - point.x) < most && std::abs(position.y - point.y) < most;
        }
    };
    template <typename Test>
    std::span<const Place> FindNear(const void* key, Vector2 position, float reach, Test passes)
    {
        return GetPlaces(Get(key, passes), position.x, reach);
    }

private:
    static constexpr float Slack = 24; // units that an entity may move within a step

    struct List
    {
        const void* key = nullptr;
        std::vector<GameEntity*> entities;
        std::vector<Place> places; // built on demand
        float maxReach = 0;
        bool arePlacesKnown = false;
    };

    template <typename Test>
    List& Get(const void* key, Test passes)
    {
        for (size_t i = 0; i < used; ++i)
            if (lists[i]->key == key)
                return *lists[i];
        if (used == lists.size())
            lists.push_back(std::make_unique<List>());
        List& list = *lists[used++];
        list.key = key;
        list.arePlacesKnown = false;
        list.entities.clear();
        for (const auto& entity : entities)
            if (passes(*entity))
                list.entities.push_back(entity.get());
        return list;
    }
    static std::span<const Place> GetPlaces(List& list, float x, float reach);

    const Entities& entities;
    std::vector<std::unique_ptr<List>> lists; // unused ones are kept for their memory
    size_t used = 0;
};
}
