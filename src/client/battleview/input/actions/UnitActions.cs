using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>
/// Marks the units that can be selected, are selected or are targets. The requests of a frame are collected, and the last one for each unit counts. So a new state can hide all marks and show them again without a flash.
/// </summary>
public sealed class UnitSelection(IVisualBattleQuery query, IKalnGameViews views, IMatchState state, IKalnLogger logger)
{
    private static readonly Action<AUnitView> _plain = view => view.HideAdditionalSelectionVisualizations(), _aiTurn = view => view.VisualizeAiTurn(),
        _selected = view => view.VisualizeAsSelected(), _bumped = view => view.VisualizeAsSelectedWithAnimationBump(), _selfCast = view => view.VisualizeAsCanSelfCast(),
        _selectable = view => view.VisualizeAsSelectable(), _usable = view => view.VisualizeAsUsable(), _ownInspected = view => view.VisualizeAsOwnUnitInspected(),
        _enemyInspected = view => view.VisualizeAsEnemyInspected(), _attackTarget = view => view.VisualizeAsAvailableAttackTarget(),
        _abilityTarget = view => view.VisualizeAsAvailableAbilityTarget(), _possibleAttack = view => view.VisualizeAsPossibleAttackTarget(),
        _possibleAbility = view => view.VisualizeAsPossibleAbilityTarget(), _helped = view => view.VisualizeAsHelped();

    private readonly OrderedSet<AUnitView> _showing = [];
    private readonly OrderedDictionary<AUnitView, Action<AUnitView>> _queue = [];
    private readonly Dictionary<EntityId, List<IEntity>> _targets = [];
    private List<IEntity> _possibleTargets = [];

    /// <summary>The units that can act. While one of them is marked as a target, its former mark is remembered here.</summary>
    private readonly OrderedSet<AUnitView> _usableUnits = [];

    public void ExecuteQueue()
    {
        if (_queue.Count == 0) return;
        foreach (var (view, look) in _queue)
        {
            if (view.IsNullOrDisposed()) continue;
            if (look == _plain) _showing.Remove(view);
            else _showing.Add(view);
            look(view);
        }
        _queue.Clear();
    }

    public void QueueHideAdditionalSelectionVisualizations()
    {
        foreach (var view in _showing.Concat(_usableUnits)) _queue[view] = _plain;
        _targets.Clear();
        _usableUnits.Clear();
    }

    public void QueueHideAdditionalSelectionVisualizations(IEntity? unit) => Queue(unit!, _plain);

    public void QueueShowAsSelected(IEntity unit, IUnitAbility? ability, bool bumpAnimation)
    {
        var canSelfCast = ability?.ActiveAbility is { } active && (active.IsSelfCasting || active.TargetingOptions.CanTargetCaster)
            && query.GetInvalidTargetReason(unit, unit.GetActingPosition(state), unit, active.Type).IsValid() && !query.IsWasted(unit, unit.GetActingPosition(state), unit, active.Type);
        Queue(unit, canSelfCast ? _selfCast : bumpAnimation ? _bumped : _selected);
    }

    public void QueueHighlightAsSelectable(List<IEntity> units) => units.ForEach(unit => Queue(unit, _selectable));

    public void QueueShowAsUsable(List<IEntity> units)
    {
        foreach (var unit in units)
        {
            Queue(unit, _usable);
            if (views.GetActor(unit.Id) is { } view) _usableUnits.Add(view);
        }
    }

    public void QueueShowUnitAsInspected(IEntity unit) =>
        Queue(unit, views.IsPlayerHumanControlled(unit.GetCurrentOwnerEntityId()) ? _ownInspected : _enemyInspected);

    public void QueueShowAttackTargets(IEntity attacker, IUnitAbility ability) => QueueShowAttackTargets(attacker, attacker.GetActingPosition(state), ability);

