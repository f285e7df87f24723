#nullable disable annotations
using System.Collections;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The last step before a live match: who fights, and how good they may be.</summary>
public sealed class SyncPvpBattlePreviewPopup : KalnBasePopup
{
    public enum OnStartBattlePressedResult { StartBattle = 0, OutOfBattleTokens = 1, NotEnoughUnitsWithMinPowerLevel = 2 }

    /// <param name="Strength">From 0 to 1.</param>
    public sealed record SyncPvpUnit(IUnitModel UnitModel, float Strength);

    /// <param name="GetUnits">Whom the player can bring at a rarity.</param>
    public sealed record ViewData(Func<UnitRarity, List<SyncPvpUnit>> GetUnits);

    public delegate OnStartBattlePressedResult StartBattleDelegate(List<IUnitModel> units, IUnitModel machineOfWar, UnitRarity rarityBid);

    private const int Order = 860, Columns = 5;
    private const float Width = 1048, Gap = 8;

    internal SyncPvpMatchTitle MatchTitle;
    internal TextLabel PointsToWinText, TurnTimeText, TimeBankText, HeroesToBringText;
    internal Button StartButton, ClearUnitsButton;
    internal GridLayout HeroContainer;
    internal ScrollRect ScrollRect;
    internal SceneObject StartBattleButtonFlyoutAnchor;
    private readonly List<IUnitModel> _currentlySelectedHeroes = [];
    private readonly List<HeroWidget> _widgets = [];
    private readonly Dictionary<UnitRarity, Button> _rarities = [];
    private ViewData _lastData;
    private StartBattleDelegate _onStartBattlePressed;
    private Action _onHide;
    private Routine _listing;
    private int _minHeroesToBring;
    private UnitRarity _lastChosenRarity;

    public void Init(ISyncPvpProgression syncPvpProgression) => MatchTitle.Init(TooltipManager, syncPvpProgression);

    /// <param name="lineup">Who fought last is proposed again.</param>
    /// <param name="minHeroesToBring">And no more.</param>
    public void Show(
        ViewData viewData, string[] lineup, int minHeroesToBring, int pointsToWin, int turnSeconds, int timeBankSeconds, StartBattleDelegate onStartBattlePressed, Action onHide,
        SyncPvpMatchType matchType, SyncPvpRuleSet ruleSet, UnitRarity lastRarityBid, UnitRarity maxRarityBid, bool supportsMachinesOfWar, bool isFactionWar)
    {
        (_lastData, _minHeroesToBring, _onStartBattlePressed, _onHide) = (viewData, minHeroesToBring, onStartBattlePressed, onHide);
        MatchTitle.Show(matchType, ruleSet, supportsMachinesOfWar, isFactionWar);
        PointsToWinText.Text = $"{pointsToWin}";
        (TurnTimeText.Text, TimeBankText.Text) = (KalnLocalization.Time_DaysOrHoursOrMinutesOrSecondsFormat(TimeSpan.FromSeconds(turnSeconds)), KalnLocalization.Time_DaysOrHoursOrMinutesOrSecondsFormat(TimeSpan.FromSeconds(timeBankSeconds)));
        foreach (var (rarity, button) in _rarities) button.SceneObject.SetActive(rarity <= maxRarityBid);
        AnimateShow();
        _currentlySelectedHeroes.Clear();
        ChooseRarity(lastRarityBid < maxRarityBid ? lastRarityBid : maxRarityBid, lineup);
    }

    public void HandleOnStartBattleTapped()
    {
        if (_currentlySelectedHeroes.Count < _minHeroesToBring || _onStartBattlePressed([.. _currentlySelectedHeroes], null, _lastChosenRarity) != OnStartBattlePressedResult.StartBattle)
        {
            FlyoutManager.ShowGenericMessage(text => text.Show("UI/StartBattleButton_MinUnitsNotReached_Flyout", ("NEEDED", _minHeroesToBring)), StartBattleButtonFlyoutAnchor);
            return;
        }
        AnimateHide();
    }

