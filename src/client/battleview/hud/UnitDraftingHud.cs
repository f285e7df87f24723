/*
 * Builds and runs the panel on which the player picks a reinforcement or asks for other offers.
 * OnCreated builds the layout once and hides it; Show then stores the data and both callbacks and
 * fills the whole panel, while UpdateOptions replaces only what a new set of offers changes. Taps
 * go back to the caller through the callbacks, and tooltips go through the manager given to Init.
 * Two pieces of state guard the taps: _isChosen lets one choice through per set of offers, and
 * _offered holds back taps until the offers count as read.
 */
using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Offers new units during a battle. The player takes one of them or asks for other offers.</summary>
public sealed class UnitDraftingHud : Screen
{
    /// <summary>
    /// The panel keeps 20 units free above the info bar. Its height of 440 is used up by 10 + 54
    /// for the request, 350 for the offers and 16 below them, which leaves 10 between request and
    /// offers.
    /// </summary>
    private const float Width = 1048, Height = 440, BottomOffset = KalnInfoBarHud.Height + 20;
    /// <summary>
    /// Icons stand 52 apart while they fit: (428 - 64) / 52 = 7 steps, so up to eight. With nine
    /// the step shrinks to 364 / 8 = 45.5, and the last icon still ends at 428.
    /// </summary>
    private const float LostSize = 64, LostWidth = 428, BetweenLost = 52;

    /// <summary>The distance from the panel to the upper edge of the parts above it.</summary>
    private const float StripTop = 96;

    internal RectTransform ParentContainer = null!, DeadHeroContainer = null!, ChoosableHeroesGrid = null!;
    internal TextLabel RemainingHeroesCounter = null!, ReinforcementShieldAmount = null!, RerollCostAmount = null!;
    internal Localize CtaText = null!, ReinforcementPointAmount = null!;
    internal SceneObject RemainingHeroesContainer = null!, ReinforcementPointContainer = null!, ReinforcementShieldContainer = null!, RerollCostContainer = null!;
    internal Button? RerollCostButton;

    /// <summary>The materials for lost units in the order of their loss. The last one is used for all further units.</summary>
    private readonly Material[] _greyscaleMaterials = [Materials.GreyIn(Theme.Color("enemy+30")), Materials.GreyIn(Theme.Color("muted+30")), Materials.GreyIn(Theme.Color("muted"))];

    /// <summary>
    /// Holds two entries per offer, the card before the choice widget that contains it, so the
    /// inner widget is returned to the pool first.
    /// </summary>
    private readonly List<PoolableWidget> _widgets = [];
    /// <summary>
    /// Grows to the largest number of losses shown so far and never shrinks; surplus images are
    /// only switched off.
    /// </summary>
    private readonly List<Image> _deadHeroesPool = [];
    private Action<int>? _onUnitChosenCallback;
    private Action? _onRerollDraftOptionCallback;
    private ITooltipManager? _tooltipManager;
    private UnitDraftingInfo _unitDraftingInfo = null!;
    /// <summary>
    /// Set by the first accepted tap and cleared only by UpdateOptions, so a caller that wants
    /// another choice has to supply offers again.
    /// </summary>
    private bool _isChosen;
    /// <summary>
    /// Marks when the current offers appeared. It is started anew by UpdateOptions and by an
    /// allowed reroll.
    /// </summary>
    private Appearance _offered;

    internal HeroWidget HeroWidgetTemplate => WidgetPool.GetTemplate<HeroWidget>(HeroWidgetView.Width, HeroWidgetView.Height);
    internal DraftingUnitWidget ChoosableHeroWidgetTemplate => WidgetPool.GetTemplate<DraftingUnitWidget>(DraftingUnitWidget.Width, DraftingUnitWidget.Height);

    /// <summary>
    /// Until this has been called, the null-conditional calls below open no tooltip, but choosing
    /// and rerolling still work.
    /// </summary>
    public void Init(ITooltipManager tooltipManager) => _tooltipManager = tooltipManager;