    /// <param name="unitTileOrSelectedTile">The tile from which the unit would attack.</param>
    public void QueueShowAttackTargets(IEntity unit, IEntity unitTileOrSelectedTile, IUnitAbility ability) => QueueShowAttackTargets(unit, new UnitPosition(unitTileOrSelectedTile), ability);

    public void QueueShowAttackTargets(IEntity unit, UnitPosition unitPositionOrSelectedPosition, IUnitAbility ability)
    {
        if (unit == null || unitPositionOrSelectedPosition.IsEmpty() && !unit.IsMachine())
        {
            logger?.Log(
                "UnitSelection.QueueShowAttackTargets - Something isn't right 1", LogTopic.BattleVisuals, LogLevel.Error,
                StackDict.New("unit", unit, "unitPositionOrSelectedPosition", unitPositionOrSelectedPosition, "ability", ability?.Id));
            // Without a tile there are no targets, so the former ones are unmarked as well.
            if (unit != null) QueueHideAttackTargetsOfUnit(unit);
            return;
        }
        if (unit.IsMultiTileUnit())
        {
            logger?.Log("Attack targets preview not supported for multi-tile units", LogTopic.BattleInput, LogLevel.Warning);
            return;
        }
        QueueHideAttackTargetsOfUnit(unit);
        if (ability?.ActiveAbility is not { } active) return;
        List<IEntity> targets = [];
        foreach (var target in query.GetValidTargets(unit, unitPositionOrSelectedPosition, active.Type).AllTargets)
        {
            // A unit that has only just been summoned may have no view yet.
            if (!target.IsActor() || views.GetActor(target.Id) == null) continue;
            targets.Add(target);
            if (target == unit) continue;
            if (IsFriend(unit, target)) Queue(target, _helped);
            else QueueShowAttackTarget(target, isNotRegularAttack: !ability.IsRegularAttack);
        }
        _targets[unit.Id] = targets;
    }

    public void QueueShowAttackTarget(IEntity target, bool isNotRegularAttack) => Queue(target, isNotRegularAttack ? _abilityTarget : _attackTarget);

    public void QueueHideAttackTargetsOfUnit(IEntity attacker)
    {
        if (!_targets.Remove(attacker.Id, out var targets)) return;
        foreach (var target in targets)
        {
            if (views.GetActor(target.Id) != null)
            {
                QueueAsNoTarget(target);
                continue;
            }
            logger?.Log(
                "UnitSelection.QueueHideAttackTargetsOfUnit - _attackTargetsPerAttacker contained entity with no view", LogTopic.BattleVisuals, LogLevel.Error,
                StackDict.New("attacker", attacker, "target", target, "isUnit", target.IsUnit(), "isAlive", target.IsAlive(state), "isBattleOver", views.IsBattleOver()));
        }
    }

    public void ShowPossibleAttackTargets(IEntity attacker, IUnitAbility? ability)
    {
        HidePossibleAttackTargets();
        if (ability?.ActiveAbility is not { IsSelfCasting: false } active) return;
        _possibleTargets = [.. query.GetAllValidTargetsFromAllPossibleMovementTiles(attacker, active.Type).AllTargets];
        foreach (var target in _possibleTargets)
        {
            if (target != attacker) Queue(target, IsFriend(attacker, target) ? _helped : ability.IsRegularAttack ? _possibleAttack : _possibleAbility);
            // The target may be marked for another ability, which this one replaces.
            foreach (var before in _targets.Values) before.Remove(target);
        }
    }

    public void HidePossibleAttackTargets()
    {
        foreach (var target in _possibleTargets) QueueAsNoTarget(target);
        _possibleTargets.Clear();
    }

    /// <summary>Marks a unit during the computer's turn. Units without a pending change keep their look.</summary>
    public void QueueShowAsAiTurn(IEntity unit)
    {
        if (views.GetUnitView(unit.Id) is { } view && _queue.ContainsKey(view)) _queue[view] = _aiTurn;
    }

