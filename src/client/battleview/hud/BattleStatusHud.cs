#nullable disable annotations
using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Whose turn it is, which round, what has to be done, and how all units are; those that can still act have a golden frame.</summary>
public sealed class BattleStatusHud : Behaviour
{
    private const int UnitsInRow = 7, MostInRow = 10, MostUnits = 14;
    private const float SecondsBetweenLooks = 0.2f, PortraitSize = 52, Top = 142, LeastSeen = 0.14f;

    /// <summary>A full row on each side leaves room for the machine that stands between them, behind the board.</summary>
    private const float Edge = 16, RowWidth = 406, RowHeight = 80;

    /// <summary>The same in a wide window, where the portraits stand beside whose turn it is: from the middle of the window to the nearest, with and without something between, and how much larger they are.</summary>
    private const float FromMiddle = 306, FromChip = 436, TopInWide = 44, LargerInWide = 1.4f, LargestInWide = 2.2f, Upwards = 24;
    private const int LeastInWide = 5;

    /// <summary>The same beside the board's far corners, on a tray below whose turn it is: whoever comes first stands nearest to the board.</summary>
    private const int InRowOfCorner = 3, RowsInCorner = 2, MostRowsInCorner = 3;
    private const float InCorner = 336, BesideBoard = 10, Pad = 10, TrayTop = 112, TrayPad = 44, TrayBelowChip = 106, TrayAlone = 30, CrownAbove = 16, PlateInCorner = 392, TopAlone = 150, LeastObjective = 18;

    /// <summary>From the upper edge of the screen to the lower one of the round's plate.</summary>
    internal const float BannerHeight = 132;

    private static readonly (VictoryConditionType Type, string Term)[] _objectives =
    [
        (VictoryConditionType.KillEnemyBossUnit, "UI/BattleHUD_Objective_Boss"), (VictoryConditionType.VictoryPoints, "UI/BattleHUD_Objective_Points"),
        (VictoryConditionType.KillAllEnemyMainUnits, "UI/BattleHUD_Objective_MainUnits"), (VictoryConditionType.KillAllEnemyUnits, "UI/BattleHUD_Objective_AllUnits"),
        (VictoryConditionType.KillAllEnemyUnitsInclPlayer1Objects, "UI/BattleHUD_Objective_AllUnits"),
    ];

    private readonly List<Slot> _own = [], _enemies = [];
    private TextLabel _round, _turn, _objective;
    private Image _turnPanel, _roundPlate, _ownTray, _enemyTray;
    private RectTransform _place, _units;
    private IKalnGameViews _views;
    private IVisualBattleQuery _query;
    private int? _maxRounds;

    /// <summary>None where points decide nothing.</summary>
    private Func<string> _getPoints;
    private float _wait;
    private bool _isAlone, _isCornerTaken;

    /// <param name="isCornerTaken">Something else stands in the enemies' corner.</param>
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

    /// <summary>Leaves the sides of the round to others, who tell whose turn it is.</summary>
    public void ShowOnlyRound(bool isAlone)
    {
        _turnPanel.SceneObject.SetActive(!isAlone);
        _roundPlate.Under(isAlone ? _place : _turnPanel);
        _isAlone = isAlone;
        ArrangePlates();
    }

    /// <summary>In the corner there is less room beside the round.</summary>
    private void ArrangePlates()
    {
        var (isInCorner, width) = (BattleShape.HasCorners, BattleShape.HasCorners ? 232 : 356);
        At(_turnPanel, isInCorner ? Align.UpperLeft : Align.UpperCenter, isInCorner ? BattleShape.CornerWidth - BesideBoard - InCorner : 0, isInCorner ? -30 : -20, isInCorner ? PlateInCorner : 560, 92);
        At(_turn, Align.MiddleRight, -12, 14, width, 50);
        At(_objective, Align.LowerRight, -12, 8, width, 30);
        if (_isAlone) At(_roundPlate, Align.UpperCenter, 0, -18, 176, 140);
        else At(_roundPlate, Align.MiddleLeft, -8, 0, isInCorner ? 154 : 176, 132);
        _units.AnchoredPosition = new(0, _isAlone ? -30 : 0);
    }

    /// <summary>Somebody of the player whose turn it is can still do something.</summary>
    public bool IsAnybodyLeft { get; private set; }

    public void Clear() => (_views, _query, _getPoints) = (null, null, null);

