#pragma once

#include "engine/core/RsaPublicKey.h"

#include <filesystem>

struct evp_pkey_st;

namespace Signing
{
// The private key that signs what the game downloads. It must never be added to the project.
class PrivateKey
{
public:
    static PrivateKey Generate();
    static std::optional<PrivateKey> Load(const std::filesystem::path& file);
    bool Save(const std::filesystem::path& file) const; // readable by its owner only; never replaces a file

    Tavrel::FileBytes Sign(std::span<const std::byte> data) const; // 128 bytes
    Tavrel::FileBytes GetModulus() const;
    Tavrel::FileBytes GetExponent() const;
    Tavrel::RsaPublicKey GetPublicKey() const { return {GetModulus(), GetExponent()}; }

private:
    using Handle = std::shared_ptr<evp_pkey_st>;
    explicit PrivateKey(Handle key) : key(std::move(key)) {}
    Tavrel::FileBytes GetNumber(const char* name) const;

    Handle key;
};
}