    private bool IsFriend(IEntity unit, IEntity target) => target.IsActor() && !target.IsEnemy(unit, state);

    private void QueueAsNoTarget(IEntity unit) => Queue(unit, views.GetActor(unit.Id) is { } view && _usableUnits.Contains(view) ? _usable : _plain);

    private void Queue(IEntity unit, Action<AUnitView> look)
    {
        if (views.GetActor(unit.Id) is { } view) _queue[view] = look;
    }
}

/// <summary>Plays a single sound in each frame, however often the selection has changed.</summary>
public sealed class UnitSelectionSounds
{
    private enum State { Nothing, SelectedUnit, DeselectedUnit }

    private State _state;
    private IEntity? _lastSelected;

    public void QueueSelectUnit(IEntity unit)
    {
        if (unit != _lastSelected) (_state, _lastSelected) = (State.SelectedUnit, unit);
    }

    public void QueueDeselectUnit()
    {
        if (_lastSelected != null) (_state, _lastSelected) = (State.DeselectedUnit, null);
    }

    public void ExecuteQueue()
    {
        if (_state == State.SelectedUnit) SoundPlayer.Instance?.OnUnitSelected();
        else if (_state == State.DeselectedUnit) SoundPlayer.Instance?.OnUnitDeselected();
        _state = State.Nothing;
    }
}

/// <summary>Shows the forecast of attacks and abilities in the bars of units.</summary>
/// <param name="forecast">Null where abilities can't be tried out.</param>
public sealed class DamagePredictions(IKalnGameViews views, IVisualBattleQuery query, IMatchState state, BattleForecast forecast)
{
    private readonly List<EntityId> _shown = [];
    private readonly List<TileView> _ground = [];
    private TileView? _landing;

    /// <summary>The tile to which the attack or ability would move its user; null if he stays, or if there are several possible tiles.</summary>
    public IEntity? Landing { get; private set; }

    /// <summary>The forecast of the normal attack alone, without further attacks that may follow it.</summary>
    private readonly Dictionary<EntityId, DamagePredictionResult> _firstBlows = [];

    /// <summary>
    /// The forecasts of normal attacks with everything that follows them. They are kept until the battle changes, so that the numbers stay the same when the player looks at several targets in turn.
    /// </summary>
    private readonly Dictionary<(EntityId Unit, EntityId Target, ActiveAbilityType Ability, EntityId? From), (DamagePredictionResult First, UnitForecast? All)> _blows = [];
    private int _blowsHoldFor;

    /// <summary>The attacker's friends who would lose health.</summary>
    public List<EntityId> Endangered { get; } = [];

    /// <summary>Whether the chosen friend would be told to attack but hurt no enemy, because none is in reach or because he spares his own side.</summary>
    public bool StrikesNobody { get; private set; }

    /// <summary>Whether that friend could attack an enemy only by harming his own side. The computer chooses his target and avoids that.</summary>
    public bool IsHeldBack { get; private set; }

    /// <summary>The unit that the ability tells to attack, and the target that it would choose; null for other abilities.</summary>
    public (IEntity Striker, IEntity Struck)? Order { get; private set; }

    /// <summary>A friend whose way to a possible target would be blocked by the chosen attack or ability, for instance by fire; null without one.</summary>
    public IEntity? HeldUp { get; private set; }

    /// <summary>The targets whose forecast is still missing. Trying them all out in one frame would take too long.</summary>
    private readonly Queue<IEntity> _waiting = new();
    private (IEntity Unit, IEntity? Target, IEntity? From, IEntity? Locked) _current;
    private IUnitAbility? _ability;

    /// <summary>The damage that the unit takes on the chosen way. It stays the same while the player looks at different abilities.</summary>
    private UnitForecast? _way;

    /// <summary>Whether the target will explode beside the unit, now or later. The forecast of the attack alone doesn't show that.</summary>
    private bool _isTargetBursting;

