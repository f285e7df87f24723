namespace Engine;

/// <summary>Fits the canvas to a reference size.</summary>
public sealed class CanvasScaler : Behaviour
{
    public Vector2 Reference { get => throw Missing.Member(); set => throw Missing.Member(); }

    /// <summary>0 matches the width, 1 the height.</summary>
    public float Match { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool Expand { get => throw Missing.Member(); set => throw Missing.Member(); }
}

/// <summary>A canvas without one is not picked.</summary>
public sealed class Raycaster : Behaviour;

public sealed class CanvasGroup : Behaviour
{
    public float Alpha { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool Interactable { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool BlocksRaycasts { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool IgnoreParents { get => throw Missing.Member(); set => throw Missing.Member(); }
}

/// <summary>Clips drawing and picking below it.</summary>
public sealed class RectMask : Behaviour;
