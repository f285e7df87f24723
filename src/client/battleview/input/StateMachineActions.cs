using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Carries out all actions of the input states: on the board, in the HUD, and in the battle itself.</summary>
public sealed class StateMachineActions : IStateMachineActions
{
    private const string EndsInDanger = "UI/BattleHUD_EndsInDanger";
    private static readonly Vector3 _nowhere = new(-1000);

    private readonly IKalnGameHud _hud;
    private readonly IKalnGameViews _views;
    private readonly IVisualBattleQuery _visualBattleQuery;
    private readonly IMatchState _state;
    private readonly IKalnRunner _inputMessageExecutor;
    private readonly CameraMovement _cameraMovement;
    private readonly BoardSelection _boardSelection;
    private readonly IMatchView _matchView;
    private readonly BattleConfiguration _battleConfiguration;
    private readonly IStartMatchHandler _startMatchHandler;
    private readonly IFlyoutManager _flyoutManager;
    private readonly Effects _effects;
    private readonly IGameModeSource _gameModeSource;
    private readonly Settings _settings;
    private readonly ITooltipManager _tooltipManager;
    private readonly AttackableTiles _attackableTiles;
    private readonly MovableTiles _movableTiles;
    private readonly ObscuredTiles _obscuredTiles;
    private readonly DamagePredictions _damagePredictions;

    /// <summary>Tries out actions to foresee their results; null where that isn't possible.</summary>
    private readonly BattleForecast? _forecast;
    private readonly TileSelection _tileSelection;
    private readonly UnitSelection _unitSelection;
    private readonly AttackableTarget _attackableTarget;
    private readonly ZoneOfTerror _zoneOfTerror;
    private readonly UnitSelectionSounds _unitSelectionSounds = new();
    private readonly SpawnPoints _spawnPoints;
    private bool _enabled, _isSignTapped;

    /// <summary>The heroes for whom the player was told that the marks show the enemies' reach after their move.</summary>
    private readonly HashSet<EntityId> _toldOfReach = [];

    /// <summary>The target for which the selected tile was chosen.</summary>
    private IEntity? _struckFromThere;

    /// <summary>The target that the unit will attack from its present tile. The attack may move the unit.</summary>
    private IEntity? _struckFromHere;

    /// <summary>The result of the last calculation of the danger to a hero.</summary>
    private ((EntityId Hero, EntityId Tile, EntityId? Target, ActiveAbilityType? Ability, int Changes) Question, int Most, int Left, int Count) _threat;

    /// <summary>The entity below the resting pointer, and whether its reach is marked on the board.</summary>
    private (IEntity Entity, bool IsMarked) _glance;

    /// <summary>The unit whose reach will be marked when nothing is played anymore. The marks would lie below the blows.</summary>
    private IEntity? _reachesLater;

    public StateMachineActions(
        IKalnGameHud hud, IKalnGameViews views, IVisualBattleQuery visualBattleQuery, IMatchState state, IKalnRunner runner, CameraMovement cameraMovement,
        BoardSelection boardSelection, IMatchView matchView, BattleConfiguration battleConfiguration, SpawnPointViewDefinition? spawnPoint,
        SpawnPointViewDefinition? machineOfWarSpawnPoint, IStartMatchHandler startMatchHandler, IFlyoutManager flyoutManager, Effects effects,
        IGameModeSource gameModeSource, IKalnLogger logger, Settings settings, ITooltipManager tooltipManager)
    {
        (_hud, _views, _visualBattleQuery, _state, _inputMessageExecutor) = (hud, views, visualBattleQuery, state, runner);
        (_cameraMovement, _boardSelection, _matchView, _battleConfiguration) = (cameraMovement, boardSelection, matchView, battleConfiguration);
        (_startMatchHandler, _flyoutManager, _effects, _gameModeSource, _settings) = (startMatchHandler, flyoutManager, effects, gameModeSource, settings);
        _tooltipManager = tooltipManager;
        _attackableTiles = new(visualBattleQuery, views);
        _movableTiles = new(visualBattleQuery, views);
        _obscuredTiles = new(visualBattleQuery, views, state);
        _damagePredictions = new(views, visualBattleQuery, state, _forecast = (runner as KalnRunner)?.Forecast!);
        _tileSelection = new(views, state, visualBattleQuery);
        _unitSelection = new(visualBattleQuery, views, state, logger);
        _attackableTarget = new(views);
        _zoneOfTerror = new(visualBattleQuery, views, tile => tile.GetUnit(_state), (runner as KalnRunner)?.EnemyReach);
        _spawnPoints = new(views, spawnPoint, visualBattleQuery, gameModeSource, machineOfWarSpawnPoint);
        hud.TellThreat = TellThreat;
        _boardSelection.TellThreat = TellThreatToHero;
        hud.AbilityTapped += OnAbilityTapped;
        hud.AbilitySelfCasted += OnAbilitySelfCasted;
    }

    public IBoardSelection BoardSelection => _boardSelection;
    public Action<IUnitAbility>? SelectedAbilityChanged { get; set; }
    public Action<IUnitAbility>? AbilitySelfCasted { get; set; }
    public Action? OnEndTurnButtonTapped { get; set; }

    private bool AllowBattleFlyouts => !IsOn(FeatureToggle.BattleUI_HideAllOtherBattleFlyouts);
    private bool AllowDamageFlyouts => !IsOn(FeatureToggle.BattleUI_HideDamageFlyouts);
    private bool AllowAdditionalDamageFlyouts => !IsOn(FeatureToggle.BattleUI_HideAdditionalDamageFlyouts);

    public void Enable() => _enabled = true;

    /// <summary>Has to be called once a frame. It shows the new looks of units and plays a single sound.</summary>
    public void ExecuteQueue()
    {
        _damagePredictions.Continue();
        _unitSelection.ExecuteQueue();
        _unitSelectionSounds.ExecuteQueue();
    }

    public void Dispose()
    {
        _hud.AbilityTapped -= OnAbilityTapped;
        _hud.AbilitySelfCasted -= OnAbilitySelfCasted;
    }

    public void OnAbilityTapped(IUnitAbility ability) => SelectedAbilityChanged?.Invoke(ability);

    /// <summary>If the ability can only be used on its owner, the tap on its icon already counts as the confirmation. Otherwise the owner has to be tapped.</summary>
    public void OnAbilitySelfCasted(IUnitAbility ability)
    {
        _isSignTapped = ability.ActiveAbility is { IsSelfCasting: true };
        AbilitySelfCasted?.Invoke(ability);
        _isSignTapped = false;
    }

    public void HandleOnEndTurnButtonTapped() => OnEndTurnButtonTapped?.Invoke();
    public bool IsControllingEnemies() => IsOn(FeatureToggle.ControlsEnemyUnits);

    // Units
    public void HighlightSelectableUnits() => _unitSelection.QueueHighlightAsSelectable(UsableUnits());
    public void ShowUsableUnits() => _unitSelection.QueueShowAsUsable(UsableUnits());

    /// <summary>Shows the unit and the tiles that its announced attack will hit.</summary>
    public void ShowUnitAsInspected(IEntity unit)
    {
        _unitSelection.QueueShowUnitAsInspected(unit);
        _tileSelection.ShowAimedAt((_views.GetAllTiles() ?? []).Select(view => _state.Get(view.Id)).OfType<IEntity>().Where(tile => KalnBattle.AI.Threats.GetAiming(_state, tile).Contains(unit)));
    }

    public void ShowDeselected(IEntity? unit) => _unitSelection.QueueHideAdditionalSelectionVisualizations(unit);

    public void HighlightUnit(IEntity unit, IUnitAbility? ability, bool bumpAnimation)
    {
        _effects.HighlightUnit(_views.GetActor(unit.Id));
        _unitSelection.QueueShowAsSelected(unit, ability, bumpAnimation);
    }

    public void SpotlightUnits(IReadOnlyList<EntityId> ids)
    {
        foreach (var id in ids) _views.SpotlightUnit(id);
    }

    public void HighlightAllCurrentPlayerUnitsAsAiTurn()
    {
        var player = _views.CurrentPlayerEntityId;
        foreach (var unit in _state.GetPool(EntityPool.AliveUnits))
        {
            if (unit.GetCurrentOwnerEntityId() == player) _unitSelection.QueueShowAsAiTurn(unit);
        }
    }

    public void HighlightAllUnitsAndMachinesAsActive()
    {
        foreach (var unit in _views.GetAllUnitViews()) unit.VisualizeAsActive();
        foreach (var machine in _views.GetAllMachineViews()) machine.VisualizeAsActive();
    }

    // Selection

