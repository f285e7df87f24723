namespace Engine;

/// <summary>Scales an outermost canvas so that it fits a reference size.</summary>
[NeedsRect, StepIn(Phase.Devices)]
public sealed class CanvasScaler : Behaviour
{
    public Vector2 Reference { get; set => Set(ref field, value); } = new(1080, 1920);

    /// <summary>The reference size for screens that are wider than high; without it both shapes use the same.</summary>
    public Vector2? WideReference { get; set => Set(ref field, value); }

    /// <summary>Which side of the reference size counts: 0 the width, 1 the height, and anything between both.</summary>
    public float Match { get; set => Set(ref field, value); }

    /// <summary>Keeps the whole reference size visible, whatever the shape of the screen.</summary>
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

/// <summary>Lets pointers reach the graphics of its canvas.</summary>
[NeedsRect]
public sealed class Raycaster : Behaviour;

/// <summary>Fades, or switches off, everything below it.</summary>
[NeedsRect]
public sealed class CanvasGroup : Behaviour
{
    public float Alpha { get; set; } = 1;
    public bool Interactable { get; set => Set(ref field, value); } = true;
    public bool BlocksRaycasts { get; set; } = true;

    /// <summary>Whether the groups above this one no longer count for what is below it.</summary>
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

/// <summary>Hides what lies outside its rectangle, for the eye and for pointers.</summary>
[NeedsRect]
public sealed class RectMask : Behaviour;
