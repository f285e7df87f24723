using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows whose turn it is, the round, the objective and the state of all units. Units that can still act have a golden frame.</summary>
public sealed class BattleStatusHud : Behaviour
{
    private const float SecondsBetweenLooks = 0.2f, LeastObjective = 18;

    /// <summary>The width of the panels beside an end of the board, and their distance from the board.</summary>
    internal const float InCorner = 336, BesideBoard = 10;

    /// <summary>The distance from the upper edge of the screen to the lower edge of the round's plate.</summary>
    internal const float BannerHeight = 132;

    private static readonly (VictoryConditionType Type, string Term)[] _objectives =
    [
        (VictoryConditionType.KillEnemyBossUnit, "UI/BattleHUD_Objective_Boss"), (VictoryConditionType.VictoryPoints, "UI/BattleHUD_Objective_Points"),
        (VictoryConditionType.KillAllEnemyMainUnits, "UI/BattleHUD_Objective_MainUnits"), (VictoryConditionType.KillAllEnemyUnits, "UI/BattleHUD_Objective_AllUnits"),
        (VictoryConditionType.KillAllEnemyUnitsInclPlayer1Objects, "UI/BattleHUD_Objective_AllUnits"),
    ];

    private UnitPortraits _own = null!, _enemies = null!;
    private TextLabel _round = null!, _turn = null!, _objective = null!;
    private Image _turnPanel = null!, _roundPlate = null!;
    private RectTransform _place = null!, _units = null!;
    private CanvasGroup? _message;
    private IKalnGameViews? _views;
    private IVisualBattleQuery _query = null!;
    private int? _maxRounds;

    /// <summary>The text about the points; null if points don't decide the battle.</summary>
    private Func<string>? _getPoints;
    private Func<string> _getObjectiveOfMode = null!;
    private Func<bool> _areRoundsLeftShown = null!;
    private float _wait;
    private int? _keptIn;
    private bool _isAlone, _isCornerTaken;

    /// <param name="isCornerTaken">Whether another panel occupies the enemies' corner.</param>
    public void StartBattle(IKalnGameViews views, IVisualBattleQuery query, KalnRunner runner, bool isCornerTaken)
    {
        _isCornerTaken = isCornerTaken;
        (_views, _query, _maxRounds, _wait) = (views, query, runner?.BattleQuery?.GetMaxRounds(), 0);
        _objective.Text = _objectives.FirstOrDefault(objective => query.HasVictoryCondition(objective.Type)) is { Term: { } term } ? HudTexts.Get(term) : "";
        _getPoints = null;
        if (runner?.BattleQuery?.GetVictoryConfig()?.VictoryConditions.TryGetValue(VictoryConditionType.VictoryPoints, out var needed) == true)
            _getPoints = () => HudTexts.Format("UI/BattleHUD_Objective_PointsNow", GetPoints(runner, TeamId.Team1_Default), GetPoints(runner, TeamId.Team2_DefaultEnemy), (int)needed);
        Look();
    }

    private static int GetPoints(KalnRunner runner, TeamId team)
    {
        var points = 0;
        foreach (var (player, _) in runner.Match.GetState().GetTeamPlayers(team)) points += player.GetPlayerComponent()!.GetTotalVictoryPoints();
        return points;
    }

    /// <summary>Shows only the round. The panels at its sides belong to the mode's own display, which tells whose turn it is.</summary>
    public void ShowOnlyRound(bool isAlone)
    {
        _turnPanel.SceneObject.SetActive(!isAlone);
        _roundPlate.Under(isAlone ? _place : _turnPanel);
        _isAlone = isAlone;
        ArrangePlates();
    }

    /// <summary>Puts the message of a new turn over the words that it repeats, so that it covers nobody on the board. Where these words are missing it hangs below the round.</summary>
    internal void PlaceTurnMessage(RectTransform message, Component hud)
    {
        _message = message.SceneObject.Get<CanvasGroup>();
        if (!_turnPanel.SceneObject.ActiveInHierarchy) At(message.Under(hud, Transform.SiblingIndex + 1), Align.UpperCenter, 0, -BannerHeight - 2, 400, 72);
        else message.Under(_turnPanel, _roundPlate.Transform.SiblingIndex).Stretch(_roundPlate.RectTransform.SizeDelta.X - 40, -4, -4, -4);
    }

    private void ArrangePlates()
    {
        // In a corner of the screen there is less space beside the round.
        var (isInCorner, (width, words, round)) = (BattleShape.HasCorners, BattleShape.HasCorners ? (392, 232, 154) : (560, 356, 176));
        if (isInCorner) At(_turnPanel, Align.UpperLeft, BattleShape.CornerWidth - BesideBoard - InCorner, -30, width, 92);
        else At(_turnPanel, Align.UpperCenter, 0, -20, width, 92);
        At(_turn, Align.MiddleRight, -12, 14, words, 50);
        At(_objective, Align.LowerRight, -12, 8, words, 30);
        if (_isAlone) At(_roundPlate, Align.UpperCenter, 0, -18, 176, 140);
        else At(_roundPlate, Align.MiddleLeft, -8, 0, round, 132);
        _units.AnchoredPosition = new(0, _isAlone ? -30 : 0);
    }

    /// <summary>Whether a unit of the player whose turn it is can still act.</summary>
    public bool IsAnybodyLeft { get; private set; }

    /// <summary>A unit that can still act, stands on a dangerous tile and could leave it; null without one.</summary>
    public IEntity? InDanger { get; private set; }

    public void Clear() => (_views, _query, _getPoints) = (null!, null!, null!);