    public void SelectUnit(IEntity unit)
    {
        _unitSelectionSounds.QueueSelectUnit(unit);
        // An ability of another unit doesn't stay selected.
        if (_boardSelection.SelectedUnit != unit) _boardSelection.SelectedAbility = null;
        (_boardSelection.SelectedUnit, _boardSelection.SelectedTile, _boardSelection.AskedTarget, _boardSelection.Danger, _boardSelection.Ground) = (unit, unit.GetMainTile(_state), null, null, null);
        _boardSelection.LastUnit = (unit.Id, _visualBattleQuery.AmountOfTurnsStartedByCurrentPlayer);
        (_boardSelection.Aim, _boardSelection.Shot, _boardSelection.IsElsewhere, _struckFromHere) = (TellAim(unit), null, false, null);
        ForeseeReach();
    }

    /// <summary>Marks the enemies' reach for the time after the selected unit has moved, or has attacked from the selected tile.</summary>
    private void ForeseeReach()
    {
        if (_boardSelection.SelectedUnit is not { } unit || !unit.IsUnit() || !_visualBattleQuery.IsControlledByCurrentPlayer(unit)) _zoneOfTerror.Foresee(null);
        else if ((_struckFromHere ?? _struckFromThere) is not { } target || _boardSelection.SelectedTile is not { } tile || _visualBattleQuery.GetOrSelectedAbility(unit)?.ActiveAbility is not { } ability)
        {
            // The player is told why the marks change, because they would seem wrong otherwise.
            if (_zoneOfTerror.Foresee(EnemyReach.MayStillMove(unit) ? unit : null) && !_toldOfReach.Contains(unit.Id) && _hud.TellReachOf(Name(unit))) _toldOfReach.Add(unit.Id);
        }
        else _zoneOfTerror.Foresee(null, EnemyReach.PlanStrike(_state, unit, tile, target, ability.Type));
    }

    private (IEntity, string, string)? TellAim(IEntity unit)
    {
        if (!unit.IsUnit() || unit.GetMainTile(_state) is not { } tile) return null;
        if (NameFirst(KalnBattle.AI.Threats.GetAiming(_state, tile, unit)) is { } gunner) return (tile, HudTexts.Get("UI/BattleHUD_AimsHere", ("NAME", gunner)).TrimEnd('.'), "StepAside");
        if (NameMarksman(unit) is not { } marksman) return null;
        return (tile, _forecast?.PredictShots(unit) is { } loss ? TellShot(marksman, loss) : HudTexts.Get("UI/BattleHUD_AimsAtHero", ("NAME", marksman)), "Run");
    }

    /// <returns>Null if the selected unit already stands on the tile, or if no marksman aims at it.</returns>
    private string? TellShot(IEntity? tile, IEntity? target) =>
        tile != null && _forecast != null && _boardSelection.SelectedUnit is { } unit && unit.IsUnit() && tile != unit.GetMainTile(_state) && NameMarksman(unit) is { } marksman && !FellsMarksmen(unit, tile, target)
            ? TellShot(marksman, _forecast.PredictShots(unit, tile) ?? default) : null;

    /// <summary>Whether the attack kills all enemies that aim at the unit, so that they can't shoot.</summary>
    private bool FellsMarksmen(IEntity unit, IEntity tile, IEntity? target)
    {
        if (target == null || _visualBattleQuery.GetOrSelectedAbility(unit)?.ActiveAbility is not { } active) return false;
        var struck = _forecast!.Predict(unit, tile, target, active.Type);
        return GetMarksmen(unit).All(it => struck.Exists(one => one.Unit == it.Id && one.WillDie));
    }

    private static string TellShot(string marksman, UnitForecast loss) =>
        HudTexts.Get("UI/BattleHUD_AimsAtHero_Damage", ("NAME", marksman), ("DAMAGE", HudTexts.Range(Math.Max(0, loss.Least), loss.Most)));

    private string? NameMarksman(IEntity unit) => NameFirst(GetMarksmen(unit));
    private IEnumerable<IEntity> GetMarksmen(IEntity unit) => KalnBattle.AI.Threats.GetMarksmen(_state, unit).Where(it => unit.IsEnemy(it.Id, _state));

    private string? NameFirst(IEnumerable<IEntity> aiming) =>
        aiming.Select(it => _views.GetActor(it.Id)).OfType<AUnitView>().Select(HudTexts.UnitName).FirstOrDefault();

    public void DeselectUnit()
    {
        _unitSelectionSounds.QueueDeselectUnit();
        if (_boardSelection.SelectedUnit is { } unit) _effects.UnhighlightUnit(_views.GetActor(unit.Id));
        (_boardSelection.SelectedUnit, _boardSelection.SelectedAbility, _boardSelection.AskedTarget, _struckFromHere) = (null, null, null, null);
        ForeseeReach();
    }

    public void SetSelectedTile(IEntity? tile, IEntity? target = null)
    {
        if (tile != _boardSelection.SelectedTile || target != _struckFromThere) (_boardSelection.Danger, _boardSelection.Ground, _boardSelection.Shot) = (TellDanger(tile, target), TellGround(tile), TellShot(tile, target));
        (_boardSelection.SelectedTile, _struckFromThere, _struckFromHere) = (tile, target, null);
        ForeseeReach();
    }

    public void DeselectTile()
    {
        (_boardSelection.SelectedTile, _boardSelection.Danger, _boardSelection.Ground, _boardSelection.Shot, _struckFromThere) = (null, null, null, null, null);
        ForeseeReach();
    }

    /// <returns>Null if the selected unit already stands on the tile, or if nothing there affects it.</returns>
    private string? TellGround(IEntity? tile)
    {
        if (tile == null || _boardSelection.SelectedUnit is not { } unit || !unit.IsUnit() || tile == unit.GetMainTile(_state) || !_visualBattleQuery.IsDangerous(tile, unit)) return null;
        return NameFirst(KalnBattle.AI.Threats.GetAiming(_state, tile, unit)) is { } gunner ? HudTexts.Get("UI/BattleHUD_AimsHere", ("NAME", gunner)).TrimEnd('.')
            : _visualBattleQuery.TellHarmfulGround(tile, unit) ?? HudTexts.Get(EndsInDanger);
    }

    private string? TellDanger(IEntity? tile, IEntity? target)
    {
        if (tile == null || _boardSelection.SelectedUnit is not { } unit || !unit.IsUnit() || tile == unit.GetMainTile(_state)) return null;
        var way = unit.IsMultiTileUnit() ? null : _forecast?.PredictWay(unit, tile);
        var bursts = _forecast?.PredictBursts(unit, tile, target, target != null ? _visualBattleQuery.GetOrSelectedAbility(unit)?.ActiveAbility?.Type : null);
        var isTargetBursting = target != null && bursts?.First == target;
        _damagePredictions.ShowWay(isTargetBursting ? bursts?.Loss : way?.Loss, isTargetBursting);
        if (bursts is var (first, count, burst)) return Tell(first, burst.Least, burst.Most, count);
        if (way is not var (loss, striker)) return null;
        return striker != null && _views.GetActor(striker.Id) is { } striking ? HudTexts.Get("UI/BattleHUD_StrikesMoving", ("NAME", HudTexts.UnitName(striking))) : Tell(null, loss.Least, loss.Most);

        string Tell(IEntity? who, int from, int to, int count = 1) => who != null && _views.GetActor(who.Id) is { } view
            ? HudTexts.Get("UI/BattleHUD_BurstsThere", ("NAME", count > 1 ? $"{count} × {HudTexts.UnitName(view)}" : HudTexts.UnitName(view)), ("DAMAGE", HudTexts.Range(from, to)))
            : HudTexts.Get("UI/BattleHUD_HurtOnTheWay", ("DAMAGE", HudTexts.Range(Math.Max(0, from), to)));
    }

    public void SetLockedTile(IEntity tile)
    {
        _boardSelection.LockedTile = tile;
        _views.GetTileView(tile.Id)?.ShowAsLocked();
    }

    public void UnlockTile() => _boardSelection.LockedTile = null;

    public void UnlockTile(IEntity? tile)
    {
        UnlockTile();
        _views.GetTileView(tile!.Id)?.ShowAsUnlocked();
    }

    /// <summary>Shows the tile together with the enemies whose announced attack will hit it. While the enemies' reach is marked, all enemies that could hit it are shown.</summary>
    public void ShowTileAsInspected(IEntity? tile)
    {
        _tileSelection.ShowAsInspected(tile);
        foreach (var unit in KalnBattle.AI.Threats.GetAiming(_state, tile!).Concat(_zoneOfTerror.FindThose(tile!, _state)).Where(it => it.IsUnit() && it.GetMainTile(_state) != null).ToList()) _unitSelection.QueueShowUnitAsInspected(unit);
    }

