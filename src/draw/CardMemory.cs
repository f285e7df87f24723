using System.Collections.Concurrent;
using Engine;
using Texture = Engine.Texture;

namespace Draw;

/// <summary>
/// Something in the memory of the graphics card. It may be dropped on any thread, and is freed when the window draws its next frame.
/// A new window starts with an empty card: what an earlier one held counts as gone.
/// </summary>
internal abstract class CardMemory : IDisposable
{
    private static readonly ConcurrentQueue<CardMemory> _dropped = new();
    private readonly int _home = Window;
    private int _gone;

    public bool Lost => _home != Window || _gone != 0;

    /// <summary>The number of the window that is open, from 1.</summary>
    public static int Window { get; private set; }

    public static void OpenWindow()
    {
        Window++;
        Shaders.OpenWindow();
        Scratch.OpenWindow();
    }

    public static void FreeDropped() { while (_dropped.TryDequeue(out var one)) if (one._home == Window) one.Free(); }

    protected abstract void Free();

    public void Dispose()
    {
        Drop();
        GC.SuppressFinalize(this);
    }

    private void Drop() { if (Interlocked.Exchange(ref _gone, 1) == 0) _dropped.Enqueue(this); }

    ~CardMemory() => Drop();
}

/// <summary>The card's copy of a texture, sent again when the texture has changed.</summary>
internal sealed class CardTexture : CardMemory
{
    public readonly uint Id;
    private readonly bool _mipmaps;
    private readonly PixelFormat _format;
    private int _version;
    private bool _repeats;

    private unsafe CardTexture(Texture texture)
    {
        _format = texture is GlyphPage ? PixelFormat.UncompressedGrayAlpha : PixelFormat.UncompressedR8G8B8A8;
        fixed (byte* data = texture.Pixels) Id = Rlgl.LoadTexture(data, texture.Width, texture.Height, _format, 1);
        _version = texture.Version;
        // Glyph pages get no smaller copies: each glyph has a picture for each size already.
        _mipmaps = !texture.Sharp && texture is not GlyphPage && texture.Width > 16 && texture.Height > 16;
        var filter = texture.Sharp ? TextureFilter.Point : _mipmaps ? TextureFilter.Trilinear : TextureFilter.Bilinear;
        Mip(texture);
        var plain = new Texture2D { Id = Id, Width = texture.Width, Height = texture.Height, Format = _format, Mipmaps = _mipmaps ? 2 : 1 };
        Raylib.SetTextureFilter(plain, filter);
        Raylib.SetTextureWrap(plain, TextureWrap.Clamp);
    }

    private unsafe void Mip(Texture texture)
    {
        int levels;
        if (_mipmaps) Rlgl.GenTextureMipmaps(Id, texture.Width, texture.Height, _format, &levels);
    }

    /// <summary>The card's copy of the texture, which is up to date; null when neither the texture nor the card has any pixels.</summary>
    public static unsafe CardTexture? Of(Texture texture)
    {
        if (texture.Pixels is null) return texture.OnCard as CardTexture is { Lost: false } kept ? kept : null;
        if (texture.OnCard is not CardTexture { Lost: false } card) texture.OnCard = card = new(texture);
        if (card._version == texture.Version)
        {
            texture.Sent();
            return card;
        }
        fixed (byte* data = texture.Pixels) Rlgl.UpdateTexture(card.Id, 0, 0, texture.Width, texture.Height, card._format, data);
        card._version = texture.Version;
        card.Mip(texture);
        texture.Sent();
        return card;
    }

    /// <summary>Lets the texture repeat beyond its edges. By default it ends there, because smoothing would let the opposite edge shine through.</summary>
    public void Repeat()
    {
        if (_repeats) return;
        _repeats = true;
        Raylib.SetTextureWrap(new() { Id = Id }, TextureWrap.Repeat);
    }

    protected override void Free() => Rlgl.UnloadTexture(Id);
}

/// <summary>A page in the memory of the graphics card that cameras draw into.</summary>
internal sealed class CardPage(int width, int height, bool depth) : CardMemory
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
