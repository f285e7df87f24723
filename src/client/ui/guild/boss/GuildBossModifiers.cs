using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A weakening of the boss that comes from damage to a guard, and whether it was reached.</summary>
public sealed class GuildBossSupportingBattleHealthBarStatDivider : PoolableWidget
{
    /// <summary>The space between the texts of two widgets that stand side by side.</summary>
    private const float Gap = 18;

    private Image _plate = null!, _sign = null!, _tick = null!;
    private TextLabel _text = null!;
    private GuildBossModifier _modifier = null!;
    private Action? _onTapped;

    /// <param name="onTapped">Called on a tap; null to show an explanation.</param>
    public void Show(GuildBossModifier modifier, Action? onTapped = null)
    {
        (_modifier, _onTapped) = (modifier, onTapped);
        // A reached weakening is dark, and only the next one is highlighted.
        _plate.Style(modifier.IsApplied ? "plate.dark" : modifier.IsCurrentSegment ? "plate.even" : "plate");
        ShowIcon(_sign, modifier, modifier.IsApplied ? "muted" : "gold+30");
        _sign.Material = modifier.IsApplied ? KalnVisuals.GetUIGreyScaleMaterial() : null;
        _tick.SceneObject.SetActive(modifier.IsApplied);
        KalnLocalization.GuildBoss.GuildBossSupportingBattle_Modification_Short(_text.Get<Localize>()!, modifier);
        _text.In(modifier.IsApplied ? "green+20" : modifier.IsCurrentSegment ? "text" : "muted");
    }

    /// <summary>Shows the icon of a weakening. Icons get the colour, while faces and abilities keep their own.</summary>
    internal static void ShowIcon(Image image, GuildBossModifier modifier, string color)
    {
        (image.Sprite, var isSign) = KalnVisuals.GetGuildBossModifierIcon(modifier.Type, modifier.Target, modifier.SubTarget);
        image.Color = isSign ? Theme.Color(color) : Color.White;
    }

    protected override void Build()
    {
        var size = RectTransform.SizeDelta.Y - 44;
        _plate = Panel("plate.dark", this, Align.UpperCenter, 0, 0, size * 1.12f, size);
        _sign = Sign("down", "text", _plate, Align.MiddleCenter, 0, 0, size * 0.56f);
        _tick = Tick(_plate, Align.LowerRight, 8, -6, size * 0.4f);
        _text = Text("", "caption.center", this, Align.LowerCenter, 0, 0, RectTransform.SizeDelta.X - Gap, 36, Align.MiddleCenter);
        // Texts side by side need the same size.
        (_text.MinSize, _text.MaxSize) = (20, 23);
        _text.SceneObject.Add<Localize>();
        this.Tap(() =>
        {
            if (_onTapped != null) _onTapped();
            else Explain();
        }).TellAtRest(Explain, opensByTap: true);

        void Explain() => TooltipManager?.ShowTitleDescription(SceneObject, ArrowPosition.Up, (title, text) =>
        {
            KalnLocalization.GuildBoss.GuildBossSupportingBattle_Modification_Short(title, _modifier);
            text.Show(
                _modifier.IsApplied ? "UI/GuildBoss_Weakening_InEffect" : _modifier.IsCurrentSegment ? "UI/GuildBoss_Weakening_Next" : "UI/GuildBoss_Weakening_Later",
                ("AMOUNT", Numbers.Write(_modifier.ActiveAtHpLost)));
        });
    }
}

/// <summary>The weakenings of the boss by one guard, below the name of the guard's battle.</summary>
public sealed class GuildBossWeakeningsWidget : PoolableWidget
{
    public const float ModifierHeight = 150, ModifierWidth = 146;

    private TextLabel _name = null!;
    private WidgetList<GuildBossSupportingBattleHealthBarStatDivider> _modifiers = null!;

    /// <param name="isMirrored">Whether the weakenings are shown in reverse order.</param>
    public void Show(GuildBossEncounterModel guard, bool isMirrored, Action onTapped)
    {
        GuildBossLook.SayBattle(_name, guard);
        var modifiers = guard.GetModifiers();
        foreach (var modifier in isMirrored ? Enumerable.Reverse(modifiers) : modifiers) _modifiers.Add().Show(modifier, onTapped);
    }

    protected override void Build()
    {
        this.AsStack(4);
        _name = Text("", "caption", this).In("muted+30");
        _modifiers = new(this, Row(this, 8), ModifierWidth, ModifierHeight);
    }
}

/// <summary>The health of a guard, with a line at each health where the boss is weakened.</summary>
public sealed class GuildBossGuardBar : Behaviour
{
    private const float CountSeconds = 0.8f;
    private SegmentedProgressBar _bar = null!;
    private TextLabel _text = null!;
    private GuildBossEncounterModel _encounter = null!;
    private Action? _stopCounting;

    /// <summary>Whether the bar is moving to the present health.</summary>
    public bool IsCounting => _stopCounting != null;