    /// <summary>Marks the enemies who can attack a hero without actions left, while the enemies' reach is shown.</summary>
    public void ShowThreatening(IEntity unit)
    {
        if (unit.GetMainTile(_state) is not { } tile) return;
        foreach (var enemy in _zoneOfTerror.FindThose(tile, _state).Where(it => it.IsUnit() && it.GetMainTile(_state) != null).ToList()) _unitSelection.QueueShowUnitAsInspected(enemy);
    }

    private string TellWho(IEntity tile, List<IEntity> enemies)
    {
        if (enemies is [var one]) return HudTexts.Get(one.GetMainTile(_state) == null && one.IsUnit() ? "UI/BattleHUD_ReachedFromBelow" : "UI/BattleHUD_ReachedBy", ("NAME", Name(one)));
        var striking = _zoneOfTerror.CountStrikers(tile, enemies.Count);
        return striking < enemies.Count ? HudTexts.Get("UI/BattleHUD_ReachedByMore", ("AMOUNT", $"{striking}"), ("ALL", $"{enemies.Count}")) : HudTexts.Get("UI/BattleHUD_ReachedByMany", ("AMOUNT", $"{striking}"));
    }

    private string Name(IEntity unit) => _views.GetActor(unit.Id) is { } view ? HudTexts.UnitName(view) : "";

    private string? TellThreat(IEntity tile)
    {
        // The damage depends on the armour. If no hero is on the tile or selected, it is told for the one with the least armour. His name is left out, because he would seem to be in danger.
        // A hero can step onto a crate, so the damage to him is told there, and not that to the crate.
        var meant = tile.GetUnit(_state) is { } there && !there.IsSteppable() ? there : _boardSelection.SelectedUnit;
        var hero = meant != null && meant.IsUnit() && _visualBattleQuery.IsControlledByCurrentPlayer(meant) ? meant
            : _state.GetPool(EntityPool.AliveUnits).Where(unit => _visualBattleQuery.IsControlledByCurrentPlayer(unit) && !unit.IsSteppable() && !unit.HasTrait(UnitTrait.Summon) && !unit.IsMultiTileUnit())
                .MinBy(unit => unit.GetStat(StatType.FixedArmor, StatPart.Current));
        var enemies = _zoneOfTerror.FindThose(tile, _state).ToList();
        if (hero == null || hero.IsMultiTileUnit()) return enemies.Count == 0 ? null : TellWho(tile, enemies);
        return string.Join(' ', new[] { enemies.Count == 0 ? null : TellStrikes(hero, tile, enemies, isMeant: hero == meant), TellAims(hero, tile) }.OfType<string>()) is { Length: > 0 } told ? told : null;
    }

    /// <summary>Tells the damage of enemies who would only take aim in their next turn. The hero has time to leave before the shot.</summary>
    private string? TellAims(IEntity hero, IEntity tile) =>
        tile.IsWalkable() && _zoneOfTerror.FindMarksmen(hero) is { Count: > 0 } marksmen && _forecast?.PredictShotsOf(marksmen, hero, tile) is { } loss
            ? HudTexts.Get("UI/BattleHUD_MayAim", ("NAME", marksmen.Count > 1 ? $"{marksmen.Count} × {Name(marksmen[0])}" : Name(marksmen[0])), ("DAMAGE", TellDamage(loss.Most))) : null;

    private static string TellDamage(int most) => HudTexts.Get("UI/BattleHUD_StrikesFor", ("DAMAGE", Numbers.Write(most)));

    /// <param name="isMeant">Whether the player knows for whom the damage is told. Armour and class make it different for each hero, so he is named.</param>
    private string TellStrikes(IEntity hero, IEntity tile, List<IEntity> enemies, bool isMeant)
    {
        var who = TellWho(tile, enemies);
        var (bursts, strikes, most, later) = _zoneOfTerror.FindLoss(hero, tile);
        if (most == 0) return who;
        // There may be damage from mines without any attack.
        var hardest = strikes.Count > 0 ? strikes.MaxBy(it => it.Whole) : default;
        var (by, harm) = bursts is var (first, count, burst, rest) && burst + rest >= hardest.Whole ? (count > 1 ? $"{count} × {Name(first)}" : Name(first), burst + rest)
            : (StaticBattleRules.ActiveAbility.IsRegularAttack(hardest.Ability) ? Name(hardest.Enemy) : $"{Name(hardest.Enemy)}, {HudTexts.AbilityName($"{hardest.Ability}")}", hardest.Whole);
        var damage = isMeant ? HudTexts.Get("UI/BattleHUD_StrikesForHero", ("DAMAGE", Numbers.Write(most)), ("NAME", Name(hero))) : TellDamage(most);
        var isOnlyOne = enemies.Count > 1 && strikes.Count + (bursts?.Count ?? 0) == 1;
        var told = harm < most ? HudTexts.Get("UI/BattleHUD_StrikesTogether", ("DAMAGE", damage), ("HARDEST", Numbers.Write(harm)), ("NAME", by))
            : HudTexts.Get(isOnlyOne ? "UI/BattleHUD_StrikesAllBy" : by == Name(enemies[0]) && enemies.Count == 1 ? "UI/BattleHUD_StrikesAtMost" : "UI/BattleHUD_StrikesAtMost_By", ("DAMAGE", damage), ("NAME", by));
        if (later > 0) told = $"{told} {HudTexts.Get("UI/BattleHUD_StrikesLater", ("DAMAGE", Numbers.Write(later)))}";
        return _forecast?.MayAddUp(hero, strikes) == true ? $"{who} {told} {HudTexts.Get("UI/BattleHUD_StrikesMayAddUp")}" : $"{who} {told}";
    }

    /// <summary>
    /// The greatest damage to the hero on the tile in the enemies' next turn, and what he will have left by then after his own attack. It is 0 while the enemies' reach is not marked. The result is stored, because it is asked for again and again.
    /// </summary>
    private (int Most, int Left, int Count) FindThreat(IEntity hero, IEntity tile)
    {
        if (!hero.IsUnit() || hero.IsMultiTileUnit() || _zoneOfTerror.FindThose(tile, _state).ToList() is not { Count: > 0 } enemies) return default;
        var question = (hero.Id, tile.Id, (_struckFromHere ?? _struckFromThere)?.Id, _visualBattleQuery.GetOrSelectedAbility(hero)?.ActiveAbility?.Type, (_inputMessageExecutor as KalnRunner)?.Changes ?? 0);
        if (_threat.Question != question)
        {
            _threat = (question, _zoneOfTerror.FindLoss(hero, tile).Most, _zoneOfTerror.GetLeft(hero), _zoneOfTerror.CountStrikers(tile, enemies.Count));
        }
        return (_threat.Most, _threat.Left, _threat.Count);
    }

    private bool IsDeadly(IEntity hero, IEntity tile) => FindThreat(hero, tile) is { Most: > 0 } threat && threat.Most >= threat.Left;

    /// <summary>Tells the danger to the selected hero, because he can't tap his own tile to read it. If he moves to attack, the panel describes his target instead.</summary>
    private string? TellThreatToHero() =>
        _boardSelection is { SelectedUnit: { } hero, SelectedTile: { } tile } && !_damagePredictions.IsVictory && _visualBattleQuery.IsControlledByCurrentPlayer(hero) && (_struckFromThere != null || tile == hero.GetMainTile(_state))
            ? TellMost(hero, _damagePredictions.Landing ?? tile) : null;

    /// <summary>Tells the greatest possible damage. The enemies may get in each other's way, so it can be less.</summary>
    private string? TellMost(IEntity hero, IEntity tile) =>
        FindThreat(hero, tile) is (> 0 and var most, _, var count) ? HudTexts.Get("UI/BattleHUD_InDanger", ("NAME", Name(hero)), ("DAMAGE", Numbers.Write(most)), ("COUNT", $"{count}")) : null;

    public void ResetInspectedTile() => _tileSelection.ResetShowAsInspected();

    public void Glance(IEntity? entity, bool hasMarks)
    {
        var placed = FindPlaced(entity);
        if (placed == null && entity != null && (entity == _boardSelection.SelectedUnit || entity.IsTile() && IsPlain(entity) && !(hasMarks && _zoneOfTerror.FindThose(entity, _state).Any()))) entity = null;
        // The bar may describe something else by now.
        if (entity == _glance.Entity && (entity == null || _hud.IsGlancing)) return;
        EndGlance();
        if (entity == null) return;
        if (placed != null) _hud.GlanceAt(CreateVisualUnitDataForDeployment(placed));
        else if (entity.IsTile()) _hud.GlanceAt(entity, _state);
        else if (_views.GetActor(entity.Id) is { } view)
        {
            _hud.GlanceAt(view);
            view.PointAt(true);
        }
        else return;
        _glance = (entity, hasMarks && (entity.IsTile() || !_visualBattleQuery.IsControlledByHumanPlayer(entity)));
        if (!_glance.IsMarked) return;
        if (entity.IsTile())
        {
            ShowTileAsInspected(entity);
            return;
        }
        ShowUnitAsInspected(entity);
        ShowZoneOfTerror(entity);
    }