    internal void Build()
    {
        _place = Shape.New<RectTransform>("Place", "", this).Stretch();
        BattleShape.BesideBoard(_place);
        (_ownTray, _enemyTray) = (Panel("well", _place, Align.UpperLeft, 0, 0, 0, 0), Panel("well", _place, Align.UpperRight, 0, 0, 0, 0));
        _turnPanel = Panel("card", _place, Align.UpperCenter, 0, -20, 560, 92);
        _turn = Text("", "heading.center", _turnPanel, Align.MiddleRight, -16, 14, 356, 50, Align.MiddleCenter);
        _objective = Text("", "caption.center", _turnPanel, Align.LowerRight, -16, 8, 356, 30, Align.MiddleCenter);
        (_objective.MaxSize, _objective.MinSize) = (_objective.FontSize, LeastObjective);
        _roundPlate = Panel("plate.gold", _turnPanel, Align.MiddleLeft, -8, 0, 176, 132);
        Text(HudTexts.Get("UI/BattleHUD_Round").ToUpperInvariant(), "caption.center", _roundPlate, Align.MiddleCenter, 0, 30, 160, 30, Align.MiddleCenter);
        _round = Text("", "title.center", _roundPlate, Align.MiddleCenter, 0, -14, 160, 66, Align.MiddleCenter);
        _units = Shape.New<RectTransform>("Units", "", _place).Stretch();
        BattleShape.Follow(this, _ => ArrangePlates());
        foreach (var (slots, isOwn) in ((List<Slot>, bool)[])[(_own, true), (_enemies, false)])
            for (var i = 0; i < MostUnits; i++) slots.Add(new(_units, isOwn));
    }

    protected override void OnLateFrame()
    {
        if ((_wait -= Clock.RealDelta) > 0) return;
        _wait = SecondsBetweenLooks;
        Look();
    }

    private void Look()
    {
        if (_views == null) return;
        var (player, people) = (_query.GetCurrentPlayerEntityId(), _views.PlayerEntityIdsOfHumansOnThisDevice);
        var isOwnTurn = people.Contains(player);
        var isAlly = !isOwnTurn && player != EntityId.NO_ENTITY && _views.IsPlayerAlliedToHuman(player);
        HashSet<EntityId> usable = isOwnTurn && _query.IsBattleStarted() ? [.. _query.GetUsableUnitsFor(player).Select(unit => unit.Id)] : [];
        IsAnybodyLeft = usable.Count > 0;
        if (_getPoints != null) _objective.Text = _getPoints();
        // Before the first turn the player prepares.
        var isBefore = player == EntityId.NO_ENTITY;
        _turn.Text = HudTexts.Get(isBefore ? HudTexts.Preparation : isOwnTurn ? HudTexts.TurnOf(player, people) : isAlly ? HudTexts.AllyTurn : HudTexts.EnemyTurn).ToUpperInvariant();
        _turn.Color = Theme.Color(isOwnTurn || isBefore ? "gold" : isAlly ? "own+35" : "enemy+35");
        _turnPanel.Style(isOwnTurn && player == people[0] || isBefore || isAlly ? "card.own" : "card.enemy");
        var round = Math.Max(1, _query.AmountOfTurnsStartedByCurrentPlayer);
        _round.Text = _maxRounds is { } max ? $"{round}<size=55%> / {max}</size>" : round.ToString();

        var (own, enemies) = (0, 0);
        foreach (var isBoss in (ReadOnlySpan<bool>)[true, false])
        {
            // The board stands higher then, and whom the portraits show stands right behind them.
            if (isBefore) break;
            foreach (var unit in _views.GetAllUnitViews())
            {
                if (unit.InitialHealth <= 0 || unit.IsInState(UnitState.Dead) || unit.IsShownAsBoss != isBoss) continue;
                if (unit.IsFriend && own < _own.Count) _own[own++].Show(unit, usable.Contains(unit.Id));
                else if (!unit.IsFriend && enemies < _enemies.Count) _enemies[enemies++].Show(unit, usable.Contains(unit.Id));
            }
        }
        Arrange(_own, own);
        Arrange(_enemies, enemies);
    }

    private void Arrange(List<Slot> slots, int shown)
    {
        var (isOwn, tray) = (slots == _own, slots == _own ? _ownTray : _enemyTray);
        tray.SceneObject.SetActive(BattleShape.HasCorners && shown > 0);
        if (BattleShape.HasCorners)
        {
            ArrangeOnTray(slots, shown, tray, isOwn);
            return;
        }
        // A few more become smaller, since a second row would stand before the far end of the board.
        var (isFromMiddle, inRow) = (BattleShape.IsWide && !_isAlone, Math.Clamp(shown, UnitsInRow, MostInRow));
        var (scale, from, top) = ((float)UnitsInRow / inRow, Edge, Top);
        if (isFromMiddle)
        {
            (scale, from, top) = (LargerInWide * scale, isOwn || !_isCornerTaken ? FromMiddle : FromChip, TopInWide);
            // Where the board leaves room above it they take it.
            var wider = (BattleShape.Half - Edge - from) * UnitsInRow / (RowWidth * Math.Max(shown, LeastInWide));
            var larger = Math.Clamp(MathF.Min(wider, scale + BattleShape.AroundBoard.Above / BattleShape.Unit / RowHeight), scale, LargestInWide);
            (scale, top) = (larger, top - (larger - scale) * Upwards);
        }
        for (var i = 0; i < slots.Count; i++)
            if (i < shown) slots[i].Place(new(from + i % inRow * scale * RowWidth / UnitsInRow, top + i / inRow * scale * RowHeight), scale, isFromMiddle);
            else slots[i].Hide();
    }

