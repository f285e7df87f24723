using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<KalnHeroDetailsScreen> heroDetails => field ??= navigation.CreateMenu<KalnHeroDetailsScreen>(it => it.Init(Player));
}

/// <summary>The page of a hero or machine of war, with everything that improves it. The player can go through all heroes in a circle.</summary>
[Route(ScreenType.HeroDetails)]
public sealed partial class KalnHeroDetailsScreen : PageScreen, IOpensAt<HeroDetailsPlace>
{
    public enum GuiElementId { Screen = 0, HeroStage = 1 }

    private const float ArrowSize = 104, ArrowsBelowTop = 727, ArrowsOutside = 12;
    private const float NameWidth = 620, NameHeight = 104, MissingWidth = 300, NameGap = 28;

    private readonly List<RectTransform> _arrows = [];

    /// <summary>
    /// How far below the top the arrows were when the player last pressed one. For another hero they may move up to make room, but they move down again only when the page is opened anew.
    /// </summary>
    private float _arrowsHeld = float.MaxValue;
    private UserProgression _player = null!;
    private IReadOnlyList<IUnitModel> _unitModels = [];
    private IUnitModel _currentUnit = null!;
    private PageStage _stage = null!;

    /// <summary>The number of the shown page. It has no limits, as the heroes repeat.</summary>
    private int _page;
    private int _turned;
    private HeroDetailScreenStagesManager _stages = null!;

    private TextLabel _unitName = null!, _unitTitle = null!, _rarityText = null!;
    private Image _rarity = null!, _wayInfo = null!;
    private UnitFactionBanner _banner = null!;
    private SceneObject _titlePlate = null!;
    private HeroDetailScreenRarityFrame _rarityFrame = null!;
    private UnitStarsAndLaurels _starsAndLaurels = null!;
    private SceneObject _powerObject = null!, _missing = null!;

    /// <summary>The parts of the page that are replaced while the books are open.</summary>
    private VerticalLayout _growth = null!;
    private RectTransform _ranks = null!;

    /// <summary>An empty part at the end, which in a wide window extends the background to the page's height when the hero's upgrades don't fill it.</summary>
    private SceneObject _rest = null!;
    private Image _sheet = null!;

    protected override string? Title => "";
    protected internal override bool HasBanners => false;
    protected internal override IReadOnlyList<ResourceBarContentType> Resources => _currentUnit is { } unit && !unit.IsLocked() && _player.UnitProgression.PaysWithAmmunition(unit.Id)
        ? [ResourceBarContentType.Gold, ResourceBarContentType.MachinesOfWarAmmo, ResourceBarContentType.Gems] : base.Resources;

    public void Init(UserProgression player) => (_player, GuiId) = (player, GuiId.HeroDetails);

    public IUnitModel GetCurrentUnit() => _currentUnit;

    /// <summary>Shows another hero on the stage only. The rest of the page stays with the present hero.</summary>
    public void ShowUnitWidget(int unitIndex) => _stages.Show(GetUnitAt(unitIndex), 0);

    /// <summary>Called before the page is shown.</summary>
    public void OpenAt(HeroDetailsPlace place) => (_unitModels, _page) = (place.SortedModels, place.ModelIndex);

    protected internal override object? Subject => _currentUnit.Id;

    /// <summary>The hall of each hero has its own ambience.</summary>
    protected internal override void PlayAmbience(SoundPlayer sounds) { }

    protected internal override Func<bool> GetWayBack()
    {
        var (navigation, place) = (Menus.navigation, new HeroDetailsPlace(_unitModels, _unitModels.Index().First(it => it.Item == _currentUnit).Index));
        return () => navigation.ShowScreenAndHideOthers(ScreenType.HeroDetails, place);
    }