    /// <summary>The panel must not go on describing something below an earlier place of the pointer.</summary>
    private void DescribeAim(IEntity? target)
    {
        if (target != null && _glance.Entity != null && _glance.Entity != target) Glance(target, hasMarks: false);
    }

    private void EndGlance()
    {
        if (_glance.Entity == null) return;
        _hud.EndGlance();
        _views.GetActor(_glance.Entity.Id)?.PointAt(false);
        if (_glance.IsMarked)
        {
            ResetInspectedTile();
            HideZoneOfTerror();
            _unitSelection.QueueHideAdditionalSelectionVisualizations();
            HighlightSelectableUnits();
        }
        _glance = default;
    }

    /// <summary>The ID of the player's unit at this place before the battle; null without one. Its entity is only a tile or a platform then.</summary>
    private string? FindPlaced(IEntity? entity)
    {
        if (entity == null || !_hud.IsUnitDeploymentVisible()) return null;
        if (entity.IsTile())
        {
            var at = _visualBattleQuery.GetPosition(entity);
            return _visualBattleQuery.GetPlaceholderUnitOrNull(at.Column, at.Row);
        }
        return entity.TryGetComponent(out MachinePlatformComponent? platform) && platform.Position == _visualBattleQuery.GetMachineOfWarPositionForHumanPlayer()
            ? _visualBattleQuery.GetPlaceholderMachineOfWarUnitOrNull() : null;
    }

    /// <summary>Whether the tile is open ground, about which there is nothing to tell.</summary>
    private static bool IsPlain(IEntity tile) => !tile.IsTerritoryTile()
        && tile.GetComponent<EntityComponent>().Id == TileInfoBarData.PlainGround && tile.GetComponent<TileComponent>().Elevation <= 0 && tile.GetComponent<EffectsOwnedComponent>().ActiveEffectIds.Count == 0;

    // Tiles, targets and forecasts
    public void ShowMovementTiles(IEntity unit) => _movableTiles.ShowMovementTiles(unit);
    public void HideMovementTiles() => _movableTiles.HideMovementTiles();

    public void ShowMovementTarget(IEntity unit, IEntity tile, IUnitAbility? ability)
    {
        if (CanConfirm(unit, tile, ability)) _movableTiles.ShowMovementTarget(unit, tile, null, ability?.IsActiveAbilityAndNotRegularAttack == true);
        else _movableTiles.ShowPlaceToActFrom(unit, tile);
    }

    /// <summary>Whether a tap on the tile can confirm an action. Most abilities also need a target, and one that is used on its owner needs a unit in reach of the tile.</summary>
    public bool CanConfirm(IEntity unit, IEntity tile, IUnitAbility? ability)
    {
        var isInVain = ability?.ActiveAbility is { IsSelfCasting: true } active && _visualBattleQuery.GetInvalidTargetReason(unit, new UnitPosition(tile), unit, active.Type).IsInvalid();
        return !isInVain && !_visualBattleQuery.WaitsForTarget(unit, ability);
    }

    public void ShowMovementSuggestion(IEntity unit, IEntity? suggestedTile, IEntity? target) =>
        _movableTiles.ShowMovementTargetWithoutConfirmation(unit, suggestedTile, target);

    public void ShowObscuredTiles(IEntity unit, IEntity? tile)
    {
        if (tile == null) return;
        if (IsOn(FeatureToggle.Battle_UseTargetFocusedObscuringVisualization)) _obscuredTiles.ShowObscuringReason(unit, tile);
        else if (IsOn(FeatureToggle.Battle_UseTileFocusedObscuringVisualization)) _obscuredTiles.ShowObscuredTiles(unit, tile);
        else _obscuredTiles.ShowObscuredTerrainEffectOnTileContent(unit, tile);
    }

    public void ShowAttackTargets(IEntity attacker)
    {
        if (_visualBattleQuery.GetOrSelectedAbility(attacker) is not { } ability) return;
        _unitSelection.QueueShowAttackTargets(attacker, ability);
        _tileSelection.ShowAttackTargets(attacker, ability);
    }

    public void ShowAttackTargets(IEntity unit, IEntity unitTileOrSelectedTile)
    {
        if (unitTileOrSelectedTile == null || _visualBattleQuery.GetOrSelectedAbility(unit) is not { } ability) return;
        if (unit.IsMultiTileUnit())
        {
            KalnViewLogger.Log("Attack targets from specific tile not supported for multi-tile units", LogTopic.BattleInput, LogLevel.Warning);
            return;
        }
        _unitSelection.QueueShowAttackTargets(unit, unitTileOrSelectedTile, ability);
        _tileSelection.ShowAttackTargets(unit, unitTileOrSelectedTile, ability);
    }

    public void ShowPossibleAttackTargets(IEntity attacker, IUnitAbility? ability)
    {
        _unitSelection.ShowPossibleAttackTargets(attacker, ability);
        _tileSelection.ShowPossibleAttackTargets(attacker, ability);
    }

    public void HidePossibleAttackTargets()
    {
        _unitSelection.HidePossibleAttackTargets();
        _tileSelection.HidePossibleAttackTargets();
    }

    public void ShowAttackConfirmation(IEntity attacker, IEntity? target)
    {
        ShowDeselected(target);
        DescribeAim(target);
        _attackableTiles.ShowAttackConfirmation(attacker, target!);
        _boardSelection.MarkedTarget = target;
    }

    public void ExplainPulling(bool hasTarget)
    {
        _boardSelection.IsPulled = hasTarget;
        // For a unit the HUD shows the abilities again for each target, so only a machine needs this.
        if (_boardSelection.SelectedUnit.IsMachine()) _hud.DescribeSelectedAbility();
    }

    public void ShowSwipeAttackConfirmation(IEntity attacker, IEntity target)
    {
        ShowAttackConfirmation(attacker, target);
        _attackableTarget.ShowSwipeAttackTarget(target);
    }

    public void HideAttackConfirmations()
    {
        _attackableTiles.HideAttackConfirmations();
        _boardSelection.MarkedTarget = null;
    }

    public void ShowDamagePredictions(IEntity unit)
    {
        if (CanPredict(unit)) _damagePredictions.ShowDamagePredictions(unit);
        if (UpdateWarning()) DescribeAbility(unit);
    }

    public void ShowDamagePredictions(IEntity unit, IEntity selectedAttackerTile)
    {
        if (CanPredict(unit)) _damagePredictions.ShowDamagePredictions(unit, selectedAttackerTile);
        if (UpdateWarning()) DescribeAbility(unit);
    }

    public void ShowDamagePredictions(IEntity unit, IEntity? target, IEntity? suggestedAttackerTile, IEntity? chosenTile = null)
    {
        if (CanPredict(unit)) _damagePredictions.ShowDamagePredictions(unit, target, suggestedAttackerTile, _boardSelection.LockedTile ?? chosenTile);
        var danger = target == null ? null : FindDanger(unit, _damagePredictions.Landing ?? _boardSelection.LockedTile ?? suggestedAttackerTile);
        var isElsewhere = chosenTile != null && chosenTile != suggestedAttackerTile;
        var isTold = _boardSelection.IsElsewhere == isElsewhere;
        _boardSelection.IsElsewhere = isElsewhere;
        if (UpdateWarning(danger) || !isTold) DescribeAbility(unit);
        // The danger to the hero depends on where the attack moves him, and on whether it wins the battle.
        else _hud.DescribeSelectedAbility();
    }

    /// <returns>The key of the warning about the tile where the unit would end; null without one, or if the unit already stands there.</returns>
    private string? FindDanger(IEntity unit, IEntity? place) =>
        place == null || place == unit.GetMainTile(_state) ? null : _visualBattleQuery.IsDangerous(place, unit) ? EndsInDanger : IsDeadly(unit, place) ? "UI/BattleHUD_MayDieThere" : null;

    public void ShowAbilityAreaOfEffectIfNecessary(IEntity unit, IEntity? tile) { }

    // The HUD

