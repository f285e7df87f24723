/*
 * Fills the panel that describes a unit, an ability or a tile, and shows a hint while it is empty.
 * QueueShow and QueueHide merely store a request; OnLateFrame takes the last one, reports it to
 * the tracking and opens the matching bar, whereas a glance opens at once and leaves the
 * remembered request alone. Build has to come first, because it creates the three bars; Init then
 * connects them with a battle, and Clear ends that. The unit bar listens to its unit and refills
 * itself, while the tile bar works from data collected in advance by TileInfoBarData.Create.
 * InfoBarParts holds the layout that the ability and tile bars share.
 */
using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Describes the unit, ability or tile that the player looks at. If there are several requests in a frame, the last one counts.</summary>
[FrameOrder(50)]
public sealed class KalnInfoBarHud : Behaviour
{
    /// <summary>
    /// Nothing and Hide differ: Nothing means that no request has come and the bar keeps its
    /// content, while Hide closes the bars and brings back the hint.
    /// </summary>
    private enum QueuedActionType { Nothing, ShowUnit, ShowAbility, ShowTile, Hide }

    internal const float Width = 646, Height = BattleShape.PanelHeight;
    private const float WayOutHeight = 92;

    /// <summary>
    /// The type tells which parts must be filled: ShowUnit needs the unit, ShowAbility the unit and
    /// the ability, ShowTile the tile. A request that lacks its part opens nothing.
    /// </summary>
    private readonly record struct Request(QueuedActionType Type, IVisualUnitData? Unit = null, IUnitAbility? Ability = null, TileInfoBarData Tile = default);

    /// <summary>
    /// Overwritten by each new request in a frame, and emptied in OnLateFrame.
    /// </summary>
    private Request _queued;

    /// <summary>The last lasting request. It is remembered while the bar describes something else at which the player only glances.</summary>
    private Request _lasting = new(QueuedActionType.Hide);
    /// <summary>
    /// True from a glance until EndGlance, the next usable request from the queue, or Clear.
    /// </summary>
    internal bool IsGlance { get; private set; }
    /// <summary>
    /// Set for the whole battle by Init. Show then ignores requests, the hint stays off and nothing
    /// is reported to the tracking.
    /// </summary>
    private bool _disabled;
    private SceneObject _hint = null!;
    private Button _wayOut = null!;
    /// <summary>
    /// What the label was last filled with. The kind of input belongs to it, so that the hint is
    /// written again when the player changes to or from the keyboard, even if the term is the same.
    /// </summary>
    private (string Term, bool IsForKeys) _hintShown;
    /// <summary>
    /// The owner of the shown ability. A tap on the ability bar leads back to this unit.
    /// </summary>
    private IVisualUnitData _explained = null!;
    private BattleNumbers _numbers = null!;

    public KalnUnitInfoBarHud UnitInfoBar { get; private set; } = null!;
    public KalnAbilityInfoBarHud AbilityInfoBar { get; private set; } = null!;
    public KalnTileInfoBarHud TileInfoBar { get; private set; } = null!;

    /// <summary>Returns the hint about what the player can do now, which is shown while the bar is empty: a term or a finished text.</summary>
    public Func<string?>? GetHint { get; set; }

    /// <summary>Whether there is little time to do what the hint says. It must not look like the usual ones, which nobody reads any more.</summary>
    public Func<bool>? IsHintUrgent { get; set; }

    /// <summary>Leaves a battle whose prize is won; null before that.</summary>
    internal Action? WayOut
    {
        get;
        // Needs Build first, which makes the button and the hint. The text gives way to the
        // button: without a way out its height is Height - 40, with one it is Height - 140,
        // because the button takes 92 and the gap 8.
        set
        {
            field = value;
            _wayOut.SceneObject.SetActive(value != null);
            At(_hint.Get<TextLabel>()!, Align.UpperLeft, 36, -20, Width - 72, Height - 40 - (value == null ? 0 : WayOutHeight + 8));
        }
    }

    /// <summary>Shows explanations of the parts of the bar.</summary>
    internal ITooltipManager? Tooltips { get; set; }

    /// <summary>Is told what the player looks at, except for glances. Tutorials use it to wait until he looks at an enemy.</summary>
    internal GuiTracking? Tracking { private get; set; }
    /// <summary>
    /// A bar that is still closing counts as hidden here. OpenHeight asks IsHidden() instead, so it
    /// still includes such a bar.
    /// </summary>
    public bool IsHidden => Array.TrueForAll(Bars, bar => bar.IsOrWillBeHidden());

    /// <summary>The height of the visible bar when it is open.</summary>
    internal float OpenHeight => Bars.Max(static bar => bar.IsHidden() ? 0 : bar.RectTransform.SizeDelta.Y);

    /// <summary>
    /// Made at the first reading and then kept, so it must not be read before Build has created the
    /// three bars. Otherwise the array would keep the nulls.
    /// </summary>
    private ExpandableInfoBar[] Bars => field ??= [UnitInfoBar, AbilityInfoBar, TileInfoBar];

    public void Init(
        KalnRunner runner, AbilitiesConfiguration abilitiesConfiguration, EffectConfiguration effectConfiguration, bool disable, IVisualBattleQuery? visualBattleQuery)
    {
        // Has to be set before HideAll, which decides by it whether the hint appears.
        _disabled = disable;
        _numbers = new(abilitiesConfiguration, effectConfiguration, runner?.Configuration?.EnvironmentAbilities, runner?.LocalizationQuery, visualBattleQuery);
        // The tooltip manager is handed on as it is now, so Tooltips must be set before Init.
        UnitInfoBar.Init(visualBattleQuery, Tooltips, _numbers);
        TileInfoBar.Tooltips = Tooltips;
        HideAll();
        if (disable) foreach (var bar in Bars) bar.SceneObject.SetActive(false);
    }

    public void Clear()
    {
        // Hiding comes first, because it makes the unit bar unregister from its unit while it
        // still knows it. Only then are the references dropped.
        HideAll();
        UnitInfoBar.Init(null, null, null);
        (_explained, _numbers, _lasting, IsGlance) = (null!, null!, new(QueuedActionType.Hide), false);
        // A request from this same frame would otherwise be carried out by OnLateFrame after the
        // battle has been forgotten.
        Queue(QueuedActionType.Nothing);
    }

    /// <summary>
    /// Only stores the request. A null unit is allowed and leaves the bar as it is, but it still
    /// replaces an earlier request of the same frame.
    /// </summary>
    public void QueueShow(IVisualUnitData? unitData) => Queue(QueuedActionType.ShowUnit, unitData);
    public void QueueShow(IUnitAbility ability, IVisualUnitData? unitData) => Queue(QueuedActionType.ShowAbility, unitData, ability);
    public void QueueShow(TileInfoBarData tileData) => Queue(QueuedActionType.ShowTile, tile: tileData);
    public void QueueHide() => Queue(QueuedActionType.Hide);

    /// <summary>
    /// Shows a tooltip at the given sign, without changing the bar or its requests. The numbers
    /// come from Init, so it needs a started level.
    /// </summary>
    internal void Explain(SceneObject sign, IUnitAbility ability, IVisualUnitData unit) =>
        Tooltips?.ShowDynamicTooltip(sign, ArrowPosition.Down, UnitTooltips.AbilityText(unit, ability, _numbers), replaceExistingTooltip: true);

    /// <summary>Describes the unit until another request comes or <see cref="EndGlance"/> is called.</summary>
    public void GlanceAt(IVisualUnitData unit) => Glance(new(QueuedActionType.ShowUnit, unit));
    /// <summary>
    /// Unlike QueueShow, a glance takes effect in this call and doesn't wait for the end of the
    /// frame.
    /// </summary>
    public void GlanceAt(TileInfoBarData tile) => Glance(new(QueuedActionType.ShowTile, Tile: tile));

    /// <returns>Whether the bar still describes something.</returns>
    public bool EndGlance()
    {
        // Goes back to the remembered request. Its unit may have been destroyed during the glance:
        // a destroyed engine object is still a reference but compares equal to null, and then the
        // bar is closed instead of describing it.
        if (IsGlance) Show(_lasting with { Type = _lasting.Unit is EngineObject gone && gone == null ? QueuedActionType.Hide : _lasting.Type });
        IsGlance = false;
        return !IsHidden;
    }

