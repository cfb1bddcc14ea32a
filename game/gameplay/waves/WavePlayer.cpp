/*
 * Turns a wave's definition into entities in the world, step by step. Begin copies the
 * definition's elements into the instance, and Play then hands the wave to one of three ways of
 * spawning, which take elements off those copies or count down the random ones. All progress
 * therefore lives in the WaveInstance, and Begin has to run before the first Play. The wave's time
 * is read here, and only SkipEmptyTime moves it, always forward. Enemies and coins leave their
 * serials in the wave, but only entities from Spawn are also reported to the director.
 */
#include "game/gameplay/waves/WavePlayer.h"

#include "game/defs/DefCoinPattern.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunPowerups.h"
#include "game/gameplay/world/RunScore.h"

#include <numeric>

namespace Tavrel
{
namespace
{
// Four rows 20 apart give 60, not 80. The minimum of one row keeps the unsigned subtraction from
// wrapping round for an empty pattern.
float GetHeightOf(const DefCoinPattern& pattern) // from the first row to the last
{
    return float(GetDefs<DefCoinPattern>().coinHeight) * float(std::max(pattern.GetHeight(), size_t(1)) - 1);
}
}

void WavePlayer::Begin(WaveInstance& wave)
{
    const DefWave& definition = *wave.wave;
    Random& random = Random::GetGlobal();
    // Decided once per wave, so that all its drawn elements are mirrored together.
    wave.isFlipped = definition.randomFlipY && random.NextFloat() > 0.5f;
    // Copies, because playing erases elements while the definition has to stay whole for the next
    // time.
    wave.elements = definition.elements;
    wave.drawn = definition.elementsCustomVisual;
    if (definition.type == DefWave::Type::Random)
        wave.randomLeft = random.NextBetween(definition.randomElementsMin, definition.randomElementsMax);
}

bool WavePlayer::Play(WaveInstance& wave, float seconds)
{
    if (!wave.wave)
        return true;
    switch (wave.wave->type)
    {
    case DefWave::Type::CustomVisual: return PlayDrawn(wave);
    case DefWave::Type::Custom: return PlayScripted(wave);
    case DefWave::Type::Random: return PlayRandom(wave, seconds);
    }
    return true;
}

// Waves drawn on a plan

bool WavePlayer::PlayDrawn(WaveInstance& wave)
{
    const bool isAtOnce = wave.wave->customVisualType == DefWave::VisualType::Space;
    std::vector<WaveCustomVisualElement> due;
    std::erase_if(wave.drawn,
                  [&](const WaveCustomVisualElement& element)
                  {
                      // An element with nothing to spawn would otherwise hold the wave open until
                      // its time came.
                      if (!element.entity && !element.coinPattern)
                          return true;
                      // In Space waves everything is due in the first step, and the distance
                      // beyond the right edge takes the place of a time.
                      if (!isAtOnce && wave.wave->GetTime(element) > wave.time)
                          return false;
                      due.push_back(element);
                      return true;
                  });
    for (const WaveCustomVisualElement& element : due)
        SpawnDrawn(wave, element);
    // Runs after the list was searched, so an element brought forward here appears in the next
    // step at the earliest.
    if (due.empty())
        SkipEmptyTime(wave);
    return wave.drawn.empty();
}

void WavePlayer::SpawnDrawn(WaveInstance& wave, const WaveCustomVisualElement& element)
{
    const WorldView& view = world.GetView();
    const Vector2 logicView = WorldView::GetLogicSize();
    const bool isAtOnce = wave.wave->customVisualType == DefWave::VisualType::Space;
    const float offset = isAtOnce ? wave.wave->GetOffsetX(element, logicView) : 0;
    const float y = DefWave::GetHeight(element, wave.isFlipped, logicView) + view.GetCamera().y;
    // Mirroring turns the upper edge into the lower one, while SpawnCoins builds downwards. A
    // flipped pattern 60 high with its edge at 100 therefore starts at 40 and ends at 100.
    if (element.coinPattern) // a pattern's position refers to its upper edge
        SpawnCoins(*element.coinPattern,
                   {view.GetRightEdge() + offset, y - (wave.isFlipped ? GetHeightOf(*element.coinPattern) : 0)}, &wave);
    if (element.entity)
        Spawn(wave, element.entity.Get(), {isAtOnce ? view.GetRightEdge() + offset : GetEdgeFor(*element.entity), y});
}

// Brings the next enemy at once if none is left.
void WavePlayer::SkipEmptyTime(WaveInstance& wave) const
{
    if (director.GetWowMoment() || world.GetGameMode() || director.HasLivingEnemies())
        return;
    std::optional<float> next;
    // Only entities with health pull the time forward, but whatever lies before them comes along.
    // At time 2, with coins at 4 and an enemy at 7, the time jumps to 7 and both are due together.
    for (const WaveCustomVisualElement& element : wave.drawn)
        if (element.entity && element.entity->health)
            next = std::min(next.value_or(wave.wave->GetTime(element)), wave.wave->GetTime(element));
    if (next)
        wave.time = std::max(wave.time, *next);
}

// Waves with a list of times and places

bool WavePlayer::PlayScripted(WaveInstance& wave)
{
    std::vector<WaveElement> due;
    std::erase_if(wave.elements,
                  [&](const WaveElement& element)
                  {
                      // Only elements of type Time wait. Those placed by x are all due in the
                      // first step, and those without an entity are dropped unspawned.
                      if (element.entity && element.type == WaveElement::Type::Time && element.time > wave.time)
                          return false;
                      due.push_back(element);
                      return true;
                  });
    for (const WaveElement& element : due)
        if (element.entity)
            Spawn(wave, element.entity.Get(),
                  {element.type == WaveElement::Type::Time ? GetEdgeFor(*element.entity)
                                                           : world.GetView().GetRightEdge() + element.x,
                   element.y});
    return wave.elements.empty();
}

// Random waves

bool WavePlayer::PlayRandom(WaveInstance& wave, float seconds)
{
    const DefWave& definition = *wave.wave;
    // The pause starts at zero, so the first element comes without a wait.
    if ((wave.randomPause -= seconds) > 0)
        return false;
    const auto& choices = definition.elementsRandom;
    // Negative probabilities count as zero here and in the search below. Both have to agree, or
    // the search could run past the last choice.
    const int total = std::accumulate(choices.begin(), choices.end(), 0,
                                      [](int sum, const WaveRandomElement& element)
                                      { return sum + std::max(element.probability, 0); });
    // A total below one also covers an empty list, so the search below always finds an element.
    if (wave.randomLeft <= 0 || total < 1)
        return true;

    Random& random = Random::GetGlobal();
    int left = random.NextBetween(0, total - 1);
    // With probabilities 2, 0 and 3, a draw of 0 or 1 takes the first choice and 2 to 4 the third;
    // a zero is never chosen.
    const auto element =
        std::find_if(choices.begin(), choices.end(),
                     [&](const WaveRandomElement& each) { return (left -= std::max(each.probability, 0)) < 0; });
    using SpawnPosition = WaveRandomElement::SpawnPosition;
    // A choice without an entity spawns nothing but still uses up one turn and its pause.
    if (element->entity)
    {
        const Vector2 size = element->entity->sprite.bboxSize;
        const Vector2 logicView = WorldView::GetLogicSize();
        constexpr float DisplayHeight = 48; // keeps enemies from coming in behind it
        const float room = logicView.y - size.y - DisplayHeight;
        // For a view 320 high and an enemy 72 high, the room is 200 and y lies between -76 and
        // 124, so the enemy's top stays 48 below the view's upper edge. An enemy too tall for that
        // comes in at 0.
        const float y = room > 0 ? (random.NextFloat() - 0.5f) * room + DisplayHeight * 0.5f : 0;
        GameEntity* entity = Spawn(wave, element->entity.Get(), {world.GetView().GetRightEdge() + size.x * 0.5f, y});
        // Done after Spawn, so it holds even for entities whose definition keeps waves from
        // setting their position. The second case changes only x and keeps the height just drawn.
        if (element->spawnPosition == SpawnPosition::Entity)
            entity->SetPosition(element->entity->spawnPosition);
        else if (element->spawnPosition == SpawnPosition::RandomHeightAndRightOffset)
            entity->SetPositionIn(Coordinates::View,
                                  {logicView.x * 0.5f + element->offsetX, entity->GetPositionIn(Coordinates::View).y});
    }
    wave.randomPause = random.NextBetween(definition.timeBetweenElementsMin, definition.timeBetweenElementsMax);
    return --wave.randomLeft <= 0;
}

// Spawning

// Out of sight, although arms and tools reach beyond the figure's box
float WavePlayer::GetEdgeFor(const DefEntity& definition) const
{
    // For a box 40 wide with an offset of 5, the entity stands 25 beyond the edge and the middle
    // of its box 30 beyond.
    constexpr float Reach = 0.75f; // of the box's width, from its middle
    return world.GetView().GetRightEdge() - definition.sprite.offset.x + definition.sprite.bboxSize.x * Reach;
}

GameEntity* WavePlayer::Spawn(WaveInstance& wave, const DefEntity* definition, Vector2 position)
{
    GameEntity* entity = world.Spawn(definition, EntityKind::Run);
    // Read before the move: an axis that the definition doesn't let waves set keeps the value the
    // world gave it.
    const Vector2 own = entity->GetPosition();
    entity->SetPosition(
        {definition->world.setsPositionX ? position.x : own.x, definition->world.setsPositionY ? position.y : own.y});
    SetCoinSource(*entity);
    wave.spawned.push_back(entity->GetSerial());
    director.Adopt(*entity, wave);
    return entity;
}

void WavePlayer::SpawnCoins(const DefCoinPattern& pattern, Vector2 position, WaveInstance* wave)
{
    const DefCoinPatternsList& settings = GetDefs<DefCoinPattern>();
    if (!settings.coin)
        return;
    const WorldView& view = world.GetView();
    const float halfCoin = settings.coin->sprite.bboxSize.x * 0.5f; // so that none is visible at once
    constexpr float Clearance = 12;                                 // so that the scenery's edges cover none
    const float lowest = view.GetFloorHeight() - halfCoin - Clearance - GetHeightOf(pattern);
    // The ceiling is applied last and wins if a pattern is too tall for both limits. With the
    // floor at 150, half a coin of 8 and a pattern 60 high, the first row lies at 70 at the
    // lowest.
    const float top = std::max(std::min(position.y, lowest), view.GetCeilingHeight() + halfCoin + Clearance);
    for (size_t column = 0; column < pattern.GetWidth(); ++column)
        for (size_t row = 0; row < pattern.GetHeight(); ++row)
        {
            if (!pattern.HasCoin(column, row))
                continue;
            GameEntity* coin = world.Spawn(settings.coin.Get(), EntityKind::Run,
                                           {position.x + halfCoin + float(settings.coinWidth) * float(column),
                                            top + float(settings.coinHeight) * float(row)});
            SetCoinSource(*coin);
            // Coins without a wave are spawned just the same, but no wave knows their serials.
            if (wave)
                wave->spawned.push_back(coin->GetSerial());
        }
}

void WavePlayer::SetCoinSource(GameEntity& entity) const
{
    const DefWowMoment* ride = director.GetWowMoment();
    const DefPowerup* powerup = world.GetPowerups().GetActive();
    using Source = RunScore::CoinSource;
    // A ride goes before a power-up. Kind and id have to follow the same order, or coins would be
    // credited to a mismatched pair.
    entity.coinSourceKind = int(ride ? Source::WowMoment : powerup ? Source::Powerup : Source::Run);
    entity.coinSource = ride ? ride->GetId() : powerup ? powerup->GetId() : AsciiString();
}
}