    public void ShowAbilitySelectionHudIfNecessaryAndSelect(IEntity attacker, IEntity? attackerTile)
    {
        if (_views.GetActor(attacker.Id) is not { } view) return;
        var usable = view.StillUsableActiveAbilities();
        if (!IsInIntroLevelAndHasOnlyNormalAttack(usable) || WaitsForAnotherTap(attacker)) _hud.ShowAbilitySelectionHudAndSelect(attacker, attackerTile, usable);
        if (usable.Count == 1) _boardSelection.SelectedAbility = view.Abilities.Find(ability => ability.IsRegularAttack);
    }

    public void ShowAbilitySelectionHudIfNecessary(IEntity attacker, IEntity? attackerTile)
    {
        if (_views.GetActor(attacker.Id)?.StillUsableActiveAbilities() is { } usable && !IsInIntroLevelAndHasOnlyNormalAttack(usable))
            _hud.ShowAbilitySelectionHud(attacker, attackerTile, usable);
    }

    /// <summary>Removes the warning about the previous ability.</summary>
    public void SelectAbilityInHud(IUnitAbility ability)
    {
        _boardSelection.Unreachable = null;
        if (_boardSelection.AskedTarget != null)
        {
            (_boardSelection.AskedTarget, _boardSelection.Warning, _struckFromHere) = (null, null, null);
            ForeseeReach();
            HideAttackConfirmations();
        }
        _hud.SelectAbilityInHud(ability);
    }

    public void ShowTileInfoHud(IEntity? tile) => _hud.ShowMovementTileInfoHud(tile, _state);

    public void ShowDamageInfoHud(IEntity attacker, IEntity target, IEntity? attackerTile) =>
        _hud.ShowDamageInfoBarHud(target, _views.GetActor(target.Id), _visualBattleQuery.GetPrediction(attacker, target, attackerTile));

    public void ShowUnitInfoBar(IEntity unit) => _hud.ShowKalnUnitInfoBarHud(_views.GetActor(unit.Id));

    /// <summary>Describes an enemy whom the selected unit can't attack, and tells so beside its abilities.</summary>
    public void ShowUnreachable(IEntity unit, IEntity enemy)
    {
        ShowUnitInfoBar(enemy);
        ShowUnitAsInspected(enemy);
        var rule = FindWhyNot(unit, enemy);
        _boardSelection.Unreachable = (enemy, rule.Type == TargetingRule.TargetIsInRange ? HudTexts.Get("UI/BattleFlyout_OutOfRange") : HudTexts.Get(text => KalnLocalization.Flyouts.AbilityError(rule, text)));
        if (!unit.DidAttack()) DescribeAbility(unit);
        FlyoutUnreachable(unit, enemy);
    }

    public void ShowAbilityInfoBar(IUnitAbility ability, IEntity unit)
    {
        if (!ability.State.Level.IsLocked) _hud.ShowKalnAbilityInfoBarHud(ability, _views.GetActor(unit.Id));
    }

    public void ShowEndTurnButton() => _hud.SetEndTurnVisibility(true);
    public void HideEndTurnButton() => _hud.SetEndTurnVisibility(false);
    public void ShowPauseMenuIfButtonVisible() => _hud.ShowSettingsIfButtonVisible();
    public void ShowPauseMenu(bool animate) => _hud.ShowPauseMenu(animate);
    public void HideCurrentTooltip() => _tooltipManager?.HideCurrentTooltips(true);
    public void HandleReasonNotToStartMatch(GameModeReasonNotToStartMatch reason) => _hud.UnitDeployment_HandleReasonNotToStartMatch(reason);

    /// <summary>Hides all marks. The looks of units change only at the end of the frame, so units that the next state marks again don't flash.</summary>
    public void QueueHideEverything()
    {
        if (_glance.Entity is { } seen) _views.GetActor(seen.Id)?.PointAt(false);
        _glance = default;
        _hud.HideAbilitySelectionHud();
        _hud.HideKalnInfoBarHud();
        HideMovementTiles();
        _obscuredTiles.HideObscuredTiles();
        _damagePredictions.ShowWay(null);
        _damagePredictions.HideDamagePredictions();
        (_boardSelection.Warning, _boardSelection.Order, _boardSelection.IsPulled, _boardSelection.LetsTargetRise, _boardSelection.Unreachable) = (null, null, false, false, null);
        _movableTiles.HideMovementTarget();
        _tileSelection.HideSelectedTiles();
        HideAttackConfirmations();
        _attackableTarget.HideSwipeAttackTarget();
        _tileSelection.HideAllAttackTargets();
        HidePossibleAttackTargets();
        HideEndTurnButton();
        HideZoneOfTerror();
        _hud.UnitDeployment_HideHud(onlyDisableCanvas: true);
        _unitSelection.QueueHideAdditionalSelectionVisualizations();
    }

    // Deployment and drafting

    public void UnitDeployment_ShowHud(IDeploymentHudCallbacks callbacks) => _hud.UnitDeployment_ShowHud(
        _gameModeSource.GetUnlockedUnits().ConvertAll(id => _gameModeSource.GetUnitModel(id, isPvpEnemyUnit: false)!),
        _gameModeSource.GetGameModeSpecificDeploymentHudOptions(), callbacks);

    public void UnitDeployment_PlaceUnitOnBoard(string unitId, int column, int row, bool isManual, PlayerId playerId)
    {
        if (AcceptsDeployment(unitId, isMachineOfWar: false)) _views.AddPlaceholderUnit(unitId, column, row, isManual, playerId);
    }

    public void UnitDeployment_PlaceMachineOfWarUnitOnBoard(string unitId, bool isManual, PlayerId playerId, MachineOfWarPosition position)
    {
        if (AcceptsDeployment(unitId, isMachineOfWar: true)) _views.AddPlaceholderMachine(unitId, isManual, playerId, position);
    }

    public void UnitDeployment_TryRemoveUnitFromBoard(string unitId) => _views.RemovePlaceholderUnit(unitId);
    public void UnitDeployment_RemoveAllUnitsFromBoard() => _views.RemovePlaceholderUnits();
    public void UnitDeployment_PutUnitIntoHand(string unitId) => _hud.UnitDeployment_PutIntoHand(unitId);
    public void UnitDeployment_ClearHand() => _hud.UnitDeployment_ClearHand();

    public void UnitDeployment_ShowInHand(string unitId, AxialCoordinate place) => _views.ShowUnitInHand(unitId, _visualBattleQuery.GetSinglePlayerIdForDeployment(), place);
    public void UnitDeployment_HideInHand() => _views.HideUnitInHand();
    public void UnitDeployment_ShowUnitInfoBarHud(string unitId) => _hud.ShowKalnUnitInfoBarHud(CreateVisualUnitDataForDeployment(unitId));
    public void UnitDeployment_HideUnitInfoBarHud() => _hud.HideKalnInfoBarHud();
    public void UnitDeployment_EmptySpawnPointTapped() => _hud.UnitDeployment_EmptySpawnPointTapped();
    public void UnitDeployment_EmptyMachineOfWarPlatformTapped() => _hud.UnitDeployment_EmptyMachineOfWarPlatformTapped();
    public void UnitDrafting_ShowHud(UnitDraftingInfo info, Action<int> onUnitChosen, Action onReroll) => _hud.UnitDrafting_ShowHud(info, onUnitChosen, onReroll);
    public void UnitDrafting_UpdateHud(UnitDraftingInfo info) => _hud.UnitDrafting_UpdateHud(info);
    public void StartMatch() => _startMatchHandler.StartMatch();

    public void DeployBattleLineup()
    {
        var player = _visualBattleQuery.GetSinglePlayerIdForDeployment();
        foreach (var (unit, at) in _visualBattleQuery.GetProposedPlaces()) UnitDeployment_PlaceUnitOnBoard(unit, at.Column, at.Row, isManual: false, player);
        if (_visualBattleQuery.GetBattleMachineOfWarLineup() is { Length: > 0 } machine)
            UnitDeployment_PlaceMachineOfWarUnitOnBoard(machine, isManual: false, player, _visualBattleQuery.GetMachineOfWarPositionForHumanPlayer());
    }

    public void ShowSinglePlayerSpawnPoints() =>
        _spawnPoints.ShowSpawnPoints(TeamWithPlayerIndex.Team1Player1, showSpecificPlayerColor: false, onlyUnused: false, SpawnpointVisibility.Normal);
    public void ShowSpawnPoints(TeamWithPlayerIndex player, bool onlyUnused, SpawnpointVisibility visibility) =>
        _spawnPoints.ShowSpawnPoints(player, showSpecificPlayerColor: true, onlyUnused, visibility);
    public void ShowSpawnPoints(TeamWithPlayerIndex? player, SpawnpointVisibility visibility, List<AxialCoordinate> coordinates) =>
        coordinates.ForEach(at => _spawnPoints.ShowSpawnPoint(at.Column, at.Row, player, visibility));
    public void HideSpawnPoints(List<AxialCoordinate> coordinates) => coordinates.ForEach(at => _spawnPoints.HideSpawnPoint(at.Column, at.Row));
    public void HideAllSpawnPoints() => _spawnPoints.HideSpawnPoints();

