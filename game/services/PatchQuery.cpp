#include "game/services/PatchQuery.h"

namespace Tavrel
{
PatchQuery& PatchQuery::GetInstance()
{
    static PatchQuery query;
    return query;
}

void PatchQuery::Update()
{
    if (answer == Answer::None)
        answer = server ? server() : Answer::UpToDate;
}
}
