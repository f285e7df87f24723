using Engine;
using Shader = Raylib_cs.Shader;
using Texture = Engine.Texture;

namespace Draw;

/// <summary>How new pixels join those that are there.</summary>
internal static class Blending
{
    private const int SrcAlpha = 0x302, OneMinusSrcAlpha = 0x303, AddUp = 0x8006, Max = 0x8008;

    /// <summary>The usual blending. It also keeps the alpha of a page right, so that the page can be laid over another one (premultiplied).</summary>
    public static void Usual() => Set(SrcAlpha, OneMinusSrcAlpha, 1, OneMinusSrcAlpha);

    /// <summary>For colours that are already multiplied by their alpha.</summary>
    public static void Layered() => Set(1, OneMinusSrcAlpha, 1, OneMinusSrcAlpha);

    /// <summary>For a layer, whose alpha says how much it covers of what lies below. A light adds to the colour and covers nothing.</summary>
    public static void Light(bool adds) => Set(SrcAlpha, adds ? 1 : OneMinusSrcAlpha, adds ? 0 : 1, adds ? 1 : OneMinusSrcAlpha);

    /// <summary>For a page that is opaque everywhere: its alpha is left as it is.</summary>
    public static void OnSolid(bool adds) => Set(SrcAlpha, adds ? 1 : OneMinusSrcAlpha, 0, 1);
    public static void Largest() { Rlgl.SetBlendFactors(1, 1, Max); Rlgl.SetBlendMode(BlendMode.Custom); }

    private static void Set(int color, int belowColor, int alpha, int belowAlpha)
    {
        // The library keeps the mode when only the factors differ.
        Rlgl.SetBlendFactorsSeparate(color, belowColor, alpha, belowAlpha, AddUp, AddUp);
        Rlgl.SetBlendMode(BlendMode.CustomSeparate);
    }
}

/// <summary>What the card holds for the engine's textures.</summary>
internal static class Cards
{
    /// <summary>White for a texture that is missing or empty.</summary>
    public static uint Find(Texture? texture) => texture switch
    {
        null => Rlgl.GetTextureIdDefault(),
        RenderTexture page => CardPage.Of(page).Page.Texture.Id,
        _ => CardTexture.Of(texture)?.Id ?? Rlgl.GetTextureIdDefault(),
    };
}

/// <summary>Whole pictures through a shader.</summary>
internal static class Screens
{
    /// <summary>Draws a picture onto the current page, in place of what is there.</summary>
    public static void Put(Texture2D picture)
    {
        Rlgl.DrawRenderBatchActive();
        Rlgl.DisableColorBlend();
        Raylib.DrawTexturePro(picture, new(0, 0, picture.Width, -picture.Height), new(0, 0, picture.Width, picture.Height), default, 0, Raylib_cs.Color.White);
        Rlgl.DrawRenderBatchActive();
        Rlgl.EnableColorBlend();
    }

    /// <param name="place">Where the picture is put, if it does not fill the page.</param>
    public static void Pass(Shader shader, Texture2D from, RenderTexture2D to, string name, Vector2 value, Rectangle? place = null)
    {
        Raylib.BeginTextureMode(to);
        Rlgl.DrawRenderBatchActive();
        Rlgl.DisableColorBlend();
        Raylib.BeginShaderMode(shader);
        Shaders.Set(shader, name, value);
        Raylib.DrawTexturePro(from, new(0, 0, from.Width, -from.Height), place ?? new(0, 0, to.Texture.Width, to.Texture.Height), default, 0, Raylib_cs.Color.White);
        Raylib.EndShaderMode();
        Rlgl.EnableColorBlend();
        Raylib.EndTextureMode();
    }
}
