#pragma once

#include <memory>
#include <span>
#include <vector>

namespace Tavrel
{
class GameEntity;

// Entities that many ask for in the same step, such as all that a kind of shot can hit: looked for once, and then known
// until the step is over.
class EntityLists
{
public:
    using Entities = std::vector<std::unique_ptr<GameEntity>>;

    explicit EntityLists(const Entities& entities) : entities(entities) {}
    void Clear() { used = 0; }

    // The entities that pass the test, in their order. Whoever asks for the same ones gives the same key; no other test
    // may have it.
    template <typename Test>
    std::span<GameEntity* const> Find(const void* key, Test passes)
    {
        for (size_t i = 0; i < used; ++i)
            if (lists[i]->key == key)
                return lists[i]->entities;
        if (used == lists.size())
            lists.push_back(std::make_unique<List>());
        List& list = *lists[used++];
        list.key = key;
        list.entities.clear();
        for (const auto& entity : entities)
            if (passes(*entity))
                list.entities.push_back(entity.get());
        return list.entities;
    }

private:
    struct List
    {
        const void* key = nullptr;
        std::vector<GameEntity*> entities;
    };

    const Entities& entities;
    std::vector<std::unique_ptr<List>> lists; // those beyond the used ones keep their memory
    size_t used = 0;
};
}