    internal void Build(Func<string> getObjectiveOfMode, Func<bool> areRoundsLeftShown)
    {
        (_getObjectiveOfMode, _areRoundsLeftShown) = (getObjectiveOfMode, areRoundsLeftShown);
        _place = Shape.New<RectTransform>("Place", "", this).Stretch();
        BattleShape.BesideBoard(_place);
        var (ownTray, enemyTray) = (Panel("well", _place, Align.UpperLeft, 0, 0, 0, 0), Panel("well", _place, Align.UpperRight, 0, 0, 0, 0));
        _turnPanel = Panel("card", _place, Align.UpperCenter, 0, 0, 0, 0);
        _turn = Text("", "heading.center", _turnPanel, Align.MiddleRight, 0, 0, 0, 0, Align.MiddleCenter);
        _objective = Text("", "caption.center", _turnPanel, Align.LowerRight, 0, 0, 0, 0, Align.MiddleCenter);
        (_objective.MaxSize, _objective.MinSize) = (_objective.FontSize, LeastObjective);
        _roundPlate = Panel("plate.gold", _turnPanel, Align.MiddleLeft, 0, 0, 0, 0);
        Text(HudTexts.Get("UI/BattleHUD_Round").ToUpperInvariant(), "caption.center", _roundPlate, Align.MiddleCenter, 0, 30, 160, 30, Align.MiddleCenter);
        _round = Text("", "title.center", _roundPlate, Align.MiddleCenter, 0, -14, 160, 66, Align.MiddleCenter);
        _units = Shape.New<RectTransform>("Units", "", _place).Stretch();
        BattleShape.Follow(this, _ => ArrangePlates());
        (_own, _enemies) = (new(_units, ownTray, isOwn: true), new(_units, enemyTray, isOwn: false));
    }

    internal Component Portraits => _units;
    internal Component[] Plates => [_turnPanel, _roundPlate];

    /// <summary>The unit whose portrait is at this point of the screen; null without one. A tap on a portrait counts as one on the unit.</summary>
    internal UnitView? FindPortrait(Vector2 screenPoint) => _views == null ? null : _own.Find(screenPoint) ?? _enemies.Find(screenPoint);

    protected override void OnLateFrame()
    {
        // The message of a new turn fades in and out over these words, and both would be read at once.
        _turn.Enabled = _objective.Enabled = _message is not { Alpha: > 0 };
        if ((_wait -= Clock.RealDelta) > 0) return;
        _wait = SecondsBetweenLooks;
        Look();
    }

    /// <summary>Keeps the words and the round of the former turn for this frame, while its last blows are still read.</summary>
    internal void KeepTurn() => _keptIn = Clock.Frame;

    private void Look()
    {
        if (_views == null) return;
        var (player, people) = (_query.GetCurrentPlayerEntityId(), _views.PlayerEntityIdsOfHumansOnThisDevice);
        var isOwnTurn = people.Contains(player);
        var isAlly = !isOwnTurn && player != EntityId.NO_ENTITY && _views.IsPlayerAlliedToHuman(player);
        IEntity[] able = isOwnTurn && _query.IsBattleStarted() ? [.. _query.GetUsableUnitsFor(player)] : [];
        HashSet<EntityId> usable = [.. able.Select(unit => unit.Id)];
        IsAnybodyLeft = usable.Count > 0;
        InDanger = able.FirstOrDefault(_query.ShouldLeave);
        if ((_getObjectiveOfMode() ?? _getPoints?.Invoke()) is { } objective) _objective.Text = objective;
        var isBefore = player == EntityId.NO_ENTITY;
        if (_keptIn is not { } frame || Clock.Frame - frame > 1)
        {
            var (term, color) = isBefore ? HudTexts.Preparation : HudTexts.Turn(player, isOwnTurn, isAlly, people);
            (_turn.Text, _turn.Color) = (HudTexts.Get(term).ToUpperInvariant(), Theme.Color(color));
            _turnPanel.Style(isOwnTurn && player == people[0] || isBefore || isAlly ? "card.own" : "card.enemy");
            var round = Math.Max(1, _query.AmountOfTurnsStartedByCurrentPlayer);
            _round.Text = _maxRounds is { } max && !_areRoundsLeftShown() ? $"{round}<size=55%> / {max}</size>" : round.ToString();
        }

        // Before the battle no portraits are shown, because the board stands higher then and the units themselves would be right behind them.
        ShowUnits(isBefore ? [] : _views.GetAllUnitViews(), usable, isBefore);
    }

    private void ShowUnits(IEnumerable<UnitView> units, HashSet<EntityId> usable, bool isBefore)
    {
        _own.Begin();
        _enemies.Begin();
        foreach (var unit in units.Where(unit => unit.InitialHealth > 0 && !unit.IsInState(UnitState.Dead) && !IsOfNeitherPlayer(unit)).OrderByDescending(unit => unit.IsShownAsBoss))
            (unit.IsFriend ? _own : _enemies).Add(unit, usable.Contains(unit.Id));
        var hasMachines = _views!.GetAllMachineViews().Count > 0;
        _own.Arrange(_isAlone, _isCornerTaken, hasMachines);
        _enemies.Arrange(_isAlone, _isCornerTaken, hasMachines);
        // The platforms are there for machines, and where none is to come the land is.
        foreach (var team in (ReadOnlySpan<TeamId>)[TeamId.Team1_Default, TeamId.Team2_DefaultEnemy])
            if (_views.GetMachineOfWarPlatform(team) is { } platform) platform.SetVisible(hasMachines || isBefore && platform.CanShowSpawnPoint);
    }

    /// <summary>Whether the unit belongs to a third army. The portraits below an opponent's name are only for his own heroes.</summary>
    private bool IsOfNeitherPlayer(UnitView unit) => _isAlone && _views!.GetPlayerInfo(unit.PlayerEntityId).TeamId is not (TeamId.Team1_Default or TeamId.Team2_DefaultEnemy);
}
