namespace Engine;

[Listed]
public sealed class Light : Behaviour
{
    public Color Color { get; set; } = Color.White;
    public float Intensity { get; set; } = 1;
    public float Range { get; set; } = 10;
}

/// <summary>A soft patch of shade on the ground, as of a cloud. Nothing else gets darker.</summary>
[Listed]
public sealed class GroundShade : Behaviour
{
    /// <summary>From its middle to its edges.</summary>
    public Vector2 Reach { get; set; } = new(6, 4);

    /// <summary>From 0 to 1, as dark as what a figure casts.</summary>
    public float Strength { get; set; } = 0.5f;
}

/// <summary>Draws nothing; others read its settings.</summary>
public sealed class Projector : Behaviour
{
    public Material? Material { get; set; }
    public float Size { get; set; } = 10;
}

/// <summary>
/// The light of a place: direction and colour of the main light, light that the ground throws back, light on the edges of what stands, and the
/// colour of far ground. The light of the sky is <see cref="RenderSettings.Ambient"/>. Colours may be brighter than 1.
/// </summary>
public sealed record Mood(Vector3 Key, Vector3 KeyColor, Vector3 Bounce, Vector3 Rim, Vector3 Haze)
{
    public static readonly Mood
        Day = new(new(-0.52f, 0.74f, -0.42f), new(1.20f, 1.08f, 0.90f), new(0.30f, 0.22f, 0.20f), new(0.75f, 0.90f, 1.15f), new(0.20f, 0.17f, 0.25f)),
        Stage = new(new(-0.48f, 0.58f, -0.66f), new(1.22f, 1.10f, 0.96f), new(0.22f, 0.16f, 0.26f), new(0.70f, 1.15f, 1.60f), new(0.05f, 0.07f, 0.15f));
}

/// <summary>The look of everything; who changes it restores it.</summary>
public static class RenderSettings
{
    /// <summary>Of the picture's width and height.</summary>
    public static float Scale { get => Now.Scale; set => Now.Scale = value; }
    /// <summary>Whether figures and things cast any.</summary>
    public static bool HasShade { get => Now.HasShade; set => Now.HasShade = value; }
    public static float AmbientIntensity { get => Now.AmbientIntensity; set => Now.AmbientIntensity = value; }
    public static Color Ambient { get => Now.Ambient; set => Now.Ambient = value; }

    public static Mood Mood { get => Now.Mood; set => Now.Mood = value; }

    /// <summary>Frames a second.</summary>
    public static int TargetRate { get => Now.TargetRate; set => Now.TargetRate = value; }

    /// <summary>From 0, for slow devices, to 2: how many points are drawn for each that is seen.</summary>
    public static int Quality { get => Now.Quality; set => Now.Quality = value; }

    /// <summary>Without it one point is drawn for each that is seen, whatever the quality.</summary>
    public static bool IsSmooth { get => Now.IsSmooth; set => Now.IsSmooth = value; }

    /// <summary>Without it the same is true of whatever moves only.</summary>
    public static bool HasFineUnits { get => Now.HasFineUnits; set => Now.HasFineUnits = value; }

    /// <summary>What is done to the finished picture of a scene: bright spots shine, edges are dark, colours and contrast are strong.</summary>
    public static bool HasPostEffects { get => Now.HasPostEffects; set => Now.HasPostEffects = value; }

    /// <summary>Without it only the world is seen, and canvases that stand in it. Those of tools stay: see <see cref="Canvas.IsOfTools"/>.</summary>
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