    /// <param name="liesBehindCards">Returns whether there are cards above the panel.</param>
    internal void Build(Func<bool> liesBehindCards)
    {
        _hint = Text("", "body", this, Align.MiddleLeft, 36, 0, Width - 72, Height - 40, Align.MiddleLeft).SceneObject;
        (_hint.Get<TextLabel>()!.Wrap, _hint.Get<TextLabel>()!.Color) = (true, Theme.Color("muted"));
        // The button is a child of the hint, so it disappears with it as soon as a bar opens. It
        // sits 100 below the hint's lower edge, in the space that the setter of WayOut takes away
        // from the text.
        _wayOut = At(Act("UI/PauseMenu_FinishWithPrize", "button.green", _hint.Transform, () => WayOut?.Invoke()), Align.LowerLeft, 0, -WayOutHeight - 8, Width - 72, WayOutHeight);
        _wayOut.SceneObject.SetActive(false);
        UnitInfoBar = Bar<KalnUnitInfoBarHud>();
        AbilityInfoBar = Bar<KalnAbilityInfoBarHud>();
        TileInfoBar = Bar<KalnTileInfoBarHud>();
        UnitInfoBar.Build();
        AbilityInfoBar.Build();
        // The tap goes through the queue like other requests, so the unit becomes the lasting
        // request again and is reported to the tracking.
        AbilityInfoBar.SceneObject.Add<Button>().TaughtAs(TutorialType.AbilityInfoBarHandle).Clicked.Add(() => QueueShow(_explained));
        TileInfoBar.Build();
        foreach (var bar in Bars)
        {
            bar.LiesBehindCards = liesBehindCards;
            bar.Init();
        }

        T Bar<T>() where T : Behaviour
        {
            // The bars are laid over the same area, which is why Only closes the others before one
            // is opened.
            var bar = Shape.New<RectTransform>(typeof(T).Name, "", this).Stretch().SceneObject.Add<T>();
            return bar;
        }
    }

    protected override void OnLateFrame()
    {
        ShowHint();
        // Taken out and emptied before the checks, so a request that can't be carried out is
        // dropped and not tried again in the next frame.
        var request = _queued;
        Queue(QueuedActionType.Nothing);
        // The unit of the request may be gone already. Then the bar keeps its content.
        if (request is { Type: QueuedActionType.Nothing } or { Type: QueuedActionType.ShowUnit or QueuedActionType.ShowAbility, Unit: null } or { Type: QueuedActionType.ShowAbility, Ability: null }) return;
        (_lasting, IsGlance) = (request, false);
        // Has to come before Show: a closing is reported only if a bar is still open, and after
        // Show it no longer is.
        if (!_disabled) Track(_lasting);
        Show(_lasting);
    }

    private void Track(Request request)
    {
        if (request.Type == QueuedActionType.Hide)
        {
            if (!IsHidden) Tracking?.HandleClosingGui(GuiId.InfoBarHud);
            return;
        }
        // An enemy's unit is reported under the name of the unit bar, while other units, including
        // those that are no AUnitView, are reported as OwnUnit. A lesson that waits for a look at
        // an enemy is thus not satisfied by a hero.
        var shown = request switch
        {
            { Type: QueuedActionType.ShowTile } => nameof(KalnTileInfoBarHud),
            { Type: QueuedActionType.ShowAbility } => "Ability",
            _ => request.Unit is AUnitView { IsFriend: false } ? nameof(KalnUnitInfoBarHud) : "OwnUnit",
        };
        Tracking?.HandleShowingGui(GuiId.InfoBarHud, shown);
    }

    private void Glance(Request request)
    {
        // Leaves _lasting unchanged so that EndGlance can return to it, and reports nothing to the
        // tracking.
        IsGlance = true;
        Show(request);
    }

    /// <summary>
    /// The patterns require the parts that each type needs. A request without them matches no case,
    /// and the bar keeps its content.
    /// </summary>
    private void Show(Request request)
    {
        if (_disabled) return;
        switch (request)
        {
            case { Type: QueuedActionType.ShowUnit, Unit: { } unit }:
                Only(UnitInfoBar);
                UnitInfoBar.Show(unit);
                break;
            case { Type: QueuedActionType.ShowAbility, Unit: { } owner, Ability: { } ability }:
                Only(AbilityInfoBar);
                _explained = owner;
                AbilityInfoBar.Show(ability, owner, _numbers);
                break;
            case { Type: QueuedActionType.ShowTile }:
                Only(TileInfoBar);
                TileInfoBar.Show(request.Tile);
                break;
            case { Type: QueuedActionType.Hide }:
                HideAll();
                break;
        }
    }

    private void HideAll() => Only(null);

    /// <summary>
    /// With null this closes the three bars and shows the hint. Hint and open bar thus exclude each
    /// other, and in a disabled bar neither is shown.
    /// </summary>
    private void Only(ExpandableInfoBar? bar)
    {
        foreach (var other in Bars)
            if (other != bar) other.Hide();
        _hint.SetActive(bar == null && !_disabled);
    }

    private void ShowHint()
    {
        // Asks for the hint in each frame while it is visible, but writes the label only on a
        // change. Null means that the present text should stay, whereas an empty string is a new,
        // empty hint.
        if (!_hint.ActiveSelf || GetHint?.Invoke() is not { } term || (term, Terms.ForKeys) == _hintShown) return;
        _hintShown = (term, Terms.ForKeys);
        var hint = _hint.Get<TextLabel>()!;
        // GetHint may return a term or a finished text: what is known as a term is looked up, and
        // the rest is shown as it is. The colour below is chosen together with the text, so the
        // urgency is asked again when the text changes.
        hint.Text = term != "" && Terms.Has(term) ? HudTexts.Get(term) : term;
        hint.In(IsHintUrgent?.Invoke() == true ? "gold" : "muted");
    }

    private void Queue(QueuedActionType type, IVisualUnitData? unit = null, IUnitAbility? ability = null, TileInfoBarData tile = default) =>
        _queued = new(type, unit, ability, tile);
}

/// <summary>Shows a unit's portrait, values, abilities and effects, and follows changes of the unit.</summary>
public sealed class KalnUnitInfoBarHud : ExpandableInfoBar, IVisualUnitDataChangeListener
{
    /// <summary>
    /// Three bars are enough for GetBars, which returns at most a shield, one kind of armour and
    /// the health. Eight chips hold health, armour, attack, shield, movement, range, block and
    /// critical chance; weapons are added only if they fit too.
    /// </summary>
    private const int Chips = 8, IconsInRow = 8, MaxBars = 3;
    private const float IconSize = 48, Left = 214, TextWidth = 424, MarkSize = 30, BelowPortrait = 198, SampleWidth = 60, BelowSummary = 282;

    /// <summary>The position of the values and the ammunition, from the upper left corner.</summary>
    private const float ChipsLeft = 212, ChipsTop = 144, ChipsWidth = 426, ChipHeight = 60, BetweenChips = 6, RowOfChips = 68;

    /// <summary>A value of the unit. Its colour tells whether it has grown or shrunk.</summary>
    /// <param name="IsLine">Whether the value has the second row for itself.</param>
    private sealed record Stat(string Sign, string Text, string Color, Func<IVisualUnitData, DynamicTooltipDefinition> Tooltip, bool IsLine = false, Sprite? Picture = null);

    /// <summary>A copy of one of the bars that are shown over the unit on the board.</summary>
    private sealed record Bar(string Term, float Share, float Height, Color Color, Func<IVisualUnitData, DynamicTooltipDefinition> Tooltip, bool IsHealth = false);

    /// <summary>
    /// The chips are built once and refilled. Chip i shows entry i of _shownStats, and a tap reads
    /// that list at the time of the tap, so both must be changed together.
    /// </summary>
    private readonly List<(SceneObject Chip, Image Sign, TextLabel Label)> _stats = [];
    private List<Stat> _shownStats = [];
    private readonly List<(Image Sign, TextLabel Level)> _icons = [];
    /// <summary>
    /// The actions of the visible icons, with the same index as in _icons. While ShowIcons runs,
    /// the count of this list is also the index of the next free icon.
    /// </summary>
    private readonly List<(Action OnTap, Action OnRest, bool IsTold)> _iconTaps = [];
    private readonly List<(SceneObject Row, HealthBarWithPredictionSection Bar, TextLabel Name)> _bars = [];
    private List<Bar> _shownBars = [];
    private (SceneObject Place, Image Sign, TextLabel Name) _faction, _rank;

    /// <summary>Explains the icon in the place of the faction, where units without one show something else.</summary>
    private Func<IVisualUnitData, DynamicTooltipDefinition?> _tellMark = UnitTooltips.Faction;
    private Image _portrait = null!, _frame = null!, _medal = null!;
    private TextLabel _unitName = null!, _ammoAmount = null!;
    /// <summary>
    /// The first is the start of the shown page in the whole list of icons. The second is kept for
    /// the tooltip, which is composed only when the player taps the ammunition.
    /// </summary>
    private int _firstIcon, _ammoLeft;
    private IVisualBattleQuery? _visualBattleQuery;
    private ITooltipManager? _tooltips;

    /// <summary>The part that was tapped, at which the tooltip points.</summary>
    private SceneObject _tapped = null!;
    private BattleNumbers _numbers = null!;

    /// <summary>
    /// Set exactly while the bar is registered as a listener of the unit. Show sets both and Forget
    /// undoes both.
    /// </summary>
    public IVisualUnitData? Unit { get; private set; }