    // The enemies' reach and the camera

    public void ShowZoneOfTerror(IEntity unit)
    {
        if (!_gameModeSource.IsDangerZoneAllowed || !IsDangerZoneAllowedForUnit(unit)) return;
        if (_views is KalnGameViews { IsUpToDate: false }) _reachesLater = unit;
        else _zoneOfTerror.ShowFor(unit);
    }

    /// <summary>Marks the reach that was asked for while an action was played.</summary>
    public void ShowLaterZoneOfTerror()
    {
        // The unit may have fallen meanwhile.
        if (_reachesLater is { } unit && unit.GetMainTile(_state) != null) _zoneOfTerror.ShowFor(unit);
        _reachesLater = null;
    }

    private static bool IsDangerZoneAllowedForUnit(IEntity unit) => !unit.IsMultiTileUnit() || unit.HasTrait(UnitTrait.Stationary);
    public void HideZoneOfTerror()
    {
        _reachesLater = null;
        _zoneOfTerror.Hide();
    }

    public void EnablePlayerZoneOfTerror()
    {
        _zoneOfTerror.EnablePlayerZoneOfTerror();
        if (_zoneOfTerror.LookedAt is { } enemy) _hud.TellReachOfEnemy(Name(enemy), _zoneOfTerror.DoOthersReachFarther);
    }

    public void DisablePlayerZoneOfTerror() => _zoneOfTerror.DisablePlayerZoneOfTerror();
    public void TemporarilyHideZoneOfTerror() => _zoneOfTerror.TemporarilyHide();
    public void ShowTemporarilyHiddenZoneOfTerror() => _zoneOfTerror.ShowIfTemporarilyHidden();
    public void StartMovingCamera() => _cameraMovement.StartMoving();
    public void StopMovingCamera() => _cameraMovement.StopMoving();

    public void UpdateZoneOfTerror()
    {
        if (_enabled) _zoneOfTerror.Update();
    }

    // Actions of the player

    public void MoveUnit(IEntity unit, IEntity tile)
    {
        var at = tile.GetPosition(_state);
        FlyoutPowerUp(unit, tile);
        FlyoutTileEffect(tile);
        ApplyInput(new MoveUnitMessage(unit.Id, [new(at.Column, at.Row)], skipFlags: false));
        EndForesight();
    }

    /// <summary>Tells the effect of an item that the unit will reach on the tile. It is shown even if other messages are switched off.</summary>
    private void FlyoutPowerUp(IEntity unit, IEntity tile)
    {
        if (tile.GetUnit(_state)?.GetPowerUp() is not { } powerUp || !StaticAbilityVisualRules.IsPowerUpShowingFlyoutWhenCollected(powerUp)) return;
        var isOfUse = powerUp switch
        {
            TriggeredAbilityType.PowerUp_ReactivateAbility => unit.UsedUpActiveAbility(),
            // Such an item also removes harmful effects.
            TriggeredAbilityType.PowerUp_Healing => unit.IsDamagedUnit() || unit.GetComponent<UnitComponent>().NegativeUnitEffects.Count > 0,
            _ => true,
        };
        _flyoutManager.ShowPowerUpFlyout(powerUp, isOfUse, WorldPositionOfEntity(tile));
    }

    private void FlyoutTileEffect(IEntity tile)
    {
        foreach (var effect in tile.GetOwnedEffects(_state))
        {
            if (effect.GetComponent<EffectComponent>().EffectType is EffectType.EnvEndBombardment_Incoming or EffectType.EnvEndBombardment)
                _flyoutManager.ShowWalkingOnTileWithEffectFlyout(EffectType.EnvEndBombardment, WorldPositionOfEntity(tile));
        }
    }

    public bool TryAskFirst(IEntity attacker, IEntity target)
    {
        if (_visualBattleQuery.GetOrSelectedAbility(attacker) is not { ActiveAbility: { } active } ability || _forecast == null || _boardSelection.AskedTarget == target) return false;
        // An attacker stays on his tile, unless the attack itself moves him.
        var staysInDanger = _visualBattleQuery.ShouldLeave(attacker);
        _boardSelection.IsDoubted = TellDoubt(attacker, target, active.Type);
        _struckFromHere = target;
        if (_damagePredictions.Landing != null) ForeseeReach();
        var danger = _damagePredictions.IsVictory ? null : _damagePredictions.Landing is { } end ? FindDanger(attacker, end) : staysInDanger ? EndsInDanger : null;
        // An enemy beside a shooter weakens his attack, and the player may not have seen that he can step back.
        var isTooNear = !_boardSelection.IsDoubted && _boardSelection.AskedTarget == null && !_visualBattleQuery.IsTutorialExpectingAction(attacker.GetMainTile(_state), target.GetMainTile(_state))
            && _visualBattleQuery.ShouldStepBack(attacker, target);
        _boardSelection.IsDoubted |= danger != null || isTooNear;
        // If the target itself can still act, the player may have wanted to select it. This needs a question, but no warning.
        var isAmbiguous = !_boardSelection.IsDoubted && target != attacker && UsableUnits().Contains(target);
        if (isAmbiguous) Fly(target, _flyoutManager.ShowFriendAgain);
        // A normal attack needs no question, unless one about another target is open.
        var isPlain = !ability.IsActiveAbilityAndNotRegularAttack && _boardSelection.AskedTarget == null;
        // The forecast was already shown when the icon was tapped, or when the finger was dragged to the target.
        var isShown = _isSignTapped || _boardSelection.IsPulled;
        if (!_boardSelection.IsDoubted && !isAmbiguous && (isPlain || isShown)) return false;
        (_boardSelection.AskedTarget, _boardSelection.IsPulled) = (target, false);
        ForeseeReach();
        DescribeAim(target);
        _attackableTiles.ShowAttackConfirmation(attacker, target);
        if (ability.IsRegularAttack && attacker.IsUnit())
        {
            ShowPossibleAttackTargets(attacker, ability);
            ShowDamageInfoHud(attacker, target, attacker.GetMainTile(_state));
        }
        UpdateWarning(danger);
        // A question always gives its reason. That a shooter is too near is told together with the forecast.
        if (_boardSelection.IsDoubted && !isTooNear) _boardSelection.Warning ??= HudTexts.Get("UI/BattleHUD_StrikesNobody");
        DescribeAbility(attacker);
        return true;
    }

    /// <returns>Whether there is a warning about the attack.</returns>
    private bool TellDoubt(IEntity attacker, IEntity target, ActiveAbilityType ability)
    {
        var hurtsOwn = ShowAllConcerned(attacker, target);
        var isWasted = attacker.IsUnit() && _visualBattleQuery.IsWasted(attacker, attacker.GetUnitPosition(_state), target, ability);
        if (isWasted) Fly(target, _flyoutManager.ShowNobodyToStrike);
        return isWasted || hurtsOwn || _damagePredictions.StrikesNobody || _damagePredictions.IsDefeat || _damagePredictions.HeldUp != null;
    }

    public IEntity? FindTileAgainst(IEntity unit, IEntity? tile)
    {
        if (_forecast == null || _visualBattleQuery.GetOrSelectedAbility(unit)?.ActiveAbility is not { IsAimedBeside: true } active || tile?.GetUnit(_state) is not { } enemy || !enemy.IsEnemy(unit, _state)) return null;
        var beside = _visualBattleQuery.GetValidTargets(unit, unit.GetActingPosition(_state), active.Type).AllTargets;
        return beside.Contains(tile) ? null : beside.FirstOrDefault(it => _forecast.Predict(unit, null, it, active.Type, isRough: true).Exists(struck => struck.Unit == enemy.Id && struck.IsHurt));
    }

    public bool IsWayHarmful => _boardSelection.Danger != null;

    /// <summary>Shows the forecast for all units that the attack would affect besides its target.</summary>
    /// <returns>Whether a unit of the player's own side would be hurt.</returns>
    private bool ShowAllConcerned(IEntity attacker, IEntity target)
    {
        if (CanPredict(attacker)) _damagePredictions.ShowDamagePredictions(attacker, target, attacker.GetMainTile(_state), null);
        return _damagePredictions.Endangered.Count > 0;
    }

    /// <summary>Names the first unit and counts the others, because there is no room for all names.</summary>
    private string Name(IReadOnlyList<EntityId> units) => (_views.GetActor(units[0]) is { } first ? HudTexts.UnitName(first) : "") + (units.Count > 1 ? $" +{units.Count - 1}" : "");

