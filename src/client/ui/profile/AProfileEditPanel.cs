using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Base class for panels with two lists of decorations. A tap shows a decoration at once, and for a locked one how to get it. Only the gold button applies the choice.</summary>
public abstract class AProfileEditPanel : Behaviour, IWidgetOwner
{
    private string[] _tabs = null!;
    private SceneObject? _confirm;
    private IWidgetOwner _screen = null!;
    private TextLabel _name = null!, _description = null!;
    private Image _state = null!;
    private ScrollRect _scroll = null!;
    private Action? _onCancel;

    /// <summary>The open tab; null before the panel is shown.</summary>
    private int? _shown;

    public IWidgetPool WidgetPool => _screen.WidgetPool!;
    public GuiId GuiId => _screen.GuiId;
    public ITooltipManager? TooltipManager => _screen.TooltipManager;

    protected UserProgression Player { get; private set; } = null!;
    protected IPlayerProgression Progression => Player.playerProgression;
    protected IFlyoutManager? Flyouts { get; private set; }
    protected UI_Tabs Tabs { get; private set; } = null!;
    protected ColumnLayout List { get; private set; } = null!;

    /// <summary>Whether the player has the decoration that is selected in a tab.</summary>
    protected abstract bool IsChoiceUnlocked(int tab);

    /// <summary>Fills the list of the open tab.</summary>
    protected abstract void Load(int tab);
    protected abstract void Confirm();

    /// <summary>Marks the selected decoration of a tab as seen.</summary>
    protected abstract void MarkAsSeen(int tab);
    protected abstract void CountNews();

    public void MarkAsSeen() => MarkAsSeen(Tabs.CurrentTab);

    /// <summary>Returns all widgets to the pool.</summary>
    public void Reset() => WidgetPool.ReturnAllTrackedInstances(this);

    /// <param name="height">The height of the list; null for the remaining one.</param>
    protected void Build(UserProgression player, IFlyoutManager? flyouts, IWidgetOwner screen, string[] tabs, float cell, float? height)
    {
        (Player, Flyouts, _screen, _tabs) = (player, flyouts, screen, tabs);
        Tabs = UI_Tabs.Create(this, tab =>
        {
            if (_shown is { } left) MarkAsSeen(left);
            _shown = tab;
            Reload();
        }, tabs);
        var about = Row(this, 14, "pill.low");
        about.Padding = new(18, 18, 8, 8);
        _state = Sign("check", "green", about, 44);
        var words = Stack(about, 0).Grow();
        (_name, _description) = (Text("", "heading", words), Text("", "caption", words));
        List = Scroll(this, cell, 14);
        // Frames and dots reach out of the list's entries.
        List.Padding = new(8, 14, 8, 14);
        _scroll = List.Transform.Parent!.Get<ScrollRect>()!;
        if (height is { } rows) _scroll.Size(PageLayout.Width - 48, rows);
        var buttons = Row(this, 16);
        Act("UI/PlayerProfilePopup_Back", "button", buttons, () => _onCancel?.Invoke()).Main();
        _confirm = Act("UI/PlayerProfilePopup_Use", "button.primary", buttons, TryConfirm, "check").Main().Grow().TellWhyNot(WhyNot).SceneObject;
    }

    protected void Open(Action onCancel)
    {
        (_onCancel, _shown) = (onCancel, null);
        Tabs.SetActiveTab(0);
        // Selecting a tab that is open already does not fill the list.
        if (_shown == null) Reload();
        _shown = 0;
    }

    /// <summary>Shows the name and description of the selected decoration.</summary>
    protected void Describe(bool isUnlocked, Action<Localize> name, Action<Localize>? description)
    {
        (_state.Sprite, _state.Color) = (Theme.Icon(isUnlocked ? "check" : "lock"), Theme.Color(isUnlocked ? "green+20" : "muted"));
        name(Term(_name));
        _description.SceneObject.SetActive(description != null);
        description?.Invoke(Term(_description));
        var button = _confirm!.Get<Button>()!;
        var size = button.Get<LayoutElement>()!;
        var (height, grows, isPossible) = (size.PreferredHeight, size.FlexibleWidth, WhyNot() == null);
        button.Style(isPossible ? "button.primary" : "button.off");
        (size.MinHeight, size.PreferredHeight, size.FlexibleWidth) = (height, height, grows);
        foreach (Transform part in button.Transform) part.Get<Graphic>()!.Color = Theme.Color(isPossible ? "goldText" : "muted");

        static Localize Term(TextLabel label) => label.GetOrAddComponent<Localize>();
    }

    /// <summary>Leads the keys from a decoration that was just chosen to the button that applies it. The list between them can be long.</summary>
    protected void LeadOn()
    {
        if (WhyNot() == null) KeyFocus.PassTo(_confirm!.Get<Button>()!);
    }

    protected void Reload()
    {
        Reset();
        Load(Tabs.CurrentTab);
        CountNews();
        _scroll.ScrollToTop();
    }

    private void TryConfirm()
    {
        if (WhyNot() is { } reason) Flyouts?.ShowGenericMessage(reason, _confirm!);
        else Confirm();
    }

    /// <summary>Why the choice can't be applied; null when it can. Both tabs are applied together, so that a locked decoration in the other one matters too.</summary>
    private Action<Localize>? WhyNot()
    {
        var other = 1 - Tabs.CurrentTab;
        return !IsChoiceUnlocked(Tabs.CurrentTab) ? static text => text.Show("UI/PlayerProfilePopup_Choosen_Selection_Locked")
            : !IsChoiceUnlocked(other) ? text => text.Show("UI/PlayerProfilePopup_OtherTab_Locked", ("TAB", _tabs[other])) : null;
    }
}