    public override void Show()
    {
        if (_unitModels.Count == 0) OpenAt(new([.. _player.UnitProgression.GetAllUnitsForCollectionScreen().Order(Comparer<IUnitModel>.Create(KalnHeroCollectionScreen.CompareByPower))], 0));
        (_currentState, _arrowsHeld) = (DetailsScreenState.Stats, float.MaxValue);
        DeselectCurrentXpBook();
        ResetAnimations();
        base.Show();
        EnterHall();
        Menus.ShowBarsOfPage();
    }

    /// <summary>Fills the page again. A page that is covered is filled when it is visible again.</summary>
    public void RefreshDetails()
    {
        if (!IsHidden()) Refresh();
    }

    public void OnNextHeroPressed() => Turn(1);
    public void OnPreviousHeroPressed() => Turn(-1);

    protected override PageStage BuildStage()
    {
        _stage = PageStage.Open(Head, Mood.Stage, default);
        // The stage follows the free area, whose size differs from hero to hero.
        _stage.Follows = true;
        return _stage;
    }

    protected override void Build()
    {
        _rarityFrame = HeroDetailScreenRarityFrame.Create(Head);
        _stages = HeroDetailScreenStagesManager.Create(_stage, Head, by => GetUnitAt(_page + by), Turn);
        foreach (var place in (ReadOnlySpan<RectTransform>)[Head, Body]) _stages.FollowSwipesOn(place);
        BuildHeader();
        BuildSides();
        _sheet = Shape.New<Image>("Sheet", "sheet", Body);
        (_sheet.RaycastTarget, _sheet.SceneObject.Add<LayoutElement>().Ignore) = (true, true);
        BuildXp();
        _growth = Stack(Body, 24);
        _growth.SceneObject.Add<LayoutElement>();
        BuildStats();
        BuildUpgrades();
        BuildBooks();
        BuildMachine();
        BuildEvolve();
        BuildLocked();
        _rest = Shape.New<RectTransform>("Rest", "", Body).SceneObject;
        _rest.Add<LayoutElement>().FlexibleHeight = 1;
        Spread();
    }

    protected override void OnRectChanged()
    {
        base.OnRectChanged();
        if (_rest != null) Spread();
    }

    /// <summary>Keeps the arrows at the same place for all heroes, however long the page is.</summary>
    protected override void OnLateFrame()
    {
        base.OnLateFrame();
        var below = PageLayout.IsWide ? Head.Rect.Height - ArrowSize : MathF.Min(MathF.Min(Head.Rect.Height - ArrowSize / 2, ArrowsBelowTop), _arrowsHeld);
        // When the sheet is so high that the arrows would cover equipment and abilities, they are moved inwards, beside the hero.
        var aside = ArrowSize / 2 + (below - ArrowSize / 2 < EndOfSides ? SideSize + ArrowsOutside : -ArrowsOutside);
        (_arrows[0].AnchoredPosition, _arrows[1].AnchoredPosition) = (new(aside, -below), new(-aside, -below));
        // In a narrow column long names become smaller, so that they end before the power.
        var other = _powerObject.ActiveSelf ? Layout.Preferred(_powerObject.Get<RectTransform>()!, Axis.Horizontal) : _missing.ActiveSelf ? MissingWidth : 0;
        var width = MathF.Min(NameWidth, Head.Rect.Width - other - NameGap);
        var name = _unitName.RectTransform;
        if (name.SizeDelta.X == width) return;
        // The place is moved as well, so that its left edge stays where it is: the name grows about its middle when it is tapped.
        name.AnchoredPosition += new Vector2((width - name.SizeDelta.X) * name.Pivot.X, 0);
        name.SizeDelta = new(width, NameHeight);
    }

