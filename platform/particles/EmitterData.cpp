/*
 * Holds the two calculations that prepare emitter data for running. CountMaxLiving estimates how
 * many particles a spray needs room for, which both the reader's limit and the emitter's reserved
 * memory rely on. FitTo turns the names of pictures into atlas pages, texture coordinates and
 * edges, and has to run before anything is drawn.
 */
#include "platform/particles/EmitterData.h"

#include <algorithm>
#include <cmath>

namespace Particles
{

// Counts the full rounds within the longest life, then the share of one more. For a life of 2.5,
// rounds of 1 second and 10 particles over the whole round: 20 + 5 + 1 = 26. The cap keeps the
// conversion to int in range.
int Spray::CountMaxLiving(float round) const
{
    const float rounds = std::floor(life.high / round);
    const float rest = life.high - rounds * round;
    const float part = rest < duration ? rest / duration : 1;
    return int(std::min(rounds * float(count) + std::ceil(part * float(count)) + 1, 1e6f));
}

bool FitTo(const Formats::Atlas& atlas, std::vector<EmitterData>& emitters, std::string& error)
{
    for (EmitterData& emitter : emitters)
        for (Spray& spray : emitter.sprays)
            for (Picture& picture : spray.pictures)
            {
                const int index = atlas.Find(picture.name);
                if (index < 0)
                {
                    // Pictures before this one have been changed already, so the emitters are only
                    // partly fitted after a failure.
                    error = "emitter " + emitter.name + ": there is no picture \"" + picture.name + '"';
                    return false;
                }
                const Formats::Atlas::Part& part = atlas.parts[size_t(index)];
                const Formats::Atlas::Page& page = atlas.pages[size_t(part.page)];
                picture.page = part.page;
                picture.textureLeft = part.x / float(page.width);
                picture.textureTop = part.y / float(page.height);
                picture.textureRight = (part.x + part.width) / float(page.width);
                picture.textureBottom = (part.y + part.height) / float(page.height);
                picture.left = part.left;
                picture.top = part.top;
                // The atlas has sizes in pixels but edges in units: from -8, 32 pixels at 2 per
                // unit reach to 8.
                picture.right = part.left + part.width / part.pixelsPerUnit;
                picture.bottom = part.top + part.height / part.pixelsPerUnit;
            }
    return true;
}

}
