#include "engine/render/svg/SvgDocument.h"

#include <unordered_set>

namespace Tavrel
{
Rectangle SvgDocument::GetBounds() const
{
    if (viewBox != Rectangle())
        return viewBox;
    const Rectangle drawn = SvgGroup::GetBounds();
    return {std::max(drawn.left, 0.0f), std::max(drawn.top, 0.0f), drawn.right, drawn.bottom};
}

const SvgNode* SvgDocument::FindElement(const AsciiString& id) const
{
    const auto found = namedNodes.find(id);
    return found == namedNodes.end() ? nullptr : found->second;
}

void SvgDocument::SetGradient(const AsciiString& id, std::unique_ptr<SvgGradient> gradient)
{
    gradients[id] = std::move(gradient);
}

void SvgDocument::ResolveReferences()
{
    ResolveUses();
    ResolveGradients();
    ResolvePaint(style.fill);
    ResolvePaint(style.stroke);
    for (const std::unique_ptr<SvgNode>& node : nodes)
    {
        ResolvePaint(node->style.fill);
        ResolvePaint(node->style.stroke);
    }
}

// A use that would draw itself stays empty.
void SvgDocument::ResolveUses()
{
    const auto draws = [](const SvgNode* from, const SvgNode* wanted)
    {
        std::unordered_set<const SvgNode*> seen;
        std::vector<const SvgNode*> waiting{from};
        while (!waiting.empty())
        {
            const SvgNode* node = waiting.back();
            waiting.pop_back();
            if (node == wanted)
                return true;
            if (const SvgGroup* group = node->AsGroup(); group && seen.insert(node).second)
                waiting.insert(waiting.end(), group->children.begin(), group->children.end());
        }
        return false;
    };
    for (const Use& use : uses)
        if (const SvgNode* target = FindElement(use.id); target && !draws(target, use.group))
            use.group->children.push_back(target);
}

void SvgDocument::ResolveGradients()
{
    for (const auto& [id, gradient] : gradients)
    {
        const SvgGradient* giver = gradient.get();
        for (size_t step = 0; step < gradients.size(); ++step) // a chain may be a ring
        {
            const auto next = gradients.find(giver->href);
            if (giver->href.IsEmpty() || next == gradients.end())
                break;
            giver = next->second.get();
            if (gradient->stops.empty())
                gradient->stops = giver->stops;
            if (gradient->units == SvgGradient::Units::NotGiven)
                gradient->units = giver->units;
            if (gradient->spread == SvgGradient::Spread::NotGiven)
                gradient->spread = giver->spread;
        }
    }
    for (const auto& [id, gradient] : gradients)
    {
        if (gradient->units == SvgGradient::Units::NotGiven)
            gradient->units = SvgGradient::Units::ObjectBoundingBox;
        if (gradient->spread == SvgGradient::Spread::NotGiven)
            gradient->spread = SvgGradient::Spread::Pad;
    }
}

void SvgDocument::ResolvePaint(std::optional<SvgPaint>& paint) const
{
    if (!paint || paint->kind != SvgPaint::Kind::Reference)
        return;
    const auto gradient = gradients.find(paint->reference);
    paint->gradient = gradient == gradients.end() ? nullptr : gradient->second.get();
}
}
