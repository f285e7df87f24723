using System.Collections.Concurrent;

namespace Engine.Views;

/// <summary>The parts of a view in which its elements are placed.</summary>
public sealed class Frame(RectTransform root, RectTransform header, RectTransform body, RectTransform footer)
{
    internal Component? Owner;

    /// <summary>For each class of records the object in which the default view has placed its elements.</summary>
    internal readonly List<(Type Kind, SceneObject Place)> RecordPlaces = [];

    public RectTransform Root => root;

    /// <summary>Holds titles; on a card what stands left, such as pictures.</summary>
    public RectTransform Header => header;
    public RectTransform Body => body;

    /// <summary>Holds buttons; on a card what stands right.</summary>
    public RectTransform Footer => footer;

    /// <summary>Makes the marked fields of each record. They replace those that the default view made for the same field.</summary>
    public List<R> Records<R>(int count, Action<R, int> fill) where R : new()
    {
        var (parent, name) = ((Transform)Body, typeof(R).Name);
        int known = RecordPlaces.FindIndex(p => p.Kind == typeof(R));
        if (known >= 0)
        {
            var old = RecordPlaces[known].Place;
            (parent, name) = (old.Transform.Parent ?? Body, old.Name);
            RecordPlaces.RemoveAt(known);
            EngineObject.DestroyNow(old);
        }
        var place = Elements.Group(name, parent);
        var records = new List<R>();
        for (int i = 0; i < count; i++)
        {
            var record = new R();
            new ViewBuilder(Owner!, this).FillRecord(record, Elements.Group($"{name}{i + 1}", place.Transform));
            fill(record, i);
            records.Add(record);
        }
        return records;
    }

    public T Add<T>(string name, string style, Transform parent) where T : Component
    {
        var made = (T)Elements.Make(typeof(T), name, parent);
        return made.Style(style);
    }
}

/// <summary>Chooses the frame for views by their base class. The nearest base class decides; by default a view is a card.</summary>
public static class Frames
{
    private static readonly ConcurrentDictionary<Type, Func<SceneObject, Frame>> _all = new();

    public static void For<T>(Func<SceneObject, Frame> make) where T : Component => _all[typeof(T)] = make;

    internal static Func<SceneObject, Frame>? Of(Type type)
    {
        for (Type? t = type; t is not null; t = t.BaseType)
            if (_all.TryGetValue(t, out var make))
                return make;
        return null;
    }

    /// <summary>A window in the middle of darkened surroundings: title and close button, content that scrolls when it is long, and buttons.</summary>
    public static Frame Popup(SceneObject o)
    {
        var root = Canvas(o);
        var scrim = Elements.New<Image>("Scrim", root).Style("scrim");
        Elements.Stretch(scrim.RectTransform);
        scrim.SceneObject.Add<LayoutElement>().Ignore = true;
        var column = o.Add<VerticalLayout>();
        (column.Padding, column.ChildAlignment, column.ControlWidth) = (new Edges(60, 60, 140, 140), Align.MiddleCenter, false);
        var panel = (RectTransform)Elements.New<Image>("Panel", root).Transform;
        panel.SizeDelta = new(940, 600);
        var inner = panel.SceneObject.Add<VerticalLayout>();
        (inner.ExpandWidth, inner.ChildAlignment) = (true, Align.UpperCenter);
        panel.Style("panel");
        var top = Row("Top", panel, 96);
        var header = Row("Header", top, 96);
        header.Get<LayoutElement>()!.FlexibleWidth = 1;
        header.Get<HorizontalLayout>()!.ChildAlignment = Align.MiddleLeft;
        CloseButton(top);
        return new Frame(root, header, Scrolling("Body", panel), Buttons(panel));
    }

