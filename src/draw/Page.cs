namespace Draw;

/// <summary>Textures to draw on.</summary>
static class Page
{
    /// <summary>Only solids need depth; without it a page takes half the memory. The depth can be read as a texture.</summary>
    public static unsafe RenderTexture2D New(int width, int height, bool depth = false)
    {
        Texture2D Sized(uint id) => new() { Id = id, Width = width, Height = height, Format = PixelFormat.UncompressedR8G8B8A8, Mipmaps = 1 };
        var page = new RenderTexture2D { Id = Rlgl.LoadFramebuffer(), Texture = Sized(Rlgl.LoadTexture(null, width, height, PixelFormat.UncompressedR8G8B8A8, 1)) };
        Rlgl.FramebufferAttach(page.Id, page.Texture.Id, FramebufferAttachType.ColorChannel0, FramebufferAttachTextureType.Texture2D, 0);
        if (depth)
        {
            page.Depth = Sized(Rlgl.LoadTextureDepth(width, height, false));
            Rlgl.FramebufferAttach(page.Id, page.Depth.Id, FramebufferAttachType.Depth, FramebufferAttachTextureType.Texture2D, 0);
        }
        Raylib.SetTextureFilter(page.Texture, TextureFilter.Bilinear);
        Raylib.SetTextureWrap(page.Texture, TextureWrap.Clamp);
        return page;
    }
}
