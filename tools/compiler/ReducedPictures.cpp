/*
 * Writes a picture in full size and, if it can be reduced, a half-size copy with a digest file
 * beside it.
 */
#include "tools/compiler/ReducedPictures.h"

#include "engine/core/Digest.h"
#include "engine/render/DownScaleTextureLoader.h"
#include "engine/render/TextureWriter.h"

namespace Tavrel::ContentCompiler
{
void WriteWithReduced(Job& job, const std::string& path, const TextureImage& image)
{
    const FileBytes file = TextureWriter::WriteCompactFormat(image);
    job.Write(path, file);
    constexpr int Divisor = 2;
    const std::unique_ptr<TextureImage> reduced = ReducePicture(image, Divisor);
    if (!reduced)
        return;
    const std::string reducedPath(DownScaleTextureLoader::GetReducedPath(path.c_str(), Divisor).View());
    job.Write(reducedPath, TextureWriter::WriteCompactFormat(*reduced));
    // The digest is of the full-size file, not of the copy, so it changes when the original's
    // bytes do.
    const Sha256Digest::Value digest = Sha256Digest::Of(file);
    job.Write(reducedPath + ".hash", std::as_bytes(std::span(digest)));
}
}
