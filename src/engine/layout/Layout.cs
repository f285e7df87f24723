namespace Engine;

/// <summary>Computes sizes and places that depend on content. What has changed is laid out at the end of the frame, or on request.</summary>
public static class Layout
{
    /// <summary>Lays out an object and everything below it at once.</summary>
    public static void RebuildNow(RectTransform r)
    {
        if (r != null)
            r.SceneObject.World.Part<LayoutQueue>().Rebuild(r);
    }

    public static void MarkDirty(RectTransform r)
    {
        if (r != null && !r.LayoutDirty && LayoutQueue.Matters(r))
            r.SceneObject.World.Part<LayoutQueue>().Add(r);
    }

    /// <summary>Whether the object takes up room that is left over.</summary>
    public static bool Grows(RectTransform r, Axis axis) => LayoutQueue.SizeOf(r, axis).Flexible > 0;

    public static float Preferred(RectTransform r, Axis axis)
    {
        if (r == null)
            return 0;
        LayoutQueue.Measure(r, axis);
        return LayoutQueue.SizeOf(r, axis).Preferred;
    }

    internal static void ChildrenChanged(Transform? parent)
    {
        if (parent is RectTransform r)
            MarkDirty(r);
    }
}

/// <summary>The least size of an object, the size that it would like, and its share in the room that is left over.</summary>
internal readonly record struct SizeRange(float Min, float Preferred, float Flexible);

internal sealed class LayoutQueue : IPhased
{
    // The most rounds of laying out in a frame. Handlers of changed sizes may change sizes in turn, and two that disagree for ever must not stop the frame.
    private const int Rounds = 10;

    private List<RectTransform> _dirty = [], _taken = [];
    private int _arranging;

    public Phase Phase => Phase.Layout;

    public void Add(RectTransform r)
    {
        r.LayoutDirty = true;
        _dirty.Add(r);
    }

    public void Step()
    {
        for (int round = 0; round < Rounds && _dirty.Count > 0; round++)
        {
            (_dirty, _taken) = (_taken, _dirty);
            for (int i = 0; i < _taken.Count; i++)
            {
                // The object may have been laid out together with an earlier one.
                if (!_taken[i].LayoutDirty)
                    continue;
                _taken[i].LayoutDirty = false;
                if (!_taken[i].Destroyed && _taken[i].SceneObject.ActiveInHierarchy)
                    Rebuild(Outermost(_taken[i]));
            }
            _taken.Clear();
        }
    }

    public void Rebuild(RectTransform r)
    {
        var before = r.Rect.Size;
        _arranging++;
        try
        {
            Measure(r, Axis.Horizontal);
            Arrange(r, Axis.Horizontal);
            Measure(r, Axis.Vertical);
            Arrange(r, Axis.Vertical);
        }
        finally
        {
            _arranging--;
        }
        if (r.Rect.Size != before && r.Parent is RectTransform above)
            Layout.MarkDirty(above);
    }

    /// <summary>Called when the size of a layout group was changed from outside. While everything is laid out, the group's turn comes anyway.</summary>
    public static void Resized(RectTransform r)
    {
        if (r.SceneObject.World.Part<LayoutQueue>()._arranging == 0)
            Layout.MarkDirty(r);
    }

    /// <summary>Whether some layout depends on the size of this object.</summary>
    public static bool Matters(RectTransform r) => Arranges(r) || r.SceneObject.Get<FitContent>() is { Enabled: true } || r.Parent is RectTransform p && Arranges(p);

    public static void Measure(RectTransform r, Axis axis)
    {
        if (axis == Axis.Horizontal)
            r.LayoutDirty = false;
        var children = r.Children;
        for (int i = 0; i < children.Count; i++)
            if (children[i] is RectTransform child && child.SceneObject.ActiveSelf)
                Measure(child, axis);
        if (r.SceneObject.OwnLayout is not { Enabled: true } group)
            return;
        group.Gather();
        group.TellMeasure(axis);
    }

    public static SizeRange SizeOf(RectTransform r, Axis axis)
    {
        float min = 0, preferred = 0, flexible = 0;
        LayoutElement? wish = null;
        var components = r.SceneObject.Components;
        for (int i = 1; i < components.Count; i++)
        {
            if (components[i] is not Behaviour { Enabled: true } b)
                continue;
            if (b is LayoutElement e)
                wish ??= e;
            else if (b is LayoutGroup group)
            {
                var s = group.Measured(axis);
                (min, preferred, flexible) = (MathF.Max(min, s.Min), MathF.Max(preferred, s.Preferred), MathF.Max(flexible, s.Flexible));
            }
            else if (b is Graphic g)
                (min, preferred) = (MathF.Max(min, g.LeastSize(axis)), MathF.Max(preferred, g.NaturalSize(axis)));
        }
        if (wish is not null)
        {
            min = (axis == Axis.Horizontal ? wish.MinWidth : wish.MinHeight) ?? min;
            preferred = (axis == Axis.Horizontal ? wish.PreferredWidth : wish.PreferredHeight) ?? preferred;
            flexible = (axis == Axis.Horizontal ? wish.FlexibleWidth : wish.FlexibleHeight) ?? flexible;
        }
        return new SizeRange(min, MathF.Max(min, preferred), flexible);
    }

    private static void Arrange(RectTransform r, Axis axis)
    {
        if (r.SceneObject.Get<FitContent>() is { Enabled: true } fit && (axis == Axis.Horizontal ? fit.Width : fit.Height))
            r.SetSize(axis, SizeOf(r, axis).Preferred);
        if (r.SceneObject.OwnLayout is { Enabled: true } group)
            group.TellArrange(axis);
        var children = r.Children;
        for (int i = 0; i < children.Count; i++)
            if (children[i] is RectTransform child && child.SceneObject.ActiveSelf)
                Arrange(child, axis);
    }

    private static bool Arranges(RectTransform r) => r.SceneObject.OwnLayout is { Enabled: true };

    private static RectTransform Outermost(RectTransform r)
    {
        while (r.Parent is RectTransform above && Arranges(above))
            r = above;
        return r;
    }
}