    /// <summary>Whether the attack would win the battle. Then later effects don't matter.</summary>
    public bool IsVictory { get; private set; }

    /// <summary>Whether the attack would lose the battle.</summary>
    public bool IsDefeat { get; private set; }

    /// <summary>Whether the target would die for certain and stand up again.</summary>
    public bool LetsTargetRise { get; private set; }

    public void ShowWay(UnitForecast? loss, bool isTargetBursting = false)
    {
        if (_way is { } before && _shown.Remove(before.Unit)) views.GetUnitView(before.Unit)?.HideDamagePrediction();
        (_way, _isTargetBursting) = (loss, isTargetBursting);
        ShowWay();
    }

    private void ShowWay()
    {
        if (_way is not { } loss || _shown.Contains(loss.Unit)) return;
        views.GetUnitView(loss.Unit)?.ShowForecast(loss, PredictionReach.HurtsOwn);
        _shown.Add(loss.Unit);
    }

    public void ShowDamagePredictions(IEntity unit) => ShowDamagePredictions(unit, unit.GetMainTile(state));

    /// <summary>Shows the forecasts for all targets that the unit could hit from a tile.</summary>
    public void ShowDamagePredictions(IEntity unit, IEntity? from) => Show((unit, null, from, null), type => query.GetAllPredictions(unit, from, type));

    /// <summary>Shows the forecast for an attack on one target, from a suggested or locked tile.</summary>
    public void ShowDamagePredictions(IEntity unit, IEntity? target, IEntity? movementSuggestion, IEntity? lockedTile) => Show(
        (unit, target, movementSuggestion, lockedTile),
        type => lockedTile != null ? query.GetAllPredictions(unit, target, movementSuggestion, lockedTile, type) : query.GetAllPredictions(unit, target, movementSuggestion, type));

    /// <summary>Shows the forecasts of normal attacks.</summary>
    public void ShowDamagePredictions(OrderedDictionary<IEntity, DamagePredictionResult> predictions)
    {
        foreach (var (unit, prediction) in predictions) ShowDamagePrediction(unit, prediction);
    }

    public void ShowDamagePrediction(IEntity unit, DamagePredictionResult prediction)
    {
        // Once a target is chosen, nobody else's forecast matters but that of those who are struck with it.
        if (_current.Target is { } chosen && unit != chosen) return;
        _shown.Add(unit.Id);
        if (_ability?.ActiveAbility is not { } active)
        {
            // Without an attacker only the forecast itself can be shown.
            views.GetUnitView(unit.Id)?.ShowDamagePrediction(prediction);
            return;
        }
        if (TryRecall(unit, active.Type, out var blow))
        {
            ShowBlow(unit, blow);
            return;
        }
        ShowFirstBlow(unit, prediction);
        if (forecast != null && _current is { From: not null, Target: null } && unit.IsUnit()) _waiting.Enqueue(unit);
    }

    public void HideDamagePredictions()
    {
        foreach (var id in _shown) views.GetUnitView(id)?.HideDamagePrediction();
        foreach (var tile in _ground) tile.HideAbilityAreaOfEffect();
        _ground.Clear();
        _landing?.HideFinalMovementTileVisualization();
        _landing = null;
        _shown.Clear();
        _firstBlows.Clear();
        _waiting.Clear();
        Endangered.Clear();
        (_current, _ability, StrikesNobody, IsHeldBack, IsVictory, IsDefeat, HeldUp, Order, Landing, LetsTargetRise) = (default, null, false, false, false, false, null, null, null, false);
    }