    /// <inheritdoc cref="GameModeOptions.IsAmmunitionLimited"/>
    internal bool IsAmmunitionLimited { private get; set; }

    /// <summary>The most ammunition that the player can have; null if the rules limit it already.</summary>
    private int? MaxAmmunition => IsAmmunitionLimited ? null : Globals.Get()?.userProgression?.resourceProgression.GetGlobalResourceCap(ResourceType.machinesOfWarAmmo);

    /// <summary>Called when the player asks about the unit itself or its abilities, but not about its effects or values.</summary>
    public Action? PartTapped { private get; set; }

    /// <summary>Called when the ammunition is tapped. Developers use it to change the amount.</summary>
    internal Action? AmmunitionTapped { private get; set; }

    /// <summary>The shown values in their order.</summary>
    public IEnumerable<string> Stats => _stats.Where(stat => stat.Chip.ActiveSelf).Select(stat => stat.Label.Text);

    internal void Init(IVisualBattleQuery? visualBattleQuery, ITooltipManager? tooltips, BattleNumbers? numbers) => (_visualBattleQuery, _tooltips, _numbers) = (visualBattleQuery, tooltips, numbers!);

    public void Show(IVisualUnitData unit)
    {
        // The former unit must be released first, otherwise its changes would still refill the
        // bar. If the same unit is shown again, it is unregistered and registered once more, so
        // there is no double listener.
        Forget();
        (Unit, _firstIcon) = (unit, 0);
        unit.RegisterStatChangeListener(this);
        Fill(unit);
        Show();
    }

    public override void Hide()
    {
        // A closed bar must not react to changes of the unit, so the listener goes before the bar
        // closes.
        Forget();
        base.Hide();
    }

    private void Forget()
    {
        Unit?.UnregisterStatChangeListener(this);
        Unit = null;
    }

    private protected override string? TellMore() => Unit == null ? null : UnitTooltips.All(Unit, _numbers);
    /// <summary>
    /// A weapon counts only for a unit with at least 1 damage. Otherwise an ability, an effect or a
    /// trait is needed for there to be more to read.
    /// </summary>
    private protected override bool HasMore => Unit is { } unit && (unit is { Damage: >= 1, Weapons.Count: > 0 } || unit.Abilities?.Count > 0 || unit.EffectIcons?.Count > 0 || UnitTooltips.GetTraits(unit).Any());

    /// <summary>
    /// Also called for a new page of icons and after the developers' change of ammunition. It
    /// leaves _firstIcon alone, so the page stays the same while the values change. The height is
    /// adapted at once, because the text may have become longer or shorter.
    /// </summary>
    public void OnStatsChanged()
    {
        if (Unit is not { } unit) return;
        Fill(unit);
        ImmediatelyUpdateHeight();
    }

    private void Fill(IVisualUnitData unit)
    {
        // The unit's own sprite comes first, then the portrait that belongs to the model. Without
        // a model the picture is empty.
        _portrait.Sprite = unit.Sprite ?? (unit.UnitModel?.Id is { } id ? UnitArt.Portrait(id, 256) : null);
        // Only an AUnitView that is no friend gets the enemy's frame. Units that are described
        // without a view on the board count as the player's own.
        _frame.Style(unit is AUnitView { IsFriend: false } ? "frame.enemy" : "frame.own");
        var hasRank = unit.UnitModel is { } model && !model.IsMachineOfWar() && UnitTooltips.HasStrength(model);
        // The parent is the plate that Build puts behind the medal. It is switched instead of the
        // medal, so that no empty plate remains for machines and units without strength.
        _medal.Transform.Parent!.SceneObject.SetActive(hasRank);
        if (hasRank)
        {
            (_medal.Sprite, _medal.Color) = KalnVisuals.RankSprite(unit.UnitModel!.GetRank());
            // The frame shows the side of the unit.
            _medal.Transform.Parent.Get<Image>()!.Style("tile." + (unit.UnitModel.GetRarity() ?? UnitRarity.Common).ToString().ToLowerInvariant());
        }
        _unitName.Text = HudTexts.UnitName(unit).ToUpperInvariant();
        ShowMarks(unit, UnitTooltips.GetRank(unit));
        ShowBars(GetBars(unit));
        var isMachine = unit.IsMachineOfWar();
        // The ammunition of the computer is secret, while human opponents see each other's.
        var isSecret = unit.Id != EntityId.NO_ENTITY && _visualBattleQuery?.GetPlayerTypeForEntity(unit.Id) == PlayerType.AI;
        // A machine shows its ammunition only if one of its active abilities costs some. If none
        // does, the number would mean nothing to the player.
        var showsAmmo = isMachine && !isSecret && (unit.Abilities ?? []).Any(ability => ability.ActiveAbility is { AmmoCost: > 0 });
        _ammoAmount.Transform.Parent!.SceneObject.SetActive(showsAmmo);
        if (showsAmmo && _visualBattleQuery is { } query)
        {
            // A unit without an id isn't on the board and has no owner to ask for, so the human
            // player's amount is used.
            _ammoLeft = unit.Id == EntityId.NO_ENTITY ? query.GetHumanPlayerAmmoFromMachine() : query.GetPlayerAmmoFromMachine(unit.Id);
            // With a maximum the text names both numbers. Where the rules of the battle limit the
            // ammunition, MaxAmmunition is null and the amount stands alone.
            var amount = MaxAmmunition is { } most ? HudTexts.Get(KalnLocalization.Ui.ResourceBar_MachinesOfWarAmmo, _ammoLeft, most) : _ammoLeft.ToString();
            _ammoAmount.Text = $"{HudTexts.Get("UI/BattleHUD_Ammo")} {amount}";
        }
        // An empty list switches the chips of a machine off. The ammunition's panel occupies the
        // same place, so the two would cover each other.
        ShowStats(isMachine ? [] : GetStats(unit, _numbers, _visualBattleQuery?.IsHeldUpByGround(unit.Id) == true));
        ShowIcons(unit);
    }

