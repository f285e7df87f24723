using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Something that its guards take from the boss when they are hurt, and whether they have done so.</summary>
public sealed class GuildBossSupportingBattleHealthBarStatDivider : PoolableWidget
{
    /// <summary>Between the words of two that stand side by side.</summary>
    private const float Gap = 18;

    private Image _plate = null!, _sign = null!, _tick = null!;
    private TextLabel _text = null!;
    private GuildBossModifier _modifier = null!;
    private Action? _onTapped;

    /// <param name="onTapped">None explains it.</param>
    public void Show(GuildBossModifier modifier, Action? onTapped = null)
    {
        (_modifier, _onTapped) = (modifier, onTapped);
        // What is done needs nobody any more, and only the next one can be reached now.
        _plate.Style(modifier.IsApplied ? "plate.dark" : modifier.IsCurrentSegment ? "plate.even" : "plate");
        ShowIcon(_sign, modifier, modifier.IsApplied ? "muted" : "gold+30");
        _sign.Material = modifier.IsApplied ? Art.Materials.Grey : null;
        _tick.SceneObject.SetActive(modifier.IsApplied);
        KalnLocalization.GuildBoss.GuildBossSupportingBattle_Modification_Short(_text.Get<Localize>()!, modifier);
        _text.In(modifier.IsApplied ? "green+20" : modifier.IsCurrentSegment ? "text" : "muted");
    }

    /// <summary>Signs take the colour; faces and abilities have their own.</summary>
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
        // Those side by side are written alike.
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

/// <summary>What one guard has taken from the boss, under the name of its battle.</summary>
public sealed class GuildBossWeakeningsWidget : PoolableWidget
{
    public const float ModifierHeight = 150, ModifierWidth = 146;

    private TextLabel _name = null!;
    private WidgetList<GuildBossSupportingBattleHealthBarStatDivider> _modifiers = null!;

    /// <param name="isMirrored">The last one stands first.</param>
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

/// <summary>The health of a guard, with a line where the boss loses something.</summary>
public sealed class GuildBossGuardBar : Behaviour
{
    private const float CountSeconds = 0.8f;
    private SegmentedProgressBar _bar = null!;
    private TextLabel _text = null!;
    private GuildBossEncounterModel _encounter = null!;
    private Action? _stopCounting;

    /// <summary>On its way to what is left.</summary>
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
        // It may be on its way for another guard.
        _stopCounting?.Invoke();
        (_stopCounting, _encounter) = (null, encounter);
        // From the left: the health at which each is reached, the last one first. What comes with the end needs no line.
        List<int> marks = [.. encounter.GetModifiers().Select(modifier => encounter.MaxHP - modifier.ActiveAtHpLost).Where(mark => mark > 0).Order(), encounter.MaxHP];
        _bar.Init([.. marks.Select((mark, i) => mark - Start(i))], hideLastDivider: true);
        _bar.SetProgress(encounter.RemainingHP, encounter.MaxHP);
        // In the longest part no line runs through the numbers.
        var part = Enumerable.Range(0, marks.Count).MaxBy(i => marks[i] - Start(i));
        var place = _text.RectTransform;
        (place.AnchorMin, place.AnchorMax) = (new(Start(part) / (float)encounter.MaxHP, 0.5f), new(marks[part] / (float)encounter.MaxHP, 0.5f));
        Write(encounter.RemainingHP);

        int Start(int part) => part == 0 ? 0 : marks[part - 1];
    }

    /// <summary>The bar runs to what is left.</summary>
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

/// <summary>All that a guard takes from the boss, and when.</summary>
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

/// <summary>One thing that a guard takes from the boss.</summary>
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
        // All of that ability is meant, so it is named as on its sign.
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
