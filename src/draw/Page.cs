namespace Draw;

/// <summary>Textures to draw on.</summary>
internal static class Page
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

/// <summary>
/// Pages that are needed only until the next one is drawn. All share them: on a slow card taking new memory costs more than drawing on it, and each stage of the menus
/// would keep its own.
/// </summary>
internal static class Scratch
{
    /// <summary>In frames: half a minute.</summary>
    private const int LongestRest = 1800;

    /// <summary>So many points may lie there that the last frames did not need: whoever pulls at a window's edge would leave pages of a hundred sizes.</summary>
    private const int MostPoints = 24_000_000, LastFrames = 3;

    private static readonly List<(RenderTexture2D Page, int Last)> _free = [];
    private static int _frame;

    public static RenderTexture2D Take(int width, int height, bool depth = false)
    {
        (width, height) = (Math.Max(1, width), Math.Max(1, height));
        for (var i = _free.Count - 1; i >= 0; i--)
        {
            var page = _free[i].Page;
            if (page.Texture.Width != width || page.Texture.Height != height || page.Depth.Id != 0 != depth) continue;
            _free.RemoveAt(i);
            return page;
        }
        return Page.New(width, height, depth);
    }

    /// <summary>What was drawn there may be used until somebody takes it again.</summary>
    public static void Return(ref RenderTexture2D page)
    {
        if (page.Id != 0) _free.Add((page, _frame));
        page = default;
    }

    public static void EndFrame()
    {
        _frame++;
        Free(LongestRest);
        var points = 0;
        for (var i = _free.Count - 1; i >= 0; i--)
        {
            points += _free[i].Page.Texture.Width * _free[i].Page.Texture.Height;
            if (points > MostPoints && _frame - _free[i].Last > LastFrames) Drop(i);
        }
    }

    /// <summary>Gives the memory of those back that nobody has taken for so many frames.</summary>
    public static void Free(int rest)
    {
        for (var i = _free.Count - 1; i >= 0; i--)
            if (_frame - _free[i].Last >= rest) Drop(i);
    }

    private static void Drop(int index)
    {
        Raylib.UnloadRenderTexture(_free[index].Page);
        _free.RemoveAt(index);
    }

    /// <summary>The card of a new window is empty.</summary>
    public static void OpenWindow() => _free.Clear();
}