    internal void Build()
    {
        _portrait = At(Shape.New<Image>("Portrait", "icon", this), Align.UpperLeft, 24, -22, 168, 168);
        _frame = Shape.New<Image>("Frame", "frame.own", _portrait).Stretch(-4, -4, -4, -4);
        // The medal has the same place as on the unit's card.
        _medal = Sign("medal", "gold", Panel("plate", _portrait, Align.UpperRight, 2, 2, 50, 46), Align.MiddleCenter, 0, 0, 32);
        OnTap(_portrait, () => Explain(UnitTooltips.Unit));
        _unitName = Text("", "title", this, Align.UpperLeft, Left, -5, TextWidth - ToggleSize, 54);
        (_unitName.MaxSize, _unitName.MinSize) = (_unitName.FontSize, _unitName.FontSize * 0.4f);
        (_faction, _rank) = (Mark("Faction", unit => _tellMark(unit)), Mark("Rank", UnitTooltips.Rank));
        for (var i = 0; i < MaxBars; i++)
        {
            // The copy of i is needed by the lambda: a loop variable is shared by all lambdas made
            // in the loop, and each would read its final value.
            var (index, row) = (i, Shape.New<RectTransform>("Bar", "", this));
            // The row has no image of its own that could receive taps, so it gets a hit area.
            row.SceneObject.Add<HitArea>().RaycastTarget = true;
            OnTap(row, () => Explain(_shownBars[index].Tooltip));
            var bar = Shape.New<HealthBarWithPredictionSection>("Sample", "", row);
            UnitBarParts.Fill(bar);
            (bar._lost, bar._alarm) = (UnitBarParts.Lost(bar._backgroundBar.Transform.Parent!), UnitBarParts.Alarm(bar));
            bar.HidePrediction();
            _bars.Add((row.SceneObject, bar, Text("", "caption", row, Align.MiddleLeft, SampleWidth + 10, 0, InfoBarParts.PictureSize - SampleWidth - 10, 30)));
            (_bars[^1].Name.MaxSize, _bars[^1].Name.MinSize) = (_bars[^1].Name.FontSize, 20);
        }
        // Lies exactly where the two rows of chips begin and has their full width. Fill sees to it
        // that one of the two is visible at most.
        var ammo = Panel("well", this, Align.UpperLeft, ChipsLeft, -ChipsTop, ChipsWidth, ChipHeight);
        // The last argument returns false, so a tap here isn't reported through PartTapped.
        OnTap(ammo, () => Explain(_ => UnitTooltips.Ammunition(_ammoLeft, MaxAmmunition)), static () => false);
        // Uses the button that OnTap has just added, so it has to follow it. Both handlers stay,
        // and a tap shows the tooltip as well.
        ammo.SceneObject.Get<Button>()!.Clicked.Add(() => AmmunitionTapped?.Invoke());
        _ammoAmount = Text("", "number", ammo, Align.MiddleLeft, 20, 0, ChipsWidth - 30, ChipHeight);
        for (var i = 0; i < Chips; i++)
        {
            // The chip has no size yet, because its place depends on the number of values.
            // ShowStats sets it with each refill.
            var (index, chip) = (i, Panel("well", this, Align.UpperLeft, 0, 0, 0, 0));
            OnTap(chip, () => Explain(_shownStats[index].Tooltip));
            _stats.Add((chip.SceneObject, Sign("heart", "green", chip, Align.MiddleLeft, 12, 0, 34), Text("", "number", chip, Align.MiddleLeft, 52, 0, 82, 44)));
            _stats[^1].Label.MaxSize = _stats[^1].Label.FontSize;
        }
        for (var i = 0; i < IconsInRow; i++)
        {
            // The icons lie 54 apart. The first begins at 212 and the eighth at 590, so the row
            // ends at 638, just where the chips below it end.
            var (index, icon) = (i, At(Shape.New<Image>("Effect", "icon", this), Align.UpperLeft, ChipsLeft + i * (IconSize + 6), -93, IconSize, IconSize));
            // The lambdas look the actions up at the tap, because ShowIcons replaces them. Icons
            // without an entry are switched off there, so the index is valid.
            OnTap(icon, () => _iconTaps[index].OnTap(), () => _iconTaps[index].IsTold);
            // Resting has an action of its own, since the icon with the arrow turns the page on a
            // tap and must not do so when the pointer merely rests on it.
            icon.TellAtRest(() =>
            {
                _tapped = icon.SceneObject;
                _iconTaps[index].OnRest();
            });
            var level = Text("", "caption", icon, Align.LowerRight, 4, -5, IconSize, 34, Align.MiddleRight);
            (level.Color, level.OutlineColor, level.OutlineWidth, level.RaycastTarget) = (Theme.Color("text"), Theme.Color("ink"), 4, false);
            _icons.Add((icon, level));
        }
        BuildExpansion(null, InfoBarParts.Left, BelowSummary, KalnInfoBarHud.Width - 2 * InfoBarParts.Left);

        // Adds an icon with its meaning.
        (SceneObject, Image, TextLabel) Mark(string name, Func<IVisualUnitData, DynamicTooltipDefinition?> tell)
        {
            var place = Shape.New<RectTransform>(name, "", this);
            place.SceneObject.Add<HitArea>().RaycastTarget = true;
            OnTap(place, () => Explain(tell));
            var label = Text("", "caption", place, Align.MiddleLeft, MarkSize + 6, 0, TextWidth, MarkSize + 4);
            (label.MaxSize, label.MinSize) = (label.FontSize, 20);
            return (place.SceneObject, At(Shape.New<Image>("Sign", "icon", place), Align.MiddleLeft, 0, 0, MarkSize, MarkSize), label);
        }

        // Makes a part explain itself. Without isTold the tap is passed to PartTapped; only a
        // returned false prevents that. An image must accept raycasts to be tapped, and parts of
        // other types need a hit area of their own.
        void OnTap(Component part, Action action, Func<bool>? isTold = null)
        {
            if (part is Image image) image.RaycastTarget = true;
            part.SceneObject.Add<Button>().Clicked.Add(() =>
            {
                if (isTold?.Invoke() != false) PartTapped?.Invoke();
                Show();
            });
            part.TellAtRest(Show, opensByTap: true, opensByHold: true);

            void Show()
            {
                // Set before the action, because Explain points the tooltip at this object.
                _tapped = part.SceneObject;
                action();
            }
        }
    }

    /// <summary>
    /// Without this, the unit would go on calling a bar that no longer exists.
    /// </summary>
    protected override void OnDestroyed() => Forget();

    /// <summary>
    /// The explanation is made from the unit as it is at the tap. If there is no unit, or nothing
    /// to tell, no tooltip opens.
    /// </summary>
    private void Explain(Func<IVisualUnitData, DynamicTooltipDefinition?> tell)
    {
        if (Unit != null && tell(Unit) is { } rows) _tooltips?.ShowDynamicTooltip(_tapped, ArrowPosition.Down, rows, replaceExistingTooltip: true);
    }

    /// <summary>Shows the icon of the unit's faction, and the crown or flag that it has on the board.</summary>
    internal void ShowMarks(IVisualUnitData unit, (string Term, string Sign, string Color)? rank)
    {
        // The rank is placed first and moves x on, so the second mark gets the rest of the line. A
        // rank whose text needs 100 gets a width of 102, and x becomes 36 + 102 + 20 = 158. The
        // second mark shows the first that applies: the use of an item, whoever holds the unit, a
        // spell on it, or its faction.
        var x = 0f;
        _rank.Place.SetActive(rank != null);
        if (rank is var (term, sign, color))
        {
            (_rank.Sign.Sprite, _rank.Sign.Color, _rank.Name.Color) = (Theme.Icon(sign), Theme.Color(color), Theme.Color(color));
            Place(_rank, HudTexts.Get(term));
        }
        // An item on the ground has no faction, so its use is shown instead.
        if (unit.Abilities?.Find(ability => ability.TriggeredAbility is { } gift && StaticBattleRules.TriggeredAbility.IsPowerUp(gift.Type)) is { } found)
        {
            _faction.Place.SetActive(true);
            _faction.Sign.Sprite = Theme.Icon("chest");
            Place(_faction, HudTexts.AbilityDescription(found));
            // Each case sets the explanation along with its icon. If one didn't, a tap would still
            // explain what the mark showed for an earlier unit.
            _tellMark = it => UnitTooltips.AbilityText(it, found, _numbers);
            return;
        }
        if (UnitTooltips.Holder(unit) is var (hold, by))
        {
            _faction.Place.SetActive(true);
            // Not every effect has a configured sprite; the others get a picture by the name of
            // their type.
            _faction.Sign.Sprite = KalnVisuals.UnitEffectSprite(hold.Type) ?? IconArt.Get("trait", hold.Type.ToString());
            // Names the holder if that fits into the rest of the line, which is 386 without a rank
            // (424 - 30 - 8). A longer name is replaced by the name of the effect, while the
            // tooltip still explains it.
            Place(_faction, _faction.Name.PreferredFor(by, 0).X <= TextWidth - x - MarkSize - 8 ? by : UnitTooltips.EffectName(hold));
            _tellMark = it => UnitTooltips.Effect(it, hold, _numbers);
            return;
        }
        if (UnitStates.FindSpell(unit) is { } spell)
        {
            _faction.Place.SetActive(true);
            _faction.Sign.Sprite = KalnVisuals.UnitEffectSprite(spell.Type) ?? IconArt.Get("trait", spell.Type.ToString());
            // The description is better than a mere name, but it is used only if it fits and has
            // no placeholder. A placeholder would appear in its raw form, because no values are
            // filled in here.
            var isShort = Terms.TryGet(KalnLocalization.UnitEffects.DescriptionTerm(spell.Type), out var does) && !does.Contains("{[", StringComparison.Ordinal)
                && _faction.Name.PreferredFor(does, 0).X <= TextWidth - x - MarkSize - 8;
            Place(_faction, isShort ? does : HudTexts.EffectName(spell.Type));
            _tellMark = it => UnitTooltips.Effect(it, spell, _numbers);
            return;
        }
        // Back to the faction, since the last unit may have left another explanation here.
        _tellMark = UnitTooltips.Faction;
        _faction.Place.SetActive(!string.IsNullOrEmpty(unit.FactionId));
        if (string.IsNullOrEmpty(unit.FactionId)) return;
        _faction.Sign.Sprite = KalnVisuals.FactionSprite(unit.FactionId);
        Place(_faction, HudTexts.Get("UnitDetails/Faction_" + unit.FactionId));

        void Place((SceneObject Place, Image Sign, TextLabel Name) mark, string text)
        {
            mark.Name.Text = text;
            // Adds 2 to the measured width and limits the result to the rest of the line. As x
            // grows with each placed mark, the order of the calls decides which one gets the space
            // first.
            var width = MathF.Min(mark.Name.PreferredFor(text, 0).X + 2, TextWidth - x - MarkSize - 6);
            mark.Name.RectTransform.SizeDelta = mark.Name.RectTransform.SizeDelta with { X = width };
            At(mark.Place.Get<RectTransform>()!, Align.UpperLeft, Left + x, -56, MarkSize + 6 + width, MarkSize + 6);
            x += MarkSize + 6 + width + 20;
        }
    }

