#pragma once

#include "engine/render/svg/SvgNode.h"

#include <memory>
#include <unordered_map>

namespace Tavrel
{
// A drawing: its nodes, named elements and gradients.
class SvgDocument final : public SvgGroup
{
public:
    Rectangle GetBounds() const override; // the view box, or from (0, 0) to the end of the drawing
    void SetViewBox(const Rectangle& box) { viewBox = box; }

    // If several nodes have the same name, the first one counts; with gradients the last one.
    void RegisterElementId(const AsciiString& id, const SvgNode* node) { namedNodes.try_emplace(id, node); }
    const SvgNode* FindElement(const AsciiString& id) const; // null for an unknown one
    void SetGradient(const AsciiString& id, std::unique_ptr<SvgGradient> gradient);

    template <typename Node, typename... Arguments>
    Node* Create(Arguments&&... arguments)
    {
        auto node = std::make_unique<Node>(std::forward<Arguments>(arguments)...);
        Node* created = node.get();
        nodes.push_back(std::move(node));
        return created;
    }

    // Makes the group draw the named element, which may come later in the file.
    void AddUse(SvgGroup* group, const AsciiString& id) { uses.push_back({group, id}); }

    void ResolveReferences(); // call it after reading

private:
    struct Use
    {
        SvgGroup* group;
        AsciiString id;
    };

    void ResolveUses();
    void ResolveGradients();
    void ResolvePaint(std::optional<SvgPaint>& paint) const;

    std::vector<std::unique_ptr<SvgNode>> nodes;
    std::unordered_map<AsciiString, const SvgNode*> namedNodes;
    std::unordered_map<AsciiString, std::unique_ptr<SvgGradient>> gradients;
    std::vector<Use> uses;
    Rectangle viewBox;
};
}
