/*
 * Keeps a linked list of the references to each record, so a dying record can empty them all.
 */
#include "game/defs/DefRecord.h"

#include "game/defs/DefRef.h"

namespace Tavrel
{
DefRecord::~DefRecord()
{
    // Set(nullptr) unlinks the head, so the loop ends when no reference is left.
    while (references)
        references->Set(nullptr);
}

void DefRefBase::Set(DefRecord* record)
{
    if (record == target)
        return;
    if (target)
    {
        (previous ? previous->next : target->references) = next;
        if (next)
            next->previous = previous;
    }
    target = record;
    previous = nullptr;
    next = record ? record->references : nullptr;
    if (next)
        next->previous = this;
    if (record)
        record->references = this;
}
}
