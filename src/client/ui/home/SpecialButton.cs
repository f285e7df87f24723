using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A button of the home screen that leads to another page. While it is locked it is grey, and a tap tells what unlocks it.</summary>
public sealed class SpecialButton : Behaviour
{
    public const float Width = 122, Height = 108;

    private Image _icon = null!, _lock = null!;
    private ImprovementWidget _improvementWidget = null!;
    private Func<bool>? _shouldBeEnabled;
    private Func<ImprovementState>? _getImprovementState;

    /// <param name="name">The term for the button's name.</param>
    /// <param name="onPressed">Called on each tap, also while the button is locked.</param>
    public static SpecialButton Create(EngineObject parent, string sign, string name, Func<bool>? shouldBeEnabled, Action<SpecialButton> onPressed, Func<ImprovementState>? getImprovementState)
    {
        var it = At(Shape.New<Button>(name, "button", parent), Align.UpperLeft, 0, 0, Width, Height).SceneObject.Add<SpecialButton>();
        it.Tap(() => onPressed(it));
        it._icon = Sign(sign, "cyan+45", it, Align.MiddleCenter, 0, 3, 64);
        it._lock = Panel("badge.dark", it, Align.LowerRight, 8, -8, 44, 44);
        Sign("lock", "text", it._lock, Align.MiddleCenter, 0, 0, 32);
        // The name has a plate, as the weapons of the hero on the stage may reach behind it.
        var row = At(Row(it, 0), Align.LowerCenter, 0, -42, 200, 36);
        row.ChildAlignment = Align.MiddleCenter;
        var plate = Row(row, 0, "pill");
        plate.Padding = new(8, 8, 1, 1);
        Text(name, "caption.center", plate).In("text");
        (it._shouldBeEnabled, it._getImprovementState) = (shouldBeEnabled, getImprovementState);
        it._improvementWidget = ImprovementWidget.SetUp(it, it.Follow);
        return it;
    }

    /// <summary>Tells whether there is something new to look at, even if nothing can be collected.</summary>
    internal Func<bool>? HasNews { get; set; }

    public bool IsLocked => _shouldBeEnabled?.Invoke() == false;

    public void Show() => _improvementWidget.SetState(Follow());

    /// <summary>Gets the state for the dot and updates the icon, also when something arrives while the page is open.</summary>
    private ImprovementState Follow()
    {
        var state = IsLocked || _getImprovementState == null ? default : _getImprovementState();
        // The icon is gold when something waits for the player.
        var hasNews = !IsLocked && HasNews?.Invoke() == true;
        _icon.Color = Theme.Color(IsLocked ? "muted/60" : hasNews || state is { Level: ImprovementLevel.Green, amount: > 0 } ? "gold" : "cyan+45");
        _icon.Breathe(hasNews ? 0.08f : 0);
        _lock.SceneObject.SetActive(IsLocked);
        return state;
    }
}
