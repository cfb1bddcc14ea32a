/*
 * Builds the interface's layers from the project configuration and finds them by number, by name
 * or by distance from another layer. Two structures work together: a vector with one layer per
 * number, in ascending order, and an entity tree with one child per name, so that several names
 * can lead to the same layer. A lookup by name goes through the tree to a number, then through the
 * vector to the layer.
 */
#include "engine/ui/core/UserInterfaceLayers.h"

#include "engine/entity/ComponentDeletion.h"
#include "engine/ui/core/DrawLayer.h"
#include "engine/ui/files/VelloUIProjectConfiguration.h"

#include <algorithm>

namespace Tavrel
{
UserInterfaceLayers::UserInterfaceLayers(const VelloUIProjectConfiguration& project)
    : entities(MakeSmart<GameCore::SceneRoot>(GameCore::SceneRoot::Kind::Layer))
{
    Add(project.layers, UserInterfaceLayer::GamePhase);
    Add(project.socialOverlayLayers, UserInterfaceLayer::NoticePhase);
}

UserInterfaceLayers::~UserInterfaceLayers() { ComponentDeletion::DeleteNow(entities.Get()); }

void UserInterfaceLayers::Add(const std::vector<LayerInfo>& infos, uint32_t phases)
{
    for (const LayerInfo& info : infos)
    {
        if (!entities->FindChild(info.name)) // a layer can have several names
        {
            const SmartPtr<GameCore::DrawLayer> entity = GameCore::MakeEntity<GameCore::DrawLayer>();
            entity->SetName(info.name);
            entity->layerIndex = info.number;
            entities->AddChild(entity);
        }
        // The number decides whether a layer is new. A known one keeps the name, flags and colour
        // of its first entry and just gains the phases, so a number in both project lists belongs
        // to both phases.
        if (UserInterfaceLayer* known = Find(info.number))
        {
            known->AddPhase(phases);
            continue;
        }
        auto layer = std::make_unique<UserInterfaceLayer>(info.name, info.number, phases);
        layer->isRenderTarget = info.hasRenderTarget;
        layer->isDepthTested = info.hasDepthTest;
        layer->colour = info.colour;
        // Goes in front of the first higher number, which keeps the order ascending: 20 added to
        // 10 and 30 gives 10, 20, 30. DrawAllLayers and GetNumberBeside rely on this order.
        const auto above = std::find_if(layers.begin(), layers.end(),
                                        [&](const auto& other) { return other->GetNumber() > info.number; });
        layers.insert(above, std::move(layer));
    }
}

UserInterfaceLayer* UserInterfaceLayers::Find(int number) const
{
    for (const auto& layer : layers)
        if (layer->GetNumber() == number)
            return layer.get();
    return nullptr;
}

UserInterfaceLayer* UserInterfaceLayers::Find(const AsciiString& name) const { return Find(GetNumber(name)); }

int UserInterfaceLayers::GetNumber(const AsciiString& name) const
{
    const auto* entity = GameCore::Cast<GameCore::DrawLayer>(entities->FindChild(name));
    return entity ? int(entity->layerIndex) : -1;
}

AsciiString UserInterfaceLayers::GetName(int number) const
{
    if (number == -1)
        return LayerInfo::UseParent;
    const UserInterfaceLayer* layer = Find(number);
    return layer ? layer->GetName() : AsciiString();
}

int UserInterfaceLayers::GetNumberBeside(int number, int offset) const
{
    for (size_t i = 0; i < layers.size(); ++i)
        if (layers[i]->GetNumber() == number)
        {
            // The offset counts places, not numbers: with layers 10, 20 and 40, one above 20 is
            // 40, and two below it gives -1.
            const size_t place = i + size_t(ptrdiff_t(offset)); // if negative, it wraps and is out of range, too
            return place < layers.size() ? layers[place]->GetNumber() : -1;
        }
    return -1;
}

GameCore::GameCoreEntity* UserInterfaceLayers::FindEntity(const AsciiString& path) const
{
    GameCore::GameCoreEntity* found = entities->FindByFullPath(path);
    // The root itself is no layer. Null makes the manager's FindEntityByPath go on to the
    // component tree.
    return found == entities.Get() ? nullptr : found;
}
}
