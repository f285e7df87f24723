namespace Engine;

/// <summary>Fits an outermost canvas to a reference size.</summary>
[NeedsRect, StepIn(Phase.Devices)]
public sealed class CanvasScaler : Behaviour
{
    public Vector2 Reference { get; set => Set(ref field, value); } = new(1080, 1920);

    /// <summary>Counts instead where the screen is wider than high. None takes the same for both.</summary>
    public Vector2? WideReference { get; set => Set(ref field, value); }

    /// <summary>0 matches the width, 1 the height.</summary>
    public float Match { get; set => Set(ref field, value); }

    /// <summary>The whole reference size stays visible, whatever the shape of the screen.</summary>
    public bool Expand { get; set => Set(ref field, value); }

    internal override void EngineEnabled() => Scale();
    internal override void EngineStep() => Scale();

    private void Scale()
    {
        if (!Live || Get<Canvas>() is not { Mode: not CanvasMode.World } canvas || canvas.Root != canvas || Reference.X <= 0 || Reference.Y <= 0)
            return;
        var screen = SceneObject.World.ScreenSize;
        var ratio = screen / (screen.X > screen.Y && WideReference is { } wide ? wide : Reference);
        if (ratio.X <= 0 || ratio.Y <= 0)
            return;
        canvas.ScaleFactor = Expand
            ? MathF.Min(ratio.X, ratio.Y)
            : MathF.Pow(ratio.X, 1 - Math.Clamp(Match, 0, 1)) * MathF.Pow(ratio.Y, Math.Clamp(Match, 0, 1));
    }

    private void Set<T>(ref T field, T value)
    {
        field = value;
        Scale();
    }
}

/// <summary>A canvas without one is not picked.</summary>
[NeedsRect]
public sealed class Raycaster : Behaviour;

/// <summary>Rules over everything below it.</summary>
[NeedsRect]
public sealed class CanvasGroup : Behaviour
{
    public float Alpha { get; set; } = 1;
    public bool Interactable { get; set => Set(ref field, value); } = true;
    public bool BlocksRaycasts { get; set; } = true;

    /// <summary>Groups above it no longer count for what is below.</summary>
    public bool IgnoreParents { get; set => Set(ref field, value); }

    internal override void EngineEnabled() => TellControls();
    internal override void EngineDisabled() => TellControls();

    private void Set(ref bool field, bool value)
    {
        if (field == value)
            return;
        field = value;
        if (SceneObject is not null)
            Selectable.RefreshBelow(SceneObject);
    }

    private void TellControls()
    {
        if (!Interactable || IgnoreParents)
            Selectable.RefreshBelow(SceneObject);
    }

    /// <summary>Whether the groups at and above an object let its controls work.</summary>
    internal static bool LetsWork(Transform t)
    {
        for (Transform? at = t; at is not null; at = at.Parent)
        {
            if (at.SceneObject.OwnGroup is not { Enabled: true } group)
                continue;
            if (!group.Interactable)
                return false;
            if (group.IgnoreParents)
                break;
        }
        return true;
    }
}

/// <summary>Clips drawing and picking below it.</summary>
[NeedsRect]
public sealed class RectMask : Behaviour;