    public static GuildBossGuardBar Create(EngineObject parent, float width, float height)
    {
        var place = Shape.New<RectTransform>("Health", "", parent).Size(width, height);
        var it = place.SceneObject.Add<GuildBossGuardBar>();
        it._bar = SegmentedProgressBar.Create(place, Align.MiddleCenter, 0, 0, width, height, "bar.fill.enemy");
        it._bar.Stretch();
        it._text = Text("", "number.center", place, Align.MiddleCenter, 0, 0, -8, height + 4, Align.MiddleCenter).Rim();
        return it;
    }

    public void Show(GuildBossEncounterModel encounter)
    {
        // The bar may still be moving for another guard.
        _stopCounting?.Invoke();
        (_stopCounting, _encounter) = (null, encounter);
        // The health at which each weakening is reached, from the left. A weakening at the guard's defeat needs no line.
        List<int> marks = [.. encounter.GetModifiers().Select(modifier => encounter.MaxHP - modifier.ActiveAtHpLost).Where(mark => mark > 0).Order(), encounter.MaxHP];
        _bar.Init([.. marks.Select((mark, i) => mark - Start(i))], hideLastDivider: true);
        _bar.SetProgress(encounter.RemainingHP, encounter.MaxHP);
        // The number stands in the longest section, where no line runs through it.
        var part = Enumerable.Range(0, marks.Count).MaxBy(i => marks[i] - Start(i));
        var place = _text.RectTransform;
        (place.AnchorMin, place.AnchorMax) = (new(Start(part) / (float)encounter.MaxHP, 0.5f), new(marks[part] / (float)encounter.MaxHP, 0.5f));
        Write(encounter.RemainingHP);

        int Start(int part) => part == 0 ? 0 : marks[part - 1];
    }

    /// <summary>Moves the bar to the present health.</summary>
    public void UpdateHealth(Action? onDone = null) => _stopCounting = _bar.CountForward(_encounter.RemainingHP, CountSeconds, () =>
    {
        _stopCounting = null;
        onDone?.Invoke();
    }, Write);

    private void Write(int health) => _text.Say(KalnLocalization.GuildBoss.GuildBossBattleBriefingPopup_HealthBar, health, _encounter.MaxHP);
}

public sealed partial class MenuSystems
{
    public IMenu<GuildBossSupportingBattleInfoPopup> guildBossModifiers => field ??= Create<GuildBossSupportingBattleInfoPopup>();
}

/// <summary>Lists how damage to a guard weakens the boss.</summary>
public sealed class GuildBossSupportingBattleInfoPopup : PanelPopup
{
    private TextLabel _title = null!;
    private WidgetList<GuildBossModifierWidgetDetailed> _rows = null!;

    public void Show(List<GuildBossModifier> modifiers, string bossUnitId, string miniBossUnitId, int miniBossMaxHealth)
    {
        ReturnAllTrackedInstancesToPool();
        _title.Say("UI/GuildBossSupportingBattle_Modification_Headline_Explanation", ("BOSS_NAME", KalnLocalization.Units.UnitShortNameTerm(miniBossUnitId)));
        foreach (var modifier in modifiers) _rows.Add().Show(modifier, bossUnitId, miniBossUnitId, miniBossMaxHealth);
        AnimateShow();
    }

    protected override void Build()
    {
        _title = Text("", "title.center", Body);
        _rows = new(this, Stack(Body, 12));
    }
}

/// <summary>A weakening of the boss, with its description.</summary>
public sealed class GuildBossModifierWidgetDetailed : PoolableWidget
{
    private Image _sign = null!, _checkmark = null!;
    private TextLabel _title = null!, _ability = null!, _description = null!;

    public void Show(GuildBossModifier modifier, string bossUnitId, string miniBossUnitId, int miniBossMaxHealth)
    {
        _checkmark.SceneObject.SetActive(modifier.IsApplied);
        this.Style(modifier.IsApplied ? "line.off" : "line");
        GuildBossSupportingBattleHealthBarStatDivider.ShowIcon(_sign, modifier, modifier.IsApplied ? "green+20" : "text");
        _title.Say(KalnLocalization.GuildBoss.GuildBossSupportingBattle_Modification_Condition, miniBossUnitId, miniBossMaxHealth - modifier.ActiveAtHpLost);
        // A weakening of a whole ability is named after the ability.
        var isAbility = modifier.Type == GuildBossModifierType.bossAbilityAllStatsPctDecrease;
        _ability.SceneObject.SetActive(isAbility);
        if (isAbility) _ability.Say(KalnLocalization.Abilities.GetNameTerm(modifier.Target ?? ""));
        KalnLocalization.GuildBoss.GuildBossSupportingBattle_Modification_Detailed(_description.Get<Localize>()!, modifier, bossUnitId);
        _description.In(modifier.IsApplied ? "green+20" : "text");
    }

    protected override void Build()
    {
        this.AsRow(20, "line");
        _sign = Sign("down", "text", this, 72);
        var words = Stack(this, 2).Grow();
        _title = Text("", "caption", words);
        _ability = Text("", "heading", words);
        _description = Text("", "body", words);
        _description.SceneObject.Add<Localize>();
        _checkmark = Tick(this, Align.MiddleRight, 0, 0, 48).Flow();
    }
}
