namespace Engine;

[Listed]
public sealed class Light : Behaviour
{
    public Color Color { get; set; } = Color.White;
    public float Intensity { get; set; } = 1;
    public float Range { get; set; } = 10;
}

/// <summary>Draws nothing; others read its settings.</summary>
public sealed class Projector : Behaviour
{
    public Material? Material { get; set; }
    public float Size { get; set; } = 10;
}

/// <summary>The look of everything; who changes it restores it.</summary>
public static class RenderSettings
{
    /// <summary>Of the picture's width and height.</summary>
    public static float Scale { get => Now.Scale; set => Now.Scale = value; }
    public static float ShadowDistance { get => Now.ShadowDistance; set => Now.ShadowDistance = value; }
    public static float FogStart { get => Now.FogStart; set => Now.FogStart = value; }
    public static float FogEnd { get => Now.FogEnd; set => Now.FogEnd = value; }
    public static float AmbientIntensity { get => Now.AmbientIntensity; set => Now.AmbientIntensity = value; }
    public static Color Fog { get => Now.Fog; set => Now.Fog = value; }
    public static Color Ambient { get => Now.Ambient; set => Now.Ambient = value; }

    /// <summary>Frames a second.</summary>
    public static int TargetRate { get => Now.TargetRate; set => Now.TargetRate = value; }
    public static int Quality { get => Now.Quality; set => Now.Quality = value; }

    static Settings Now => PerWorld<Settings>.Current;

    sealed class Settings
    {
        public float Scale = 1, ShadowDistance = 150, FogStart = 100, FogEnd = 300, AmbientIntensity = 1;
        public Color Fog = new(0.5f, 0.5f, 0.5f), Ambient = new(0.4f, 0.47f, 0.68f);
        public int TargetRate = 60, Quality = 2;
    }
}