    /// <summary>Has to be called once a frame. Tries the ability out on the next target.</summary>
    public void Continue()
    {
        if (!_waiting.TryDequeue(out var target) || _ability?.ActiveAbility is not { } active || target.GetUnit(state) is not { } there) return;
        var unit = _current.Unit;
        // The targets around the unit's present tile are already shown.
        if (active.IsSelfCasting && (there == unit || _shown.Contains(there.Id))) return;
        // Units that are hit besides the chosen target already have a forecast.
        if (_ability.IsRegularAttack && !_firstBlows.ContainsKey(target.Id)) return;
        var from = TryFindPlace(target, out var place) ? place : query.GetBestTileToAttackFrom(unit, target, active.Type) ?? _current.From;
        forecast.Predict(unit, from, target, active.Type);
        if (_ability.IsRegularAttack) ShowBlow(target, _blows[(unit.Id, target.Id, active.Type, place?.Id)] = (query.GetPrediction(unit, target, from), forecast.Find(there)));
        else if (forecast.Find(there) is { } concerned) Show(concerned, GetReach(target));
    }

    private void ShowBlow(IEntity target, (DamagePredictionResult First, UnitForecast? All) blow)
    {
        ShowFirstBlow(target, blow.First);
        Correct(target, blow.All);
    }

    private void ShowFirstBlow(IEntity target, DamagePredictionResult blow, int mostIfCritical = 0)
    {
        views.GetUnitView(target.Id)?.ShowDamagePrediction(blow, GetReach(target), blow.MightCrit ? GetCritChance(target) : 0, mostIfCritical);
        _firstBlows[target.Id] = blow;
    }

    /// <summary>Replaces the forecast by the result of a trial if they differ. Otherwise the forecast is kept, because it has more details.</summary>
    private void Correct(IEntity target, UnitForecast? outcome)
    {
        if (outcome is not { } all || !_firstBlows.TryGetValue(target.Id, out var first) || views.GetUnitView(target.Id) is not { } view) return;
        if (!all.Corrects(first))
        {
            if (all.MostIfCritical > 0) ShowFirstBlow(target, first, all.MostIfCritical);
            return;
        }
        if (all is { Least: 0, Most: 0 })
            view.ShowDamagePrediction(new() { CurrentHealth = first.CurrentHealth, CurrentArmor = first.CurrentArmor, CurrentShield = first.CurrentShield, DamageType = first.DamageType }, GetReach(target));
        else view.ShowForecast(all, GetReach(target), criticalChance: all.IsHurt ? GetCritChance(target) : 0);
    }

    /// <summary>The chance of a critical hit with the normal attack. For the marked target it applies to the tile to which the unit will move.</summary>
    private int GetCritChance(IEntity target) =>
        query.GetCritChance(_current.Unit, target, target == _current.Target ? _current.From : null, _current.Unit.GetNormalAttackType());

    private void Show((IEntity, IEntity?, IEntity?, IEntity?) attack, Func<ActiveAbilityType, OrderedDictionary<IEntity, DamagePredictionResult>> predict)
    {
        var ability = query.GetOrSelectedAbility(attack.Item1);
        if (attack == _current && ability == _ability) return;
        HideDamagePredictions();
        (_current, _ability) = (attack, ability);
        if (ability?.ActiveAbility is not { } active || attack.Item1.IsAbilityBlocked(active.Type)) return;
        if (!ability.IsRegularAttack) Foretell(active);
        else if (!active.IsSelfCasting) ShowDamagePredictions(predict(active.Type));
        if (ability.IsRegularAttack && _current is { Target: { } target, From: { } from }) ShowOthersConcerned(_current.Unit, from, target, active.Type);
        ShowWay();
    }

    private bool TryRecall(IEntity target, ActiveAbilityType ability, out (DamagePredictionResult First, UnitForecast? All) blow)
    {
        blow = default;
        if (forecast == null || target == _current.Target) return false;
        if (_blowsHoldFor != forecast.Changes) _blows.Clear();
        _blowsHoldFor = forecast.Changes;
        TryFindPlace(target, out var place);
        return _blows.TryGetValue((_current.Unit.Id, target.Id, ability, place?.Id), out blow);
    }

