namespace Engine;

[Listed]
public sealed class Light : Behaviour
{
    public Color Color { get; set; } = Color.White;
    public float Intensity { get; set; } = 1;
    public float Range { get; set; } = 10;
}

/// <summary>Draws nothing by itself; the painter reads its settings.</summary>
public sealed class Projector : Behaviour
{
    public Material? Material { get; set; }
    public float Size { get; set; } = 10;
}

/// <summary>
/// The light of a place. Key is the direction of the main light, Bounce the light that the ground throws back, Rim the light on the edges of figures, Haze the colour of far ground. The light of the sky is <see cref="RenderSettings.Ambient"/>. Colours may be brighter than 1.
/// </summary>
public sealed record Mood(Vector3 Key, Vector3 KeyColor, Vector3 Bounce, Vector3 Rim, Vector3 Haze)
{
    public static readonly Mood
        Day = new(new(-0.52f, 0.74f, -0.42f), new(1.20f, 1.08f, 0.90f), new(0.30f, 0.22f, 0.20f), new(0.75f, 0.90f, 1.15f), new(0.20f, 0.17f, 0.25f)),
        Stage = new(new(-0.48f, 0.58f, -0.66f), new(1.22f, 1.10f, 0.96f), new(0.22f, 0.16f, 0.26f), new(0.70f, 1.15f, 1.60f), new(0.05f, 0.07f, 0.15f));
}

/// <summary>Settings for how everything is drawn. Code that changes them for a while restores them.</summary>
public static class RenderSettings
{
    /// <summary>The resolution as a factor for the picture's width and height.</summary>
    public static float Scale { get => Now.Scale; set => Now.Scale = value; }
    /// <summary>Whether figures and things cast shadows.</summary>
    public static bool HasShade { get => Now.HasShade; set => Now.HasShade = value; }
    public static float AmbientIntensity { get => Now.AmbientIntensity; set => Now.AmbientIntensity = value; }
    public static Color Ambient { get => Now.Ambient; set => Now.Ambient = value; }

    public static Mood Mood { get => Now.Mood; set => Now.Mood = value; }

    /// <summary>The wanted number of frames a second.</summary>
    public static int TargetRate { get => Now.TargetRate; set => Now.TargetRate = value; }

    /// <summary>From 0, for slow devices, to 2: how many points are computed for each one on the screen.</summary>
    public static int Quality { get => Now.Quality; set => Now.Quality = value; }

    /// <summary>Whether edges are smoothed. Otherwise one point is computed for each on the screen, whatever the quality.</summary>
    public static bool IsSmooth { get => Now.IsSmooth; set => Now.IsSmooth = value; }

    /// <summary>Whether moving units are drawn with smooth edges too.</summary>
    public static bool HasFineUnits { get => Now.HasFineUnits; set => Now.HasFineUnits = value; }

    /// <summary>Whether the finished picture of a scene gets its effects: bright spots shine, edges are darker, colours and contrast stronger.</summary>
    public static bool HasPostEffects { get => Now.HasPostEffects; set => Now.HasPostEffects = value; }

    /// <summary>Whether the interface is shown. Canvases that stand in the world always are, and so are those of tools: see <see cref="Canvas.IsOfTools"/>.</summary>
    public static bool HasInterface { get => Now.HasInterface; set => Now.HasInterface = value; }

    private static Settings Now => PerWorld<Settings>.Current;

    private sealed class Settings
    {
        public float Scale = 1, AmbientIntensity = 1;
        public Color Ambient = new(0.4f, 0.47f, 0.68f);
        public int TargetRate = 60, Quality = 2;
        public bool HasShade = true, IsSmooth = true, HasFineUnits = true, HasPostEffects = true, HasInterface = true;
        public Mood Mood = Mood.Day;
    }
}