    /// <summary>Many become smaller, so that a machine beside the board has room below.</summary>
    private void ArrangeOnTray(List<Slot> slots, int shown, Image tray, bool isOwn)
    {
        const float cell = RowWidth / UnitsInRow, gap = cell - PortraitSize, end = BattleShape.CornerWidth - BesideBoard;
        var inRow = InRowOfCorner;
        while (shown > inRow * (inRow == InRowOfCorner ? RowsInCorner : MostRowsInCorner)) inRow++;
        var scale = (InCorner - 2 * Pad) / (inRow * cell);
        var rows = (shown + inRow - 1) / inRow;
        if (rows > 0) inRow = (shown + rows - 1) / rows;
        var (top, above) = _isAlone ? (TopAlone, Pad) : isOwn ? (TrayTop, TrayPad) : (_isCornerTaken ? TrayBelowChip : TrayAlone, Pad);
        if (slots[0].HasCrown) above += CrownAbove * scale;
        var size = new Vector2(inRow * cell * scale + 2 * Pad, above + rows * RowHeight * scale);
        At(tray, isOwn ? Align.UpperLeft : Align.UpperRight, isOwn ? end - size.X : size.X - end, _units.AnchoredPosition.Y - top, size.X, size.Y);
        for (var i = 0; i < slots.Count; i++)
            // The last row may have fewer, which stand in its middle.
            if (i < shown) slots[i].Place(new(end - Pad - ((i % inRow + 1 + MathF.Max(0, (i / inRow + 1) * inRow - shown) / 2f) * cell - gap / 2) * scale, top + above + (gap / 2 + i / inRow * RowHeight) * scale), scale, isFromMiddle: false);
            else slots[i].Hide();
    }

    /// <summary>A small portrait with what is left of the unit's health.</summary>
    private sealed class Slot
    {
        private readonly Image _face, _frame, _health, _crown;
        private readonly bool _isOwn;
        private string _unitId;
        private bool? _isMarked;

        public Slot(Component parent, bool isOwn)
        {
            _isOwn = isOwn;
            _face = At(Shape.New<Image>("Portrait", "icon", parent), isOwn ? Align.UpperLeft : Align.UpperRight, 0, 0, PortraitSize, PortraitSize);
            _frame = Shape.New<Image>("Frame", "frame", _face).Stretch(-3, -3, -3, -3);
            var bar = Panel("bar", _face, Align.LowerCenter, 0, -17, PortraitSize + 4, 16);
            UnitBarParts.Lost(bar).Stretch(2, 2, 2, 2).Color = UnitBarParts.LostOf(Theme.Color(isOwn ? "own+25" : "enemy+8"));
            _health = Shape.New<Image>("Fill", isOwn ? "bar.fill" : "bar.fill.enemy", bar).Stretch(2, 2, 2, 2);
            _crown = Sign("crown", "ink", _face, Align.UpperCenter, 0, 22, 46);
            Sign("crown", "gold", _crown, Align.MiddleCenter, 0, 0, 36);
            Hide();
        }

        public void Show(UnitView unit, bool canAct)
        {
            if (_unitId != unit.UnitId) _face.Sprite = unit.Sprite ?? UnitArt.Portrait(unit.UnitId, 256);
            if (_isMarked != canAct) _frame.Style(canAct ? "frame.highlight" : _isOwn ? "frame.own" : "frame.enemy");
            (_unitId, _isMarked) = (unit.UnitId, canAct);
            var left = Math.Clamp((float)unit.Health / Math.Max(1, unit.MaximumHealth), 0, 1);
            _health.RectTransform.AnchorMax = new(left > 0 ? Math.Max(left, LeastSeen) : 0, 1);
            _crown.SceneObject.SetActive(unit.IsShownAsBoss);
            _face.SceneObject.SetActive(true);
        }

        public bool HasCrown => _crown.SceneObject.ActiveSelf;

        /// <param name="at">How far down, and from its side's edge of the window inwards, or from its middle outwards.</param>
        public void Place(Vector2 at, float scale, bool isFromMiddle)
        {
            var (place, goesLeft) = (_face.RectTransform, _isOwn == isFromMiddle);
            var begin = isFromMiddle ? 0.5f : _isOwn ? 0 : 1;
            (place.AnchorMin, place.AnchorMax, place.Pivot) = (new(begin, 1), new(begin, 1), new(goesLeft ? 1 : 0, 1));
            place.AnchoredPosition = new(goesLeft ? -at.X : at.X, -at.Y);
            _face.Transform.LocalScale = new(scale);
        }

        public void Hide() => _face.SceneObject.SetActive(false);
    }
}
