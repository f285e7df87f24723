using System.Collections.Concurrent;
using Engine;
using Texture = Engine.Texture;

namespace Draw;

/// <summary>
/// Something in the memory of the graphics card. It may be dropped on any thread, and is freed when the window draws its next frame.
/// A new window starts with an empty card: what an earlier one held counts as gone.
/// </summary>
abstract class CardMemory : IDisposable
{
    static readonly ConcurrentQueue<CardMemory> dropped = new();
    readonly int home = Window;
    int gone;

    public bool Lost => home != Window || gone != 0;

    /// <summary>The number of the window, from 1.</summary>
    public static int Window { get; private set; }

    public static void OpenWindow()
    {
        Window++;
        Shaders.OpenWindow();
        Scratch.OpenWindow();
    }

    public static void FreeDropped() { while (dropped.TryDequeue(out var one)) if (one.home == Window) one.Free(); }

    protected abstract void Free();

    public void Dispose()
    {
        Drop();
        GC.SuppressFinalize(this);
    }

    void Drop() { if (Interlocked.Exchange(ref gone, 1) == 0) dropped.Enqueue(this); }

    ~CardMemory() => Drop();
}

/// <summary>The card's copy of a texture, sent again when the texture has changed.</summary>
sealed class CardTexture : CardMemory
{
    public readonly uint Id;
    readonly bool mipmaps;
    readonly PixelFormat format;
    int version;
    bool repeats;

    unsafe CardTexture(Texture texture)
    {
        format = texture is GlyphPage ? PixelFormat.UncompressedGrayAlpha : PixelFormat.UncompressedR8G8B8A8;
        fixed (byte* data = texture.Pixels) Id = Rlgl.LoadTexture(data, texture.Width, texture.Height, format, 1);
        version = texture.Version;
        // Glyphs have a picture for each size already.
        mipmaps = !texture.Sharp && texture is not GlyphPage && texture.Width > 16 && texture.Height > 16;
        var filter = texture.Sharp ? TextureFilter.Point : mipmaps ? TextureFilter.Trilinear : TextureFilter.Bilinear;
        Mip(texture);
        var plain = new Texture2D { Id = Id, Width = texture.Width, Height = texture.Height, Format = format, Mipmaps = mipmaps ? 2 : 1 };
        Raylib.SetTextureFilter(plain, filter);
        Raylib.SetTextureWrap(plain, TextureWrap.Clamp);
    }

    unsafe void Mip(Texture texture)
    {
        int levels;
        if (mipmaps) Rlgl.GenTextureMipmaps(Id, texture.Width, texture.Height, format, &levels);
    }

    /// <summary>Nothing for a texture that nobody has written to.</summary>
    public static unsafe CardTexture? Of(Texture texture)
    {
        if (texture.Pixels is null) return texture.OnCard as CardTexture is { Lost: false } kept ? kept : null;
        if (texture.OnCard is not CardTexture { Lost: false } card) texture.OnCard = card = new(texture);
        if (card.version == texture.Version)
        {
            texture.Sent();
            return card;
        }
        fixed (byte* data = texture.Pixels) Rlgl.UpdateTexture(card.Id, 0, 0, texture.Width, texture.Height, card.format, data);
        card.version = texture.Version;
        card.Mip(texture);
        texture.Sent();
        return card;
    }

    /// <summary>Asked for when coordinates go beyond the texture; others end at their edge, where smoothing would show the far side.</summary>
    public void Repeat()
    {
        if (repeats) return;
        repeats = true;
        Raylib.SetTextureWrap(new() { Id = Id }, TextureWrap.Repeat);
    }

    protected override void Free() => Rlgl.UnloadTexture(Id);
}

/// <summary>A page of the card that cameras draw into.</summary>
sealed class CardPage(int width, int height, bool depth) : CardMemory
{
    public readonly RenderTexture2D Page = Draw.Page.New(width, height, depth);

    public static CardPage Of(RenderTexture texture)
    {
        if (texture.OnCard is CardPage { Lost: false } page) return page;
        texture.OnCard = page = new(texture.Width, texture.Height, texture.Depth);
        return page;
    }

    protected override void Free() => Raylib.UnloadRenderTexture(Page);
}
