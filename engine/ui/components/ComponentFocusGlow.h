#pragma once

#include "engine/ui/components/ComponentWindow.h"

namespace Tavrel
{
class ComponentText;

// A frame that lights up while its parent has the focus of the arrow keys; its colour is that of the full glow. A text
// that is its parent glows itself, too.
class ComponentFocusGlow : public ComponentWindow
{
public:
    void Update(float seconds) override;

private:
    static void LightText(ComponentText& text, float strength);
};
}
