using Engine;
using Color = Raylib_cs.Color;
using Texture = Engine.Texture;

namespace Draw;

/// <summary>Draws each frame of a world onto a page of its own, which is then shown in the window and can be read again.</summary>
sealed class Painter(World world, IPicture? backdrop)
{
    readonly CanvasPainter canvases = new();
    RenderTexture2D page;

    public void Paint()
    {
        CardMemory.FreeDropped();
        var (width, height) = ((int)world.ScreenSize.X, (int)world.ScreenSize.Y);
        if (page.Texture.Width != width || page.Texture.Height != height)
        {
            if (page.Id != 0) Raylib.UnloadRenderTexture(page);
            page = Page.New(width, height);
            Scene.Over();
            Scene.Resume = null;
            backdrop?.Resize(width, height);
        }
        Scene.Resume = () => Raylib.BeginTextureMode(page);
        Scene.Resume();
        Raylib.ClearBackground(Color.Black);
        Scene.Over();
        backdrop?.Draw((float)world.RealNow);
        canvases.Paint(GraphicList.Collect(world), world.ScreenSize);
        Raylib.EndTextureMode();

        Raylib.BeginDrawing();
        Rlgl.DisableColorBlend();
        Raylib.DrawTexturePro(page.Texture, new(0, 0, width, -height), new(0, 0, width, height), default, 0, Color.White);
        Rlgl.DrawRenderBatchActive();
        Rlgl.EnableColorBlend();
        Raylib.EndDrawing();
    }

    public Texture Capture()
    {
        var picture = new Texture((int)world.ScreenSize.X, (int)world.ScreenSize.Y);
        if (page.Id == 0) picture.Fill(Engine.Color.Black);
        else Read(page.Texture, picture.Own(), opaque: true);
        return picture;
    }

    public static void Read(RenderTexture texture, byte[] pixels) => Read(CardPage.Of(texture).Page.Texture, pixels, opaque: false);

    /// <summary>Rows of a drawn page run from the bottom up already.</summary>
    static unsafe void Read(Texture2D from, byte[] pixels, bool opaque)
    {
        var data = (byte*)Rlgl.ReadTexturePixels(from.Id, from.Width, from.Height, PixelFormat.UncompressedR8G8B8A8);
        new ReadOnlySpan<byte>(data, Math.Min(pixels.Length, from.Width * from.Height * 4)).CopyTo(pixels);
        Raylib.MemFree(data);
        if (opaque) for (var i = 3; i < pixels.Length; i += 4) pixels[i] = 255;
    }

    [System.Runtime.InteropServices.DllImport("libGL.so.1", EntryPoint = "glGetString")]
    static extern unsafe sbyte* GetText(uint name);

    public unsafe string CardName()
    {
        const uint renderer = 0x1F01;
        try { return new(GetText(renderer)); }
        catch (Exception e) when (e is DllNotFoundException or EntryPointNotFoundException) { return "unknown"; }
    }
}