    /// <param name="localizeCta">Writes the request to the player; null for the usual text.</param>
    public void Show(UnitDraftingInfo unitDraftingInfo, Action<int> onUnitChosen, Action onReroll, Action<Localize>? localizeCta = null)
    {
        (_unitDraftingInfo, _onUnitChosenCallback, _onRerollDraftOptionCallback) = (unitDraftingInfo, onUnitChosen, onReroll);
        SceneObject.SetActive(true);
        TrackGuiShow();
        UpdateOptions(unitDraftingInfo);
        ShowDeadUnits(unitDraftingInfo.UnitIdsThatDied);
        RemainingHeroesCounter.Text = unitDraftingInfo.RemainingUnitIds.Count.ToString();
        // The number of remaining units is shown only in the standard mode, although the text is
        // written in the other modes too.
        RemainingHeroesContainer.SetActive(unitDraftingInfo.DraftMode == DraftMode.Standard);
        ShowCtaText(localizeCta);
        var shields = unitDraftingInfo.ReinforcementShieldAmount;
        // A missing amount compares as false, so null and 0 both hide the chip.
        ReinforcementShieldContainer.SetActive(shields > 0);
        ReinforcementShieldAmount.Text = $"{shields}";
        SoundPlayer.Instance?.OnOnslaughtDraftMenuOpen();
    }

    /// <summary>Shows the new offers that the player has asked for.</summary>
    public void UpdateOptions(UnitDraftingInfo unitDraftingInfo)
    {
        (_unitDraftingInfo, _isChosen, _offered) = (unitDraftingInfo, false, Appearance.Now);
        ShowChoosableUnits(unitDraftingInfo.UnitsToChooseFrom);
        // Unlike the shields, an amount of 0 points is still shown; only null hides the chip.
        ReinforcementPointContainer.SetActive(unitDraftingInfo.ReinforcementPointAmount != null);
        if (unitDraftingInfo.ReinforcementPointAmount is { } points) KalnLocalization.Survival.ReinforcementPoint_Amount(ReinforcementPointAmount, points);
        RerollCostContainer.SetActive(unitDraftingInfo.RerollCost != null);
        RerollCostAmount.Text = $"{unitDraftingInfo.RerollCost}";
        // Only the look changes here. The tap handler tests CanReroll itself, because a tap on the
        // greyed button should still explain the reason.
        RerollCostButton!.Style(unitDraftingInfo.CanReroll ? "button.info" : "button.off");
    }

    /// <summary>
    /// Adds the panel, the 96 units above it and the gap below it, then divides by the height of
    /// the whole screen object. In the wide layout the gap is the margin instead of the space over
    /// the info bar.
    /// </summary>
    public float PercentageOfScreenOverlapped() => (ParentContainer.Rect.Height + StripTop + (BattleShape.IsWide ? BattleShape.Margin : BottomOffset)) / RectTransform.Rect.Height;
    public void HandleOnHeroTapped(HeroWidget widget, IUnitModel unit) => _tooltipManager?.ShowBattlePreviewPopup_EnemyInfo(widget.TooltipAnchor, unit, null);

    /// <summary>Takes an offer. Further taps and very early ones are ignored, because they might be meant for the offers before or for a hero on the board.</summary>
    public void HandleOnChooseHeroButtonTapped(UnitDraftToChooseFrom offer)
    {
        if (_isChosen || !_offered.IsRead) return;
        // Set before the callback runs. If the callback supplies new offers at once, UpdateOptions
        // clears the flag and nothing sets it again afterwards.
        _isChosen = true;
        // Reports the logical index carried by the offer, not its position in the row.
        _onUnitChosenCallback?.Invoke(offer.LogicalIndex);
    }

    public void HandleOnPickOptionRerollButtonTapped()
    {
        if (!_offered.IsRead) return;
        // The battle refuses the request silently if it isn't allowed, so the reason is shown here.
        if (_unitDraftingInfo.CanReroll) _offered = Appearance.Now;
        else ExplainReroll();
        // Runs even if the reroll isn't allowed, so the receiver has to check the request itself.
        _onRerollDraftOptionCallback?.Invoke();
    }

    /// <summary>
    /// The rows are put together at the moment of the tap, so they follow the data stored last.
    /// </summary>
    public void HandleOnRemainingUnitsAmountTapped(SceneObject anchor) => _tooltipManager?.ShowHeroGrid(anchor, ArrowPosition.Down,
    [
        Row(KalnLocalization.Tooltips.BattlePreviewPopup_Ingame_FightingUnitsTitle, _unitDraftingInfo.FightingUnitIds, true),
        Row(KalnLocalization.Tooltips.BattlePreviewPopup_Ingame_RemainingUnitsTitle, _unitDraftingInfo.RemainingUnitIds, true),
        Row(KalnLocalization.Tooltips.BattlePreviewPopup_Ingame_DefeatedUnitsTitle, _unitDraftingInfo.UnitIdsThatDied, false),
    ]);

    public void HandleOnReinforcementShieldClicked() => _tooltipManager?.ShowDynamicTooltip(
        ReinforcementShieldContainer, ArrowPosition.Down,
        SurvivalTooltips.ReinforcementShieldTooltipDefinition(_unitDraftingInfo.ReinforcementShieldPct ?? 0, _unitDraftingInfo.ReinforcementShieldAmount ?? 0), true);

