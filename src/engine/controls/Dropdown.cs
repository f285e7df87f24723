/*
 * Keeps a chosen index into a list of texts and shows that text on a label. A tap or submit opens
 * a list built afresh from a template, and each item in it sets the index when clicked. Closing
 * destroys that list, whether it comes from a choice, a tap beside it, the escape key or the
 * dropdown being disabled. Index changes go through one method that clamps, refreshes the label
 * and then tells listeners if asked. Fill the options before setting the index, which is clamped
 * to them.
 */
namespace Engine;

/// <summary>Shows the chosen option; a tap opens the list of all, and a tap beside it or the escape key closes it.</summary>
[StepIn(Phase.Pointer)]
public class Dropdown : Selectable, IPointerClick, ISubmit
{
    private const int InFront = 30000;

    /// <summary>
    /// Starts at 0, so the first option shows as chosen before anyone picks one.
    /// </summary>
    [Setting] private int _index;
    private SceneObject? _list;

    /// <summary>
    /// A plain list: changing it updates neither the label nor a list already open. Setting the
    /// index again, even to the same value, refreshes the label.
    /// </summary>
    public List<string> Options { get; } = [];

    /// <summary>The chosen option, or -1.</summary>
    public int Index { get => _index; set => Set(value, true); }

    /// <summary>The label that shows the chosen option.</summary>
    public TextLabel? Label { get; set; }

    /// <summary>The model for the list that opens: inactive, with one item in its "Content" and the item's "Item Label". Without it the dropdown makes a plain one.</summary>
    public RectTransform? Template { get; set; }

    /// <summary>The most options that the open list shows at once.</summary>
    public int MostShown { get; set; } = 8;

    public Signal<int> Changed { get; } = new();
    public bool IsOpen => _list != null;

    /// <summary>The option in the open list that marks the chosen one, or without a choice the first.</summary>
    public Selectable? Marked { get => IsOpen ? field : null; private set; }

    public void SetSilently(int index) => Set(index, false);

    public virtual void OnPointerClick(PointerEvent e) => Flip();
    public virtual void OnSubmit(PointerEvent e) => Flip();

    public void Open()
    {
        if (IsOpen || !Works || Options.Count == 0)
            return;
        // A template made here is stored, so later openings clone the same one.
        var template = Template is { } own && own != null ? own : Template = PlainTemplate();
        _list = new SceneObject("Dropdown List", typeof(RectTransform));
        var all = (RectTransform)_list.Transform;
        all.SetParent(Transform, false);
        (all.AnchorMin, all.AnchorMax, all.SizeDelta) = (default, Vector2.One, default);
        var canvas = _list.Add<Canvas>();
        (canvas.OverrideSorting, canvas.SortingOrder) = (true, InFront);
        _list.Add<Raycaster>();
        // An invisible button behind the list: a tap on it, anywhere beside the options, closes them.
        var rest = new SceneObject("Blocker", typeof(HitArea), typeof(Button));
        rest.Transform.SetParent(all, false);
        ((RectTransform)rest.Transform).SizeDelta = new(20000);
        rest.Get<Button>()!.Clicked.Add(Close);
        var shown = Clone(template, all);
        var content = Find(shown, "Content") ?? shown;
        var item = content.Child(0).SceneObject;
        for (int i = 0; i < Options.Count; i++)
        {
            // The item that came with the template serves option 0; the other options get clones
            // of it.
            var one = i == 0 ? item : Clone(item, content);
            one.Name = $"Item {i}";
            if (Find(one.Transform, "Item Label")?.Get<TextLabel>() is { } label)
                label.Text = Options[i];
            // A copy for each pass: the listeners would otherwise share the loop variable and all
            // choose Options.Count.
            int choice = i;
            one.Get<Button>()?.Clicked.Add(() => Choose(choice));
            if (i == Math.Max(0, _index))
                Marked = one.Get<Button>();
        }
        // With items 40 high and at most 8 shown, 3 options give a height of 120 and 20 options
        // give 320.
        shown.SetSize(Axis.Vertical, ((RectTransform)item.Transform).Rect.Height * Math.Min(Options.Count, MostShown));
        shown.SceneObject.SetActive(true);
        // The content needs its full height before the scroll position is set. With 20 options, 8
        // shown and index 10, that position is 1 - (10 - 4) / 12 = 0.5.
        Layout.RebuildNow((RectTransform)content);
        if (IsBelowWindow((RectTransform)shown))
        {
            // Anchored to the dropdown's top edge with the pivot at its own bottom, the list
            // extends upwards instead.
            var above = (RectTransform)shown;
            (above.AnchorMin, above.AnchorMax, above.Pivot, above.AnchoredPosition) = (new(0, 1), Vector2.One, new(0.5f, 0), default);
        }
        // A long list opens at the chosen option.
        if (shown.Get<ScrollRect>() is { } scroll && Options.Count > MostShown)
            scroll.NormalizedPosition = new(0, 1 - Math.Clamp((float)(_index - MostShown / 2) / (Options.Count - MostShown), 0, 1));
    }