    /// <summary>
    /// Shows the forecast for other units that are affected: friends who stand too near, enemies beside the target, and the unit itself if something explodes or the target strikes back.
    /// </summary>
    private void ShowOthersConcerned(IEntity unit, IEntity from, IEntity target, ActiveAbilityType ability)
    {
        if (forecast == null || !target.IsEnemy(unit, state)) return;
        var outcome = forecast.Predict(unit, from, target, ability);
        (IsVictory, IsDefeat) = (forecast.IsVictory, forecast.IsDefeat);
        ShowGround();
        HeldUp = IsVictory ? null : forecast.FindHeldUp(unit, from, target, ability);
        LetsTargetRise = forecast.Find(target) is { WillFall: true, MayRise: true };
        Correct(target, forecast.Find(target));
        foreach (var concerned in outcome)
        {
            // A fire on the attacker's own tile is the player's choice, so it isn't shown.
            if (!concerned.IsHurt && (!concerned.MayBurn || concerned.Unit == unit.Id) || state.Get(concerned.Unit) is not { } other) continue;
            if (other == target)
            {
                if (concerned.MayBurn) views.GetUnitView(other.Id)?.ShowFireInPrediction();
                continue;
            }
            Show(concerned, IsOwn(other, unit) ? PredictionReach.HurtsOwn : PredictionReach.AtOnce);
            _firstBlows.Remove(other.Id);
        }
    }

    private bool WouldHurtOwn(IEntity unit)
    {
        var attack = unit.GetNormalAttackType();
        return query.GetValidTargets(unit, unit.GetUnitPosition(state), attack).AllTargets
            .Any(target => forecast.Predict(unit, null, target, attack).Exists(it => it.IsHurt && it.Unit != unit.Id && state.Get(it.Unit) is var other && !other!.IsSteppable() && IsOwn(other, unit)));
    }

    private bool IsOwn(IEntity? friend, IEntity unit) => !friend.IsEnemy(unit, state) && friend!.GetCurrentOwnerEntityId() == unit.GetCurrentOwnerEntityId();

    /// <summary>Shows the forecast of an ability: for the chosen target with all other affected units, otherwise for each possible target alone.</summary>
    private void Foretell(ActiveAbility active)
    {
        var (unit, target, from, _) = _current;
        // Machines stand on no tile.
        if (forecast == null || from == null && !unit.IsMachine()) return;
        var reach = target == null ? PredictionReach.Asks : PredictionReach.AtOnce;
        // If the player has chosen a tile, only actions from this tile are shown.
        var isPlaceChosen = from != unit.GetMainTile(state);
        // An ability that hits all enemies around can also be used after moving to an enemy.
        if (target == null && (!active.IsSelfCasting || active.IsEnemyTargeting))
            foreach (var possible in query.GetValidTargets(unit, new UnitPosition(from), active.Type).AllTargets
                .Concat(active.BlocksMovement || isPlaceChosen ? [] : query.GetAllValidTargetsFromAllPossibleMovementTiles(unit, active.Type).AllTargets).Distinct())
                if (possible.GetUnit(state) != null) _waiting.Enqueue(possible);
        if (active.IsSelfCasting) target = unit;
        if (target == null) return;
        if (!query.GetInvalidTargetReason(unit, new UnitPosition(from), target, active.Type).IsValid()) return;
        var outcome = forecast.Predict(unit, from, target, active.Type);
        (IsVictory, IsDefeat) = (forecast.IsVictory, forecast.IsDefeat);
        Order = query.LetsTargetAttack(active.Type) && forecast.Struck is { } struck && target.GetUnit(state) is { } ordered && state.Get(struck) is { } enemy ? (ordered, enemy) : null;
        ShowGround();
        // A charge may end far behind the units that it hits.
        Landing = forecast.Landing is { } end ? state.Get(end) : null;
        if (Landing is { } there && there != target.GetMainTile(state) && there != target) (_landing = views.GetTileView(there.Id))?.ShowFinalMovementTileVisualization();
        HeldUp = IsVictory ? null : forecast.FindHeldUp(unit, from, target, active.Type);
        LetsTargetRise = target.GetUnit(state) is { } aimed && forecast.Find(aimed) is { WillFall: true, MayRise: true };
        StrikesNobody = outcome.Count > 0 && query.LetsTargetAttack(active.Type) && !outcome.Exists(it => it.IsHurt && state.Get(it.Unit).IsEnemy(unit, state));
        foreach (var concerned in outcome) Show(concerned, IsOwn(state.Get(concerned.Unit), unit) ? PredictionReach.HurtsOwn : reach, target);
        IsHeldBack = StrikesNobody && target.GetUnit(state) is { } striker && WouldHurtOwn(striker);
    }