    /// <param name="danger">The key of a warning about the tile.</param>
    /// <returns>Whether the warning has changed.</returns>
    private bool UpdateWarning(string? danger = null)
    {
        var before = (_boardSelection.Warning, _boardSelection.Order, _boardSelection.LetsTargetRise);
        _boardSelection.LetsTargetRise = _damagePredictions.LetsTargetRise;
        _boardSelection.Order = _damagePredictions.Order is var (striker, struck) ? HudTexts.Get("UI/BattleHUD_StrikesAtOnce", ("NAME", Name(striker)), ("TARGET", Name(struck))) : null;
        var ground = danger != null && !_damagePredictions.IsVictory ? HudTexts.Get(danger) : null;
        _boardSelection.Warning = _damagePredictions.Endangered switch
        {
            _ when _damagePredictions.IsDefeat => HudTexts.Get("UI/BattleHUD_LosesBattle"),
            // If the unit is hurt by an obstacle in its way, that obstacle is named.
            [var self] when self == _boardSelection.SelectedUnit?.Id && _boardSelection.Danger is { } onTheWay => onTheWay,
            [var self] when self == _boardSelection.SelectedUnit?.Id => HudTexts.Get("UI/BattleHUD_HurtsItself"),
            { Count: > 0 } friends => HudTexts.Get("UI/BattleHUD_HurtsFriend", ("NAME", Name(friends))),
            _ => _damagePredictions.StrikesNobody ? HudTexts.Get(_damagePredictions.IsHeldBack ? "UI/BattleHUD_SparesFriends" : "UI/BattleHUD_StrikesNobody")
                : _damagePredictions.HeldUp is { } heldUp ? HudTexts.Get("UI/BattleHUD_HoldsUp", ("NAME", _views.GetActor(heldUp.Id) is { } view ? HudTexts.UnitName(view) : "")) : ground,
        };
        _boardSelection.IsOrderFromDanger = ground != null && _boardSelection.Order != null && _boardSelection.Warning == ground;
        return (_boardSelection.Warning, _boardSelection.Order, _boardSelection.LetsTargetRise) != before;
    }

    /// <summary>Describes the chosen ability. In the first battles the description is hidden, unless there is a warning.</summary>
    private void DescribeAbility(IEntity unit)
    {
        if (_views.GetActor(unit.Id)?.StillUsableActiveAbilities() is { } usable && IsInIntroLevelAndHasOnlyNormalAttack(usable))
            _hud.ShowAbilitySelectionHudAndSelect(unit, _boardSelection.SelectedTile, usable);
        _hud.DescribeSelectedAbility();
    }

    public void Attack(IEntity attacker, IEntity? target)
    {
        if (_visualBattleQuery.GetOrSelectedAbility(attacker) is not { ActiveAbility: { } active } ability) return;
        if (active.AmmoCost > 0) _hud.FlyoutReduceAmmo(ability);
        ApplyInput(new ActiveAbilityMessage(attacker.Id, target!.Id, active.Type, skipFlags: false));
        EndForesight();
    }

    /// <summary>Clears the forecast after the action has been carried out.</summary>
    private void EndForesight()
    {
        _struckFromThere = _struckFromHere = null;
        ForeseeReach();
        UpdateZoneOfTerror();
    }

    public void ToggleTileEffect(IEntity tile, EffectType effectType, int turns)
    {
        var effects = tile.GetOwnedEffects(_state);
        if (effects.Count == 0) ApplyInput(new AddTileEffectMessage(tile.Id, effectType, turns));
        foreach (var effect in effects.ToArray()) ApplyInput(new RemoveTileEffectMessage(tile.Id, effect.Id));
    }

    public void PickUnit(int unitDraftIndex) => ApplyInput(new PickUnitMessage { UnitDraftIndex = unitDraftIndex });
    public void RerollPickOption() => ApplyInput(new RerollDraftOptionMessage());
    public void EndTurn() => ApplyInput(new EndTurnMessage());
    public void SkipToNextWave() => ApplyInput(new SkipToNextWaveMessage());
    public void Cheat_ReinforcementPoints() => ApplyInput(new CheatReinforcementMessage());

    // Messages on the board
    public void FlyoutAbilityError(IBrokenTargetingRule rule, IEntity entity) => Fly(entity, at =>
    {
        // If an ability with a fixed distance can't reach that far at all, the usual message about the range fits better.
        if (rule.Type == TargetingRule.TargetIsAtRange && _boardSelection.SelectedUnit is { } puller && _visualBattleQuery.IsBeyondReach(puller, entity)) rule = TargetingRule.TargetIsInRange.GenericBrokenTargetingRule();
        // If there is a free tile beside the target, a leaping unit is only too far away.
        if (rule.Type == TargetingRule.TargetHasFreeAdjacentTile && _visualBattleQuery.GetAdjacentTiles(entity).Exists(tile => tile.IsEmptyOrSteppable(_state))) rule = TargetingRule.TargetIsInRange.GenericBrokenTargetingRule();
        // The usual texts would be wrong here: "out of reach" for a target two tiles away, and "no effect" for an enemy.
        if (rule.Type == TargetingRule.TargetIsAllowedForCaster) _flyoutManager.ShowCannotStrike(at, CannotStrike.Taunted);
        else if (rule.Type == TargetingRule.TargetIsInRange && _boardSelection.SelectedUnit is { } unit && _visualBattleQuery.IsTooCrowdedToReach(unit, entity)) _flyoutManager.ShowCannotStrike(at, CannotStrike.Crowded);
        else if (rule.Type == TargetingRule.TargetIsInRange && _boardSelection.SelectedUnit is { } walker && _visualBattleQuery.IsTooCrowdedToReach(walker, entity, afterWalk: true)) _flyoutManager.ShowCannotStrike(at, CannotStrike.CrowdedThere);
        else if (rule.Type == TargetingRule.TargetIsInRange && _boardSelection.SelectedUnit is { } user && _visualBattleQuery.GetOrSelectedAbility(user)?.ActiveAbility is { IsAimedBeside: true }) _flyoutManager.ShowCannotStrike(at, CannotStrike.NotBeside);
        else _flyoutManager.ShowAbilityError(rule, at, forHudUi: false);
    });
    public void FlyoutNotFromThere(IBrokenTargetingRule rule, IEntity? target, IEntity tile, bool isOtherMarked) => Fly(target, at => _flyoutManager.ShowCannotStrike(at, rule.Type switch
    {
        TargetingRule.TargetIsInRange when _boardSelection.SelectedUnit is { } unit && _visualBattleQuery.IsTooCrowdedToReach(unit, target, from: tile) => CannotStrike.CrowdedThere,
        TargetingRule.TargetIsInRange => CannotStrike.FarThere, TargetingRule.TargetIsUnobscured => CannotStrike.HiddenThere, _ => CannotStrike.NotThere,
    }, isOtherMarked));
    public void EndAnswers() => _flyoutManager.EndAnswers();

    /// <summary>Tells why the unit can't attack the enemy.</summary>
    /// <param name="unit">Null if none is selected.</param>
    public void FlyoutUnreachable(IEntity? unit, IEntity enemy)
    {
        if (unit == null || unit.DidAttack()) Fly(enemy, at => _flyoutManager.ShowCannotStrike(at, unit == null ? CannotStrike.NoHero : CannotStrike.Again));
        else FlyoutAbilityError(FindWhyNot(unit, enemy), enemy);
    }

    private IBrokenTargetingRule FindWhyNot(IEntity unit, IEntity enemy)
    {
        var far = TargetingRule.TargetIsInRange.GenericBrokenTargetingRule();
        if (unit.IsMultiTileUnit() || _visualBattleQuery.GetOrSelectedAbility(unit)?.ActiveAbility is not { } active) return far;
        var target = active.IsTileTargeting ? enemy.GetMainTile(_state)! : enemy;
        var rule = active.BlocksMovement || unit.DidFinishMoving() || unit.IsMachine() ? _visualBattleQuery.GetInvalidTargetReason(unit, unit.GetActingPosition(_state), target, active.Type)
            : _visualBattleQuery.GetMainInvalidTargetReasonForAllMovementTiles(unit, target, active.Type);
        return rule.IsInvalid() ? rule : far;
    }

    public void FlyoutDeepstrikeOntoPowerUp(IEntity entity) => Fly(entity, _flyoutManager.ShowDeepstrikeOntoPowerUp);

