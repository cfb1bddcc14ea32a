#pragma once

#include "engine/ui/components/ComponentWindow.h"

namespace Tavrel
{
class ComponentText;

// A frame that lights up while its parent has the controller's focus. Its colour is that of the full glow. If the
// parent is a text, the text glows, too.
class ComponentFocusGlow : public ComponentWindow
{
public:
    void Update(float seconds) override;

private:
    static void LightText(ComponentText& text, float strength);
};
}
