#pragma once

namespace App
{

// Notices when the system runs short of memory: when programs have to wait because there is none left.
class MemoryWatch
{
public:
    MemoryWatch();
    MemoryWatch(const MemoryWatch&) = delete;
    MemoryWatch& operator=(const MemoryWatch&) = delete;
    ~MemoryWatch();

    bool TakeWarning() const; // true once per shortage; always false on systems without such reports

private:
    int pressure = -1;
};

}