    /// <summary>Tells that the hero has no actions left. While the enemies' reach is marked, the danger to him is shown as well.</summary>
    public void FlyoutNoActionsLeft(IEntity entity)
    {
        if (entity.GetMainTile(_state) is { } tile && _zoneOfTerror.FindThose(tile, _state).ToList() is { Count: > 0 } enemies) FlyTerm(WorldPositionOfEntity(entity), text => text.SetRawText(TellMost(entity, tile) ?? TellWho(tile, enemies).TrimEnd('.')));
        Fly(entity, _flyoutManager.ShowNoActionsLeft);
    }
    public void FlyoutActsByItself(IEntity unit) => Fly(unit, at => _flyoutManager.ShowGenericBattleMessage(KalnLocalization.Flyouts.ActsByItself, at));
    public void FlyoutNoTargetsInRange(IEntity entity) => Fly(entity, at => _flyoutManager.ShowNoTargetsInfRange(at, forHudUi: false));
    public void FlyoutNoTargetsInRange(IUnitAbility ability) => _hud.FlyoutNoTargetsInRange(ability);
    public void FlyoutSelectEnemy(IEntity entity) => Fly(entity, _flyoutManager.ShowSelectEnemy);
    public void FlyoutStillActs(IEntity unit) => FlyTerm(WorldPositionOfEntity(unit), static text => text.Show("UI/BattleFlyout_StillActs"));
    public void FlyoutSelectFriend(IEntity entity) => Fly(entity, _flyoutManager.ShowSelectFriend);
    public void FlyoutCannotGo(IEntity tile, CannotGo why) => Fly(tile, at => _flyoutManager.ShowCannotGo(at, why));

    /// <summary>Tells why touches have no effect in another turn. At the beginning of the player's own turn there may also be effects that belong to no enemy.</summary>
    public void FlyoutEnemyTurn(IEntity? entity)
    {
        if (_views.PlayerEntityIdsOfHumansOnThisDevice?.Contains(_views.CurrentPlayerEntityId) == true) return;
        if (_hud.GetOpponentName(_views.CurrentPlayerEntityId) is { } name) FlyTerm(WorldPositionOfEntity(entity), text => text.Show("UI/BattleFlyout_OpponentTurn", ("NAME", name)));
        else Fly(entity, _flyoutManager.ShowEnemyTurn);
    }

    public void FlyoutFled(Vector3 position) => Fly(position, _flyoutManager.ShowFled);
    public void FlyoutExecuted(Vector3 position) => Fly(position, _flyoutManager.ShowExecuted);
    public void FlyoutMissed(Vector3 position) => Fly(position, _flyoutManager.ShowMissed);
    public void FlyoutDrunk(Vector3 position) => Fly(position, at => _flyoutManager.ShowRefill(100, at));
    public void FlyoutAbility(Vector3 position, string abilityId, bool isActive, Transform? owner = null) =>
        Fly(position, at => _flyoutManager.ShowAbility(at, abilityId, isActive, owner));
    public void FlyoutResurrectPoint(Vector3 position) => FlyTerm(position, KalnLocalization.Flyouts.PowerUpResurrect);
    public void FlyoutResurrectPointToReinforcement(Vector3 position) => FlyTerm(position, KalnLocalization.Flyouts.PowerUpResurrectNoUse);
    public void FlyoutEffectLevelIncreased(Vector3 position, EffectType effectType, int amount) =>
        Fly(position, at => _flyoutManager.ShowEffectLevelIncreased(at, effectType, amount));
    public void FlyoutEffectLevelDecreased(Vector3 position, EffectType effectType, int amount) =>
        Fly(position, at => _flyoutManager.ShowEffectLevelDecreased(at, effectType, amount));

    public void FlyoutCriticalAttack(Vector3 position)
    {
        if (AllowAdditionalDamageFlyouts) _flyoutManager.ShowCriticalAttack(position);
    }

    public void FlyoutOverkillAttack(Vector3 position)
    {
        if (AllowAdditionalDamageFlyouts) _flyoutManager.ShowOverkillAttack(position);
    }

    public void FlyoutHpAndArmorAndShieldChange(
        int healthDamage, int armorDamage, int shieldDamage, Vector3 position, bool wasBlocked, bool wasEvaded, bool wasWoundedBeforeHeal, DamageType? armorType = null,
        bool isFriend = true, Func<Vector3?>? thrown = null)
    {
        if (AllowDamageFlyouts) _flyoutManager.ShowHpAndArmorAndShieldChange(healthDamage, armorDamage, shieldDamage, position, wasBlocked, wasEvaded, wasWoundedBeforeHeal, armorType, isFriend, thrown);
    }

    public Vector3 WorldPositionOfEntity(IEntity? entity)
    {
        if (entity.IsActor() && _views.GetActor(entity.Id) is { } actor) return actor.Transform.Position;
        if (entity.IsTile() && _views.GetTileView(entity.Id) is { } tile) return tile.Position;
        var problem = entity == null ? "entity is null" : $"{(entity.IsTile() ? "tileView" : "unitView")} for entity {entity.Id} is null";
        if (entity == null || entity.IsActor() || entity.IsTile()) KalnViewLogger.Log("StateMachineActions", LogTopic.BattleInput, LogLevel.Error, StackDict.New("msg", $"WorldPositionOfEntity: {problem}"));
        else QMLogger.LogWarning($"StateMachineActions.WorldPositionOfEntity: {entity} is of an unknown type. Can't return a position.");
        return _nowhere;
    }

    private bool IsOn(FeatureToggle toggle) => _settings?.IsFeatureToggleEnabled(toggle) == true;
    private List<IEntity> UsableUnits() => _visualBattleQuery.GetUsableUnitsFor(_matchView.CurrentPlayerId);
    private bool AcceptsDeployment(string unitId, bool isMachineOfWar) =>
        !_hud.IsUnitDeploymentVisible() || _hud.UnitDeployment_TryPlaceUnitOnBoard(unitId, isMachineOfWar);
    private bool IsInIntroLevelAndHasOnlyNormalAttack(List<IUnitAbility> usable) =>
        _visualBattleQuery.IsInCampaignIntroLevel() && usable.TrueForAll(ability => ability.IsRegularAttackOrHealOrRepair);

    /// <summary>Whether the next tap confirms an action. This is explained in the first battles, too.</summary>
    private bool WaitsForAnotherTap(IEntity unit) =>
        _boardSelection.MarkedTarget != null || _boardSelection.SelectedTile is { } tile && tile != unit.GetMainTile(_state);

    private bool CanPredict(IEntity unit)
    {
        if (!unit.IsMultiTileUnit()) return true;
        KalnViewLogger.Log("StateMachineActions", LogTopic.BattleInput, LogLevel.Warning, StackDict.New("msg", "Damage predictions not supported for multi-tile units"));
        return false;
    }

    private void Fly(IEntity? entity, Action<Vector3> show) => Fly(WorldPositionOfEntity(entity), show);
    private void FlyTerm(Vector3 position, Action<Localize> say) => Fly(position, at => _flyoutManager.ShowGenericBattleMessage(say, at));

    private void Fly(Vector3 position, Action<Vector3> show)
    {
        if (AllowBattleFlyouts) show(position);
    }

    private void ApplyInput(IInputMessage input)
    {
        // In a replay the offered units are shown, but the choice is already made.
        if (_views.IsInspectOnly || input is EndTurnMessage && _visualBattleQuery.IsUnitBeingChosen()) return;
        if (IsOn(FeatureToggle.Battle_SaveTempReplay)) _views.SaveTempReplayToFile();
        _inputMessageExecutor.Apply(input);
    }

    /// <summary>The unit's values as it will stand on the board, including effects of the environment, which are known only here.</summary>
    private SettableVisualUnitData CreateVisualUnitDataForDeployment(string unitId)
    {
        var data = _gameModeSource.GetUnitModel(unitId, isPvpEnemyUnit: false)!.ToVisualUnitData(_visualBattleQuery, _gameModeSource.GetOverrideRemainingHealth(unitId));
        var number = 0;
        foreach (var ability in _battleConfiguration.EnvironmentAbilities.EnhancementsEnvironmentAbilities)
        {
            if (_visualBattleQuery.GetEnvironementEffectForDeployment(unitId, ability) is not { } effect) continue;
            var id = (EntityId)number++;
            data.EffectIcons.Add(new() { EffectIds = [id], IconEffectType = effect.Effect });
            data.Effects[id] = new() { Type = effect.Effect, SourceAbility = ability.Type };
            if (effect.StatType == null) continue;
            if (effect.StatType != StatType.ExtraHits) throw new NotSupportedException(effect.StatType.ToString());
            data.ExtraHitsModifications[id] = effect.Amount;
            data.ExtraHitsModification += effect.Amount;
        }
        return data;
    }
}
