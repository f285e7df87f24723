using Engine;

namespace Art;

/// <summary>Makes the signs besides colour that tell the sides of a battle apart.</summary>
public static class SideArt
{
    private static readonly int _sideColor = Shader.Id("_SideColor"), _outline = Shader.Id("_Multiple");

    /// <summary>Draws a dark line around a figure: nearly black with a trace of its side's colour, to which each part of the figure adds its own. A bright one would run together with the figure's own colours and with the lines of its neighbours.</summary>
    public static void Surround(IEnumerable<Renderer?> figure, bool isOwn)
    {
        var color = Color.Rgb(0x07050E).Mix(isOwn ? Palette.Own : Palette.Enemy, 0.05f);
        foreach (var renderer in figure)
            if (renderer != null && renderer.SharedMaterial?.Has(_outline) == true) renderer.Block[_sideColor] = color;
    }

    /// <summary>Makes points that grow inwards from the corners of an enemy's rim, for players who cannot tell the sides by their colours. They are a lighter red, which is seen without colours, too.</summary>
    public static SceneObject Thorns()
    {
        var (shape, color) = (new LightShape(), Palette.Enemy.Light(0.26f));
        for (var i = 0; i < 6; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.PI / 3);
            Vector3 outwards = new(cos, 0, sin), across = new(-sin, 0, cos), up = new(0, 0.055f, 0);
            shape.Fill([up + outwards * 1.66f + across * 0.24f, up + outwards * 1.3f, up + outwards * 1.66f - across * 0.24f], up + outwards * 1.5f, color, color);
        }
        SceneObject thorns = new("Thorns", typeof(MeshFilter), typeof(MeshRenderer));
        thorns.Get<MeshFilter>()!.SharedMesh = shape.Build("Thorns");
        thorns.Get<MeshRenderer>()!.SharedMaterial = Materials.Mark;
        return thorns;
    }
}
