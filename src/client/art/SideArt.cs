using Engine;

namespace Art;

/// <summary>Makes the signs besides colour that tell the sides of a battle apart.</summary>
public static class SideArt
{
    private static readonly int _sideColor = Shader.Id("_SideColor"), _outline = Shader.Id("_Multiple");

    /// <summary>How dark the line around a figure is that nobody has to look at.</summary>
    private const float Quiet = 0.84f;

    /// <summary>Draws a line in the colour of the side around a figure. Without it, friends and enemies of one faction would look alike.</summary>
    public static void Surround(IEnumerable<Renderer?> figure, bool isOwn) => Surround(figure, isOwn ? Palette.Own : Palette.Enemy, standsOut: false);

    /// <param name="standsOut">Whether the line is bright. Bright ones would join neighbours of one side to a single shape, and dark ones part them.</param>
    public static void Surround(IEnumerable<Renderer?> figure, Color color, bool standsOut)
    {
        foreach (var renderer in figure)
            if (renderer != null && renderer.SharedMaterial?.Has(_outline) == true) renderer.Block[_sideColor] = standsOut ? color : color.Dark(Quiet);
    }

    /// <summary>Makes thorns for the corners of an enemy's tile, for players who cannot tell the sides by their colours.</summary>
    public static SceneObject Thorns()
    {
        LightShape shape = new();
        // The ground is darker within the rim, as many enemies are red themselves.
        MarkArt.Glow(shape, MarkArt.SideRadius - 0.17f, 0.052f, Palette.Ink, 0.34f, 0.42f);
        for (var i = 0; i < 6; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.PI / 3);
            Vector3 outwards = new(cos, 0, sin), across = new(-sin, 0, cos);
            var up = new Vector3(0, 0.055f, 0);
            foreach (var (more, tone) in new[] { (0.07f, Palette.Ink.WithAlpha(0.35f)), (0, Color.White) })
                shape.Fill([up + outwards * 1.74f + across * (0.22f + more), up + outwards * (1.34f - 2 * more), up + outwards * 1.74f - across * (0.22f + more)], up + outwards * 1.6f, tone, tone);
        }
        SceneObject thorns = new("Thorns", typeof(MeshFilter), typeof(MeshRenderer));
        thorns.Get<MeshFilter>()!.SharedMesh = shape.Build("Thorns");
        thorns.Get<MeshRenderer>()!.SharedMaterial = Materials.Mark;
        return thorns;
    }
}
