#pragma once

#include <array>
#include <cstddef>
#include <memory>
#include <span>

struct evp_md_ctx_st;
struct evp_md_st;

namespace Tavrel
{
// SHA-256 and SHA-512, fed in pieces of any size. After Finish it can be used again.
template <size_t Size>
class Digest
{
public:
    using Value = std::array<std::byte, Size>;

    Digest();
    void Update(std::span<const std::byte> bytes);
    Value Finish();

    static Value Of(std::span<const std::byte> bytes)
    {
        Digest digest;
        digest.Update(bytes);
        return digest.Finish();
    }

private:
    void Begin();

    std::unique_ptr<evp_md_ctx_st, void (*)(evp_md_ctx_st*)> context;
};

using Sha256Digest = Digest<32>;
using Sha512Digest = Digest<64>;
}
