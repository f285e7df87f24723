namespace Draw;

/// <summary>Textures to draw on.</summary>
internal static class Page
{
    /// <summary>Makes a page to draw on. Only solids need depth; without it a page takes half the memory. The depth can be read as a texture.</summary>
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

/// <summary>Pages that are needed only for a moment. All code shares them, because on a slow card taking new memory costs more than drawing.</summary>
internal static class Scratch
{
    /// <summary>After this many frames without use a page is given back: half a minute.</summary>
    private const int LongestRest = 1800;

    /// <summary>The most pixels of pages that were not used in the last frames: pulling at a window's edge would otherwise leave pages of a hundred sizes.</summary>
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

    /// <summary>Returns a page. What was drawn on it may be used until another caller takes the page.</summary>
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

    /// <summary>Gives the memory of pages back that no code has taken for this many frames.</summary>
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

    /// <summary>A new window starts with an empty card, so the old pages are gone.</summary>
    public static void OpenWindow() => _free.Clear();
}
