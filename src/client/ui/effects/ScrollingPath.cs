using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>Moves a texture along by shifting the texture coordinates that a shape was made with.</summary>
public readonly struct UVAnimatorJob(List<Vertex> corners, float offset)
{
    public void Execute()
    {
        foreach (ref var corner in System.Runtime.InteropServices.CollectionsMarshal.AsSpan(corners)) corner.Uv.X += offset;
    }
}

/// <summary>Lets the texture of a path on a map run along it. The texture has to be one that repeats, with nothing else in it.</summary>
public sealed class MachinesOfWarEventCampaignSplineModifier : Behaviour
{
    /// <summary>Widths of the texture in a second.</summary>
    [FromView] public float scrollSpeed = 1;

    protected override void OnEnabled()
    {
        if (Get<PathStrip>() is { } strip) strip.Modifier = MakeModifierJob;
    }

    protected override void OnDisabled()
    {
        if (Get<PathStrip>() is { } strip) strip.Modifier = null;
    }

    protected override void OnLateFrame() => Get<PathStrip>()?.Rebuild();

    private void MakeModifierJob(List<Vertex> corners) => new UVAnimatorJob(corners, Clock.Now * scrollSpeed % 1).Execute();
}
