using Engine;

namespace Art;

/// <summary>Makes the signs besides colour that tell the sides of a battle apart.</summary>
public static class SideArt
{
    private static readonly int _sideColor = Shader.Id("_SideColor"), _outline = Shader.Id("_Multiple");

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
            shape.Fill([up + tip, up + Vector3.Lerp(tip, At(i + 1), 0.17f), up + tip * 0.72f, up + Vector3.Lerp(tip, At(i - 1), 0.17f)], up + tip * 0.9f, Palette.Ink.WithAlpha(0.8f), Palette.Ink.WithAlpha(0.8f));
        }
        SceneObject thorns = new("Thorns", typeof(MeshFilter), typeof(MeshRenderer));
        thorns.Get<MeshFilter>()!.SharedMesh = shape.Build("Thorns");
        thorns.Get<MeshRenderer>()!.SharedMaterial = Materials.Mark;
        return thorns;
    }
}