    private static List<Bar> GetBars(IVisualUnitData unit)
    {
        List<Bar> bars = [];
        var (isEnemy, isCaged) = (unit is AUnitView { IsFriend: false }, unit.HasEnemyShield);
        // A caged unit shows the cage alone, as the condition below leaves out its armour and
        // health. A friendly shield is added above them instead.
        if (isCaged || unit.HasFriendlyShield)
            bars.Add(new(isCaged ? "UI/BattleHUD_Bar_Cage" : "UI/BattleHUD_Bar_Shield", Share(unit.Shield, unit.MaxShield), 12, isCaged ? UnitBarParts.Cage : UnitBarParts.Shield, UnitTooltips.Shield));
        if (!isCaged && !unit.HideHealthInUnitBar && unit.InitialHealth != 0 && !unit.IsMachineOfWar())
        {
            // Armour that can be lost is shown by its share, so 3 of 4 fill the bar to 0.75.
            // Without it, fixed armour gets a thinner bar that is full, as it isn't used up.
            if (unit.HasArmor) bars.Add(new(TermOf(KalnLocalization.Tooltips.HeroDetails_FixedArmorTitle), Share(unit.Armor, unit.MaxArmor), 12, UnitBarParts.Armor(unit.ArmorType), UnitTooltips.Armor));
            else if (unit.HasFixedArmor) bars.Add(new(TermOf(KalnLocalization.Tooltips.HeroDetails_FixedArmorTitle), 1, 9, Theme.Color("gold"), UnitTooltips.Armor));
            bars.Add(new(TermOf(KalnLocalization.Tooltips.UnitInfoHUD_HealthTitle), Share(unit.Health, unit.MaximumHealth), 20, UnitBarParts.Health(isEnemy), UnitTooltips.Health, IsHealth: true));
        }
        return bars;

        // Without a maximum the bar is full, which also avoids a division by zero. More than the
        // maximum, such as 15 of 10, is cut to 1.
        static float Share(int now, int most) => most < 1 ? 1 : Math.Clamp((float)now / most, 0, 1);
    }

    private void ShowBars(List<Bar> bars)
    {
        _shownBars = bars;
        // Three rows of 28 take 84 and end at 198 + 84 = 282, exactly where the expansion begins.
        // Two rows have space for 34 each.
        var height = bars.Count > 2 ? 28 : 34;
        // Goes over the rows that were built, not over the bars, so that rows left from an earlier
        // unit are switched off.
        for (var i = 0; i < _bars.Count; i++)
        {
            var (row, bar, name) = _bars[i];
            row.SetActive(i < bars.Count);
            if (i >= bars.Count) continue;
            At(row.Get<RectTransform>()!, Align.UpperLeft, InfoBarParts.Left, -BelowPortrait - i * height, InfoBarParts.PictureSize, height);
            At(bar, Align.MiddleLeft, 0, 0, SampleWidth, bars[i].Height);
            bar.SetForeGroundColor(bars[i].Color);
            // Only the bar of the health can be marked as near death; a nearly used up shield or
            // armour isn't.
            bar.SetForegroundFill(bars[i].Share, bars[i].IsHealth && bars[i].Share <= AHealthBarWithPrediction.NearDeath);
            name.Text = HudTexts.Get(bars[i].Term);
        }
    }

    /// <summary>The values of the unit. Green ones have grown, red ones have shrunk.</summary>
    private static List<Stat> GetStats(IVisualUnitData unit, BattleNumbers numbers, bool isHeldUpByGround)
    {
        List<Stat> stats = [];
        // Lost health outranks a gain of the maximum. With 100 at first and a maximum of 120 now,
        // 120 is green, while 110 is red.
        if (!unit.HideHealthInUnitBar && unit.InitialHealth != 0)
            stats.Add(new("heart", unit.Health.ToString(), unit.Health < unit.MaximumHealth ? "enemy+35" : unit.InitialHealth < unit.MaximumHealth ? "green" : "text", UnitTooltips.Health));
        // Temporary armour is added to the fixed one instead of replacing it. Otherwise a gain would look like a loss.
        if (unit is { HasFixedArmor: true, HasArmor: true, Armor: > 0 }) stats.Add(new("armor", $"{unit.FixedArmor + unit.FixedArmorModification}+{unit.Armor}", "green", UnitTooltips.Armor));
        else if (unit is { HasFixedArmor: false, HasArmor: true }) stats.Add(new("armor", unit.Armor.ToString(), unit.Armor < unit.MaxArmor ? "enemy+35" : "text", UnitTooltips.Armor));
        else if (unit.HasFixedArmor) stats.Add(new("armor", (unit.FixedArmor + unit.FixedArmorModification).ToString(), Changed(unit.FixedArmorModification), UnitTooltips.Armor));
        // A unit that harms by exploding shows that damage instead of its attack value, so the
        // burst decides first whether the attack is listed.
        var (burst, strength) = (TellBurst(unit), unit.DamageType == DamageType.Magical ? "magic" : "sword");
        if (unit.Damage >= 1 && burst == null)
        {
            // The pattern fits only a weakness above zero, and the tooltip then names its causes.
            // An attack of 20 with a weakness of 25 percent is shown as 20 * 75 / 100 = 15.
            // Without numbers or weakness, the current value is compared with the normal one.
            if (numbers?.GetWeakness(unit) is (> 0 and var percent, var causes))
                stats.Add(new(strength, (unit.GetCurrentStatAmount(StatType.Attack) * (100 - percent) / 100).ToString(), "enemy+35", it => UnitTooltips.Damage(it, causes)));
            else Add(strength, StatType.Attack, unit.Damage, it => UnitTooltips.Damage(it));
        }
        if (unit.HasFriendlyShield || unit.HasEnemyShield) stats.Add(new("shield", unit.Shield.ToString(), unit.Shield < unit.MaxShield ? "enemy+35" : "cyan", UnitTooltips.Shield));
        // Something that can neither move nor reach anything gets no chips for movement and range,
        // instead of two zeros.
        if (unit.Movement > 0 || unit.Range > 0)
        {
            // The strongest hindrance is checked first: a held unit can go 0 steps, one in a web
            // at most 1, one on hindering ground 1. Just the first that applies is shown.
            if (unit.ViewEffects?.ContainsKey(ViewEffectType.Held) == true) Hinder(ViewEffectType.Held, 0);
            else if (unit.ViewEffects?.ContainsKey(ViewEffectType.TileWeb) == true) Hinder(ViewEffectType.TileWeb, 1);
            else if (isHeldUpByGround)
                stats.Add(new("run", "1", "enemy+35", it => UnitTooltips.Movement(it).AddDescription(text => text.SetRawText(HudTexts.Get("UI/BattleHUD_HeldUpByGround")))));
            else Add("run", StatType.Movement, unit.Movement, UnitTooltips.Movement);
            var further = unit.GetExtraRange();
            stats.Add(new("aim", (unit.Range + further).ToString(), further != 0 ? "green" : "text", UnitTooltips.Range));
        }
        // The var pattern always matches and only gives the value a name, so CanBlock alone
        // decides. The colour compares the present chance with the unit's basic one.
        if (unit.CanBlock && UnitTooltips.GetBlockChance(unit) is var block) stats.Add(new("castle", Numbers.Percent(block), Changed(block - unit.BlockChance), UnitTooltips.Block));
        if (unit.CanDealCriticalDamage) stats.Add(new("star", Numbers.Percent(unit.CriticalChance + unit.CriticalChanceModification), Changed(unit.CriticalChanceModification), UnitTooltips.Critical));
        // The burst comes last because it fills the second row. Weapons are added all together or
        // not at all: 6 values and 2 weapons fit into the 8 chips, with 3 weapons none is listed.
        if (burst != null) stats.Add(burst);
        else if (unit.Damage >= 1 && stats.Count + (unit.Weapons?.Count ?? 0) <= Chips) AddWeapons();
        // A unit that is held by an enemy's shield can't use its values, so they are grey.
        return unit.HasEnemyShield ? stats.ConvertAll(stat => stat.Sign == "shield" ? stat : stat with { Color = "muted" }) : stats;

        static string Changed(int by) => by > 0 ? "green" : by < 0 ? "enemy+35" : "text";

        // Adds the piercing ratio of each weapon, and its number of hits if there are several. The range is shown separately.
        void AddWeapons()
        {
            foreach (var weapon in unit.Weapons ?? [])
            {
                // The piercing ratio is computed from the damage profile, so a weapon without one
                // has nothing to show.
                if (weapon.DamageProfile == null) continue;
                // The modifications differ for melee and ranged weapons. A weapon with 2 hits and
                // one extra, and a ratio of 30 with 10 more, is shown with ×3 and 40 percent. A
                // single hit gets no factor.
                var (hits, piercing) = (unit.GetExtraHitsModification(weapon.IsMelee), weapon.IsMelee ? unit.ExtraPierceMeleeModification : unit.ExtraPierceRangedModification);
                var ratio = StaticBattleRules.Damage.GetPiercingRatio(weapon.DamageProfile, unit.Traits?.ToArray() ?? []) + piercing;
                var times = Math.Max(0, weapon.Hits + hits);
                // The signs of both changes are added for the colour. More hits with less piercing
                // cancel each other, and the text keeps its normal colour.
                stats.Add(new(
                    "sword", $"{(times == 1 ? "" : $"×{times} ")}{Numbers.Percent(Math.Clamp(ratio, 0, 100))}", Changed(Math.Sign(hits) + Math.Sign(piercing)), it => UnitTooltips.Weapon(it, weapon),
                    Picture: KalnVisuals.NormalAttackSprite(weapon.DamageProfileType, weapon.IsMelee)));
            }
        }

        // The smaller number counts, so a unit in a web whose movement is already 0 shows 0 and
        // not 1.
        void Hinder(ViewEffectType by, int steps) =>
            stats.Add(new("run", Math.Min(steps, unit.GetCurrentStatAmount(StatType.Movement)).ToString(), "enemy+35", it => UnitTooltips.ViewEffect(it, by, null) ?? UnitTooltips.Movement(it)));

        void Add(string sign, StatType type, int normal, Func<IVisualUnitData, DynamicTooltipDefinition> tooltip)
        {
            var now = unit.GetCurrentStatAmount(type);
            stats.Add(new(sign, now.ToString(), Changed(now - normal), tooltip));
        }
    }

