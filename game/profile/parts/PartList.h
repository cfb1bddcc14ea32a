/*
 * Keeps parts of unrelated types in one list by wrapping each in a PartOf behind a common virtual
 * interface. Add builds a part and returns a reference to it; the other calls run through the
 * parts in the order they were added. Merge and CopyFrom pair parts by position, so both lists
 * must have been filled with the same types in the same order.
 */
#pragma once

#include "game/profile/parts/ProfileFields.h"

#include <memory>

namespace Tavrel
{
// Owns the parts of a profile, and saves, merges and copies them all at once.
class PartList
{
public:
    template <typename T, typename... Neighbours>
    T& Add(Neighbours&... neighbours)
    {
        auto part = std::make_unique<PartOf<T>>(neighbours...);
        // Refers into the heap object, so it stays valid when the pointer is moved and the vector
        // grows.
        T& value = part->value;
        parts.push_back(std::move(part));
        return value;
    }

    void Bind(JsonSerializer& json)
    {
        for (const auto& part : parts)
            part->Bind(json);
    }

    // The other profile has the same parts.
    void Merge(const PartList& other, const MergeTerms& terms)
    {
        for (size_t i = 0; i < parts.size(); ++i)
            parts[i]->Merge(*other.parts[i], terms);
    }
    void CopyFrom(const PartList& other)
    {
        for (size_t i = 0; i < parts.size(); ++i)
            parts[i]->CopyFrom(*other.parts[i]);
    }

private:
    struct Part
    {
        virtual ~Part() = default;
        virtual void Bind(JsonSerializer& json) = 0;
        virtual void Merge(const Part& other, const MergeTerms& terms) = 0;
        virtual void CopyFrom(const Part& other) = 0;
    };

    template <typename T>
    struct PartOf final : Part
    {
        template <typename... Neighbours>
        explicit PartOf(Neighbours&... neighbours) : value(neighbours...)
        {
        }

        void Bind(JsonSerializer& json) override { BindFields(value, json); }
        void Merge(const Part& other, const MergeTerms& terms) override { MergeFields(value, ValueOf(other), terms); }
        // Assigns into the existing value, so references handed out by Add stay valid.
        void CopyFrom(const Part& other) override { value = ValueOf(other); }
        // The cast isn't checked at run time; a part of another type at this position would be
        // undefined behaviour.
        static const T& ValueOf(const Part& part) { return static_cast<const PartOf&>(part).value; }

        T value;
    };

    std::vector<std::unique_ptr<Part>> parts;
};
}