    private void Spread()
    {
        var body = Body.Get<VerticalLayout>()!;
        _rest.SetActive(PageLayout.IsWide && !_growth.SceneObject.ActiveSelf);
        // The length of the page differs from hero to hero. The buttons for the level keep to the edge that stays in place: the upper one in a wide window, the lower one in a narrow one.
        var isXpBelowStats = !PageLayout.IsWide && _growth.SceneObject.ActiveSelf;
        _xpRow.Transform.SetParent(isXpBelowStats ? _growth.Transform : Body, keepWorld: false);
        _xpRow.Transform.SiblingIndex = isXpBelowStats ? 0 : _sheet.Transform.SiblingIndex + 1;
        _stats.Transform.SiblingIndex = PageLayout.IsWide ? _growth.Transform.ChildCount - 1 : 0;
        _growth.Get<LayoutElement>()!.FlexibleHeight = PageLayout.IsWide ? 1 : 0;
        (body.Spacing, _growth.Spacing) = PageLayout.IsWide ? (54, 54) : (16, 24);
        body.Padding = new(0, 0, PageLayout.IsWide ? 36 : 0, 0);
        // The frame surrounds the area that the background leaves free.
        _rarityFrame.Stretch(-PageLayout.Edge, 0, PageLayout.IsWide ? 0 : -PageLayout.Edge, -PageLayout.Above);
        if (PageLayout.IsWide) _sheet.Stretch(-14, -12, -14, 0);
        else _sheet.Stretch(-PageLayout.Edge, -PageLayout.Edge * 2, -PageLayout.Edge, -PageLayout.Edge);
    }

    protected override void Fill()
    {
        // The widgets were returned to the pool already.
        _shownCosts.Clear();
        _loadedXpBookWidgets.Clear();
        (_activeAbilityWidget, _passiveAbilityWidget) = (null, null);
        foreach (var costs in _machineOfWarAbilityUpgradeCosts) costs.Forget();

        _currentUnit = GetUnitAt(_page);
        _stages.Show(_currentUnit, _turned);
        (var isAnother, _turned) = (_turned != 0, 0);
        foreach (var arrow in _arrows) arrow.SceneObject.SetActive(_unitModels.Count > 1);
        ShowHeader();
        ShowPanels();
        if (_currentUnit.GetLockedType() != UnitLockedType.ComingSoon) (_currentUnit.IsLocked() ? _traitsOfLocked : _currentUnit.IsMachineOfWar() ? _traitsOfMachine : _traits).Add().Show(_currentUnit, withAbilities: true, rowHeight: UnitWeaponStatWidget.Height);
        if (_currentUnit.IsLocked()) ShowAsLocked();
        else if (_currentUnit.IsMachineOfWar()) RefreshMachineOfWarAbilityUpgradeCosts();
        else
        {
            RefreshUpgrades();
            RefreshStats();
            RefreshItems();
            ShowXp(_currentUnit);
        }
        RefreshPower();
        RefreshUnitRarity();
        RefreshEvolveCosts();
        RefreshLaurels();
        RefreshAbilities();
        // The selected book stays when the last one was read: otherwise further taps would use a more expensive kind. What the next hero would waste was not chosen for him.
        if (AreBooksOpen) RefreshXpBooks(preselect: _selectedXpBook == null || isAnother && _currentUnit.GetXp().RemainingXpNeededToReachMaxXpLevelForCurrentUnitRarity is > 0 and var missing && missing < _selectedXpBook.GetXp());
    }

    protected override void HideInternal()
    {
        OnCloseXpBooks();
        base.HideInternal();
    }

    protected override void EnableRenderingInternal()
    {
        base.EnableRenderingInternal();
        ResolveDirtyItem();
    }

    /// <summary>The hero for a page, in the order of the list from which the player came. After the last hero comes the first.</summary>
    private IUnitModel GetUnitAt(int page) => _unitModels[(page % _unitModels.Count + _unitModels.Count) % _unitModels.Count];

    private void Turn(int by)
    {
        (_page, _turned, _bookCount) = (_page + by, by, 1);
        _arrowsHeld = -_arrows[0].AnchoredPosition.Y;
        Menus.Tracking.GuiInteraction(GuiId, GuiElementId.HeroStage, TrackingActionTypeId.GuiIsInteractedWith);
        Menus.GuiTracking.HandleInteractedWithGenericGuiElement(GuiId, $"{GuiElementId.HeroStage}");
        ResetAnimations();
        Refresh();
        EnterHall();
        // The counter for ammunition is only shown for machines of war.
        Menus.ShowBarsOfPage();
    }