    /// <summary>The damage that the unit deals to its neighbours when it explodes; null for other units. It doesn't depend on the unit's usual attack value.</summary>
    private static Stat? TellBurst(IVisualUnitData unit)
    {
        // Requires a regular attack of a type that doesn't use the attack value. For other units a
        // triggered ability with damage isn't taken for an explosion.
        if (unit.Abilities?.Exists(it => it.IsRegularAttack && it.ActiveAbility is { } attack && !StaticBattleRules.ActiveAbility.IsRegularAttackThatNeedAttackStat(attack.Type)) != true) return null;
        // The first triggered ability with a number of hits and both damage limits is used. With 2
        // hits of 5 to 8 the text says 10 to 16.
        foreach (var ability in unit.Abilities)
            if (ability is { IsTriggeredAbility: true, AbilityConfiguration: { } burst } && burst.TryGetNumberConstant(AbilityConstantType.nrOfHits, out var hits)
                && burst.TryGetVariableForLevel(AbilityVariableType.minDmg, burst.AbilityState, out var least) && burst.TryGetVariableForLevel(AbilityVariableType.maxDmg, burst.AbilityState, out var most))
                return new(
                    "warning", HudTexts.Get("UI/BattleHUD_BurstsBeside", ("DAMAGE", HudTexts.Range(hits * least, hits * most))), "text",
                    _ => UnitTooltips.Tell(HudTexts.AbilityName(ability), [HudTexts.AbilityDescription(ability)]), IsLine: true);
        // No ability had the needed numbers, so GetStats falls back to the usual attack value.
        return null;
    }

    private void ShowStats(List<Stat> stats)
    {
        _shownStats = stats;
        // There are always two rows. A value marked as a line has the second one for itself.
        var line = stats.FindIndex(stat => stat.IsLine);
        // Without a line there are 3 columns for up to 6 values and 4 for more. With a line, the
        // other values must fit into the first row: 5 of them get 5 columns, and fewer than 3
        // still keep the width of 3.
        var inRow = line < 0 ? stats.Count > 6 ? 4 : 3 : Math.Max(3, stats.Count - 1);
        for (var i = 0; i < _stats.Count; i++)
        {
            var (chip, sign, label) = _stats[i];
            chip.SetActive(i < stats.Count);
            if (i >= stats.Count) continue;
            // With 3 columns, value 4, the fifth, goes to column 1 of row 1. A line goes to the
            // start of the second row; it has to be the last value, as the others are counted as
            // if it weren't there.
            var (column, row) = i == line ? (0, 1) : (i % inRow, i / inRow);
            // Weapons come last and have the longest texts, so they get more space.
            var besides = i == line ? 1 : row == 1 && stats.Count - inRow == 3 ? 3 : inRow;
            // One column is 432 / 3 = 144 wide, of which 138 is the chip and 6 the gap. With four
            // it is 108 and 102. Of 7 values, the three in the second row get the wider chips.
            var step = (ChipsWidth + BetweenChips) / besides;
            var width = step - BetweenChips;
            At(chip.Get<Image>()!, Align.UpperLeft, ChipsLeft + column * step, -ChipsTop - row * RowOfChips, width, ChipHeight);
            var left = besides <= 3 ? 52 : 42;
            sign.RectTransform.AnchoredPosition = new(left - 23, 0);
            At(label, Align.MiddleLeft, left, 0, width - (stats[i].Picture == null ? 4 : 10) - left, 44);
            (sign.Sprite, sign.Color) = (Theme.Icon(stats[i].Sign), Theme.Color(stats[i].Sign switch { "heart" => "green", "armor" => "gold", "run" or "shield" => "cyan", "aim" or "warning" => "enemy", _ => "text" }));
            // A weapon has its own picture, which replaces the sign and is drawn in white so that
            // its colours stay unchanged.
            if (stats[i].Picture is { } picture) (sign.Sprite, sign.Color) = (picture, Color.White);
            (label.Text, label.Color) = (stats[i].Text, Theme.Color(stats[i].Color));
        }
    }

    public void OnLootTapped() => Explain(UnitTooltips.Loot);

    /// <summary>Shows icons for active and passive abilities, effects and traits. If they don't all fit, a tap on the last icon shows the rest. Loot is always the last icon.</summary>
    private void ShowIcons(IVisualUnitData unit)
    {
        // Must be empty at the start, because Show below takes its count as the index of the next
        // free icon.
        _iconTaps.Clear();
        var hasLoot = unit.UnitModel?.GetLootRewards() is { Count: > 0 };
        // Loot keeps one icon for itself, so that it can't be pushed to another page.
        var room = _icons.Count - (hasLoot ? 1 : 0);
        List<(Sprite Sprite, bool IsUsable, Action OnTap, TutorialElementIdentifier? Taught, int? Level)> all = [];
        // The icons appear in the order in which they are added: abilities, effects, view effects
        // and traits. An ability is grey if it is used up or disabled, or if an enemy's shield
        // holds the unit.
        foreach (var ability in UnitTooltips.GetAbilities(unit))
            Put(KalnVisuals.AbilitySprite(ability), ability.CanStillBeUsed && !ability.IsDisabled && !unit.HasEnemyShield, () => Explain(it => UnitTooltips.AbilityText(it, ability, _numbers)),
                new(TutorialType.AbilityInfoButton, ability.IsTriggeredAbility ? "PassiveAbility" : "ActiveAbility"));
        foreach (var group in unit.EffectIcons ?? [])
            Put(KalnVisuals.UnitEffectSprite(group.IconEffectType) ?? IconArt.Get("trait", group.IconEffectType.ToString()), true, () => Explain(it => UnitTooltips.Effects(it, group, _numbers)), level: GetLevel(group));
        foreach (var type in unit.ViewEffects?.Keys.ToArray() ?? [])
            Put(KalnVisuals.UnitViewEffectSprite(type) ?? IconArt.Get("trait", type.ToString()), true, () => Explain(it => UnitTooltips.ViewEffect(it, type, _numbers)));
        foreach (var trait in UnitTooltips.GetTraits(unit))
            Put(IconArt.Get("trait", trait.ToString()), true, () => Explain(it => UnitTooltips.TraitText(it, trait, _numbers)), new(TutorialType.UnitInfoBarTraitButton, $"{trait}"));
        // Leads from the last page back to the first. It also helps if effects have ended
        // meanwhile and the remembered page no longer exists.
        if (_firstIcon >= all.Count) _firstIcon = 0;
        // If not everything fits, one place goes to the arrow. Of 10 entries without loot, the
        // first page shows 7 and the arrow, the next one the other 3 and the arrow. The next tap
        // sets the start to 14, which is past the end and so becomes 0.
        var hasMore = all.Count > room;
        foreach (var (sprite, isUsable, onTap, taught, level) in all.Skip(_firstIcon).Take(hasMore ? room - 1 : room)) Show(sprite, isUsable ? Color.White : new(0.42f, 0.45f, 0.55f), onTap, onTap, taught, level);
        // The empty second action differs from the first, which tells Show that this icon doesn't
        // explain anything on a tap.
        if (hasMore) Show(Theme.Icon("right"), Theme.Color("text"), () =>
        {
            _firstIcon += room - 1;
            OnStatsChanged();
        }, () => { });
        // Two delegates of the same method on the same object are equal, so this icon counts as
        // one that explains itself on a tap.
        if (hasLoot) Show(Theme.Icon("bag"), Theme.Color("gold"), OnLootTapped, OnLootTapped);
        // Switches off the icons that the present page doesn't need, which may still show an
        // earlier unit.
        for (var i = _iconTaps.Count; i < _icons.Count; i++) _icons[i].Sign.SceneObject.SetActive(false);

        void Put(Sprite sprite, bool isUsable, Action onTap, TutorialElementIdentifier? taught = null, int? level = null) => all.Add((sprite, isUsable, onTap, taught, level));

        // A group of several effects has no common level.
        int? GetLevel(UnitEffectGroup group) =>
            group.EffectIds.Count == 1 && unit.Effects.TryGetValue(group.EffectIds[0], out var effect) && StaticBattleRules.Effect.HasLevel(effect.Type) ? effect.CurrentLevel : null;

        void Show(Sprite? sprite, Color color, Action onTap, Action onRest, TutorialElementIdentifier? taught = null, int? level = null)
        {
            var (icon, label) = _icons[_iconTaps.Count];
            // The icons are reused, so one may still carry the tutorial mark of an earlier
            // ability. It is disabled if the new content has none, otherwise a lesson would point
            // at the wrong icon.
            if (taught is { } mark) icon.TaughtAs(mark.Type, mark.DynamicId);
            else if (icon.Get<TutorialElement>() is { } old) old.Enabled = false;
            (icon.Sprite, icon.Color, label.Text) = (sprite, color, level?.ToString() ?? "");
            // The last icon may only show the rest, and then has a different sound.
            icon.Get<Explanation>()!.OpensByTap = onTap == onRest;
            icon.SceneObject.SetActive(true);
            _iconTaps.Add((onTap, onRest, IsTold: taught != null));
        }
    }
}