    public void HandleOnReinforcementPointsClicked() => SurvivalTooltips.ShowReinforcementTooltip(_tooltipManager, ReinforcementPointContainer);

    protected override void OnCreated()
    {
        Build();
        SceneObject.SetActive(false);
    }

    /// <summary>Explains what the button for new offers does, or why it can't be used.</summary>
    private void ExplainReroll() => _tooltipManager?.ShowDescription(RerollCostContainer, ArrowPosition.Down, text => text.Term =
        _unitDraftingInfo.CanReroll ? "UI/Drafting_Reroll"
        : _unitDraftingInfo.DraftMode == DraftMode.Resurrect || _unitDraftingInfo.RemainingUnitIds.Count <= _unitDraftingInfo.UnitsToChooseFrom.Count ? "UI/Drafting_Reroll_NobodyElse"
        : "UI/Drafting_Reroll_TooFewPoints");

    /// <summary>
    /// One flag applies to the whole row, so living and lost units have to be passed as separate
    /// rows.
    /// </summary>
    private static TooltipManager.UnitGridRow Row(Action<Localize> title, List<string> units, bool isAlive) =>
        new(title, units.ConvertAll(id => new DynamicTooltipUnitGrid.UnitData(id, isAlive)));

    private void ShowChoosableUnits(List<UnitDraftToChooseFrom> offers)
    {
        _widgets.ForEach(widget => widget.ReturnToPool());
        // Without this, the next set of offers would return the same widgets a second time.
        _widgets.Clear();
        foreach (var offer in offers)
        {
            var choice = WidgetPool.GetInstance(GuiId, ChoosableHeroWidgetTemplate, ChoosableHeroesGrid);
            // Moves the widget to the end, because a reused one may already have another place
            // among its siblings. The row thus keeps the order of the list.
            choice.Transform.SiblingIndex = int.MaxValue;
            var card = WidgetPool.GetInstance(GuiId, HeroWidgetTemplate, choice.Container);
            // The lambda captures the offer of this pass, so the button needs no lookup later. A
            // tap on the card itself only opens the unit's details.
            choice.Setup(_ => HandleOnChooseHeroButtonTapped(offer));
            card.Load(offer.UnitModel, HandleOnHeroTapped);
            card.TellAtRest();
            _widgets.AddRange([card, choice]);
        }
    }

    /// <summary>Shows the lost units, beginning with the last one.</summary>
    private void ShowDeadUnits(List<string> unitIds)
    {
        while (_deadHeroesPool.Count < unitIds.Count) _deadHeroesPool.Add(Shape.New<Image>("Lost", "icon", DeadHeroContainer));
        // If there are many lost units, they overlap.
        var step = MathF.Min(BetweenLost, (LostWidth - LostSize) / Math.Max(1, unitIds.Count - 1));
        // Runs over the pool rather than the losses, so images left from a longer list get hidden.
        for (var place = 0; place < _deadHeroesPool.Count; place++)
        {
            // Place 0 gets the newest loss. With three losses and five images, places 0 to 2 show
            // units 2, 1 and 0, while places 3 and 4 give -1 and -2 and are switched off.
            var (image, i) = (_deadHeroesPool[place], unitIds.Count - 1 - place);
            image.SceneObject.SetActive(i >= 0);
            if (i < 0) continue;
            At(image, Align.MiddleLeft, place * step, 0, LostSize, LostSize);
            image.Sprite = KalnVisuals.UnitRoundPortraitSprite(unitIds[i]);
            // Chosen by the order of loss, not by place, so a unit keeps its tint when later
            // losses push its icon to the right.
            image.Material = _greyscaleMaterials[Math.Min(i, _greyscaleMaterials.Length - 1)];
        }
    }

    /// <summary>
    /// The first match wins: resurrecting, then a crushed unit, then the caller's text, then the
    /// usual title. A caller's text is therefore ignored in the first two cases.
    /// </summary>
    private void ShowCtaText(Action<Localize>? localizeCta)
    {
        if (_unitDraftingInfo.DraftMode == DraftMode.Resurrect) CtaText.Term = "UI/Survival_Resurrect_CTA";
        else if (_unitDraftingInfo.CrushedUnitId is { } crushed) CtaText.Show("UI/Drafting_Crushes_CTA", ("NAME", HudTexts.UnitName(crushed)));
        else if (localizeCta != null) localizeCta(CtaText);
        else KalnLocalization.Waves.Battle_WaveUnitDeployment_Title(CtaText);
    }

