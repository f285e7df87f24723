using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>
/// Selects controls by the keyboard. Tab and the arrows go from control to control, and enter taps the framed one; on a slider the left and right arrow change the value. Tab also leaves a text field. The frame disappears when the mouse is used. During a battle this only works in its pause menu: otherwise tab selects heroes, digits choose actions, and the arrows choose targets. Before a battle the arrows move the hero that is being placed.
/// </summary>
internal sealed class KeyFocus
{
    /// <summary>The frame lies above everything else.</summary>
    private const int Order = 5000;

    /// <summary>The height in pixels within which controls count as standing in the same line.</summary>
    private const float Line = 24;

    /// <summary>A list is sorted by the height of its first row, which lies this many pixels below its upper edge.</summary>
    private const float Row = 4 * Line;

    /// <summary>The factor by which sideways distance counts more than distance in the direction of the arrow.</summary>
    private const float Aside = 3;
    private const float Around = 8;

    /// <summary>The number of steps from one end of a slider to the other.</summary>
    private const float Steps = 10;

    private static readonly (Key Row, Key Pad)[] _digits = [.. Enumerable.Range(0, 9).Select(static i => (Key.D1 + i, Key.Keypad1 + i))];
    private static readonly (Key Key, Vector2 By)[] _arrows = [(Key.Up, Vector2.UnitY), (Key.Down, -Vector2.UnitY), (Key.Left, -Vector2.UnitX), (Key.Right, Vector2.UnitX)];

    /// <summary>The selected controls, of which the last one has the frame. Earlier ones are covered by what they have opened, and are selected again when that closes.</summary>
    private readonly List<Selectable> _chosen = [];
    private Selectable? _spent;
    private Vector2 _pointer;
    private Image? _frame;

    /// <summary>The pages that contain the selected control, and the page at which the selection began.</summary>
    private InfiniteScrollRect? _pages;
    private int _firstPage;

    /// <summary>Whether the keys belong to the board, until the hero that was selected among the controls is placed.</summary>
    private bool _isPlacing;

    private bool _isTaught;

    /// <summary>The position to press; null when no control is selected or it can't be reached.</summary>
    public Vector2? Place { get; private set; }

    private static bool IsBack => Devices.KeyHeld(Key.LeftShift) || Devices.KeyHeld(Key.RightShift);
    private static bool IsFighting => RunningBattle.LeadsHeroes?.Invoke() == true && !SceneObject.FindAll<SettingSliders>().Any(static it => it.ActiveAndEnabled);

    private static bool IsTab => Devices.KeyTyped(Key.Tab) && !Devices.KeyHeld(Key.LeftAlt) && !Devices.KeyHeld(Key.RightAlt);

    /// <summary>Has to be called at the end of each frame.</summary>
    /// <param name="text">The text field that is open and gets all keys except tab; null for none.</param>
    public void Update(bool isTyping, InputField? text)
    {
        if (Devices.Fingers.Count > 0 || Devices.Pointer != _pointer || _chosen.Count > 0 && IsFighting) _chosen.Clear();
        _pointer = Devices.Pointer;
        // A tutorial that begins asks for something else than what was selected before.
        var isTaught = Globals.Get()?.tutorialManager?.IsTutorialInSight() == true;
        if (isTaught && !_isTaught) _chosen.Clear();
        _isTaught = isTaught;
        if (text != null ? IsTab && !IsFighting : !isTyping) Move(text);
        if (_chosen is [.., Dropdown { Marked: { } option }]) _chosen.Add(option);
        _chosen.RemoveAll(static it => it == null || it is not { ActiveAndEnabled: true, Interactable: true });
        _isPlacing = _isPlacing && RunningBattle.PlacesHero?.Invoke() == true;
        Place = !_isPlacing && _chosen is [.., var now] ? GoldButton.GetFreePlace(now) : null;
        FollowPages(Place != null ? _chosen[^1].GetInParents<InfiniteScrollRect>() : null);
        ShowFrame();
    }

    /// <summary>
    /// Whether the selected control can be pressed. A button whose action can't be undone is pressed only once for each selection: the next press of the key may only be meant to close what it has opened.
    /// </summary>
    public bool MayPress(Predicate<Button> isDear)
    {
        if (_chosen[^1] is not Button button) return _chosen[^1] is not Slider;
        if (button == _spent) return false;
        _spent = isDear(button) ? button : null;
        return true;
    }