/// <summary>Describes an ability.</summary>
public sealed class KalnAbilityInfoBarHud : ExpandableInfoBar
{
    private Image _abilityImage = null!;
    private TextLabel _abilityName = null!, _abilityDescription = null!, _abilityKind = null!;
    /// <summary>
    /// Composed when the ability is shown, because TellMore is called later and gets neither the
    /// unit nor the ability.
    /// </summary>
    private string _all = "";

    internal void Show(IUnitAbility ability, IVisualUnitData unit, BattleNumbers numbers)
    {
        _abilityImage.Sprite = KalnVisuals.AbilitySprite(ability);
        _abilityName.Text = HudTexts.AbilityName(ability).ToUpperInvariant();
        (_abilityKind.Text, _abilityDescription.Text) = UnitTooltips.Ability(unit, ability, numbers);
        ClickableTextLinks.On(_abilityDescription, ability.AbilityConfiguration as StatefulAbilityConfiguration);
        // Joins the description with the texts that UnitTooltips adds for it, one per line. It
        // reads the label, so it must follow the assignment of the description.
        _all = string.Join('\n', [_abilityDescription.Text, .. UnitTooltips.OnDamage(unit, _abilityDescription.Text).Select(words => words.Text)]);
        LinkMore(ability.AbilityConfiguration as StatefulAbilityConfiguration);
        Show();
    }

    private protected override string TellMore() => _all;

    internal void Build()
    {
        (_abilityImage, _abilityName, _abilityDescription) = InfoBarParts.Build(this);
        // The picture ends at 22 + 168 = 190, so the kind of the ability begins 6 below it.
        _abilityKind = Text("", "caption.center", this, Align.UpperLeft, 14, -196, 188, 84, Align.MiddleCenter);
        _abilityKind.Wrap = true;
        BuildExpansion(_abilityDescription);
    }
}

/// <summary>Describes a tile, with icons for the effects on it. A tap on an icon explains the effect.</summary>
public sealed class KalnTileInfoBarHud : ExpandableInfoBar
{
    /// <summary>
    /// Limits the icons, not the text: TellMore also lists the effects beyond the eighth.
    /// </summary>
    private const int MaxTraits = 8;
    private const float Gap = 6, LargestTrait = 52;

    private readonly List<Image> _traits = [];
    private Image _tileImage = null!;
    private TextLabel _tileName = null!, _tileDescription = null!;
    /// <summary>
    /// Kept because the taps on the icons and TellMore read it after Show has returned. The tile
    /// may have changed on the board since then.
    /// </summary>
    private TileInfoBarData _data;

    internal ITooltipManager? Tooltips { get; set; }

    public void Show(TileInfoBarData data)
    {
        // Has to come first, because PlaceTraits takes the sprites from this field.
        _data = data;
        _tileImage.Sprite = data.TileSprite;
        _tileName.Text = data.LocalizedTitle.ToUpperInvariant();
        _tileDescription.Text = data.LocalizedDescription ?? "";
        PlaceTraits(Math.Min(data.TileTraits.Count, MaxTraits));
        Show();
    }

    /// <summary>
    /// Lists the description and then the name and text of each effect. The trimming removes the
    /// line break that an empty description would leave at the start.
    /// </summary>
    private protected override string TellMore() => string.Join('\n', [_data.LocalizedDescription ?? "", .. _data.TileTraits.Select(trait => UnitTooltips.Named(trait.Title, trait.Description))]).Trim();

    internal void Build()
    {
        (_tileImage, _tileName, _tileDescription) = InfoBarParts.Build(this);
        // Ground with several effects has a long text, which is made smaller instead of being cut off.
        _tileDescription.MinSize = _tileDescription.FontSize * 0.62f;
        for (var i = 0; i < MaxTraits; i++)
        {
            // The lambda needs its own copy of the index, as the loop variable goes on changing.
            // PlaceTraits hides the icons without an effect, so the index is valid at a tap.
            var (index, icon) = (i, Shape.New<Image>("Trait", "icon", this));
            icon.RaycastTarget = true;
            icon.Tell(() => Tooltips?.ShowDynamicTooltip(
                icon.SceneObject, ArrowPosition.Down, UnitTooltips.Tell(_data.TileTraits[index].Title, [_data.TileTraits[index].Description]), replaceExistingTooltip: true));
            _traits.Add(icon);
        }
        BuildExpansion(_tileDescription);
    }

    /// <summary>Places the icons below the picture, which becomes smaller for a second row, since the text needs all of its space.</summary>
    private void PlaceTraits(int count)
    {
        // Up to 3 icons need one row and more need two. Only 7 or 8 icons need four columns, since
        // 3 in each of two rows hold 6.
        var (inRow, rows) = (count > 6 ? 4 : 3, count > 3 ? 2 : count > 0 ? 1 : 0);
        // Three icons fit at full size: (168 + 6) / 3 - 6 = 52. With four in a row, 174 / 4 - 6 =
        // 37.5 remains.
        var size = MathF.Min(LargestTrait, (InfoBarParts.PictureSize + Gap) / inRow - Gap);
        // The picture gets what the rows leave of the panel's height, but never more than its
        // usual size. One row takes 58, two rows of three 116, and two rows of four 87.
        var picture = MathF.Min(InfoBarParts.PictureSize, KalnInfoBarHud.Height - 2 * InfoBarParts.Top - rows * (size + Gap));
        // A smaller picture is centred in its usual width: at 130 it moves by (168 - 130) / 2 = 19
        // to the right.
        At(_tileImage, Align.UpperLeft, InfoBarParts.Left + (InfoBarParts.PictureSize - picture) / 2, -InfoBarParts.Top, picture, picture);
        for (var i = 0; i < MaxTraits; i++)
        {
            _traits[i].SceneObject.SetActive(i < count);
            if (i >= count) continue;
            _traits[i].Sprite = _data.TileTraits[i].Sprite;
            At(_traits[i], Align.UpperLeft, InfoBarParts.Left + i % inRow * (size + Gap), -InfoBarParts.Top - picture - Gap - i / inRow * (size + Gap), size, size);
        }
    }
}

/// <summary>
/// Builds the common layout of the ability bar and the tile bar, a picture on the left with the
/// name and the text beside it. The unit bar arranges itself but uses the left margin and the
/// picture's size for its small bars.
/// </summary>
internal static class InfoBarParts
{
    public const float Left = 24, Top = 22, PictureSize = 168;
    private const float TextLeft = 214, TextTop = 84, TextWidth = 424, BesideName = 12;

    /// <summary>Adds a picture, a name and a text of some lines.</summary>
    public static (Image, TextLabel, TextLabel) Build(Component bar)
    {
        var lines = Text("", "body", bar, Align.UpperLeft, TextLeft, -TextTop, TextWidth, 190, Align.UpperLeft);
        lines.Wrap = true;
        // The text can shrink, because abilities that were used or whose numbers change have longer ones.
        (lines.MinSize, lines.MaxSize) = (lines.FontSize * 0.75f, lines.FontSize);
        // The name ends 12 before the button that opens the bar, so a long one shrinks, down to 45
        // percent of its size, instead of running under it.
        var name = Text("", "title", bar, Align.UpperLeft, TextLeft, -14, TextWidth - ExpandableInfoBar.ToggleSize - BesideName, 62);
        (name.MinSize, name.MaxSize) = (name.FontSize * 0.45f, name.FontSize);
        return (At(Shape.New<Image>("Picture", "icon", bar), Align.UpperLeft, Left, -Top, PictureSize, PictureSize), name, lines);
    }
}

