using Engine;

namespace Art;

/// <summary>Makes the signs besides colour that tell the sides of a battle apart.</summary>
public static class SideArt
{
    private static readonly int _sideColor = Shader.Id("_SideColor"), _outline = Shader.Id("_Multiple");

    /// <summary>Draws a dark line with a trace of the side's colour around a figure. A bright one would run together with the figure's own colours and with the lines of its neighbours.</summary>
    public static void Surround(IEnumerable<Renderer?> figure, bool isOwn)
    {
        var color = (isOwn ? Palette.Own : Palette.Enemy).Dark(0.84f);
        foreach (var renderer in figure)
            if (renderer != null && renderer.SharedMaterial?.Has(_outline) == true) renderer.Block[_sideColor] = color;
    }

    /// <summary>Makes dark notches in the rim of an enemy's tile, at its corners, for players who cannot tell the sides by their colours.</summary>
    public static SceneObject Notches()
    {
        var (shape, color) = (new LightShape(), Palette.Enemy.Dark(0.8f));
        for (var i = 0; i < 6; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.PI / 3);
            Vector3 outwards = new(cos, 0, sin), across = new Vector3(-sin, 0, cos) * 0.05f, up = new(0, 0.055f, 0);
            Vector3 from = up + outwards * (MarkArt.SideRadius - 0.27f), to = up + outwards * MarkArt.SideRadius;
            shape.Quad(from - across, from + across, to + across, to - across, color, color);
        }
        SceneObject notches = new("Notches", typeof(MeshFilter), typeof(MeshRenderer));
        notches.Get<MeshFilter>()!.SharedMesh = shape.Build("Notches");
        notches.Get<MeshRenderer>()!.SharedMaterial = Materials.Mark;
        return notches;
    }
}
