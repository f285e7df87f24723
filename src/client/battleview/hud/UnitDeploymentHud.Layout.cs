/*
 * Builds the deployment HUD in code and fits it to the mode and the number of cards. Build creates
 * the panel with the cards and the header, then the strip, which hangs on the panel's upper edge
 * and carries the powers, the hand panel and the objectives. Later ShowGameModeSpecificUi picks
 * the header for the current options; ShowHeader and HideHeader lead through AdjustHeight to
 * FitCards, which sizes the scrolled row. The fields are filled by Build and its helpers, so the
 * other methods need it to have run.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

// The layout: the cards above the info bar, the total power above them, and the start button where the turn is ended later
public sealed partial class UnitDeploymentHud
{
    /// <summary>
    /// Width less an Edge on both sides leaves 1022 for the cards. StripTop is the strip's height
    /// plus the gap of 8 between strip and panel. RowOverStrip is the offset of what stands above
    /// the strip: the objectives, the medals and the emblem.
    /// </summary>
    private const float Width = 1048, Edge = 13, Gap = 10, BottomOffset = KalnInfoBarHud.Height + 20, StripHeight = 92, StripTop = StripHeight + 8, RowOverStrip = 106, TitleOverNote = 22;
    private const float CardsSeen = 6.6f;
    private const float PowerWidth = 290, VerdictWidth = 168, VerdictHeight = 140;
    private const float InHandWidth = 70;
    /// <summary>
    /// Objectives is the number of widgets that are built. Up to MostBesideEachOther cards are
    /// centred in the panel; a longer row begins at the left and is scrolled.
    /// </summary>
    private const int Objectives = 6, MostBesideEachOther = 7;

    internal Canvas Canvas = null!;
    internal RectTransform ParentContainer = null!, PreviewContainer = null!;
    internal GridLayout HeroWidgetGrid = null!, HeroWidgetGrid2 = null!, BorrowableHeroWidgetGrid = null!, ObjectivesRow = null!;
    internal Button RemoveAllHeroesButton = null!, StartBattleButton = null!;
    internal OnlineOfflineButton StartBattleOnlineButton = null!, StartMachineOfWarBattleOnlineButton = null!;
    internal TextLabel StartBattleButton_HeroesDeployed_Text = null!;
    internal SceneObject StartBattleButtonGO = null!, NoMachinesOfWarContainer = null!, DifficultyParent = null!, HeroReleaseEventContainer = null!, EnemyPowerContainer = null!, PlayerPowerContainer = null!, FilterButtonOn = null!, FilterButtonOff = null!;
    internal MachineOfWarStartButton StartMachineOfWarBattleButtonGO = null!;
    internal AffinityWeaknessHeaderClass AffinityWeaknessHeader = null!;
    internal DeploymentBattleObjectiveWidget[] SpecialObjectiveElements = null!;
    internal Localize DifficultyDescription = null!, EnemyPower = null!, PlayerPower = null!;
    internal SceneObject[] DifficultyIndicators = null!;
    internal HeroReleaseEventEmblem HeroReleaseEventEmblem = null!;
    internal Image HeroReleaseBanner = null!;
    internal MedalsWidget CampaignEventsMedalsWidget = null!;
    private Button _heroTab = null!, _machineTab = null!, _filterToggle = null!;
    private ScrollRect _scroll = null!;
    private RectTransform _strip = null!, _row = null!;
    private SceneObject _inHand = null!;
    private Image _removeSign = null!;
    private TextLabel _inHandName = null!, _inHandHint = null!;
    /// <summary>
    /// The factor by which the cards are drawn, set by AdjustHeight. FitCards divides by it, so it
    /// must not be 0, not even before the first AdjustHeight.
    /// </summary>
    private float _cardScale = 1;

    internal HeroWidget HeroWidgetTemplate => _widgetPool.GetTemplate<HeroWidget>(HeroWidgetView.Width, HeroWidgetView.Height);

    /// <summary>
    /// The order follows the parents: the cards and the header need the panel, and the objectives
    /// need the strip.
    /// </summary>
    private void Build()
    {
        GuiId = GuiId.UnitDeploymentHud;
        BuildCanvas(sortingOrder: 5);
        BattleShape.Scale(Get<CanvasScaler>()!);
        Canvas = Get<Canvas>()!;
        (StandardHeroWidgetGridCellSize, StandardHeroWidgetGridSpacing) = (new(HeroWidgetView.Width, HeroWidgetView.Height), new(Gap));
        (MoWeHeroWidgetGridCellSize, MoWeHeroWidgetGridSpacing) = (StandardHeroWidgetGridCellSize, StandardHeroWidgetGridSpacing);

        // OneRowHeight is only the height to begin with; AdjustHeight replaces it when the header
        // is shown or hidden.
        var panel = Panel("panel", this, Align.LowerCenter, 0, BottomOffset, Width, OneRowHeight);
        panel.RaycastTarget = true;
        ParentContainer = panel.RectTransform;
        BuildCards(panel);
        BuildHeader(panel);
        BattleShape.AtLeft(panel, BattleShape.Margin);
        // As a child of the panel's upper edge, the strip stays above the cards when AdjustHeight
        // changes the height of the panel.
        _strip = Shape.New<RectTransform>("Strip", "", panel).Place(Align.UpperCenter, 0, StripTop);
        _strip.SizeDelta = new(Width, StripHeight);
        BuildStrip();
        BuildObjectives();
        BuildStartButtons();
    }

    private void BuildCards(Component panel)
    {
        _scroll = Shape.New<ScrollRect>("Cards", "", panel).Stretch(Edge, Edge, Edge, Edge);
        _scroll.SceneObject.Add<KeysBeginHere>();
        _scroll.Edge = ScrollEdge.Clamped;
        _row = Shape.New<RectTransform>("Row", "", _scroll);
        // The three grids share one row and so one scroll area. They stand in the order in which
        // they are created below: Heroes, Borrowed, NotAllowed.
        var line = _row.SceneObject.Add<HorizontalLayout>();
        (line.Spacing, line.ChildAlignment) = (Gap, Align.MiddleLeft);
        // The row must grow with its cards, because it is the content of the scroll area; with a
        // fixed width the last cards might be out of reach.
        _row.SceneObject.Add<FitContent>().Width = true;
        (_scroll.Content, _scroll.Horizontal, _scroll.Vertical) = (_row, true, false);
        _scroll.HintAtMoreBeside();
        (HeroWidgetGrid, BorrowableHeroWidgetGrid, HeroWidgetGrid2) = (Grid("Heroes"), Grid("Borrowed"), Grid("NotAllowed"));
        var note = Text(HudTexts.Get("UI/DeploymentHud_NoMachinesOfWar"), "body.center", panel, Align.MiddleCenter, 0, 0, 800, 120, Align.MiddleCenter);
        NoMachinesOfWarContainer = note.SceneObject;

        GridLayout Grid(string name)
        {
            var grid = Shape.New<RectTransform>(name, "", _row).SceneObject.Add<GridLayout>();
            grid.Rows = 1;
            return grid;
        }
    }

    private void BuildHeader(Component panel)
    {
        // As high as the room that AdjustHeight adds and FitCards keeps free. If one of the three
        // used another value, the header would overlap the cards or leave a gap.
        var header = Panel("well", panel, Align.UpperCenter, 0, -8, Width - 16, HeightToAddWhenAffinityWeaknessIsVisible);
        // The header is 1032 wide and the text 928, which leaves 52 on each side: just enough for
        // the info button of 44 and its distance of 8 from the edge.
        var text = At(Shape.New<Localize>("Text", "body.center", header), Align.MiddleCenter, 0, 0, Width - 120, HeightToAddWhenAffinityWeaknessIsVisible);
        text.Label.Wrap = false;
        AffinityWeaknessHeader = new() { Container = header.SceneObject, Text = text, InfoButton = Tappable(header, Align.MiddleRight, -8, 0, 44, "info", HandleOnInfoButtonTapped).SceneObject };
    }

    private void BuildStrip()
    {
        RemoveAllHeroesButton = At(Shape.New<Button>("RemoveAll", "button", _strip), Align.LowerLeft, 0, 0, 96, StripHeight);
        _removeSign = Sign("trash", "text", RemoveAllHeroesButton, Align.MiddleCenter, 0, 3, 50);
        // CanBringStrongest is read at the time of the tap, so one handler serves both uses of the
        // button. SetRemoveAllActive keeps the sign in step with it.
        RemoveAllHeroesButton.TaughtAs(TutorialType.DeployClearButton).Clicked.Add(() =>
        {
            if (CanBringStrongest) BringStrongest();
            else HandleOnRemoveAllHeroesPressed();
        });
        RemoveAllHeroesButton.SceneObject.Add<AsksAgain>().Term = "UI/DeploymentHud_RemoveAll_Again";
        RemoveAllHeroesButton.TellAtRest(() => _tooltipManager?.ShowDescription(
            RemoveAllHeroesButton.SceneObject, ArrowPosition.Down, text => text.Show(CanBringStrongest ? "UI/DeploymentHud_Strongest_Tooltip" : "UI/DeploymentHud_RemoveAll_Tooltip")));

        (PlayerPowerContainer, PlayerPower) = Power("PlayerPower", "UI/BattlePreviewPopup_YourPower", "own+45", 106, Align.LowerLeft, HandleOnPlayerPowerTapped);
        (EnemyPowerContainer, EnemyPower) = Power("EnemyPower", "UI/BattlePreviewPopup_EnemyPower", "enemy+30", 106 + PowerWidth, Align.LowerRight, HandleOnEnemyPowerTapped);
        // Centred on the seam of the two powers: they meet at 106 + 290 = 396, and half the width
        // of 168 is 84, so it starts at 312. With a height of 140 on a strip of 92, y is -24, and
        // it stands out by 24 above and below. It is created after the powers to lie on top of
        // them.
        var difficulty = At(Shape.New<Button>("Difficulty", "icon", _strip), Align.LowerLeft, 106 + PowerWidth - VerdictWidth / 2, (StripHeight - VerdictHeight) / 2, VerdictWidth, VerdictHeight);
        difficulty.Target!.Color = Color.White with { A = 0 };
        difficulty.Clicked.Add(() => HandleOnDifficultyTapped(difficulty.SceneObject));
        DifficultyParent = difficulty.SceneObject;
        // The plates lie on the same spot, one image for each entry of PowerBalance.Plates and in
        // the same order, so an index means the same in both.
        DifficultyIndicators = [.. PowerBalance.Plates.Select(plate => Shape.New<Image>("Verdict", plate, difficulty).Stretch().SceneObject)];
        DifficultyDescription = At(Shape.New<Localize>("Description", "title.center", difficulty), Align.MiddleCenter, 0, 2, VerdictWidth - 48, 56);
        (DifficultyDescription.Label.MinSize, DifficultyDescription.Label.MaxSize) = (24, 46);

        // The text about the unit in hand looks like the hint of an ability that asks for a target.
        var inHand = Panel("card.ability", _strip, Align.LowerRight, 0, -2, Width - 106 - 2 * PowerWidth - Gap, StripHeight + 4);
        // The panel fills what the powers leave of the strip: 1048 - 106 - 2 * 290 - 10 = 352. It
        // takes touches over its whole area, since a tap anywhere on it empties the hand.
        inHand.RaycastTarget = true;
        inHand.SceneObject.Add<Button>().Clicked.Add(EmptyHand);
        PreviewContainer = Slot("Card", inHand, Align.MiddleLeft, 8, 0, InHandWidth, InHandWidth * HeroWidgetView.Height / HeroWidgetView.Width);
        // Only a picture, because the button of the panel takes the tap. The name beside the card
        // starts at 88 and is 204 wide, so it ends at 292 and leaves this corner free.
        Sign("close", "text", inHand, Align.UpperRight, -14, -14, 34);
        (_inHand, _inHandName, _inHandHint) = (inHand.SceneObject, Text("", "heading", inHand, Align.UpperLeft, InHandWidth + 18, -8, 274 - InHandWidth, 48), Text("", "body", inHand, Align.LowerLeft, InHandWidth + 18, 10, 322 - InHandWidth, 38));
        (_inHandHint.Color, _inHandHint.MinSize, _inHandName.MinSize) = (Theme.Color("violet+45"), 18, 22);
        // These texts may shrink down to their MinSize but not grow beyond the size of their
        // style.
        foreach (var line in (TextLabel[])[_inHandName, _inHandHint]) line.MaxSize = line.FontSize;

        var emblem = At(Shape.New<Button>("HeroReleaseEvent", "card", _strip), Align.UpperLeft, 0, RowOverStrip, 96, 96);
        emblem.Clicked.Add(() => HandleOnDifficultyLinearHeroEventTapped(emblem.SceneObject));
        HeroReleaseEventContainer = emblem.SceneObject;
        HeroReleaseBanner = Shape.New<Image>("Banner", "frame", emblem).Stretch();
        HeroReleaseEventEmblem = emblem.SceneObject.Add<HeroReleaseEventEmblem>();
        HeroReleaseEventEmblem.Inlay = Shape.New<Image>("Inlay", "icon", emblem).Stretch(14, 14, 14, 14);

        // The medals have the same place as the objectives, so ShowGameModeSpecificUi hides both
        // before it turns to the mode.
        var medals = At(Shape.New<Button>("Medals", "card", _strip), Align.UpperLeft, 106, RowOverStrip, 250, 96);
        CampaignEventsMedalsWidget = medals.SceneObject.Add<MedalsWidget>();
        CampaignEventsMedalsWidget._tooltipAnchor = medals.SceneObject;
        medals.Clicked.Add(CampaignEventsMedalsWidget.OnTap);
        // Each of the four places, from 14 to 182 in steps of 56, gets a disabled and an enabled
        // medal on top of each other. Both lists run from left to right, so an index means the
        // same place in both.
        for (var i = 0; i < 4; i++)
        {
            CampaignEventsMedalsWidget._disabledMedals.Add(Sign("medal", "ink", medals, Align.MiddleLeft, 14 + i * 56, 0, 54).SceneObject);
            CampaignEventsMedalsWidget._enabledMedals.Add(Sign("medal", ((string[])["goldLow", "common", "gold", "cyan"])[i], medals, Align.MiddleLeft, 14 + i * 56, 0, 54).SceneObject);
        }

        _heroTab = Tab("HeroTab", "people", 106, HandleOnSwitchToStandardUnitsTapped);
        _machineTab = Tab("MachineTab", "truck", 204, HandleOnSwitchToMachinesOfWarUnitsTapped);
        NameAtRest(_heroTab, "UI/DeploymentHud_Heroes_Tooltip");
        NameAtRest(_machineTab, "UI/DeploymentHud_Machines_Tooltip");

        (SceneObject, Localize) Power(string name, string caption, string color, float x, Align side, Action<SceneObject> onTap)
        {
            var chip = At(Shape.New<Button>(name, "well", _strip), Align.LowerLeft, x, 0, PowerWidth, StripHeight);
            chip.Clicked.Add(() => onTap(chip.SceneObject));
            chip.TellAtRest(() => onTap(chip.SceneObject));
            // Mirrors the chip: the offsets count from its outer edge, so they are positive at the
            // left and negative at the right. The amount ends 190 from that edge, clear of the
            // inner 84 that the verdict covers.
            var inwards = side == Align.LowerLeft ? 1 : -1;
            Text(caption, "caption", chip, side == Align.LowerLeft ? Align.UpperLeft : Align.UpperRight, inwards * 16, -8, 196, 32, side);
            Sign("power", "gold", chip, side, inwards * 12, 8, 40);
            var amount = At(Shape.New<Localize>("Amount", "number", chip), side, inwards * 56, 4, 134, 48);
            (amount.Label.Alignment, amount.Label.Color) = (side, Theme.Color(color));
            return (chip.SceneObject, amount);
        }

        Button Tab(string name, string sign, float y, Action onTap)
        {
            var tab = At(Shape.New<Button>(name, "button.tab", _strip), Align.LowerLeft, 0, y, 96, 92);
            Sign(sign, "text", tab, Align.MiddleCenter, 0, 0, 50);
            tab.Clicked.Add(onTap);
            return tab;
        }
    }

    private void BuildObjectives()
    {
        // A cell is 88 + 22 = 110 wide. The small background leaves the 22 at the right free,
        // while the large one fills the cell. Six cells with gaps of 8 take 700 of the row's 760.
        const float Size = 88;
        ObjectivesRow = At(Shape.New<RectTransform>("Objectives", "", _strip), Align.UpperLeft, 106, RowOverStrip, 760, 96).SceneObject.Add<GridLayout>();
        (ObjectivesRow.CellSize, ObjectivesRow.Spacing, ObjectivesRow.Rows) = (new(Size + 22, 96), new(8), 1);
        SpecialObjectiveElements = [.. Enumerable.Range(0, Objectives).Select(_ =>
        {
            var place = Shape.New<RectTransform>("Objective", "", ObjectivesRow);
            var widget = place.SceneObject.Add<DeploymentBattleObjectiveWidget>();
            (widget.Container, widget.TooltipAnchor) = (place.SceneObject, place.SceneObject);
            widget.SmallBackground = Shape.New<Image>("Small", "card", place).Stretch(0, 0, 22, 0).SceneObject;
            widget.LargeBackground = Shape.New<Image>("Large", "card", place).Stretch().SceneObject;
            var icon = At(Shape.New<Button>("Icon", "icon", place), Align.MiddleLeft, 10, 0, 68, 68);
            icon.Clicked.Add(widget.OnIconTapped);
            icon.TellAtRest(widget.OnIconTapped);
            widget.Icon = icon.Get<Image>()!;
            widget.NegationImage = Sign("banned", "enemy", icon, Align.MiddleCenter, 0, 0, 62).SceneObject;
            widget.CheckMark = Sign("check", "green", icon, Align.LowerRight, 8, -8, 44).SceneObject;
            var filter = At(Shape.New<Button>("Filter", "icon", place), Align.MiddleRight, -2, 0, 40, 90);
            filter.Target!.Color = Color.White with { A = 0 };
            filter.Clicked.Add(widget.OnFilterTapped);
            filter.NameAtRest("UI/Deployment_ShowWhoFits");
            widget.FilterContainer = filter.SceneObject;
            widget.FindHeroes = FindHeroesFor;
            widget.FilteredImage = Sign("eye", "gold", filter, Align.MiddleCenter, 0, 0, 36).SceneObject;
            widget.NotFilteredImage = Sign("eye", "muted", filter, Align.MiddleCenter, 0, 0, 36).SceneObject;
            return widget;
        })];
        // The field is set before BattleShape.Follow gets the callback, because
        // ArrangeFilterToggle works on it.
        var toggle = _filterToggle = Shape.New<Button>("ToggleFilters", "button", ObjectivesRow);
        BattleShape.Follow(toggle, _ => ArrangeFilterToggle());
        // Otherwise the grid would treat the button as one more objective, give it a cell and
        // override the place from ArrangeFilterToggle.
        toggle.GetOrAddComponent<LayoutElement>().Ignore = true;
        toggle.Clicked.Add(HandleOnToggleAllFiltersTapped);
        FilterButtonOn = Sign("left", "text", toggle, Align.MiddleCenter, 0, 2, 40).SceneObject;
        FilterButtonOff = Sign("right", "text", toggle, Align.MiddleCenter, 0, 2, 40).SceneObject;
    }

    /// <summary>Moves the filter button to the edge of an upright window. In a wide window that would be too far from the objectives.</summary>
    private void ArrangeFilterToggle()
    {
        // Each objective takes 110 + 8 = 118, so with three of them the button starts at 354, 8
        // after the last one. The number changes with the mode, so ShowSpecialObjectives arranges
        // the button again.
        var end = (_specialObjectives?.Count ?? 0) * (ObjectivesRow.CellSize.X + ObjectivesRow.Spacing.X);
        At(_filterToggle, BattleShape.IsWide ? Align.MiddleLeft : Align.MiddleRight, BattleShape.IsWide ? end : 60, 0, 52, 88);
    }

    private void BuildStartButtons()
    {
        // Both start buttons are built in the same place, one of them for battles with a machine
        // of war. AskInButton picks the one in use by StartsWithMachine.
        var (standard, text) = Start("StartBattle", "button.primary");
        (StartBattleButton, StartBattleButtonGO) = (standard, standard.SceneObject);
        StartBattleButton_HeroesDeployed_Text = text.Label;
        StartBattleOnlineButton = OnlineOfflineButton.On(standard);
        var (withMachine, below) = Start("StartBattleWithMachine", "button.turquoise");
        StartMachineOfWarBattleOnlineButton = OnlineOfflineButton.On(withMachine);
        StartMachineOfWarBattleButtonGO = MachineOfWarStartButton.On(withMachine, below);

        // The start button has the same place as the button that ends turns later, whatever the width of the window.
        (Button, Localize) Start(string name, string style)
        {
            var button = At(Shape.New<Button>(name, style, this), Align.LowerCenter, 323, 34, 354, 124);
            button.SceneObject.Add<ChosenFirst>();
            BattleShape.AtRight(button);
            // The title must be created before the line below it: SetStartState and AskInButton
            // take the first label of the button for the title, and AskInButton takes the second
            // for the note.
            var title = Text(HudTexts.Get("UI/DeploymentHud_Start").ToUpperInvariant(), "heading.center", button, Align.MiddleCenter, 0, TitleOverNote, 330, 54, Align.MiddleCenter);
            var below = At(Shape.New<Localize>("HeroesDeployed", "caption.center", button), Align.LowerCenter, 0, 20, 330, 34);
            title.Color = below.Label.Color = Theme.Color(style == "button.primary" ? "goldText" : "white");
            return (button, below);
        }
    }

    /// <summary>
    /// Tapping the button and resting on it do the same. Both pass the button itself to onTap,
    /// where it serves as the anchor of the tooltip.
    /// </summary>
    private static Button Tappable(EngineObject parent, Align corner, float x, float y, float size, string sign, Action<SceneObject> onTap)
    {
        var button = At(Shape.New<Button>(sign, "button", parent), corner, x, y, size, size);
        Sign(sign, "text", button, Align.MiddleCenter, 0, 0, size * 0.6f);
        button.Clicked.Add(() => onTap(button.SceneObject));
        button.TellAtRest(() => onTap(button.SceneObject));
        return button;
    }

    private void SetHeroWidgetGridValues(GameModeSpecificUnitDeploymentHudOptions options)
    {
        // Build gives both pairs of sizes the same values, so this choice shows only if one pair
        // is changed later.
        var isEvent = options?.machinesOfWarEvent?.UnitsHealth != null;
        foreach (var grid in (GridLayout[])[HeroWidgetGrid, HeroWidgetGrid2, BorrowableHeroWidgetGrid])
            (grid.CellSize, grid.Spacing) = isEvent ? (MoWeHeroWidgetGridCellSize, MoWeHeroWidgetGridSpacing) : (StandardHeroWidgetGridCellSize, StandardHeroWidgetGridSpacing);
    }

    /// <summary>Sets whether heroes can be removed. If there are none on the board, the same button places the strongest ones.</summary>
    private void SetRemoveAllActive(bool isActive)
    {
        RemoveAllHeroesButton.Interactable = isActive || CanBringStrongest;
        // The question comes only before heroes are removed; placing the strongest ones replaces
        // no line-up and is done without it.
        RemoveAllHeroesButton.Get<AsksAgain>()!.Enabled = !CanBringStrongest;
        _removeSign.Sprite = Theme.Icon(CanBringStrongest ? "strong" : "trash");
    }

    /// <param name="state">0 for too few heroes, 1 if there is room for more, 2 for a full line-up.</param>
    private void SetStartState(int state, int heroes)
    {
        StartBattleButton.Style(state == 0 ? "button.off" : state == 1 ? "button.info" : "button.primary");
        foreach (var label in StartBattleButton.GetInChildren<TextLabel>(true)) label.Color = Theme.Color(state == 2 ? "goldText" : "white");
        const string Term = "UI/Battle_UnitDeployment_StartBattleButton_";
        // A full line-up needs no note, so it is hidden, and the title moves down from 22 to 3,
        // near the middle of the button.
        StartBattleButton_HeroesDeployed_Text.SceneObject.SetActive(state != 2);
        var title = StartBattleButton.GetInChildren<TextLabel>(true)[0].RectTransform;
        title.AnchoredPosition = new(0, state == 2 ? 3 : TitleOverNote);
        if (state == 2) return;
        // With 3 heroes where 5 fit, the first text gets 3 and 5. The other one names the minimum
        // and has a term of its own if that is 1.
        StartBattleButton_HeroesDeployed_Text.Text = state == 1 ? HudTexts.Format(Term + "MaxUnitsNotReached", heroes, _maxUnitsPossible)
            : HudTexts.Format(Term + (_minUnitsPossible == 1 ? "MinUnitsNotReached_Singular" : "MinUnitsNotReached"), _minUnitsPossible);
    }

    /// <summary>
    /// Writes the question into the start button in use, or the usual title if nothing is asked.
    /// The note is written only while asking; on StartBattleButton the usual note comes from
    /// SetStartState.
    /// </summary>
    private void AskInButton(int heroes)
    {
        var button = StartsWithMachine ? StartMachineOfWarBattleButtonGO.ColoredButton : StartBattleButton;
        var texts = button.GetInChildren<TextLabel>(true);
        texts[0].Text = (_isAskingAgain ? HudTexts.Format("UI/DeploymentHud_Start_Few", heroes, _maxUnitsPossible) : HudTexts.Get("UI/DeploymentHud_Start")).ToUpperInvariant();
        if (_isAskingAgain) texts[1].Text = HudTexts.Get("UI/DeploymentHud_Start_Again");
    }

    private void UpdateTabs()
    {
        // Without support for machines of war there is nothing to choose between, so both tabs
        // disappear. Missing options count as no support.
        var hasTabs = _gameModeSpecificOptions?.supportsMachinesOfWar == true;
        foreach (var (tab, isChosen) in ((Button, bool)[])[(_heroTab, !_isMachinesOfWarSelection), (_machineTab, _isMachinesOfWarSelection)])
        {
            tab.SceneObject.SetActive(hasTabs);
            tab.Style(isChosen ? "button.info" : "button.tab");
        }
    }

    // The requirements of the mode

    private void ShowGameModeSpecificUi()
    {
        // Both are hidden first, because the branches below only switch on what they need. The
        // first section present decides: with a hero event, the later sections aren't looked at
        // even if they are set.
        ObjectivesRow.SceneObject.SetActive(false);
        CampaignEventsMedalsWidget.Hide();
        var options = _gameModeSpecificOptions;
        var required = options?.GetRequiredUnits();
        if (options?.linearHeroEvent is { } hero)
        {
            ShowHeader(text => KalnLocalization.LinearHeroEvent.BattleUnitDeploymentHud_LinearHeroEvent(text, hero.HeroId, hero.MaxRarity));
            SetupSpecialObjectives(hero.BattleObjectives, isLegendary: false);
        }
        else if (options?.legendaryEvent is { } legendary)
        {
            // The header is hidden, but the panel keeps the height it would have with one.
            // FitCards goes by the inactive container and gives that room to the scroll area.
            HideHeader(leaveRoom: true);
            SetupSpecialObjectives(legendary.BattleObjectives, isLegendary: true);
        }
        else if (options?.campaign?.Restrictions is { } restrictions && restrictions.HasBattleRestrictions())
        {
            if (required is { Count: > 0 }) ShowRequiredUnits(required);
            else if (!TryShowFactions(restrictions)) HideHeader(leaveRoom: false);
        }
        else if (options?.campaignEvent is { } campaignEvent)
        {
            // Required units come first, then factions, and the greatest rarity is the last
            // resort, so a campaign event shows a header in each case.
            if (required is { Count: > 0 }) ShowHeader(text => KalnLocalization.CampaignEvent.BattleUnitDeploymentHud_CampaignRequiredUnits(text, required, campaignEvent.MaxRarity));
            else if (!TryShowFactions(campaignEvent.Restrictions)) ShowHeader(text => KalnLocalization.GuildWars.DeploymentHud_Description(text, campaignEvent.MaxRarity));
        }
        else if (options?.wavesRestrictions is { } waves)
            ShowHeader(text => KalnLocalization.Ui.Waves_DeploymentHud_Info(text, waves.GrandAllianceId, waves.MinPowerNeeded));
        else if (options?.TreasureBeachRestrictions is { } beach)
            ShowHeader(text => KalnLocalization.Ui.TreasureBeach_DeploymentHud_Info(text, beach.GrandAllianceId));
        else if (options?.guildWars is { } war) ShowHeader(text => KalnLocalization.GuildWars.DeploymentHud_Description(text, war.MaxRarity));
        else if (options?.machinesOfWarEvent is { } machines) ShowHeader(text => KalnLocalization.MachinesOfWar.DeploymentHud_Description(text, machines.MaxRarity));
        else if (options?.survival is { } survival)
            ShowHeader(text => KalnLocalization.LinearHeroEvent.BattleUnitDeploymentHud_Survival(text, survival.HeroId, survival.StartRarity));
        else HideHeader(leaveRoom: false);
        // The options can't be null once required isn't, since it was read from them; the test of
        // required therefore has to stay in front.
        AffinityWeaknessHeader.InfoButton.SetActive(required is { Count: > 0 } && (options!.campaign != null || options.campaignEvent != null));
        FitCards();
    }

    /// <summary>Shows the required units. If a required hero is far weaker than the others, the player is told, so that he doesn't place him in front.</summary>
    private void ShowRequiredUnits(List<string> required)
    {
        // Weak means less than half the power of the strongest unit. If that one has 1000, a hero
        // with 400 is weak (800 < 1000), but one with 500 isn't. With several required units, or
        // one that isn't in _units, the usual header is shown.
        if (required.Count == 1 && _units.Find(unit => unit.Id == required[0]) is { } hero && hero.GetPower() * 2 < _units.Max(unit => unit.GetPower()))
            ShowHeader("UI/Campaign_Deployment_Header_WeakRequiredUnit", ("UNIT1", UnitTerm(hero.Id)), ("LEVEL", hero.GetLevel()));
        else ShowHeader(text => KalnLocalization.Ui.BattleUnitDeploymentHud_CampaignRequiredUnits(text, required));
    }

    /// <returns>False if all factions are allowed.</returns>
    private bool TryShowFactions(CampaignBattleRestrictions restrictions)
    {
        // Factions that the player hasn't unlocked are left out of the text. The result is
        // therefore also false if none of the required ones is unlocked, and the caller then shows
        // another header or none.
        var factions = (restrictions?.RequiredFactions ?? []).FindAll(_unitProgression.IsFactionUnlocked);
        if (factions.Count == 0) return false;
        ShowHeader(text => KalnLocalization.Ui.BattleUnitDeploymentHud_CampaignRequiredFactions(text, factions));
        return true;
    }

    private void ShowHeader(string term, params (string, object?)[] parameters) => ShowHeader(text => text.Show(term, parameters));

    private void ShowHeader(Action<Localize> say)
    {
        // The container must be active before AdjustHeight, which calls FitCards, where its state
        // decides whether room is kept for the header. HideHeader keeps the same order.
        say(AffinityWeaknessHeader.Text);
        AffinityWeaknessHeader.Container.SetActive(true);
        AdjustHeight(true);
    }

    private void HideHeader(bool leaveRoom)
    {
        AffinityWeaknessHeader.Container.SetActive(false);
        AdjustHeight(leaveRoom);
    }

    private void AdjustHeight(bool withHeader)
    {
        GridLayout[] grids = [HeroWidgetGrid, BorrowableHeroWidgetGrid, HeroWidgetGrid2];
        var cards = Array.ConvertAll(grids, grid => grid.Transform.Count(card => card.SceneObject.ActiveSelf));
        _row.AnchoredPosition = default;
        // The size of the board doesn't depend on the number of cards. If there are many, the next one is partly visible at the edge.
        var count = cards.Sum();
        // Exactly seven cards are drawn a little smaller, so that all of them fit. Any other
        // number uses the scale for 6.6 columns, so fewer cards don't grow to fill the panel.
        _cardScale = ScaleFor(count == MostBesideEachOther ? count : CardsSeen);
        var side = count <= MostBesideEachOther ? 0.5f : 0;
        (_row.AnchorMin, _row.AnchorMax, _row.Pivot, _row.SizeDelta) = (new(side, 0), new(side, 1), new(side, 0.5f), _row.SizeDelta with { Y = 0 });
        // The height uses the scale for 6.6 columns even when seven cards are drawn smaller; only
        // the header changes it.
        ParentContainer.SetSize(Axis.Vertical, 2 * Edge + ScaleFor(CardsSeen) * HeroWidgetView.Height + (withHeader ? HeightToAddWhenAffinityWeaknessIsVisible : 0));
        FitCards();

        // The room of 1022 is divided by the unscaled width of the columns: a gap follows each
        // card but the last, and 2 are added to spare. Seven columns thus count as seven card
        // widths plus 62.
        static float ScaleFor(float columns) => (Width - 2 * Edge) / (columns * (HeroWidgetView.Width + Gap) - Gap + 2);
    }

    private void FitCards()
    {
        var (free, header) = (ParentContainer.Rect.Size - new Vector2(2 * Edge), AffinityWeaknessHeader.Container.ActiveSelf ? HeightToAddWhenAffinityWeaknessIsVisible : 0);
        // The area is scaled together with its cards, so its size is divided by the scale first:
        // at 0.8 a width of 1277.5 is drawn as 1022. It stands on the lower edge, which leaves the
        // room for the header at the top.
        var place = At(_scroll, Align.LowerCenter, 0, Edge, free.X / _cardScale, (free.Y - header) / _cardScale).RectTransform;
        place.LocalScale = new(_cardScale);
    }

    private static string UnitTerm(string unitId) => HudTexts.UnitName(unitId);

    // Explanations

    /// <summary>Explains why some units are required, and what happens if the player doesn't own them.</summary>
    public void HandleOnInfoButtonTapped(SceneObject anchor)
    {
        // In a campaign event the borrowing of units is explained, even if the options have
        // required units as well. Without either nothing opens.
        if (_gameModeSpecificOptions?.campaignEvent != null) HandleOnBorrowUnitButton(anchor);
        else if (_gameModeSpecificOptions?.HasRequiredUnits() == true)
            _tooltipManager.ShowDescription(anchor, ArrowPosition.Down, text => KalnLocalization.Ui.BattleUnitDeploymentHud_CampaignRequiredUnitsTooltipDescription(text, CampaignProgression.MAX_STARS));
    }

    public void HandleOnDifficultyTapped(SceneObject anchor) => _tooltipManager.ShowTitleDescription(anchor, ArrowPosition.Down, KalnLocalization.Tooltips.BattlePreviewPopup_Difficulty);
    public void HandleOnPlayerPowerTapped(SceneObject anchor) => _tooltipManager.ShowTitleDescription(anchor, ArrowPosition.Down, KalnLocalization.Tooltips.DeploymentHud_TotalPlayerPower);
    public void HandleOnEnemyPowerTapped(SceneObject anchor) => _tooltipManager.ShowTitleDescription(anchor, ArrowPosition.Down, KalnLocalization.Tooltips.DeploymentHud_TotalEnemyPower);

    public void HandleOnDifficultyLinearHeroEventTapped(SceneObject anchor)
    {
        if (_gameModeSpecificOptions?.heroReleaseEvent?.PossibleReward is { Reward: { } reward } points)
            RewardWidget.ShowTooltip(anchor, reward, points.Source, points.AdditionalLootSourceData, _tooltipManager, null);
    }

    public void HandleOnBorrowUnitButton(SceneObject anchor)
    {
        // The tooltip is about the required units, so an event without a list of them opens
        // nothing.
        if (_gameModeSpecificOptions?.campaignEvent is not { Restrictions.RequiredUnits: { } units } section) return;
        _tooltipManager.ShowTitleDescription(anchor, ArrowPosition.Down, (title, text) =>
        {
            KalnLocalization.CampaignEvent.Deploy_Borrowed_Tooltip(title, text, section.MaxRarity, units);
        });
    }

    /// <summary>
    /// _tooltipManager is read when the player rests on the button, not during this call, so Build
    /// can prepare the texts before there is a manager.
    /// </summary>
    private void NameAtRest(Button button, string term) => button.TellAtRest(() => _tooltipManager?.ShowDescription(button.SceneObject, ArrowPosition.Down, text => text.Show(term)));
}
