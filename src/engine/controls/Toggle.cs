/*
 * Holds an on-off state that a click or submit flips, and lets toggles share a group. Membership
 * is stored only in each toggle, so both classes find the others by searching the world's live
 * toggles. Set refuses to turn off the last toggle of a group that needs one; otherwise it stores
 * the state, updates the mark, switches the others off and only then raises its own Changed.
 */
namespace Engine;

[Listed]
public class Toggle : Selectable, IPointerClick, ISubmit
{
    [Setting] private bool _on;

    public bool On { get => _on; set => Set(value, true); }

    /// <summary>The group of the toggle; at most one toggle of a group is on.</summary>
    public ToggleGroup? Group
    {
        get;
        set
        {
            field = value;
            if (_on && Live)
                SwitchOthersOff(true);
        }
    }

    /// <summary>The picture that is shown while the toggle is on.</summary>
    public Graphic? Mark
    {
        get;
        set
        {
            field = value;
            ShowMark();
        }
    }

    public Signal<bool> Changed { get; } = new();

    public void SetSilently(bool on) => Set(on, false);

    public virtual void OnPointerClick(PointerEvent e) => Flip();
    public virtual void OnSubmit(PointerEvent e) => Flip();

    internal override void EngineEnabled()
    {
        base.EngineEnabled();
        ShowMark();
        // A toggle that is enabled while on wins over those already on, and they raise Changed.
        if (_on)
            SwitchOthersOff(true);
    }

    private void Flip()
    {
        if (Works)
            On = !_on;
    }

    private void Set(bool value, bool tell)
    {
        if (_on == value)
            return;
        // One toggle of a group stays on, unless the group allows none.
        if (!value && Live && GroupOf(this) is { AllowNone: false } group && !group.HasAnother(this))
            return;
        _on = value;
        ShowMark();
        if (_on && Live)
            SwitchOthersOff(tell);
        // The others have sent their false before this, so listeners hear of the old choice first.
        if (tell)
            Changed.Send(_on);
    }

    private void ShowMark()
    {
        if (Mark is { } mark && mark != null)
            mark.Enabled = _on;
    }

    private void SwitchOthersOff(bool tell)
    {
        if (GroupOf(this) is not { } group)
            return;
        var all = SceneObject.World.Live<Toggle>();
        for (int i = 0; i < all.Count; i++)
            if (!ReferenceEquals(all[i], this) && all[i]._on && ReferenceEquals(GroupOf(all[i]), group))
            {
                var other = all[i];
                // Writing the field bypasses Set, so neither its refusal nor another round of
                // switching off runs for the other toggle.
                other._on = false;
                other.ShowMark();
                if (tell)
                    other.Changed.Send(false);
            }
    }

    /// <summary>
    /// A disabled group counts as none, so its toggles then switch independently.
    /// </summary>
    internal static ToggleGroup? GroupOf(Toggle t) => t.Group is { ActiveAndEnabled: true } group ? group : null;
}

public sealed class ToggleGroup : Behaviour
{
    /// <summary>Whether all toggles of the group may be off.</summary>
    public bool AllowNone { get; set; }

    internal bool HasAnother(Toggle than)
    {
        var all = SceneObject.World.Live<Toggle>();
        for (int i = 0; i < all.Count; i++)
            if (!ReferenceEquals(all[i], than) && all[i].On && ReferenceEquals(Toggle.GroupOf(all[i]), this))
                return true;
        return false;
    }

    protected override void OnStarted()
    {
        // Null excludes no toggle, so this asks whether any at all is on.
        if (AllowNone || HasAnother(null!))
            return;
        foreach (var toggle in SceneObject.World.Live<Toggle>())
            if (ReferenceEquals(toggle.Group, this))
            {
                // The first match in the world's list is chosen; going through On makes it raise
                // Changed.
                toggle.On = true;
                return;
            }
    }
}