    public void HandleOnClearTapped()
    {
        _currentlySelectedHeroes.Clear();
        foreach (var widget in _widgets) widget.SetSelectionVisibility(false);
        UpdateButtons();
    }

    protected override void OnFinishedHiding()
    {
        Stop(_listing);
        foreach (var widget in _widgets) widget.ReturnToPool();
        _widgets.Clear();
        base.OnFinishedHiding();
        var onHide = _onHide;
        _onHide = null;
        onHide?.Invoke();
    }

    private void HandleOnHeroTapped(HeroWidget widget, IUnitModel unit)
    {
        var isChosen = _currentlySelectedHeroes.Remove(unit);
        if (!isChosen && _currentlySelectedHeroes.Count == _minHeroesToBring)
        {
            FlyoutManager.ShowGenericMessage("UI/SyncPvp_BPP_LineupFull", widget.SceneObject);
            return;
        }
        if (!isChosen) _currentlySelectedHeroes.Add(unit);
        widget.SetSelectionVisibility(!isChosen);
        UpdateButtons();
    }

    /// <summary>Who was chosen stays chosen, as good as the rarity allows.</summary>
    private void ChooseRarity(UnitRarity rarity, IEnumerable<string> lineup)
    {
        _lastChosenRarity = rarity;
        foreach (var (one, button) in _rarities) button.Get<CanvasGroup>()!.Alpha = one == rarity ? 1 : 0.45f;
        var chosen = lineup.ToHashSet();
        Stop(_listing);
        foreach (var widget in _widgets) widget.ReturnToPool();
        _widgets.Clear();
        var units = _lastData.GetUnits(rarity);
        _currentlySelectedHeroes.Clear();
        _currentlySelectedHeroes.AddRange(units.Where(unit => chosen.Contains(unit.UnitModel.Id)).Take(_minHeroesToBring).Select(unit => unit.UnitModel));
        UpdateButtons();
        _listing = Run(List(units));
    }

    /// <summary>A few in each frame: each needs a portrait.</summary>
    private IEnumerator List(List<SyncPvpUnit> units)
    {
        for (var i = 0; i < units.Count; i++)
        {
            var widget = WidgetPool.GetInstance(GuiId.SyncPvpEventBattlePreviewPopup, Templates.Get<HeroWidget>(), HeroContainer.Transform);
            widget.Load(units[i].UnitModel, HandleOnHeroTapped);
            widget.SetSelectionVisibility(_currentlySelectedHeroes.Contains(units[i].UnitModel));
            _widgets.Add(widget);
            if (i % Columns == Columns - 1) yield return null;
        }
    }

    private void UpdateButtons()
    {
        HeroesToBringText.Text = $"{_currentlySelectedHeroes.Count}/{_minHeroesToBring}";
        HeroesToBringText.Color = Theme.Color(_currentlySelectedHeroes.Count == _minHeroesToBring ? "green+35" : "gold");
        (StartButton.Get<CanvasGroup>() ?? StartButton.SceneObject.Add<CanvasGroup>()).Alpha = _currentlySelectedHeroes.Count == _minHeroesToBring ? 1 : 0.55f;
        ClearUnitsButton.SceneObject.SetActive(_currentlySelectedHeroes.Count > 0);
    }