/// <summary>The content of the bar for a tile, as it was when the player asked for it.</summary>
public readonly record struct TileInfoBarData(string LocalizedTitle, string? LocalizedDescription, Sprite? TileSprite, List<TileInfoBarData.TileTrait> TileTraits, EntityId Id)
{
    /// <summary>
    /// The ground that isn't worth a description: Create leaves it out as soon as a visible effect
    /// lies on the tile.
    /// </summary>
    internal const string PlainGround = "Grass";

    public readonly record struct TileTrait(Sprite Sprite, string Title, string Description);

    /// <param name="lowest">The elevation of the lowest ground on the board.</param>
    /// <param name="getPicture">Returns the picture of a kind of ground.</param>
    public static TileInfoBarData Create(
        IEntity tile, IMatchState state, int lowest, DamageConfiguration damageConfiguration, AbilitiesConfiguration abilitiesConfiguration, Func<string, Sprite?> getPicture)
    {
        // Collects the types of the playing effects that have this tile among their targets. The
        // same type may occur several times if several such effects are there.
        List<EffectType> effects = [];
        foreach (var effect in state.GetPool(EntityPool.PlayingEffects))
            if (effect.TryGetComponent(out EffectComponent? component) && component.TargetIds.Contains(tile.Id) && !HasNoIcon(component)) effects.Add(component.EffectType);
        // Only ground above the lowest on the board counts as raised, so on a flat board no tile
        // does. A missing damage configuration gives a bonus of 0. The overload below knows no
        // tile, so the id is added here.
        return Create(
            tile.GetComponent<EntityComponent>().Id ?? "", tile.GetComponent<TileComponent>().Elevation > lowest, effects, damageConfiguration?.ElevationBonus ?? 0, abilitiesConfiguration,
            getPicture) with { Id = tile.Id };

        // The ground's own effects and the parts of larger effects get no icon, because the text already describes them.
        bool HasNoIcon(EffectComponent effect) => !Terms.Has($"Tiles/{effect.EffectType}") && (effect.SourceUnitId == tile.Id || effect.ParentEffect != EntityId.NO_ENTITY);
    }

    /// <param name="kind">The kind of the ground.</param>
    /// <param name="effects">All effects on the tile.</param>
    internal static TileInfoBarData Create(
        string kind, bool isRaised, IReadOnlyList<EffectType> effects, int elevationBonus, AbilitiesConfiguration abilities, Func<string, Sprite?> getPicture)
    {
        // The icons use this list without invisible effects. The main effect below is searched for
        // among all of them, so an invisible one with a text for tiles can still be described. The
        // cast to a nullable type there makes the result null if there is none, instead of the
        // enum's default value.
        var seen = effects.Where(effect => !StaticBattleRules.Effect.IsInvisible(effect)).ToList();
        // The bar describes an effect on the tile first, and then the ground, which still works. Open ground is left out if there is any effect.
        var main = effects.Where(effect => Terms.Has($"Tiles/{effect}")).Concat(kind == PlainGround ? seen : []).Cast<EffectType?>().FirstOrDefault();
        var description = main is { } told ? DescribeEffect(told, abilities) : Describe(kind);
        // DescribeEffect has a text for each effect, if only its name, so a missing description
        // means that the ground has none. The bar then shows an empty text.
        if (description == null) KalnViewLogger.Log("GetLocalizedTileDescription not configured for tile type", LogTopic.Localization, LogLevel.Warning, StackDict.New("tileId", kind));
        // Broken ice has replaced the ground, so the ground's text is left out and the picture
        // comes from the board.
        var isGone = main == EffectType.BrokenIceBlocker;
        // The ground still works under the effect, so its name and text follow on a new line.
        // Sentences that the effect's text already contains are removed from it.
        if (main != null && !isGone && kind != PlainGround && Describe(kind) is { } ground) description = $"{description}\n{HudTexts.Get($"Tiles/{kind}")}: {LeaveOut(ground, description!)}";

        var title = main is { } first ? NameOf(first) : HudTexts.Get($"Tiles/{kind}");
        List<TileTrait> traits = [];
        // Some grounds work through an effect of the same name, which gets no icon.
        foreach (var effect in seen)
            if (effect.ToString() != kind) traits.Add(new(KalnVisuals.HasUnitEffectSprite(effect) ? KalnVisuals.UnitEffectSprite(effect)! : IconArt.Get("trait", PictureOf(effect)), NameOf(effect), DescribeEffect(effect, abilities)));
        // The height isn't an effect, but it matters in the same way, so it gets an icon behind
        // those of the effects.
        if (isRaised)
            traits.Add(new(
                KalnVisuals.Configuration?.ElevationBonusSprite ?? IconArt.Get("trait", "Mountain Up"), HudTexts.Get(KalnLocalization.Ui.DamageInfoHud_Detailed_ElevationBonus_Tooltip_Title),
                HudTexts.Get(KalnLocalization.Ui.DamageInfoHud_Detailed_ElevationBonus_Tooltip_Description, elevationBonus)));

        // A configured picture comes first. Otherwise bare ground and broken ice take the picture
        // from the board, and an effect gets one by its name: as an item if it has a text for
        // tiles, else as a trait.
        var picture = KalnVisuals.GetTileInfoSprite(main?.ToString() ?? kind) is { } own ? own : main == null || isGone ? getPicture(main?.ToString() ?? kind) : IconArt.Get(Terms.Has($"Tiles/{main}") ? "item" : "trait", PictureOf(main.Value));
        return new(title, description, picture, traits, EntityId.NO_ENTITY);
    }

    /// <summary>The name of the picture that shows the object on the tile, not its effect on units.</summary>
    private static string PictureOf(EffectType effect) => effect switch
    {
        EffectType.LandMine_BlockTileMovement => "LandMine",
        EffectType.Polearm_ZoneOfControl => "Polearm",
        _ => effect.ToString(),
    };

    /// <summary>
    /// The name written for tiles is preferred, since it names the thing on the ground. The general
    /// name of the effect is the fallback.
    /// </summary>
    private static string NameOf(EffectType effect) => Terms.TryGet($"Tiles/{effect}", out var name) ? name : HudTexts.EffectName(effect);

    private static string DescribeEffect(EffectType effect, AbilitiesConfiguration abilities)
    {
        // May be null. Replacing the placeholder with null then simply removes it from the text.
        var number = GetNumber(effect, abilities);
        // Some grounds work through an effect of the same name.
        if ((Terms.TryGet($"Tiles/{effect}_Description", out var own) ? own : Describe(effect.ToString())) is { } text) return text.Replace("{0}", number, StringComparison.Ordinal);
        // Without a text for tiles, the general description of the effect is used. If that is
        // missing too, the name stands alone or with the number.
        return Terms.TryGet(KalnLocalization.UnitEffects.DescriptionTerm(effect), out var does) ? does : number == null ? NameOf(effect) : $"{NameOf(effect)}: {number}";
    }

    /// <summary>Removes the sentences from the text that are already part of another one.</summary>
    private static string LeaveOut(string text, string said)
    {
        // Splitting takes the full stop from all sentences but the last, so one is put back for
        // the comparison. If the effect already says "Burns units.", then "Burns units. Blocks
        // sight." becomes "Blocks sight.".
        var left = text.Split(". ").Where(sentence => !said.Contains(sentence.TrimEnd('.') + ".", StringComparison.Ordinal)).ToArray();
        // If nothing would be left, the whole text is returned, so that the ground's name isn't
        // followed by an empty space.
        return left.Length == 0 ? text : string.Join(". ", left);
    }

    /// <summary>
    /// Null tells the callers that no such text exists, so they can choose another. The key has no
    /// underscore before Description, unlike the one that DescribeEffect tries first.
    /// </summary>
    private static string? Describe(string key) => Terms.TryGet($"Tiles/{key}Description", out var text) ? text : null;

    /// <summary>The most important number of an effect on a tile; null for most effects.</summary>
    private static string? GetNumber(EffectType effect, AbilitiesConfiguration abilities)
    {
        // Chooses for four effects the ability that does the harm and the constant that holds its
        // number. The others get a null configuration and thus no number.
        var (configuration, constant) = effect switch
        {
            EffectType.Fire => (abilities.GetEnvironmentAbility(new(TriggeredAbilityType.EnvFireTileDamage)), AbilityConstantType.hpPct),
            EffectType.EnvEndBombardment => (abilities.GetEnvironmentAbility(new(TriggeredAbilityType.EnvEndBombardment)), AbilityConstantType.healthPct),
            EffectType.Vines => (abilities.GetPassive(TriggeredAbilityType.VinesTileDamage), AbilityConstantType.hpPct),
            EffectType.SpiderWeb => (abilities.GetPassive(TriggeredAbilityType.SpiderWebDefenseBonus), AbilityConstantType.DefenseBonus),
            _ => (null, default),
        };
        // Covers an effect without a number, an ability that isn't configured, and one that lacks
        // the constant.
        if (configuration?.TryGetNumberConstant(constant, out var number) != true) return null;
        // The configuration has the loss of armour in a web as a negative bonus. The text already calls it a loss, so the sign is removed.
        return effect == EffectType.SpiderWeb ? $"{-number}" : Numbers.Percent(number);
    }
}
