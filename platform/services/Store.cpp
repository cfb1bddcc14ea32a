#include "platform/services/Store.h"

#include <cmath>
#include <cstdio>

namespace Services
{
void Store::RequestProducts(const std::set<std::string>& ids)
{
    for (const std::string& id : ids)
    {
        const float price = prices(id);
        if (price <= 0)
            continue;
        const long cents = std::lround(double(price) * 100);
        char text[32];
        std::snprintf(text, sizeof text, "$%ld.%02ld", cents / 100, cents % 100);
        found.push_back({id, price, text, "US"});
    }
}
}
