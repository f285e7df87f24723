using Engine;

namespace KalnClient;

// Small components that designers put on elements whose size no layout knows

/// <summary>Makes a layout element ask for the size of another rectangle.</summary>
public sealed class CopyRectSizeToLayoutElement : Behaviour
{
    public RectTransform? RectToCopyFrom;
    public LayoutElement? LayoutElement;
    public bool CopyWidth = true, CopyHeight = true;

    public void CopyRectSize()
    {
        if (RectToCopyFrom != null) LayoutElement?.Ask(RectToCopyFrom.Rect.Size, CopyWidth, CopyHeight);
    }
}

/// <summary>Gives a rectangle the size of another one, plus an optional difference.</summary>
public sealed class CopyRectSizeToRectTransform : Behaviour
{
    public RectTransform? RectToCopyFrom, Target;
    public bool AdjustWidth = true, AdjustHeight = true, EnforceMaxWidth, EnforceMaxHeight;
    public int WidthDelta, HeightDelta, MaxWidth, MaxHeight;

    /// <summary>Whether the source's layout is computed first, and the target's before that. Necessary after a text was changed.</summary>
    public bool PerformForceLayoutCalculationBeforeExecution, PerformTargetForceLayoutCalculationBeforeExecution;

    public void CopyRectSize()
    {
        if (Target != null) Target.SizeDelta = CalculateRectSize();
    }

    /// <summary>Copies the size, for lists of listeners.</summary>
    public void Execute() => CopyRectSize();

    /// <summary>The size for the target. A width that is not adjusted becomes MaxWidth.</summary>
    public Vector2 CalculateRectSize()
    {
        if (RectToCopyFrom == null || Target == null) return default;
        Vector2 size = new(MaxWidth, Target.Rect.Height);
        if (PerformTargetForceLayoutCalculationBeforeExecution) Layout.RebuildNow(Target);
        if (PerformForceLayoutCalculationBeforeExecution) Layout.RebuildNow(RectToCopyFrom);
        if (AdjustWidth) size.X = Cap(RectToCopyFrom.Rect.Width + WidthDelta, EnforceMaxWidth, MaxWidth);
        if (AdjustHeight) size.Y = Cap(RectToCopyFrom.Rect.Height + HeightDelta, EnforceMaxHeight, MaxHeight);
        return size;

        static float Cap(float size, bool isCapped, int max) => isCapped ? MathF.Min(size, max) : size;
    }
}

/// <summary>Base class for components that give an element the size of a text. While the object is hidden they wait until it is shown.</summary>
public abstract class ACopyTMPPreferredSize : Behaviour
{
    public TextLabel? TMPToCopyFrom;
    public Edges Padding;
    public bool AdjustWidth = true, AdjustHeight = true, ForceLayoutRebuild;
    private bool _executeOnEnable;

    public void CopyRectSize()
    {
        _executeOnEnable = !SceneObject.ActiveInHierarchy;
        if (_executeOnEnable || TMPToCopyFrom is not { } text) return;
        if (ForceLayoutRebuild) Layout.RebuildNow(text.RectTransform);
        Give(GetSize(text) + new Vector2(Padding.Horizontal, Padding.Vertical));
    }

    protected virtual Vector2 GetSize(TextLabel text) => text.PreferredSize;
    protected abstract void Give(Vector2 size);

    protected override void OnEnabled()
    {
        if (_executeOnEnable) CopyRectSize();
    }
}

/// <inheritdoc/>
public sealed class CopyTMPPreferredSizeToLayoutElement : ACopyTMPPreferredSize
{
    public LayoutElement? LayoutElement;

    /// <summary>Whether to use the height of the text as it is drawn, after it has adapted to its place.</summary>
    public bool CopyActualHeightInsteadOfPreferred;

    protected override Vector2 GetSize(TextLabel text) => CopyActualHeightInsteadOfPreferred ? text.PreferredSize with { Y = text.DrawnSize.Y } : text.PreferredSize;
    protected override void Give(Vector2 size) => LayoutElement?.Ask(size, AdjustWidth, AdjustHeight);
}

/// <inheritdoc/>
public sealed class CopyTMPPreferredSizeToRectTransform : ACopyTMPPreferredSize
{
    public RectTransform? Target;

    /// <summary>Copies the size, for lists of listeners.</summary>
    public void Execute() => CopyRectSize();

    protected override void Give(Vector2 size)
    {
        if (Target == null) return;
        var now = Target.Rect.Size;
        Target.SizeDelta = new(AdjustWidth ? size.X : now.X, AdjustHeight ? size.Y : now.Y);
    }
}

/// <summary>Keeps the relative size and position of a rectangle within its parent.</summary>
public sealed class RelativeSizePositionKeeper : Behaviour
{
    /// <summary>Whether the values are known. Before that the rectangle is not moved.</summary>
    public bool Initialized;
    public float MinRelativeSize;
    public Vector2 RelativePosition, RelativeSize;

    /// <summary>Stores the present size and position relative to the parent.</summary>
    public void InitializeRelativeValues()
    {
        if (Transform.Parent is not RectTransform { Rect.Size: { X: > 0, Y: > 0 } around }) return;
        RelativePosition = new Vector2(Transform.LocalPosition.X, Transform.LocalPosition.Y) / around;
        RelativeSize = Vector2.Max(RectTransform.Rect.Size / around, new(MinRelativeSize));
        Initialized = true;
    }

    public void UpdateSizePosition()
    {
        if (!Initialized || !ActiveAndEnabled || Transform.Parent is not RectTransform { Rect.Size: var around }) return;
        RectTransform.SetSize(Axis.Horizontal, around.X * RelativeSize.X);
        RectTransform.SetSize(Axis.Vertical, around.Y * RelativeSize.Y);
        Transform.LocalPosition = new(around * RelativePosition, 0);
    }

    protected override void OnEnabled() => UpdateSizePosition();
    protected override void OnParentChanged() => UpdateSizePosition();
    protected override void OnRectChanged() => UpdateSizePosition();
    protected override void OnDisabled() => Layout.MarkDirty(RectTransform);
}

/// <summary>Tells listeners when the size of its rectangle has changed.</summary>
public sealed class OnRectTransformDimensionsChangeCallback : Behaviour
{
    public Signal Callback { get; } = new();

    protected override void OnRectChanged() => Callback.Send();
}

/// <summary>Draws particles in front of a canvas or behind it.</summary>
public sealed class ParticleSystemLayerAdjustment : Behaviour
{
    public ParticleSystem? ParticleSystem;
    public int RelativeSortingOrder;

    public void ShowParticlesInLayerOfCanvas(Canvas canvas)
    {
        if (ParticleSystem != null) ParticleSystem.SortingOrder = canvas.SortingOrder + RelativeSortingOrder;
    }
}

/// <summary>Writes the value of a slider or of anything else that changes.</summary>
public sealed class UpdateTextMeshPro : Behaviour
{
    public TextLabel? Text;
    public string Format = "F2";

    public void UpdateValue(float value)
    {
        if (Text != null) Text.Text = value.ToString(Format, Numbers.Format);
    }
}

internal static class LayoutElementExtensions
{
    /// <summary>Asks for a size in whole units, which is also the least size.</summary>
    public static void Ask(this LayoutElement it, Vector2 size, bool width, bool height)
    {
        if (width) it.PreferredWidth = it.MinWidth = (int)size.X;
        if (height) it.PreferredHeight = it.MinHeight = (int)size.Y;
    }
}
