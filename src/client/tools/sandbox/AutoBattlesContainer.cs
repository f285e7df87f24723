#nullable disable annotations // filled by whoever shows it
using System.Collections;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Lets a developer choose who fights in battles that follow each other without end.</summary>
public sealed class AutoBattlesContainer : Behaviour
{
    private const float Gap = 10;
    private static readonly Color AlwaysColor = new(1, 235 / 255f, 4 / 255f);

    internal GridLayout AutoBattlesEligibleHeroes;
    internal TextLabel AutoBattlesAmountOfUnits;
    internal Toggle DisableTimouts;
    private readonly OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern> _autoBattlesUnits = [];
    private readonly OrderedDictionary<IUnitModel, HeroWidget> _widgets = [];
    private List<IUnitModel> _whitelistedUnits;
    private List<SandboxBattleOption> _availableBattles;
    private IWidgetPool _widgetPool;
    private Action<IEndlessBattleConfig> _startEndlessBattles;

    public void Init(Action<IEndlessBattleConfig> startEndlessBattles, IWidgetPool widgetPool) => (_startEndlessBattles, _widgetPool) = (startEndlessBattles, widgetPool);

    /// <summary>All units fight at first. What was chosen before stays.</summary>
    public void Show(List<IUnitModel> whitelistedUnits, List<SandboxBattleOption> availableBoards)
    {
        SceneObject.SetActive(true);
        _availableBattles = availableBoards;
        if (_whitelistedUnits == null)
        {
            _whitelistedUnits = whitelistedUnits;
            SelectAll();
        }
        Run(AddWidgets());
    }

    public void Hide() => SceneObject.SetActive(false);

    public void SelectAll()
    {
        foreach (var unit in _whitelistedUnits)
            if (!_autoBattlesUnits.ContainsKey(unit)) Pick(unit, AutoBattleUnitPickPattern.Sometimes);
        UpdateAmount();
    }

    public void DeselectAll()
    {
        foreach (var unit in _whitelistedUnits) Pick(unit, null);
        UpdateAmount();
    }

    /// <summary>Only heroes. Who asks again wants them in every battle.</summary>
    public void SelectReleased()
    {
        var pattern = _autoBattlesUnits.All(unit => IsLineupUnit(unit.Key) && unit.Value == AutoBattleUnitPickPattern.Sometimes)
            ? AutoBattleUnitPickPattern.Always : AutoBattleUnitPickPattern.Sometimes;
        foreach (var unit in _whitelistedUnits) Pick(unit, IsLineupUnit(unit) ? pattern : null);
        UpdateAmount();

        static bool IsLineupUnit(IUnitModel unit) => unit.GetProperties().Traits is not { } traits || !traits.Contains(UnitTrait.NPC) && !traits.Contains(UnitTrait.Summon);
    }

    public void OnStartAutoBattle()
    {
        // Nobody can fight nobody.
        if (_autoBattlesUnits.Count == 0 || _availableBattles.Count == 0) return;
        _startEndlessBattles?.Invoke(new EndlessPvpBattleConfig(new(_autoBattlesUnits), null, _availableBattles.ConvertAll(battle => battle.Board.BoardId)) { DisableTimeouts = DisableTimouts.On });
    }

    protected override void OnCreated()
    {
        var panel = Shape.New<Image>("Panel", "panel", this).Stretch();
        panel.RaycastTarget = true;
        Text("Endless battles", "title", panel, Align.UpperLeft, 30, -24, 640, 80);
        AutoBattlesAmountOfUnits = Text("", "number", panel, Align.UpperRight, -30, -30, 200, 64, Align.MiddleRight);
        Choice("ALL", "button", Align.UpperLeft, 24, -120, SelectAll);
        Choice("HEROES", "button", Align.UpperCenter, 0, -120, SelectReleased);
        Choice("NONE", "button", Align.UpperRight, -24, -120, DeselectAll);
        var scroll = Shape.New<ScrollRect>("Units", "", panel).Stretch(24, 160, 24, 236);
        (scroll.Edge, scroll.Horizontal) = (ScrollEdge.Clamped, false);
        var content = Shape.New<RectTransform>("Content", "", scroll);
        (content.AnchorMin, content.AnchorMax, content.Pivot, content.SizeDelta) = (new(0, 1), Vector2.One, new(0.5f, 1), default);
        AutoBattlesEligibleHeroes = content.SceneObject.Add<GridLayout>();
        (AutoBattlesEligibleHeroes.CellSize, AutoBattlesEligibleHeroes.Spacing, AutoBattlesEligibleHeroes.Columns) = (new(HeroWidgetView.Width, HeroWidgetView.Height), new(Gap), 5);
        content.SceneObject.Add<FitContent>().Height = true;
        scroll.Content = content;
        DisableTimouts = At(Shape.New<Toggle>("DisableTimeouts", "", panel), Align.LowerLeft, 30, 52, 50, 50);
        Text("No time limits", "body", panel, Align.LowerLeft, 98, 52, 400, 50);
        Choice("START", "button.primary", Align.LowerRight, -24, 24, OnStartAutoBattle);

        void Choice(string text, string style, Align corner, float x, float y, Action onTap) =>
            At(Shape.New<Button>(text, style, panel).Text(text), corner, x, y, 330, 100).Clicked.Add(onTap);
    }

    private void Toggle(IUnitModel unit)
    {
        Pick(unit, !_autoBattlesUnits.TryGetValue(unit, out var pattern) ? AutoBattleUnitPickPattern.Sometimes : pattern == AutoBattleUnitPickPattern.Sometimes ? AutoBattleUnitPickPattern.Always : null);
        UpdateAmount();
    }

    /// <param name="pattern">None leaves the unit out.</param>
    private void Pick(IUnitModel unit, AutoBattleUnitPickPattern? pattern)
    {
        if (pattern is { } wanted) _autoBattlesUnits[unit] = wanted;
        else _autoBattlesUnits.Remove(unit);
        ShowPick(unit);
    }

    private void ShowPick(IUnitModel unit)
    {
        if (!_widgets.TryGetValue(unit, out var widget)) return;
        var isPicked = _autoBattlesUnits.TryGetValue(unit, out var pattern);
        widget.SetSelectionVisibility(isPicked, isPicked && pattern == AutoBattleUnitPickPattern.Always ? AlwaysColor : null);
    }

    /// <summary>One a frame: there are hundreds, and each needs a portrait.</summary>
    private IEnumerator AddWidgets()
    {
        while (_widgets.Count < _whitelistedUnits.Count)
        {
            var unit = _whitelistedUnits[_widgets.Count];
            var widget = _widgetPool.GetInstance(GuiId.SandboxScreen, Templates.Get<HeroWidget>(), AutoBattlesEligibleHeroes.Transform);
            widget.Load(unit, (_, tapped) => Toggle(tapped));
            _widgets.Add(unit, widget);
            ShowPick(unit);
            yield return null;
        }
    }

    private void UpdateAmount() => AutoBattlesAmountOfUnits.Text = $"{_autoBattlesUnits.Count}/{_whitelistedUnits.Count}";
}