    private void EnterHall()
    {
        SoundPlayer.Instance?.UpdateUnitCardAmbience(_currentUnit.GetProperties().FactionId ?? "", _currentUnit.Id);
        QMLogger.LogDebug($"faction id: {_currentUnit.GetProperties().FactionId}, unit id: {_currentUnit.Id}");
    }

    private void ResetAnimations()
    {
        ResetPromotionSequence();
        ResetStatAnimations();
    }

    /// <summary>Shows the parts of the page that apply: they depend on whether the unit is unlocked and whether it is a machine of war.</summary>
    private void ShowPanels()
    {
        var (isThere, isMachine) = (!_currentUnit.IsLocked(), _currentUnit.IsMachineOfWar());
        var isHero = isThere && !isMachine;
        _powerObject.SetActive(isThere);
        _missing.SetActive(!isThere);
        _xpRow.SetActive(isHero);
        _items.SetActive(isHero);
        _growth.SceneObject.SetActive(isHero && !AreBooksOpen);
        _books.SetActive(AreBooksOpen);
        // The ranks are also shown between the books, as levels open upgrades.
        _ranks.SetParent(AreBooksOpen ? _books.Transform : _growth.Transform, keepWorld: false);
        _ranks.SiblingIndex = AreBooksOpen ? _books.Transform.ChildCount - 1 : 0;
        _machine.SetActive(isThere && isMachine);
        _locked.SetActive(!isThere);
        Spread();
        ShowXpButton(isHero);
        ShowNextAction();
    }

    private void BuildHeader()
    {
        // The name stands in a place of its own: the animation moves the place, while the text may become narrower.
        var name = At(Shape.New<RectTransform>("Name", "", Head), Align.UpperLeft, 4, 6, NameWidth, NameHeight);
        _unitName = Text("", "display", name, Align.UpperLeft, 0, 0, NameWidth, NameHeight).Rim(5).Tap(HandleOnHeroNameTapped).TellAtRest(DescribeHero, opensByTap: true);
        (_unitName.MinSize, _unitName.MaxSize) = (44, _unitName.FontSize);
        // The title has a plate, as crowns and plumes reach up to it.
        var title = Row(At(Row(Head, 0), Align.UpperLeft, 4, -88, 640, 46), 0, "pill");
        (title.Padding, _titlePlate) = (new(14, 14, 2, 2), title.SceneObject);
        _unitTitle = Text("", "body", title).In("gold+30").Explain(rows =>
        {
            var kind = _currentUnit.GetProperties().Class;
            if (KalnLocalization.Units.ClassBonus(kind) is { } bonus) rows.AddTitle(KalnLocalization.Units.ClassNameTerm(kind)).AddSeparator().AddDescription(bonus.On);
        });
        var below = At(Row(Head, 14), Align.UpperLeft, 4, -138, 640, 48);
        below.ChildAlignment = Align.MiddleLeft;
        // The stars have a plate, as a raised weapon may have the same colour.
        var stars = Row(below, 0, "pill");
        stars.Padding = new(10, 10, 2, 2);
        _starsAndLaurels = UnitStarsAndLaurels.Create(stars).Tap(HandleOnStarsTapped);
        var rarity = Row(below, 0, "pill").Tell(HandleOnRarityTapped);
        rarity.Padding = new(18, 18, 4, 4);
        (_rarity, _rarityText) = (rarity.Get<Image>()!, Text("", "body", rarity));
        _wayInfo = Panel("badge.dark", below, Align.MiddleCenter, 0, 0, 46, 46).Flow().Tap(HandleOnStarsTapped);
        Sign("info", "text", _wayInfo, Align.MiddleCenter, 0, 0, 34);
        var power = At(Row(Head, 6), Align.UpperRight, -22, 6, 420, 104).Tell(HandleOnPowerTapped);
        power.ChildAlignment = Align.MiddleRight;
        _powerObject = power.SceneObject;
        Sign("power", "gold", power, 64);
        _power = Text("", "display", power).Rim(5).In("gold");
        Ignore(Text("UI/Unit_Power", "body", power, Align.LowerRight, -2, -34, 200, 40, Align.MiddleRight).Rim().In("muted+30"));
        // The sign for heroes that the player does not have yet.
        var missing = At(Row(Head, 10, "pill"), Align.UpperRight, -4, -14, MissingWidth, 56);
        (missing.Padding, missing.ChildAlignment, _missing) = (new(18, 22, 4, 4), Align.MiddleCenter, missing.SceneObject);
        Sign("lock", "gold", missing, 36);
        Text("UI/HeroDetailsScreen_NotThereYet", "body", missing).In("gold+30");
        _powerDifference = Ignore(Text("", "heading", power, Align.LowerRight, -100, -38, 240, 50, Align.MiddleRight).Rim().In("green+15"));
        foreach (var (sign, corner, turn) in new[] { ("left", Align.UpperLeft, (Action)OnPreviousHeroPressed), ("right", Align.UpperRight, OnNextHeroPressed) })
        {
            var button = At(Shape.New<Button>(sign, "button.clear", Head), corner, 0, 0, ArrowSize, ArrowSize).Tap(turn);
            _arrows.Add(button.RectTransform);
            Sign(sign, "ink/80", button, Align.MiddleCenter, 0, -3, 84);
            Sign(sign, "text", button, Align.MiddleCenter, 0, 0, 80);
        }

        static TextLabel Ignore(TextLabel label)
        {
            label.GetOrAddComponent<LayoutElement>().Ignore = true;
            return label;
        }
    }