    private void Move(InputField? text)
    {
        var isTab = IsTab;
        var by = Array.Find(_arrows, it => Devices.KeyTyped(it.Key)).By;
        var digit = Array.FindIndex(_digits, static it => Devices.KeyPressed(it.Row) || Devices.KeyPressed(it.Pad));
        if (!isTab && by == default && digit < 0) return;
        if (IsFighting)
        {
            if (isTab) RunningBattle.ChooseNextUnit?.Invoke(IsBack);
            else if (digit >= 0) RunningBattle.TapAbility?.Invoke(digit);
            // With control the key belongs to the developers' tools.
            else if (!KeyboardInputUtil.ControlActive()) RunningBattle.MarkNext?.Invoke(by);
            return;
        }
        _isPlacing = !isTab && by != default && !KeyboardInputUtil.ControlActive() && RunningBattle.PlacesHero?.Invoke() == true;
        if (_isPlacing) RunningBattle.MarkNext?.Invoke(by);
        if (_isPlacing || !isTab && by == default) return;
        if (by.X != 0 && Place != null && _chosen[^1] is Slider slider)
        {
            var step = (slider.Max - slider.Min) / Steps;
            slider.Value += by.X * (slider.Whole ? MathF.Max(1, MathF.Round(step)) : step);
            return;
        }
        if (FindAll() is not { Count: > 0 } all) return;
        if (text != null)
        {
            _chosen.Remove(text);
            _chosen.Add(text);
        }
        // A control that was scrolled out of view is still the starting point, but one that is covered is not.
        var from = _chosen is [.., var last] && all.Contains(last) ? last : null;
        if (FindNext(all, from, by) is not { } next) return;
        if (from != null) _chosen.RemoveAt(_chosen.Count - 1);
        _chosen.Remove(next);
        _chosen.Add(next);
        _spent = null;
        if (text == null) return;
        text.Deactivate();
        if (next is InputField another) another.Activate();
    }

    /// <param name="by">The direction; zero for the next control in reading order.</param>
    private Selectable? FindNext(List<Selectable> all, Selectable? from, Vector2 by)
    {
        while (true)
        {
            var next = from == null ? FindFirst(all) : by != default ? FindBeside(all, from, by) : all[(all.IndexOf(from) + (IsBack ? all.Count - 1 : 1)) % all.Count];
            if (next == null || next == from) break;
            Reveal(next);
            if (by.Y == 0 && from != null) TurnPage(from, next, isAround: by == default);
            if (GoldButton.GetFreePlace(next) != null) return next;
            all.Remove(next);
            if (all.Count == 0) break;
        }
        if (from == null) return null;
        TurnPage(from, from, isAround: false);
        Reveal(from);
        return null;
    }

    /// <param name="isAround">Whether the pages have been gone through completely, so that the selection leaves them.</param>
    private void TurnPage(Selectable from, Selectable to, bool isAround)
    {
        if (to.GetInParents<InfiniteScrollRect>() is not { Interactable: true } pages || pages != from.GetInParents<InfiniteScrollRect>()) return;
        var page = pages.PageOf(to);
        if (page != pages.CurrentIndex() && !(isAround && Math.Abs(page - _firstPage) >= pages.Round)) pages.Get<InfiniteScrollRectSnap>()?.TurnTo(page);
    }

    private void FollowPages(InfiniteScrollRect? pages)
    {
        if (pages == _pages) return;
        if (_pages != null) _pages.IsChosen = false;
        _pages = pages;
        if (pages != null) (pages.IsChosen, _firstPage) = (true, pages.CurrentIndex());
    }

    /// <summary>
    /// The control with which the selection begins: the button that a tutorial marks, or else the main one of the page or popup, but not the one to close it. A button with a price is possible, as the player sees the frame before pressing enter.
    /// </summary>
    private static Selectable FindFirst(List<Selectable> all) =>
        all.Find(static it => it.GetInParents<Dropdown>()?.Marked == it) ?? (Globals.Get()?.tutorialManager?.FindAskedButton() is { } asked ? all.Find(it => it == asked) : null)
        ?? all.Find(static it => it is Button button && GoldButton.IsGold(button) && !GoldButton.NeedsTap(button)) ?? all.Find(static it => it is Button button && GoldButton.IsGold(button))
        ?? all.Find(static it => it.Get<KeysBeginHere>() != null) ?? all.Find(static it => it.GetInParents<PanelPopup>()?.CloseButton != it) ?? all[0];

    /// <summary>All controls that can be selected, in reading order. Those further down in a visible list are included.</summary>
    private static List<Selectable> FindAll()
    {
        List<Selectable> found = [], hidden = [];
        foreach (var control in SceneObject.FindAll<Selectable>())
            if (control is { ActiveAndEnabled: true, Interactable: true, SceneObject.Name: not ("Scrim" or "Blocker") }) (GoldButton.GetFreePlace(control) != null ? found : hidden).Add(control);
        var lists = found.SelectMany(ListsAround).ToHashSet();
        found.AddRange(hidden.Where(it => ListsAround(it).Any(list => lists.Contains(list) && !list.Viewport.OnScreen().Contains(PlaceOf(it)))));
        return [.. Sort(found, null).OrderBy(OnlyTells)];
    }

    /// <summary>Whether a tap on the control only explains it. Such controls are selected last, as the player is looking for something to do.</summary>
    private static bool OnlyTells(Selectable it) => it.Get<Explanation>() is { OpensByTap: true };