    protected override void OnCreated()
    {
        BuildCanvas(Order);
        Shape.New<Image>("Scrim", "scrim", this).Stretch().RaycastTarget = true;
        var panel = Upright(Shape.New<Image>("Panel", "panel", this), Width, 30, 30);
        (Content, panel.RaycastTarget) = (panel.RectTransform, true);
        var title = At(Shape.New<RectTransform>("Match", "", panel), Align.UpperLeft, 24, -24, Width - 160, 128);
        MatchTitle = SyncPvpMatchTitle.Create(title, Width - 160);
        MatchTitle.Stretch();
        var close = At(Shape.New<Button>("Close", "button", panel), Align.UpperRight, -24, -40, 92, 92);
        Sign("close", "text", close, Align.MiddleCenter, 0, 3, 48);
        close.Clicked.Add(HandleOnCloseTapped);

        PointsToWinText = Fact("trophy", "UI/SyncPvp_BPP_PointsToWin", 0);
        TurnTimeText = Fact("clock", "UI/SyncPvp_BPP_TurnTime", 1);
        TimeBankText = Fact("sand", "UI/SyncPvp_BPP_TimeBank", 2);
        LabelExtensions.Term("Rarity", "caption", panel, Align.UpperLeft, 30, -282, 400, 34, Align.MiddleLeft).Show("UI/SyncPvp_BPP_RarityBid");
        var rarities = Enum.GetValues<UnitRarity>();
        for (var i = 0; i < rarities.Length; i++)
        {
            var rarity = rarities[i];
            var style = rarity.ToString().ToLowerInvariant();
            var button = At(Shape.New<Button>($"{rarity}", $"tile.{style}", panel), Align.UpperLeft, 24 + i * 201, -320, 193, 84);
            LabelExtensions.Term("Name", "heading.center", button, Align.MiddleCenter, 0, 0, 180, 60).Show($"Upgrades/RarityName_{rarity}");
            button.SceneObject.Add<CanvasGroup>();
            button.Clicked.Add(() => ChooseRarity(rarity, _currentlySelectedHeroes.ConvertAll(unit => unit.Id)));
            _rarities.Add(rarity, button);
        }

        ScrollRect = Shape.New<ScrollRect>("Heroes", "", panel).Stretch(18, 180, 18, 424);
        (ScrollRect.Edge, ScrollRect.Horizontal) = (ScrollEdge.Clamped, false);
        var content = Shape.New<RectTransform>("Content", "", ScrollRect);
        (content.AnchorMin, content.AnchorMax, content.Pivot, content.SizeDelta) = (new(0, 1), Vector2.One, new(0.5f, 1), default);
        HeroContainer = content.SceneObject.Add<GridLayout>();
        (HeroContainer.CellSize, HeroContainer.Spacing, HeroContainer.Columns) = (new(HeroWidgetView.Width, HeroWidgetView.Height), new(Gap), Columns);
        content.SceneObject.Add<FitContent>().Height = true;
        ScrollRect.Content = content;

        var count = Panel("row", panel, Align.LowerLeft, 24, 30, 250, 120);
        Sign("people", "muted", count, Align.MiddleLeft, 24, 0, 60);
        HeroesToBringText = Text("", "title", count, Align.MiddleLeft, 104, 0, 140, 80);
        ClearUnitsButton = At(Shape.New<Button>("Clear", "button", panel), Align.LowerLeft, 286, 30, 120, 120);
        Sign("trash", "text", ClearUnitsButton, Align.MiddleCenter, 0, 3, 56);
        ClearUnitsButton.Clicked.Add(HandleOnClearTapped);
        StartButton = At(Shape.New<Button>("Start", "button.primary", panel).Text(HudTexts.Get("UI/SyncPvp_BPP_Start").ToUpperInvariant()), Align.LowerRight, -24, 30, 580, 120);
        StartButton.Clicked.Add(HandleOnStartBattleTapped);
        StartBattleButtonFlyoutAnchor = StartButton.SceneObject;
        SceneObject.SetActive(false);

        TextLabel Fact(string sign, string term, int place)
        {
            var row = Panel("row", panel, Align.UpperLeft, 24 + place * 335, -168, 325, 100);
            Sign(sign, "gold", row, Align.MiddleLeft, 18, 0, 56);
            LabelExtensions.Term("Words", "caption", row, Align.UpperLeft, 92, -10, 220, 34, Align.MiddleLeft).Show(term);
            return Text("", "number", row, Align.LowerLeft, 92, 8, 220, 46);
        }
    }
}