    /// <summary>A page that fills the screen, with room for the bars above and below. In a wide window it is not much wider than on a telephone.</summary>
    public static Frame Page(SceneObject o, float above = 104, float below = 180)
    {
        var root = Canvas(o);
        var back = Elements.New<Image>("Backdrop", root).Style("scrim");
        back.Color = Theme.Color("night");
        Elements.Stretch(back.RectTransform);
        var page = (RectTransform)Elements.New<VerticalLayout>("Page", root).Transform;
        Elements.Stretch(page);
        var column = page.Get<VerticalLayout>()!;
        (column.Padding, column.Spacing, column.ExpandWidth) = (new Edges(24, 24, above + 24, below + 24), 16, true);
        o.Add<PageWidth>().Page = page;
        var header = Row("Header", page, 96);
        header.Get<HorizontalLayout>()!.ChildAlignment = Align.MiddleLeft;
        return new Frame(root, header, Column("Body", page), Buttons(page));
    }

    internal static Button CloseButton(Transform parent)
    {
        var close = (Button)Elements.Make(typeof(Button), "CloseButton", parent);
        close.Style("button.close");
        Elements.Sign("close", close.Transform);
        return close;
    }

    private static RectTransform Canvas(SceneObject o)
    {
        var root = o.Add<RectTransform>();
        Elements.Stretch(root);
        var canvas = o.GetOrAddComponent<Canvas>();
        canvas.OverrideSorting = true;
        if (o.Get<Raycaster>() is null)
            o.Add<Raycaster>();
        return root;
    }

    private static RectTransform Row(string name, Transform parent, float height)
    {
        var row = Elements.New<HorizontalLayout>(name, parent);
        (row.Spacing, row.ChildAlignment) = (16, Align.MiddleCenter);
        row.SceneObject.Add<LayoutElement>().MinHeight = height;
        return row.RectTransform;
    }

    /// <summary>A row of buttons that share the width.</summary>
    private static RectTransform Buttons(Transform parent)
    {
        var row = Row("Footer", parent, 0);
        row.Get<HorizontalLayout>()!.ExpandWidth = true;
        return row;
    }

    /// <summary>A column that takes the room that is left over.</summary>
    private static RectTransform Column(string name, Transform parent)
    {
        var column = Elements.New<VerticalLayout>(name, parent);
        (column.Spacing, column.ExpandWidth, column.ChildAlignment) = (16, true, Align.UpperCenter);
        column.SceneObject.Add<LayoutElement>().FlexibleHeight = 1;
        return column.RectTransform;
    }

    private static RectTransform Scrolling(string name, Transform parent)
    {
        var view = Elements.New<ScrollRect>("Scroll", parent);
        view.SceneObject.Add<HitArea>();
        view.SceneObject.Add<RectMask>();
        view.SceneObject.Add<ContentSize>();
        view.SceneObject.Add<LayoutElement>().MinHeight = 120;
        var body = Elements.New<VerticalLayout>(name, view.Transform);
        (body.Spacing, body.ExpandWidth, body.ChildAlignment) = (16, true, Align.UpperCenter);
        (view.Content, view.Horizontal) = (body.RectTransform, false);
        Elements.Top(body.RectTransform);
        return body.RectTransform;
    }
}

/// <summary>Makes a scroll view as high as its content; when there is less room, the content keeps its height and scrolls.</summary>
internal sealed class ContentSize : LayoutGroup
{
    protected override Vector2 Measure(Axis axis) =>
        Children.Count == 0 || axis == Axis.Horizontal ? default : new(0, LayoutQueue.SizeOf(Children[0], axis).Preferred);

    protected override void Arrange(Axis axis)
    {
        // The content keeps its scrolled position.
        if (Children.Count > 0 && axis == Axis.Vertical)
            Children[0].SetSize(axis, LayoutQueue.SizeOf(Children[0], axis).Preferred);
    }
}

/// <summary>Keeps a page narrow in a wide window.</summary>
[NeedsRect]
internal sealed class PageWidth : Behaviour
{
    private const float Widest = 0.75f;

    public RectTransform? Page { get; set; }

    internal override void EngineEnabled() => Fit();
    internal override void EngineRectChanged() => Fit();

    private void Fit()
    {
        if (Page is not { } page || page == null)
            return;
        var size = RectTransform.Rect.Size;
        page.SizeDelta = new(MathF.Min(0, size.Y * Widest - size.X), page.SizeDelta.Y);
    }
}