    /// <summary>
    /// Sorts controls in reading order. The controls of a list follow each other, at the place of the list's visible part. The tabs of the main pages come last, even where they stand beside the page, as they lead away from it.
    /// </summary>
    private static IEnumerable<Selectable> Sort(IEnumerable<Selectable> all, ScrollRect? within) =>
        from it in all
        group it by FindList(it, within) ?? it.GetInParents<KalnTabs>() ?? (Behaviour)it into piece
        orderby ReadingOrder(piece.Key is ScrollRect list ? PlaceOf(list) : piece.Key is KalnTabs ? default : PlaceOf(piece.First()))
        from it in piece.Key is InfiniteScrollRect pages ? piece.GroupBy(pages.PageOf).OrderBy(static page => page.Key).SelectMany(page => Sort(page, pages)) : piece.Key is ScrollRect inner ? Sort(piece, inner) : piece.OrderBy(static it => ReadingOrder(PlaceOf(it)))
        select it;

    private static (float, float) ReadingOrder(Vector2 place) => (-MathF.Round(place.Y / Line), place.X);
    private static Vector2 PlaceOf(Selectable control) => control.RectTransform.OnScreen().Center;

    private static Vector2 PlaceOf(ScrollRect list) => list.Viewport.OnScreen() is var view ? new(view.Center.X, MathF.Max(view.Center.Y, view.Max.Y - Row)) : default;

    /// <summary>The outermost list around the control that lies within another list; null for none.</summary>
    private static ScrollRect? FindList(Selectable control, ScrollRect? within)
    {
        ScrollRect? found = null;
        foreach (var list in ListsAround(control))
        {
            if (list == within) break;
            found = list;
        }
        return found;
    }

    /// <summary>The lists around a control, the innermost first.</summary>
    private static IEnumerable<ScrollRect> ListsAround(Selectable control)
    {
        for (var list = control.GetInParents<ScrollRect>(); list != null; list = list.Transform.Parent?.GetInParents<ScrollRect>()) yield return list;
    }

    /// <summary>The next control in the direction of an arrow. Within a list it is the next row or page, even if that is not visible yet and another control is nearer.</summary>
    private static Selectable? FindBeside(List<Selectable> all, Selectable from, Vector2 by)
    {
        foreach (var list in ListsAround(from))
            if ((list is InfiniteScrollRect ? by.X != 0 : Vector2.Dot(list.Content.OnScreen().Size - list.Viewport.OnScreen().Size, Vector2.Abs(by)) > 0) && FindNearest(all.Where(it => ListsAround(it).Contains(list)), from, by) is { } next) return next;
        return FindNearest(all.Where(it => ListsAround(it).All(list => ListsAround(from).Contains(list) || list.Viewport.OnScreen().Contains(PlaceOf(it)))), from, by);
    }

    private static Selectable? FindNearest(IEnumerable<Selectable> all, Selectable from, Vector2 by) =>
        all.Select(it => (Control: it, Distance: DistanceTo(it, from, by))).Where(static it => it.Distance < float.MaxValue).OrderBy(it => !OnlyTells(from) && OnlyTells(it.Control)).ThenBy(static it => it.Distance).FirstOrDefault().Control;

    private static float DistanceTo(Selectable to, Selectable from, Vector2 by)
    {
        var (a, b) = (from.RectTransform.OnScreen(), to.RectTransform.OnScreen());
        var ahead = Vector2.Dot(b.Center - a.Center, by);
        var aside = by.X != 0 ? MathF.Max(b.Min.Y - a.Max.Y, a.Min.Y - b.Max.Y) : MathF.Max(b.Min.X - a.Max.X, a.Min.X - b.Max.X);
        // What stands in another line has to lie beyond the edge: else the right arrow would lead upwards from the last button of a line.
        if (ahead < Line / 2 || aside > 0 && ahead < Vector2.Dot(a.Size, Vector2.Abs(by)) / 2) return float.MaxValue;
        return ahead + Aside * MathF.Max(0, aside);
    }

    private static void Reveal(Selectable control)
    {
        foreach (var list in ListsAround(control)) Reveal(list, control.RectTransform.OnScreen());
    }

    private static void Reveal(ScrollRect list, Rect place)
    {
        var (view, content, at) = (list.Viewport.OnScreen(), list.Content.OnScreen(), list.NormalizedPosition);
        list.NormalizedPosition = new(
            Shift(at.X, place.Min.X - view.Min.X, place.Max.X - view.Max.X, content.Width - view.Width), Shift(at.Y, place.Min.Y - view.Min.Y, place.Max.Y - view.Max.Y, content.Height - view.Height));

        static float Shift(float at, float low, float high, float room) => room <= 0 ? at : Math.Clamp(at + (low < 0 ? low - Around : high > 0 ? high + Around : 0) / room, 0, 1);
    }

    private void ShowFrame()
    {
        if (Place == null)
        {
            if (_frame != null) _frame.SceneObject.SetActive(false);
            return;
        }
        if (_frame == null)
        {
            _frame = Shape.New<Image>("Focus", "frame.chosen", Pieces.Layer("Focus", Order));
            _frame.RaycastTarget = false;
        }
        _frame.SceneObject.SetActive(true);
        var place = _chosen[^1].RectTransform.OnScreen();
        _frame.Stretch(-Around, -Around, -Around, -Around);
        (_frame.RectTransform.AnchorMin, _frame.RectTransform.AnchorMax) = (place.Min / Display.Size, place.Max / Display.Size);
    }
}
