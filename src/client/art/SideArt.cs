using Engine;

namespace Art;

/// <summary>Makes the signs besides colour that tell the sides of a battle apart, and the flag of the enemies' leader.</summary>
public static class SideArt
{
    private static readonly int _sideColor = Shader.Id("_SideColor"), _outline = Shader.Id("_Multiple");
    private static readonly Lazy<Mesh> _standard = new(MakeStandard);

    /// <summary>Draws a line in the colour of the side around a figure. Without it, friends and enemies of one faction would look alike.</summary>
    public static void Surround(IEnumerable<Renderer?> figure, bool isOwn) => Surround(figure, isOwn ? Palette.Own : Palette.Enemy);

    public static void Surround(IEnumerable<Renderer?> figure, Color color)
    {
        foreach (var renderer in figure)
            if (renderer != null && renderer.SharedMaterial?.Has(_outline) == true) renderer.Block[_sideColor] = color;
    }

    /// <summary>Makes dark thorns for the corners of an enemy's tile, for players who cannot tell the sides by their colours.</summary>
    public static SceneObject Thorns()
    {
        LightShape shape = new();
        for (var i = 0; i < 6; i++)
        {
            Vector3 At(int corner) => MathF.SinCos(corner * MathF.PI / 3) is var (sin, cos) ? new Vector3(cos, 0, sin) * MarkArt.SideRadius : default;
            Vector3 tip = At(i), up = new(0, 0.055f, 0);
            shape.Fill([up + tip, up + Vector3.Lerp(tip, At(i + 1), 0.24f), up + tip * 0.62f, up + Vector3.Lerp(tip, At(i - 1), 0.24f)], up + tip * 0.9f, Palette.Ink.WithAlpha(0.8f), Palette.Ink.WithAlpha(0.8f));
        }
        SceneObject thorns = new("Thorns", typeof(MeshFilter), typeof(MeshRenderer));
        thorns.Get<MeshFilter>()!.SharedMesh = shape.Build("Thorns");
        thorns.Get<MeshRenderer>()!.SharedMaterial = Materials.Mark;
        return thorns;
    }

    /// <summary>Makes a red flag, which a unit carries on its back. Its cloth has just the height between the bearer's head and whoever stands behind him.</summary>
    public static SceneObject Standard()
    {
        SceneObject standard = new("Standard", typeof(MeshFilter), typeof(MeshRenderer));
        standard.Get<MeshFilter>()!.SharedMesh = _standard.Value;
        var renderer = standard.Get<MeshRenderer>()!;
        renderer.SharedMaterial = Materials.Scenery;
        // A value of its own tells the renderer that the flag moves with its unit.
        renderer.Block[Shader.Id("_Alpha")] = 1f;
        return standard;
    }

    private static Mesh MakeStandard()
    {
        Solid s = new();
        Paint pole = new(Color.Rgb(0x3A2A28), 0.2f), cloth = new(Palette.Enemy, 0.1f), under = new(Palette.Enemy.Dark(0.4f)), gold = new(Palette.Gold, 0.5f, 0.2f);
        s.Limb(pole, new(0, 0, 0), new(0, 2.5f, 0), 0.06f, 0.05f, 6);
        s.Ball(gold, new(0, 2.58f, 0), 0.12f, 0.15f, 0.12f, 8);
        // The cloth is forked, so that it is not taken for a faction's flag.
        s.Sheet(cloth, under, 6, 4, 0.05f, (u, v) => new(0.04f + u * (1.1f - 0.35f * (1 - MathF.Abs(v * 2 - 1))), 2.46f - v * 0.62f, 0.08f * MathF.Sin(u * 6)));
        return s.Bake("Standard", 1.6f);
    }
}