    /// <summary>Marks the tiles on which the chosen attack or ability would leave an effect such as fire.</summary>
    private void ShowGround()
    {
        foreach (var id in forecast.Ground)
        {
            if (views.GetTileView(id) is not { } tile) continue;
            tile.ShowAbilityAreaOfEffect();
            _ground.Add(tile);
        }
    }

    /// <param name="target">The target of the ability. If it is a friend who is told to attack, the chance of a critical hit is his own.</param>
    private void Show(UnitForecast concerned, PredictionReach reach, IEntity? target = null)
    {
        var striker = target != null && _ability?.ActiveAbility is { } active && query.LetsTargetAttack(active.Type) ? target.GetUnit(state) : _current.Unit;
        var criticalChance = concerned.MightBeCritical && striker != null && state.Get(concerned.Unit) is { } struck && struck.IsEnemy(striker, state)
            ? query.GetCritChance(striker, struck, striker == _current.Unit ? _current.From : null, striker == _current.Unit && _ability?.ActiveAbility is { } used ? used.Type : striker.GetNormalAttackType()) : 0;
        if (_isTargetBursting && _way is { } way && way.Unit == concerned.Unit) concerned = way with { MayBurn = concerned.MayBurn };
        if (!concerned.IsHurt && !concerned.IsHelped && !concerned.MayBurn) return;
        if (reach == PredictionReach.HurtsOwn && (concerned.IsHurt || concerned.MayBurn) && !Endangered.Contains(concerned.Unit)) Endangered.Add(concerned.Unit);
        views.GetUnitView(concerned.Unit)?.ShowForecast(concerned, reach, state.Get(concerned.Unit)?.IsEnemy(_current.Unit, state) == true, criticalChance);
        _shown.Add(concerned.Unit);
    }

    /// <summary>How a tap on the target relates to the forecast. The chosen target is attacked at once, and so is any target of a normal attack that can be hit from the unit's present tile.</summary>
    private PredictionReach GetReach(IEntity target)
    {
        if (target == _current.Target) return PredictionReach.AtOnce;
        if (!TryFindPlace(target, out var place)) return PredictionReach.AfterStep;
        return _ability!.IsActiveAbilityAndNotRegularAttack ? PredictionReach.Asks : _current.Unit.IsUnit() && place != _current.Unit.GetMainTile(state) ? PredictionReach.AfterStep : PredictionReach.AtOnce;
    }

    /// <summary>Finds the tile from which a tap on the target attacks it: the one that the player has chosen, or else the unit's present one.</summary>
    /// <returns>False if a tile still has to be searched.</returns>
    private bool TryFindPlace(IEntity target, out IEntity? place)
    {
        var (unit, _, from, chosen) = _current;
        if (chosen != null && query.CanAttack(unit, new UnitPosition(chosen), target, _ability))
        {
            place = chosen;
            return true;
        }
        place = from;
        if (query.CanAttack(unit, new UnitPosition(place), target, _ability)) return true;
        place = null;
        return false;
    }
}
