namespace Engine;

/// <summary>A graphic as the painter needs it. Its corners are in <see cref="Graphic.Quads"/>.</summary>
internal readonly struct GraphicItem(Graphic source, Canvas canvas, Matrix4x4 place, Color tint, Rect? clip, bool blocks)
{
    public readonly Graphic Source = source;

    /// <summary>The outermost canvas. Its camera, if it has one, shows the graphic.</summary>
    public readonly Canvas Canvas = canvas;

    /// <summary>The transformation to pixels of the screen, counted from its lower left corner, or, for a canvas that stands in the world, to the world.</summary>
    public readonly Matrix4x4 Place = place;

    /// <summary>The colour by which the colours of the corners are multiplied.</summary>
    public readonly Color Tint = tint;

    /// <summary>The part of the screen in which the graphic is drawn, in pixels.</summary>
    public readonly Rect? Clip = clip;

    /// <summary>Whether the graphic catches pointers.</summary>
    public readonly bool Blocks = blocks;

    /// <summary>A quick test that spares most graphics their own, slower one.</summary>
    public bool MayHit(Vector2 screen)
    {
        if (!Blocks || Clip?.Contains(screen) == false)
            return false;
        if (Canvas.Mode == CanvasMode.World)
            return true;
        float area = Place.M11 * Place.M22 - Place.M12 * Place.M21;
        if (area == 0)
            return false;
        var by = screen - new Vector2(Place.M41, Place.M42);
        var rect = Source.RectTransform.Rect;
        // The area is a little larger than the rectangle, because the graphic's own test decides.
        float x = (by.X * Place.M22 - by.Y * Place.M21) / area, y = (by.Y * Place.M11 - by.X * Place.M12) / area;
        return x >= rect.X - 1 && x <= rect.Max.X + 1 && y >= rect.Y - 1 && y <= rect.Max.Y + 1;
    }
}

/// <summary>
/// All graphics in the order of drawing: by the sorting of their canvas, and below it parents before children, earlier siblings
/// before later ones.
/// </summary>
internal sealed class GraphicList
{
    private readonly List<GraphicItem> _found = [], _sorted = [];
    private readonly List<Section> _sections = [];
    private readonly List<Canvas> _outermost = [];
    private Canvas _canvas = null!;
    private Matrix4x4 _toPixels;
    private bool _flat;

    /// <summary>A piece of the list whose graphics are sorted together. The graphics of one canvas may lie in several pieces.</summary>
    private record struct Section(long Key, int First, int Count);

    private record struct Rules(float Alpha, bool Blocks, Rect? Clip);

    public static List<GraphicItem> Collect(World world) => world.Part<GraphicList>().Find(world);

    /// <summary>Drops destroyed graphics, which would otherwise stay in memory until all graphics are collected again.</summary>
    /// <returns>How many graphics that were.</returns>
    public int ForgetDestroyed()
    {
        _found.RemoveAll(static it => it.Source == null);
        _outermost.RemoveAll(static it => it == null);
        return _sorted.RemoveAll(static it => it.Source == null);
    }

    private List<GraphicItem> Find(World world)
    {
        _found.Clear();
        _sorted.Clear();
        _sections.Clear();
        _outermost.Clear();
        bool hasInterface = RenderSettings.HasInterface;
        foreach (var c in world.Live<Canvas>())
            if (Canvas.Of(c.Transform.Parent) is null && c.EventCamera is not { Live: false } && (hasInterface || c.IsOfTools || c.Mode == CanvasMode.World))
                Insert(c);
        foreach (var c in _outermost)
        {
            _canvas = c;
            _flat = c.Mode != CanvasMode.World;
            var (_, center) = c.View();
            Matrix4x4.Invert(c.Transform.LocalToWorld, out var toCanvas);
            _toPixels = _flat ? toCanvas * Matrix4x4.CreateScale(c.ScaleFactor) * Matrix4x4.CreateTranslation(new(center, 0)) : Matrix4x4.Identity;
            long key = Key(c);
            int first = _found.Count;
            Walk(c.Transform, new Rules(1, true, null), c.SceneObject.Get<Raycaster>() is { Enabled: true }, key, ref first);
            Close(key, ref first);
        }
        SortSections();
        foreach (var s in _sections)
            for (int i = s.First; i < s.First + s.Count; i++)
                _sorted.Add(_found[i]);
        return _sorted;
    }

