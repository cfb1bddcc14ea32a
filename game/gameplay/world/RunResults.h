#pragma once

namespace Tavrel
{
// How the next results are counted and shown, as scripts have said it before the run ended.
struct RunResults
{
    static RunResults& GetInstance()
    {
        static RunResults results;
        return results;
    }

    bool keepsXp = false;     // the laboratory adds no experience of its own
    bool isAdSkipped = false; // no advertisement multiplies them
};
}
