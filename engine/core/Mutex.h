#pragma once

#include <mutex>

namespace Tavrel
{
// The engine's mutex. It is recursive: the thread that holds it may lock it again.
using Mutex = std::recursive_mutex;
using MutexLock = std::lock_guard<Mutex>;
}
