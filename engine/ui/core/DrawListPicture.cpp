/*
 * Renders a draw list into a new texture instead of the screen. It captures into a render target,
 * replaces the three global matrices with a mapping from the list's pixels, draws the pieces
 * through a batch, and puts the matrices back, so that a frame in progress continues as before.
 */
#include "engine/ui/core/DrawListPicture.h"

#include "engine/render/MetalShaderManager.h"
#include "engine/render/Texture2DRenderTarget.h"
#include "engine/render/VertBatch.h"

#include <algorithm>

namespace Tavrel
{
SmartPtr<Texture2D> DrawIntoPicture(const DrawList& list, int width, int height)
{
    constexpr int LargestPicture = 4096;
    if (width < 1 || height < 1 || width > LargestPicture || height > LargestPicture)
        return nullptr;
    const SmartPtr<Texture2D> picture = CreateRenderTarget(width, height);
    // Both failures return before any matrix is changed, so there is nothing to restore here.
    if (!picture || !picture->BeginCapture({1, 1, 1}))
        return nullptr;

    MetalShaderManager& matrices = MetalShaderManager::GetInstance();
    const Matrix44 world = matrices.GetWorldMatrix();
    const Matrix44 view = matrices.GetViewMatrix();
    const Matrix44 projection = matrices.GetProjectionMatrix();
    matrices.SetWorldMatrix({});
    matrices.SetViewMatrix({});
    // Maps pixels to the range from -1 to 1, with y pointing down. With a width of 200, x = 50
    // becomes 50 * 2 / 200 - 1 = -0.5, and y = 0 becomes 1, the top edge.
    Matrix44 pixels = Matrix44::Scale({2 / float(width), -2 / float(height), 1});
    pixels.m[12] = -1;
    pixels.m[13] = 1;
    matrices.SetProjectionMatrix(pixels);

    VertBatch batch(std::min(int(list.GetVertexCount()), VertBatch::MostVertices));
    batch.SetLayerCount(1);
    VertBatchLayer& layer = *batch.GetLayer(0);
    int order = 0;
    for (const DrawList::Piece& piece : list.GetPieces())
    {
        const BatchTexture texture(piece.style.texture);
        const BatchTexture* shown = piece.style.texture ? &texture : nullptr;
        if (piece.isFan)
            layer.AddTriangleFan(list.GetVertices(piece), shown, piece.style.effect.Get(), nullptr, piece.style.blend,
                                 ++order);
        else if (!piece.callback)
            layer.AddTriangles(list.GetVertices(piece), shown, piece.style.effect.Get(), nullptr, piece.style.blend,
                               ++order);
    }
    // Has to run before the capture ends and while the pixel matrices are still set.
    layer.Draw(true);

    picture->EndCapture(nullptr);
    matrices.SetWorldMatrix(world);
    matrices.SetViewMatrix(view);
    matrices.SetProjectionMatrix(projection);
    return picture;
}
}
