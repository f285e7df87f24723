using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>Tab and the arrows lead from button to button, and enter presses the one in the frame; on a slider, left and right move it. Whoever takes the mouse again sees no frame. In a battle that is so only in its pause: else tab leads from hero to hero, digits choose what he does, and the arrows where or to whom.</summary>
internal sealed class KeyFocus
{
    /// <summary>Over all else.</summary>
    private const int Order = 5000;

    /// <summary>In pixels: who stands hardly lower stands beside.</summary>
    private const float Line = 24;

    /// <summary>What lies ahead is meant rather than what lies aside.</summary>
    private const float Aside = 3;
    private const float Around = 8;

    /// <summary>From one end of a slider to the other.</summary>
    private const float Steps = 10;

    private static readonly (Key Row, Key Pad)[] _digits = [.. Enumerable.Range(0, 9).Select(static i => (Key.D1 + i, Key.Keypad1 + i))];
    private static readonly (Key Key, Vector2 By)[] _arrows = [(Key.Up, Vector2.UnitY), (Key.Down, -Vector2.UnitY), (Key.Left, -Vector2.UnitX), (Key.Right, Vector2.UnitX)];

    /// <summary>The last one counts. Those before are covered by what they have opened, and wait for it to close.</summary>
    private readonly List<Selectable> _chosen = [];
    private Selectable? _spent;
    private Vector2 _pointer;
    private Image? _frame;

    /// <summary>Where to press; none while no key has chosen anything that can be reached.</summary>
    public Vector2? Place { get; private set; }

    private static bool IsBack => Devices.KeyHeld(Key.LeftShift) || Devices.KeyHeld(Key.RightShift);
    private static bool IsFighting => RunningBattle.IsActive && !SceneObject.FindAll<SettingSliders>().Any(static it => it.ActiveAndEnabled);

    /// <summary>At the end of each frame.</summary>
    public void Update(bool isTyping)
    {
        if (Devices.Fingers.Count > 0 || Devices.Pointer != _pointer || _chosen.Count > 0 && IsFighting) _chosen.Clear();
        _pointer = Devices.Pointer;
        if (!isTyping) Move();
        _chosen.RemoveAll(static it => it == null || it is not { ActiveAndEnabled: true, Interactable: true });
        Place = _chosen is [.., var now] ? GoldButton.GetFreePlace(now) : null;
        ShowFrame();
    }

    /// <summary>What cannot be had back is pressed once for each time that it is chosen: whoever closes by the same key what it has opened does not mean it again.</summary>
    public bool MayPress(Predicate<Button> isDear)
    {
        if (_chosen[^1] is not Button button || button == _spent) return false;
        _spent = isDear(button) ? button : null;
        return true;
    }

    private void Move()
    {
        var isTab = Devices.KeyTyped(Key.Tab) && !Devices.KeyHeld(Key.LeftAlt) && !Devices.KeyHeld(Key.RightAlt);
        var by = Array.Find(_arrows, it => Devices.KeyTyped(it.Key)).By;
        var digit = Array.FindIndex(_digits, static it => Devices.KeyPressed(it.Row) || Devices.KeyPressed(it.Pad));
        if (!isTab && by == default && digit < 0) return;
        if (IsFighting)
        {
            if (isTab) RunningBattle.ChooseNextUnit?.Invoke(IsBack);
            else if (digit >= 0) RunningBattle.TapAbility?.Invoke(digit);
            // With control they are for developers.
            else if (!KeyboardInputUtil.ControlActive()) RunningBattle.MarkNext?.Invoke(by);
            return;
        }
        if (!isTab && by == default) return;
        if (by.X != 0 && Place != null && _chosen[^1] is Slider slider)
        {
            var step = (slider.Max - slider.Min) / Steps;
            slider.Value += by.X * (slider.Whole ? MathF.Max(1, MathF.Round(step)) : step);
            return;
        }
        if (FindAll() is not { Count: > 0 } all) return;
        var from = Place == null ? -1 : all.IndexOf(_chosen[^1]);
        var next = from < 0 ? FindFirst(all)
            : isTab ? all[(from + (IsBack ? all.Count - 1 : 1)) % all.Count]
            : all.Where(it => it != all[from]).Select(it => (Control: it, Distance: DistanceTo(it, all[from], by))).Where(it => it.Distance < float.MaxValue).OrderBy(it => it.Distance).FirstOrDefault().Control;
        if (next == null) return;
        if (from >= 0) _chosen.RemoveAt(_chosen.Count - 1);
        _chosen.Remove(next);
        _chosen.Add(next);
        _spent = null;
        if (next.GetInParents<ScrollRect>() is { } list) Reveal(list, next.RectTransform.OnScreen());
    }

    /// <summary>What the page or popup is there for, and not the way out of it. The frame tells before enter is pressed, so that a price is no hindrance.</summary>
    private static Selectable FindFirst(List<Selectable> all) =>
        all.Find(static it => it is Button button && GoldButton.IsGold(button) && !GoldButton.NeedsTap(button)) ?? all.Find(static it => it is Button button && GoldButton.IsGold(button))
        ?? all.Find(static it => it.GetInParents<PanelPopup>()?.CloseButton != it) ?? all[0];

    /// <summary>As they are read. What a list in sight has further below can be reached as well.</summary>
    private static List<Selectable> FindAll()
    {
        List<Selectable> found = [], hidden = [];
        foreach (var control in SceneObject.FindAll<Selectable>())
            if (control is Button or Slider && control is { ActiveAndEnabled: true, Interactable: true } && control.SceneObject.Name != "Scrim") (GoldButton.GetFreePlace(control) != null ? found : hidden).Add(control);
        var lists = found.Select(static it => it.GetInParents<ScrollRect>()).OfType<ScrollRect>().ToHashSet();
        found.AddRange(hidden.Where(it => it.GetInParents<ScrollRect>() is { } list && lists.Contains(list) && !list.Viewport.OnScreen().Contains(it.RectTransform.OnScreen().Center)));
        return [.. found.OrderByDescending(static it => MathF.Round(it.RectTransform.OnScreen().Center.Y / Line)).ThenBy(static it => it.RectTransform.OnScreen().Center.X)];
    }

    private static float DistanceTo(Selectable to, Selectable from, Vector2 by)
    {
        var (a, b) = (from.RectTransform.OnScreen(), to.RectTransform.OnScreen());
        var ahead = Vector2.Dot(b.Center - a.Center, by);
        if (ahead < Line / 2) return float.MaxValue;
        var aside = by.X != 0 ? MathF.Max(b.Min.Y - a.Max.Y, a.Min.Y - b.Max.Y) : MathF.Max(b.Min.X - a.Max.X, a.Min.X - b.Max.X);
        return ahead + Aside * MathF.Max(0, aside);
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
