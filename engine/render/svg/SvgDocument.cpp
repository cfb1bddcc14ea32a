/*
 * Turns the names that were kept during reading into direct links, and works out the bounds of the
 * whole drawing. ResolveReferences needs the complete drawing: it first links the uses to their
 * targets, then fills gaps in gradients along their href chains, and last gives the paints of the
 * document and its nodes a pointer to their gradient. These links are plain pointers to nodes and
 * gradients that the document owns, so they hold only as long as it keeps them.
 */
#include "engine/render/svg/SvgDocument.h"

#include "engine/core/Log.h"

#include <unordered_map>
#include <unordered_set>

namespace Tavrel
{
Rectangle SvgDocument::GetBounds() const
{
    // An all-zero view box counts as none given. ParseSvgDocument sets the same value if it can't
    // read the attribute.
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
    // This destroys an earlier gradient of the same name, so it must happen before
    // ResolveReferences, which hands out pointers to the gradients.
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

namespace
{
// A few nested uses can multiply to more than any machine can draw. Counts every element as often as it is drawn.
bool IsModest(const SvgNode& document)
{
    // Ten uses of one shape in a group, ten uses of that group in the next one, and so on, count
    // as 21, 221, 2221...: the sixth level comes to 2222221 and is refused.
    constexpr double MaxElements = 1e6;
    constexpr int DeepestUse = 200; // drawing is recursive
    struct Size
    {
        double elements = 1;
        int depth = 1;
    };
    std::unordered_map<const SvgNode*, Size> sizes;
    const std::vector<const SvgNode*> none;
    std::vector<const SvgNode*> waiting{&document};
    // A depth-first walk without recursion: a node stays on the stack until the sizes of its
    // children are known, and only then gets its own. It ends only if the links form no circle, so
    // ResolveUses has to keep circles out first.
    while (!waiting.empty())
    {
        const SvgNode* node = waiting.back();
        const SvgGroup* group = node->AsGroup();
        Size size;
        bool isKnown = true;
        for (const SvgNode* child : group ? group->children : none)
        {
            const auto known = sizes.find(child);
            if (known == sizes.end())
            {
                waiting.push_back(child);
                isKnown = false;
                continue;
            }
            size.elements += known->second.elements;
            size.depth = std::max(size.depth, known->second.depth + 1);
        }
        if (!isKnown)
            continue;
        if (size.elements > MaxElements || size.depth > DeepestUse)
            return false;
        sizes[node] = size;
        waiting.pop_back();
    }
    return true;
}
}

// A use that contains itself stays empty.
void SvgDocument::ResolveUses()
{
    const auto draws = [](const SvgNode* from, const SvgNode* wanted)
    {
        // Keeps a group that is reachable in many ways from being walked more than once.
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
    constexpr size_t MaxUses = 5000;
    // Links are added one at a time, so each check sees the earlier ones. If a use in group "a"
    // already shows "b", a later use in "b" that shows "a" finds the way back and stays empty.
    for (const Use& use : uses)
        if (const SvgNode* target = FindElement(use.id); uses.size() <= MaxUses && target && !draws(target, use.group))
            use.group->children.push_back(target);
    if (uses.size() <= MaxUses && IsModest(*this))
        return;
    Log("A drawing is left out in part: it repeats its elements too often");
    // Empties all uses, not just the costly ones. Elements that are drawn directly remain.
    for (const Use& use : uses)
        use.group->children.clear();
}

void SvgDocument::ResolveGradients()
{
    for (const auto& [id, gradient] : gradients)
    {
        const SvgGradient* giver = gradient.get();
        for (size_t step = 0; step < gradients.size(); ++step) // the chain may be a circle
        {
            const auto next = gradients.find(giver->href);
            if (giver->href.IsEmpty() || next == gradients.end())
                break;
            giver = next->second.get();
            // Only what is still missing is copied, so the nearest gradient in the chain wins.
            if (gradient->stops.empty())
                gradient->stops = giver->stops;
            if (gradient->units == SvgGradient::Units::NotGiven)
                gradient->units = giver->units;
            if (gradient->spread == SvgGradient::Spread::NotGiven)
                gradient->spread = giver->spread;
        }
    }
    // Defaults need a second pass: set in the first one, they would look like given values to a
    // gradient that is handled later and refers to this one.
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
    // An unknown name leaves null here while the kind stays Reference.
    paint->gradient = gradient == gradients.end() ? nullptr : gradient->second.get();
}
}
