/*
 * Holds its items either in one or in many, never in both. The first push_back into an empty list
 * fills one, and the next moves that item into many. From then on many is used until it is empty,
 * even for a single item.
 */
#pragma once

#include <algorithm>
#include <optional>
#include <utility>
#include <vector>

namespace Tavrel
{
// A list that usually has one item, which is stored without allocating memory.
template <typename T>
class ShortList
{
public:
    T* begin() { return !many.empty() ? many.data() : one ? &*one : nullptr; }
    const T* begin() const { return const_cast<ShortList*>(this)->begin(); }
    T* end() { return begin() + size(); }
    const T* end() const { return begin() + size(); }
    size_t size() const { return many.empty() ? one.has_value() : many.size(); }
    bool empty() const { return size() == 0; }

    void push_back(T item)
    {
        if (empty())
        {
            one = std::move(item);
            return;
        }
        // The first item moves to other memory here, so earlier pointers and iterators become
        // invalid.
        if (many.empty())
            many.push_back(std::move(*std::exchange(one, std::nullopt)));
        many.push_back(std::move(item));
    }
    void clear()
    {
        one.reset();
        many.clear();
    }
    template <typename Predicate>
    bool RemoveIf(Predicate isUnwanted)
    {
        if (one && isUnwanted(*one))
        {
            one.reset();
            return true;
        }
        return std::erase_if(many, isUnwanted) > 0;
    }

private:
    std::optional<T> one;
    std::vector<T> many;
};
}
