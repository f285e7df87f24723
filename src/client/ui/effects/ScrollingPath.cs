using Engine;

namespace KalnClient;

/// <summary>Scrolls a texture by shifting the original texture coordinates of a shape.</summary>
public readonly struct UVAnimatorJob(List<Vertex> corners, float offset)
{
    public void Execute()
    {
        foreach (ref var corner in System.Runtime.InteropServices.CollectionsMarshal.AsSpan(corners)) corner.Uv.X += offset;
    }
}

/// <summary>Lets a texture run along a path on a map. The texture has to be repeatable and must not share an atlas.</summary>
public sealed class MachinesOfWarEventCampaignSplineModifier : Behaviour
{
    private const int Pixels = 32;

    /// <summary>A white arrow that points along the path.</summary>
    public static Sprite Arrow => field ??= MakeArrow();

    /// <summary>The speed in widths of the texture a second.</summary>
    public float scrollSpeed = 1;

    protected override void OnEnabled()
    {
        if (Get<PathStrip>() is { } strip) strip.Modifier = MakeModifierJob;
    }

    protected override void OnDisabled()
    {
        if (Get<PathStrip>() is { } strip) strip.Modifier = null;
    }

    protected override void OnLateFrame() => Get<PathStrip>()?.Rebuild();

    private static Sprite MakeArrow()
    {
        const float thick = 7, reach = 12;
        Texture texture = new(Pixels, Pixels);
        var colors = new Color[Pixels * Pixels];
        for (var i = 0; i < colors.Length; i++)
        {
            // The arrow's sides slant backwards from its tip.
            var behind = 24 - i % Pixels - MathF.Abs(i / Pixels + 0.5f - Pixels / 2f) * reach / (Pixels / 2f);
            colors[i] = Color.White with { A = Math.Clamp(MathF.Min(behind, thick - behind) + 0.5f, 0, 1) };
        }
        texture.Write(colors);
        return new Sprite(texture, new Rect(0, 0, Pixels, Pixels), default) { Name = "Arrow" };
    }

    private void MakeModifierJob(List<Vertex> corners) => new UVAnimatorJob(corners, Clock.Now * scrollSpeed % 1).Execute();
}
