namespace Engine;

public sealed class Light : Behaviour
{
    public Color Color { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float Intensity { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float Range { get => throw Missing.Member(); set => throw Missing.Member(); }
}

/// <summary>Draws nothing; others read its settings.</summary>
public sealed class Projector : Behaviour
{
    public Material? Material { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float Size { get => throw Missing.Member(); set => throw Missing.Member(); }
}

/// <summary>The look of everything; who changes it restores it.</summary>
public static class RenderSettings
{
    public static float Scale { get => throw Missing.Member(); set => throw Missing.Member(); }
    public static float ShadowDistance { get => throw Missing.Member(); set => throw Missing.Member(); }
    public static float FogStart { get => throw Missing.Member(); set => throw Missing.Member(); }
    public static float FogEnd { get => throw Missing.Member(); set => throw Missing.Member(); }
    public static float AmbientIntensity { get => throw Missing.Member(); set => throw Missing.Member(); }
    public static Color Fog { get => throw Missing.Member(); set => throw Missing.Member(); }
    public static Color Ambient { get => throw Missing.Member(); set => throw Missing.Member(); }
    public static int TargetRate { get => throw Missing.Member(); set => throw Missing.Member(); }
    public static int Quality { get => throw Missing.Member(); set => throw Missing.Member(); }
}