    private void Walk(Transform t, Rules rules, bool picked, long key, ref int first)
    {
        var o = t.SceneObject;
        if (o.OwnGroup is { Live: true } group)
            rules = rules with
            {
                Alpha = (group.IgnoreParents ? 1 : rules.Alpha) * group.Alpha,
                Blocks = (group.IgnoreParents || rules.Blocks) && group.BlocksRaycasts,
            };
        if (o.OwnGraphic is { Live: true } graphic)
            _found.Add(new GraphicItem(graphic, _canvas, t.LocalToWorld * _toPixels, graphic.Tint.WithAlpha(graphic.Tint.A * rules.Alpha),
                graphic.Clip is { } own ? Both(rules.Clip, FromCanvas(own)) : rules.Clip, picked && rules.Blocks && graphic.RaycastTarget));
        if (o.OwnMask is { Live: true } && _flat)
            rules.Clip = Both(rules.Clip, Bounds((RectTransform)t));
        var children = t.Children;
        for (int i = 0; i < children.Count; i++)
        {
            var child = children[i];
            if (!child.SceneObject.ActiveSelf)
                continue;
            if (child.SceneObject.OwnCanvas is not { } inner)
            {
                Walk(child, rules, picked, key, ref first);
                continue;
            }
            if (!inner.Live)
                continue;
            bool innerPicked = inner.Get<Raycaster>() is { Enabled: true };
            if (!inner.OverrideSorting)
            {
                Walk(child, rules, innerPicked, key, ref first);
                continue;
            }
            // A canvas with its own sorting is not clipped by the masks around it.
            Close(key, ref first);
            long innerKey = Key(inner);
            Walk(child, rules with { Clip = null }, innerPicked, innerKey, ref first);
            Close(innerKey, ref first);
        }
    }

    private void Close(long key, ref int first)
    {
        if (_found.Count > first)
            _sections.Add(new Section(key, first, _found.Count - first));
        first = _found.Count;
    }

    /// <summary>The sort key of a canvas. Overlays lie in front of all canvases that a camera shows.</summary>
    private long Key(Canvas c) => (_canvas.Mode == CanvasMode.Overlay || _canvas.Camera == null ? 1L << 40 : 0) + c.SortingKey;

    /// <summary>Sorts the pieces. Equal keys keep the order of the tree, and a nearly sorted list costs nothing.</summary>
    private void SortSections()
    {
        for (int i = 1; i < _sections.Count; i++)
        {
            var s = _sections[i];
            int at = i;
            for (; at > 0 && _sections[at - 1].Key > s.Key; at--)
                _sections[at] = _sections[at - 1];
            _sections[at] = s;
        }
    }

    /// <summary>Inserts an outermost canvas: farther ones come first, then those that come earlier in the tree.</summary>
    private void Insert(Canvas c)
    {
        int at = _outermost.Count;
        while (at > 0 && IsBehind(c, _outermost[at - 1]))
            at--;
        _outermost.Insert(at, c);
    }

    private static bool IsBehind(Canvas a, Canvas b) =>
        a.Mode == CanvasMode.Camera && b.Mode == CanvasMode.Camera && a.PlaneDistance != b.PlaneDistance
            ? a.PlaneDistance > b.PlaneDistance
            : ComesFirst(a.Transform, b.Transform);

    private static bool ComesFirst(Transform a, Transform b)
    {
        int depthA = Depth(a), depthB = Depth(b);
        for (; depthA > depthB; depthA--)
            a = a.Parent!;
        for (; depthB > depthA; depthB--)
            b = b.Parent!;
        while (!ReferenceEquals(a.Parent, b.Parent))
            (a, b) = (a.Parent!, b.Parent!);
        // Roots of different scenes have no order between them: the later canvas lies in front.
        return a.Parent is null && a.SceneObject.Home != b.SceneObject.Home ? false : a.SiblingIndex < b.SiblingIndex;
    }

    private static int Depth(Transform t)
    {
        int depth = 0;
        for (var p = t.Parent; p is not null; p = p.Parent)
            depth++;
        return depth;
    }

    private Rect Bounds(RectTransform r)
    {
        var (rect, m) = (r.Rect, r.LocalToWorld * _toPixels);
        return Around(rect, m);
    }

    private Rect? FromCanvas(Rect rect) => _flat ? Around(rect, _canvas.Transform.LocalToWorld * _toPixels) : null;

    private static Rect Around(Rect rect, Matrix4x4 m)
    {
        var a = Vector2.Transform(rect.Min, m);
        var b = Vector2.Transform(new Vector2(rect.X, rect.Max.Y), m);
        var c = Vector2.Transform(rect.Max, m);
        var d = Vector2.Transform(new Vector2(rect.Max.X, rect.Y), m);
        return Rect.MinMax(Vector2.Min(Vector2.Min(a, b), Vector2.Min(c, d)), Vector2.Max(Vector2.Max(a, b), Vector2.Max(c, d)));
    }

    private static Rect? Both(Rect? a, Rect? b)
    {
        if (a is not { } x || b is not { } y)
            return a ?? b;
        var min = Vector2.Max(x.Min, y.Min);
        return Rect.MinMax(min, Vector2.Max(min, Vector2.Min(x.Max, y.Max)));
    }
}