    private void ShowHeader()
    {
        var isKnown = _currentUnit.GetLockedType() != UnitLockedType.ComingSoon;
        _unitName.Say(isKnown ? KalnLocalization.Units.UnitShortNameTerm(_currentUnit.Id) : TermOf(KalnLocalization.Tooltips.ComingSoon));
        var kind = _currentUnit.GetProperties().Class;
        _titlePlate.SetActive(isKnown);
        if (!isKnown) _unitTitle.Say("");
        else if (KalnLocalization.Units.ClassBonus(kind) == null) _unitTitle.Say(KalnLocalization.Units.UnitTitleTerm(_currentUnit.Id));
        else _unitTitle.Say("UI/HeroDetailsScreen_TitleAndClass", ("TITLE", KalnLocalization.Units.UnitTitleTerm(_currentUnit.Id)), ("CLASS", KalnLocalization.Units.ClassNameTerm(kind)));
        var faction = _currentUnit.GetProperties().FactionId ?? "";
        _banner.SceneObject.SetActive(_player.UnitProgression.IsFactionUnlocked(faction));
        _banner.Show(faction);
    }

    private void HandleOnHeroNameTapped()
    {
        if (_currentUnit.GetLockedType() == UnitLockedType.ComingSoon) ShowComingSoonFlyout();
        else DescribeHero();
    }

    private void DescribeHero()
    {
        if (_currentUnit.GetLockedType() != UnitLockedType.ComingSoon)
            TooltipManager.ShowTitleDescription_InfoInTop(_unitName.SceneObject, ArrowPosition.Up, (title, description, info) =>
                KalnLocalization.Tooltips.HeroDetails_HeroDescription(title, description, info, _currentUnit.Id, _currentUnit.GetProperties().FactionId ?? ""));
    }

    private void HandleOnFactionTraitTapped() => TooltipManager.ShowTitleDescription_InfoInTop(_banner.SceneObject, ArrowPosition.Up, (title, description, info) =>
        KalnLocalization.Tooltips.UnitFactionTrait(title, description, info, _currentUnit.GetProperties().FactionId ?? ""));
}
