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

    private const float Around = 8;

    /// <summary>The number of steps from one end of a slider to the other.</summary>
    private const float Steps = 10;

    private const int FramesToScroll = 3;
    private const float SecondsToAnswer = 5;

    private static readonly (Key Row, Key Pad)[] _digits = [.. Enumerable.Range(0, 9).Select(static i => (Key.D1 + i, Key.Keypad1 + i))];
    private static readonly Key[] _ownKeys = [Key.Tab, Key.Up, Key.Down, Key.Left, Key.Right, Key.Enter, Key.KeypadEnter, Key.Space];
    private static readonly (Key Key, Vector2 By)[] _arrows = [(Key.Up, Vector2.UnitY), (Key.Down, -Vector2.UnitY), (Key.Left, -Vector2.UnitX), (Key.Right, Vector2.UnitX)];

    /// <summary>The selected controls, of which the last one has the frame. Earlier ones are covered by what they have opened, and are selected again when that closes.</summary>
    private readonly List<Selectable> _chosen = [];

    /// <summary>Where the last selected control was seen, on which screen, and whether it gave something. If it goes, the selection passes to what has taken its place.</summary>
    private (Selectable Control, Rect Place, Screen? Screen, bool Gives)? _seen;

    /// <summary>When the player came back to the page of <see cref="_seen"/>, which moves in and may be filled anew.</summary>
    private Appearance? _returned;

    /// <summary>The last frame in which a key has moved the selection. Its list may still be scrolling then.</summary>
    private int _movedAt;
    private readonly IntervalScheduler _search = new(0.1f);

    /// <summary>When enter has selected a control by itself, or asked a question about it. It is pressed only after the player could see that.</summary>
    private Appearance? _asked;

    /// <summary>What the player has selected himself by tab or an arrow. Nothing else is pressed that costs something or begins a battle, and each purchase needs a choice of its own.</summary>
    private Selectable? _own;
    private Vector2 _pointer;
    private Image? _frame;

    /// <summary>The pages that contain the selected control.</summary>
    private InfiniteScrollRect? _pages;

    /// <summary>Whether the keys belong to the board, until the hero that was selected among the controls is placed.</summary>
    private bool _isPlacing;

    private bool _isTaught;

    /// <summary>The selection in the window that is open; null where nobody listens to keys.</summary>
    private static KeyFocus? _current;

    public KeyFocus() => _current = this;

    /// <summary>The position to press; null when no control is selected or it can't be reached.</summary>
    public Vector2? Place { get; private set; }

    private static bool IsBack => Devices.KeyHeld(Key.LeftShift) || Devices.KeyHeld(Key.RightShift);
    private static bool IsFighting => RunningBattle.LeadsHeroes?.Invoke() == true && !SceneObject.FindAll<SettingSliders>().Any(static it => it.ActiveAndEnabled);

    private static bool IsTab => Devices.KeyTyped(Key.Tab) && !Devices.KeyHeld(Key.LeftAlt) && !Devices.KeyHeld(Key.RightAlt);

    /// <summary>Has to be called at the end of each frame.</summary>
    /// <param name="text">The text field that is open and gets all keys except tab; null for none.</param>
    public void Update(bool isTyping, InputField? text)
    {
        if (Devices.Fingers.Count > 0 || Devices.Pointer != _pointer)
        {
            Forget();
            Terms.ForKeys = false;
        }
        if (_chosen.Count > 0 && IsFighting) Forget();
        _pointer = Devices.Pointer;
        // A tutorial that begins asks for something else than what was selected before.
        var isTaught = Globals.Get()?.tutorialManager?.IsTutorialInSight() == true;
        if (isTaught && !_isTaught) Forget();
        _isTaught = isTaught;
        if (Array.Exists(_ownKeys, Devices.KeyPressed)) Terms.ForKeys = true;
        if (text != null ? IsTab && !IsFighting : !isTyping) Move(text);
        if (_chosen is [.., Dropdown { Marked: { } option }]) _chosen.Add(option);
        _chosen.RemoveAll(it => !IsUsable(it) && !IsCovered(it) || HasJumped(it));
        FollowPlace();
        _isPlacing = _isPlacing && RunningBattle.PlacesHero?.Invoke() == true;
        Place = !_isPlacing && _chosen is [.., var now] ? GoldButton.GetFreePlace(now) : null;
        if (Place != null) _seen = (_chosen[^1], _chosen[^1].RectTransform.OnScreen(), ScreenOf(_chosen[^1]), GoldButton.Gives(_chosen[^1]));
        FollowPages(Place != null ? _chosen[^1].GetInParents<InfiniteScrollRect>() : null);
        ShowFrame();
    }

    /// <summary>Selects a control without pressing it. What has opened its popup is selected again afterwards.</summary>
    public void Choose(Selectable control)
    {
        if (IsOnOpenTab) _chosen.RemoveAt(_chosen.Count - 1);
        _chosen.Remove(control);
        _chosen.Add(control);
        (_own, _seen, _returned, _asked) = (null, null, null, Appearance.Now);
        if (GoldButton.IsDear(control)) AskForTab();
    }

    private void AskForTab()
    {
        Globals.Get()?.menuSystems?.FlyoutManager?.ShowGenericMessage(ComesAfterCards(FindAll(), _chosen[^1]) ? "UI/Keys_Confirm_LineUp" : "UI/Keys_Confirm", _chosen[^1].SceneObject);
        _asked = Appearance.Now;
    }

    /// <summary>Selects the control at which tab begins, unless it leads away from the page or costs something: whoever presses enter again and again would walk on into the shop and buy there.</summary>
    public void Begin()
    {
        if (!IsFighting && FindAll() is { Count: > 0 } all && FindFirst(all) is var first && !LeadsAway(first) && !(first is Button button && GoldButton.NeedsTap(button))) Choose(first);
    }

    /// <summary>Remembers what is selected on a page that is being left.</summary>
    /// <returns>Selects it again when the player has come back by a key; null if nothing was selected.</returns>
    public static Action? RememberPlace(PageScreen page)
    {
        if (_current is not { } focus || focus._chosen.FindLast(it => it != null && ScreenOf(it) == page) is not { } control) return null;
        var place = control.RectTransform.OnScreen();
        return () =>
        {
            if (Terms.ForKeys) (focus._seen, focus._returned) = ((control, place, page, false), Appearance.Now);
        };
    }

    /// <summary>Passes the selection on from the control that a key is pressing to what the same thing looks like from now on, or to the button that applies a choice, wherever that stands.</summary>
    public static void PassTo(Selectable next)
    {
        if (!GoldButton.IsFramed || _current is not { _chosen.Count: > 0 } focus) return;
        focus._chosen[^1] = next;
        (focus._seen, focus._returned, focus._movedAt) = (null, null, Clock.Frame);
    }

    /// <summary>Whether the selected control can be pressed. If not, the player is told why.</summary>
    public bool MayPress()
    {
        var control = _chosen[^1];
        if (control != _own && GoldButton.IsDear(control))
        {
            AskForTab();
            return false;
        }
        // Whoever presses the key again and again has not looked at what it selected.
        if (_asked is { IsRead: false })
        {
            _asked = Appearance.Now;
            return false;
        }
        if (control.Get<AsksAgain>() is { Enabled: true } question && _asked?.HasLasted(SecondsToAnswer) != false)
        {
            question.Ask();
            _asked = Appearance.Now;
            return false;
        }
        _asked = null;
        if (control is Button button && GoldButton.NeedsTap(button)) _own = null;
        return control is not Slider;
    }

    /// <summary>Whether the selected control is the tab of the view that is open, and so has nothing to do.</summary>
    public bool IsOnOpenTab => _chosen is [.., Button tab] && tab.HasStyle("button.chosen") && tab.GetInParents<UI_Tabs>() != null;

    /// <summary>Follows what a press has opened: after a tab of the main pages the keys begin anew, and a hero from the cards waits for his place.</summary>
    public void GoOn()
    {
        if (_chosen is [.., var tab] && tab.GetInParents<KalnTabs>() != null) Forget();
        _isPlacing = RunningBattle.HoldsNewcomer?.Invoke() == true;
    }

    private static bool IsUsable(Selectable it) => it != null && it is { ActiveAndEnabled: true, Interactable: true };

    /// <summary>Whether the control lies on a popup that is switched off because another one covers it.</summary>
    private static bool IsCovered(Selectable it) => it != null && it.GetInParents<AnimatedScreen>(true) is { ScreenStatus: ScreenStatus.Enabled, RenderStatus: RenderStatus.NotRendering };

    private static Screen? ScreenOf(Selectable it) => it.GetInParents<PageScreen>() ?? it.GetInParents<Screen>();

    /// <summary>Whether the selected control only explains something.</summary>
    public bool IsOnWords => _chosen is [.., var now] && OnlyTells(now);

    /// <summary>Ends the selection.</summary>
    public void Forget()
    {
        _chosen.Clear();
        (_seen, _returned, _asked) = (null, null, null);
    }

    /// <summary>Whether a list that was filled again now uses the control for another of its rows.</summary>
    private bool HasJumped(Selectable it) =>
        _seen is var (control, place, _, _) && control == it && Clock.Frame > _movedAt + FramesToScroll && Vector2.Abs(PlaceOf(it) - place.Center) is var way && (way.X > place.Width / 2 || way.Y > place.Height / 2);

    /// <summary>Selects what has taken the place of the last selected control, such as the next letter when one was deleted. Whoever takes one gift after the other comes to the next one, or to mere words, but is not led away. While something lies over the page, it waits.</summary>
    private void FollowPlace()
    {
        if (_seen is not var (control, place, screen, gave) || _chosen.Contains(control)) return;
        if (screen == null || screen.IsHidden())
        {
            _seen = null;
            return;
        }
        if (_chosen.Count > 0 && ScreenOf(_chosen[^1]) != screen || !_search.IsScheduled() || _returned is { IsMeant: false }) return;
        if (FindAll().Where(it => ScreenOf(it) == screen && (gave ? GoldButton.Gives(it) || OnlyTells(it) : !OnlyTells(it) || DistanceTo(it, place.Center) == 0) && GoldButton.GetFreePlace(it) != null)
            .MinBy(it => (gave && !GoldButton.Gives(it), DistanceTo(it, place.Center), OnlyTells(it), Vector2.Distance(PlaceOf(it), place.Center))) is not { } next) return;
        _chosen.Remove(next);
        _chosen.Add(next);
        (_seen, _returned, _movedAt) = (null, null, Clock.Frame);
        Reveal(next);
    }

    private static float DistanceTo(Selectable it, Vector2 point) => it.RectTransform.OnScreen() is var place ? Vector2.Distance(point, Vector2.Clamp(point, place.Min, place.Max)) : 0;

    private void Move(InputField? text)
    {
        var isTab = IsTab;
        var by = Array.Find(_arrows, it => Devices.KeyTyped(it.Key)).By;
        var digit = Array.FindIndex(_digits, static it => Devices.KeyPressed(it.Row) || Devices.KeyPressed(it.Pad));
        // With control, letters belong to the developers' tools.
        if (text == null && !KeyboardInputUtil.ControlActive()) RunningBattle.ListenToLetters?.Invoke(IsBack);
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
        var isAfterCards = isTab && from != null && from != _own && ComesAfterCards(all, from);
        // It answers what enter has asked.
        if (isTab && !isAfterCards && _asked != null && from != null && from != _own && GoldButton.IsDear(from))
        {
            (_own, _asked) = (from, null);
            return;
        }
        if (FindNext(all, isAfterCards ? null : from, by) is not { } next) return;
        if (from != null) _chosen.RemoveAt(_chosen.Count - 1);
        _chosen.Remove(next);
        _chosen.Add(next);
        (_own, _asked, _seen, _returned, _movedAt) = (next, null, null, null, Clock.Frame);
        // What was explained is left behind, unless the arrows go through its own words.
        foreach (var it in SceneObject.FindAll<TooltipManager>()) it.HideCurrentTooltips(untilExcluding: next.GetInParents<DynamicTooltip>(), invokeOnTooltipsClosedOnceCallbacks: true);
        if (text == null) return;
        text.Deactivate();
        if (next is InputField another) another.Activate();
    }

    /// <param name="by">The direction; zero for the next control in reading order.</param>
    private Selectable? FindNext(List<Selectable> all, Selectable? from, Vector2 by)
    {
        while (true)
        {
            var next = from == null ? FindFirst(by == default ? all : LeaveOutPrices(all)) : by != default ? FindBeside(all, from, by) : all[(all.IndexOf(from) + (IsBack ? all.Count - 1 : 1)) % all.Count];
            if (next == null && from != null && TurnPage(from, by) is { } turned) return turned;
            if (next == null || next == from) break;
            Reveal(next);
            if (GoldButton.GetFreePlace(next) != null) return next;
            all.Remove(next);
            if (all.Count == 0) break;
        }
        if (from != null) Reveal(from);
        return null;
    }

    /// <summary>Turns the page on which a control stands, where nothing else lies to its left or right.</summary>
    /// <returns>What stands at the same place of the new page; null if there is none.</returns>
    private static Selectable? TurnPage(Selectable from, Vector2 by)
    {
        if (by.X == 0 || from.GetInParents<InfiniteScrollRect>() is not { Interactable: true } pages) return null;
        var (place, page) = (PlaceOf(from), pages.CurrentIndex() + (int)by.X);
        if (pages.Last is { } last && (page < 0 || page > last)) return null;
        pages.Get<InfiniteScrollRectSnap>()?.TurnTo(page);
        return FindAll().Where(it => it.GetInParents<InfiniteScrollRect>() == pages).MinBy(it => Vector2.Distance(PlaceOf(it), place));
    }

    private void FollowPages(InfiniteScrollRect? pages)
    {
        if (pages == _pages) return;
        if (_pages != null) _pages.IsChosen = false;
        _pages = pages;
        if (pages != null) pages.IsChosen = true;
    }

    /// <summary>
    /// The control with which the selection begins: the button that a tutorial marks, or else the main one of the page or popup, what gives something, or the first one that does not lead away. A button with a price is possible, as the player sees the frame before pressing enter. Before a battle begins, its heroes are chosen.
    /// </summary>
    internal static Selectable FindFirst(List<Selectable> all)
    {
        if (all.Find(static it => it.GetInParents<Dropdown>()?.Marked == it) is { } option) return option;
        var main = (Globals.Get()?.tutorialManager?.FindAskedButton() is { } asked ? all.Find(it => it == asked) : null) ?? all.Find(static it => it is Button button && GoldButton.IsGold(button) && !GoldButton.NeedsTap(button));
        return (main is Button start && GoldButton.NeedsChoice(start) ? all.Find(BeginsHere) : null) ?? main ?? all.Find(GoldButton.Gives)
            ?? all.Find(static it => it is Button button && GoldButton.IsGold(button)) ?? all.Find(BeginsHere) ?? all.Find(static it => !LeadsAway(it) && !OnlyTells(it)) ?? all.Find(static it => !IsWayBack(it)) ?? all[0];
    }

    /// <summary>An arrow means a direction, and not the button that costs something or begins a battle.</summary>
    private static List<Selectable> LeaveOutPrices(List<Selectable> all) => all.FindAll(static it => !GoldButton.IsDear(it)) is { Count: > 0 } free ? free : all;

    private static bool BeginsHere(Selectable it) => it.GetInParents<KeysBeginHere>() != null;

    /// <summary>Whether the button begins a battle for which cards are chosen. Whoever was led there by enter comes to the cards first.</summary>
    private static bool ComesAfterCards(List<Selectable> all, Selectable start) => start.Get<ChosenFirst>() is { Enabled: true } && all.Count > 0 && FindFirst(all) is var first && first != start && BeginsHere(first);

    private static bool LeadsAway(Selectable it) => IsWayBack(it) || it.GetInParents<ResourcesBar>() != null || it.GetInParents<KalnTabs>() != null;
    private static bool IsWayBack(Selectable it) => it.GetInParents<PanelPopup>()?.CloseButton == it || it is Button { Role: { } role } && role == (object)typeof(PageLayout);

    /// <summary>All controls that can be selected, in reading order. Those further down in a visible list are included, those on other pages of posters are not.</summary>
    internal static List<Selectable> FindAll()
    {
        List<Selectable> found = [], hidden = [];
        foreach (var control in SceneObject.FindAll<Selectable>())
            if (control is { ActiveAndEnabled: true, Interactable: true, SceneObject.Name: not ("Scrim" or "Blocker") }) (GoldButton.GetFreePlace(control) != null ? found : hidden).Add(control);
        var lists = found.SelectMany(ListsAround).ToHashSet();
        found.AddRange(hidden.Where(it => (it.GetInParents<InfiniteScrollRect>() is not { } pages || pages.PageOf(it) == pages.CurrentIndex()) && ListsAround(it).Any(list => lists.Contains(list) && !list.Viewport.OnScreen().Contains(PlaceOf(it)))));
        return [.. Sort(found, null).OrderBy(OnlyTells)];
    }

    /// <summary>Whether a tap on the control only explains it. Such controls are selected last, as the player is looking for something to do.</summary>
    internal static bool OnlyTells(Selectable it) => it.Get<Explanation>() is { OpensByTap: true } && it.Get<GivesSomething>() is not { Enabled: true };

    /// <summary>
    /// Sorts controls in reading order. The controls of a list follow each other, at the place of the list's visible part. The tabs of the main pages come last, even where they stand beside the page, as they lead away from it.
    /// </summary>
    private static IEnumerable<Selectable> Sort(IEnumerable<Selectable> all, ScrollRect? within) =>
        from it in all
        group it by FindList(it, within) ?? it.GetInParents<KalnTabs>() ?? (Behaviour)it into piece
        orderby ReadingOrder(piece.Key is ScrollRect list ? PlaceOf(list) : piece.Key is KalnTabs ? default : PlaceOf(piece.First()))
        from it in piece.Key is ScrollRect inner ? Sort(piece, inner) : piece.OrderBy(static it => ReadingOrder(PlaceOf(it)))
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

    /// <summary>The next control in the direction of an arrow. Within a list it is the next row, even if that is not visible yet and another control is nearer.</summary>
    internal static Selectable? FindBeside(List<Selectable> all, Selectable from, Vector2 by)
    {
        // However many cards there are, and wherever the button stands for which they are chosen.
        if (by.Y < 0 && BeginsHere(from) && all.Find(static it => it.Get<ChosenFirst>() != null) is { } start) return start;
        foreach (var list in ListsAround(from))
            if (Vector2.Dot(list.Content.OnScreen().Size - list.Viewport.OnScreen().Size, Vector2.Abs(by)) > 0 && FindNearest(all.Where(it => ListsAround(it).Contains(list)), from, by) is { } next) return next;
        return FindNearest(all.Where(it => ListsAround(it).All(list => ListsAround(from).Contains(list) || list.Viewport.OnScreen().Contains(PlaceOf(it)))), from, by);
    }

    private static Selectable? FindNearest(IEnumerable<Selectable> all, Selectable from, Vector2 by)
    {
        List<Selectable> others = [.. all.Where(it => it != from)], tabs = from.GetInParents<KalnTabs>() != null ? [] : others.FindAll(static it => it.GetInParents<KalnTabs>() != null);
        others.RemoveAll(tabs.Contains);
        var places = others.ConvertAll(static it => it.RectTransform.OnScreen());
        // The tabs of the main pages stand beside the whole page, and not above or below any part of it.
        if (tabs.Count > 0) places.Add(tabs.ConvertAll(static it => it.RectTransform.OnScreen()).Aggregate(static (a, b) => Rect.MinMax(Vector2.Min(a.Min, b.Min), Vector2.Max(a.Max, b.Max))));
        var at = Neighbours.Find(places, from.RectTransform.OnScreen(), by, i => i == others.Count || !OnlyTells(from) && OnlyTells(others[i]));
        return at < 0 ? null : at < others.Count ? others[at] : tabs.MinBy(it => Vector2.Distance(PlaceOf(it), PlaceOf(from)));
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
            _frame = Shape.New<Image>("Focus", "frame.keys", Pieces.Layer("Focus", Order));
            _frame.RaycastTarget = false;
        }
        _frame.SceneObject.SetActive(true);
        var place = _chosen[^1].RectTransform.OnScreen();
        _frame.Stretch(-Around, -Around, -Around, -Around);
        (_frame.RectTransform.AnchorMin, _frame.RectTransform.AnchorMax) = (place.Min / Display.Size, place.Max / Display.Size);
    }
}