    private void Build()
    {
        GuiId = GuiId.UnitDraftingHud;
        BuildCanvas(sortingOrder: 5);
        BattleShape.Scale(Get<CanvasScaler>()!);
        var panel = Panel("panel", this, Align.LowerCenter, 0, BottomOffset, Width, Height);
        // The panel catches taps between the cards, too.
        panel.RaycastTarget = true;
        ParentContainer = panel.RectTransform;
        BattleShape.AtLeft(panel, BattleShape.Margin);
        CtaText = At(Shape.New<Localize>("Cta", "heading.center", panel), Align.UpperCenter, 0, -10, Width - 40, 54);
        // The width of 1008 holds four offers: 4 * 230 + 3 * 24 = 992.
        ChoosableHeroesGrid = At(Shape.New<RectTransform>("Offers", "", panel), Align.LowerCenter, 0, 16, Width - 40, DraftingUnitWidget.Height);
        var line = ChoosableHeroesGrid.SceneObject.Add<GridLayout>();
        (line.CellSize, line.Spacing, line.Rows, line.ChildAlignment) = (new(DraftingUnitWidget.Width, DraftingUnitWidget.Height), new(24), 1, Align.MiddleCenter);

        var strip = At(Shape.New<RectTransform>("Strip", "", panel), Align.UpperCenter, 0, StripTop, Width, 88);
        // The lost units take 428 on the left and the four chips 3 * 156 + 148 = 616 on the right,
        // together 1044 of 1048. A wider chip or another one would run into the icons.
        DeadHeroContainer = At(Shape.New<RectTransform>("Lost", "", strip), Align.MiddleLeft, 0, 0, LostWidth, 72);
        (RerollCostContainer, RerollCostAmount) = Chip("Reroll", "again", 0, _ => HandleOnPickOptionRerollButtonTapped());
        RerollCostButton = RerollCostContainer.Get<Button>();
        (ReinforcementShieldContainer, ReinforcementShieldAmount) = Chip("Shields", "shield", 1, _ => HandleOnReinforcementShieldClicked());
        (ReinforcementPointContainer, var points) = Chip("Points", "plus", 2, _ => HandleOnReinforcementPointsClicked());
        ReinforcementPointAmount = points.SceneObject.Add<Localize>();
        (RemainingHeroesContainer, RemainingHeroesCounter) = Chip("Remaining", "people", 3, HandleOnRemainingUnitsAmountTapped);

        (SceneObject, TextLabel) Chip(string name, string sign, int place, Action<SceneObject> onTap)
        {
            // Places count from the right in steps of 156, which leaves 8 between chips. A hidden
            // chip leaves its place empty, since the others don't move up.
            var chip = At(Shape.New<Button>(name, "button", strip), Align.MiddleRight, -place * 156, 0, 148, 88);
            chip.Clicked.Add(() => onTap(chip.SceneObject));
            // The first one is a button for new offers, while the others only show a tooltip.
            chip.TellAtRest(place == 0 ? ExplainReroll : () => onTap(chip.SceneObject));
            Sign(sign, "gold", chip, Align.MiddleLeft, 14, 2, 46);
            return (chip.SceneObject, Text("", "number", chip, Align.MiddleLeft, 68, 2, 74, 50));
        }
    }
}

/// <summary>An offered unit with the button that takes it.</summary>
public sealed class DraftingUnitWidget : PoolableWidget
{
    public const float Width = 230, Height = 350;

    internal RectTransform Container = null!;
    private Action<SceneObject>? _onClickCallback;

    public void Setup(Action<SceneObject> onClick) => _onClickCallback = onClick;

    public void HandleButtonClick() => _onClickCallback?.Invoke(SceneObject);

    public override void ResetWidget(SceneObject template)
    {
        base.ResetWidget(template);
        // Drops the captured offer and screen, so a widget waiting in the pool can't report an old
        // choice.
        _onClickCallback = null;
    }

    protected override void Build()
    {
        this.Size(Width, Height);
        // The offset of half the height belongs to the centred pivot set below: together they put
        // the card's upper edge at the top of the widget.
        Container = At(Shape.New<RectTransform>("Card", "", this), Align.UpperCenter, 0, -HeroWidgetView.Height / 2, HeroWidgetView.Width, HeroWidgetView.Height);
        // Pooled widgets are placed by their pivot.
        Container.Pivot = new(0.5f);
        At(Shape.New<Button>("ChooseButton", "button.primary", this).Text(HudTexts.Get("UI/Drafting_Choose").ToUpperInvariant()), Align.LowerCenter, 0, 0, Width, 92).Clicked.Add(HandleButtonClick);
    }
}