    private bool IsBelowWindow(RectTransform shown)
    {
        // Without a canvas around the dropdown there is nothing to measure against, and the list
        // stays below.
        if (GetInParents<Canvas>()?.Root.Get<RectTransform>() is not { } window)
            return false;
        Vector3[] list = new Vector3[4], edges = new Vector3[4];
        shown.WorldCorners(list);
        window.WorldCorners(edges);
        return list[0].Y < edges[0].Y;
    }

    public void Close()
    {
        Destroy(_list);
        // Hides the list at once, without relying on when the destruction takes effect.
        _list?.SetActive(false);
        _list = null;
    }

    internal override void EngineEnabled()
    {
        base.EngineEnabled();
        Show();
    }

    internal override void EngineDisabled()
    {
        base.EngineDisabled();
        Close();
    }

    internal override void EngineStep()
    {
        if (!IsOpen || !Devices.KeyPressed(Key.Escape))
            return;
        // Takes the key so that the same press doesn't also close the page around the dropdown.
        Devices.Take(Key.Escape);
        Close();
    }

    private void Flip()
    {
        if (IsOpen)
            Close();
        else
            Open();
    }

    private void Choose(int option)
    {
        // Closes first, so listeners of Changed already find the dropdown closed. Picking the
        // option already chosen only closes the list.
        Close();
        Index = option;
    }

    private void Set(int to, bool tell)
    {
        // With 3 options, 7 becomes 2 and -5 becomes -1. The inner Math.Max keeps the upper bound
        // at -1 when there are no options.
        to = Math.Clamp(to, -1, Math.Max(Options.Count - 1, -1));
        // Compared after clamping, so a value out of range that lands on the current index raises
        // nothing.
        bool changed = to != _index;
        _index = to;
        Show();
        if (changed && tell)
            Changed.Send(_index);
    }

    private void Show()
    {
        // The index is checked again because options may have been removed since it was set; the
        // label is then empty.
        if (Label is { } label && label != null)
            label.Text = _index >= 0 && _index < Options.Count ? Options[_index] : "";
    }

    /// <summary>
    /// Searches depth first, starting with the object itself, and returns the first match or null.
    /// </summary>
    private static Transform? Find(Transform under, string name)
    {
        if (under.SceneObject.Name == name)
            return under;
        foreach (var child in under.Children)
            if (Find(child, name) is { } found)
                return found;
        return null;
    }

    private RectTransform PlainTemplate()
    {
        var size = RectTransform.Rect.Size;
        var (list, back) = New<Image>("Template", Transform);
        // The template itself stays inactive; Open activates only the clone.
        list.SceneObject.SetActive(false);
        (list.AnchorMin, list.AnchorMax, list.Pivot, list.SizeDelta) = (default, new(1, 0), new(0.5f, 1), new(0, size.Y));
        (back.Sprite, back.Color) = (Sprite.White, Color.Rgb(0x19223C));
        list.SceneObject.Add<RectMask>();
        var scroll = list.SceneObject.Add<ScrollRect>();
        var (content, column) = New<VerticalLayout>("Content", list);
        (content.AnchorMin, content.AnchorMax, content.Pivot, content.SizeDelta) = (new(0, 1), new(1, 1), new(0.5f, 1), default);
        (column.ExpandWidth, column.ControlHeight) = (true, false);
        // The content grows with its items, which keep their own height because the column doesn't
        // control it.
        content.SceneObject.Add<FitContent>().Height = true;
        (scroll.Content, scroll.Horizontal) = (content, false);
        var (item, face) = New<Image>("Item", content);
        (face.Sprite, face.Color, item.SizeDelta) = (Sprite.White, Color.Rgb(0x2A3659), size);
        item.SceneObject.Add<Button>().Target = face;
        var (text, label) = New<TextLabel>("Item Label", item);
        (text.AnchorMin, text.AnchorMax, text.SizeDelta) = (default, Vector2.One, new(-24, 0));
        (label.Alignment, label.FontSize, label.RaycastTarget) = (Align.MiddleLeft, size.Y * 0.45f, false);
        return list;

        static (RectTransform, T) New<T>(string name, Transform parent) where T : Component
        {
            var o = new SceneObject(name, typeof(T));
            o.Transform.SetParent(parent, false);
            return (o.Get<RectTransform>()!, o.Get<T>()!);
        }
    }
}
