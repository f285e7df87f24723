using KalnBattle.AI;
using KalnCore;

namespace KalnBattle;

/// <summary>The most that an enemy could take of a unit in one go.</summary>
/// <param name="Ability">By which it would; that may be its plain attack.</param>
/// <param name="Later">How much more, with what it leaves, such as fire, when the unit's own turn begins.</param>
public readonly record struct ForeseenStrike(IEntity Enemy, ActiveAbilityType Ability, int Most, int Later = 0)
{
    public int Whole => Most + Later;
}

/// <summary>
/// What enemies could strike in their next turn, on the board as it will be then. It is found out in a second battle, in which the player's turn ends: whom
/// somebody has slowed or bound may be free again, and abilities ready. Luck helps nobody there.
/// </summary>
public sealed class EnemyReach(KalnRunner runner)
{
    /// <summary>A passive ability with one of these strikes by itself.</summary>
    private static readonly AbilityVariableType[] _damage = [AbilityVariableType.dmg, AbilityVariableType.minDmg, AbilityVariableType.dmgPct, AbilityVariableType.extraDmgPct];
    private static readonly AbilityConstantType[] _shareOfDamage = [AbilityConstantType.dmgPct, AbilityConstantType.extraDmgPct];

    /// <summary>From one to the next beside him, and on.</summary>
    private static readonly HashSet<ActiveAbilityType> _jumping =
    [
        ActiveAbilityType.ArcScourge, ActiveAbilityType.ChainLightning, ActiveAbilityType.CursedArrow, ActiveAbilityType.DarkDragon, ActiveAbilityType.DarkTalonStrike,
        ActiveAbilityType.GavrusksPlagueWind, ActiveAbilityType.KissOfDeath, ActiveAbilityType.PlagueWind, ActiveAbilityType.SilentDeath,
        ActiveAbilityType.StormOfWrath, ActiveAbilityType.SwordStorm,
    ];

    /// <summary>They strike whoever stands on such ground, wherever that is.</summary>
    private static readonly (ActiveAbilityType Ability, EffectType Ground)[] _strikingGround =
        [(ActiveAbilityType.Stormcaller, EffectType.Ice), (ActiveAbilityType.CallToDarkness, EffectType.Darkness)];

    /// <summary>Whoever bears one of them is off the board, and comes back wherever there is room.</summary>
    private static readonly List<EffectType> _returning = [EffectType.Burrowers_Hidden, EffectType.FlarretsStrike_TeleportingIn];

    /// <summary>They let the people of whoever uses them go farther.</summary>
    private static readonly ActiveAbilityType[] _driving = [ActiveAbilityType.DaGreatHurrok, ActiveAbilityType.Hurrok];

    /// <summary>They carry whoever uses them to his target, farther than he walks.</summary>
    private static readonly ActiveAbilityType[] _leaping =
    [
        ActiveAbilityType.BlackRage, ActiveAbilityType.Brem_StoopingFalcon, ActiveAbilityType.GrapnelLauncher, ActiveAbilityType.HammerOfWrath, ActiveAbilityType.HeroicFusillade,
        ActiveAbilityType.Kaln_StoopingFalcon, ActiveAbilityType.LightOfCaldreth, ActiveAbilityType.RammingSpeed, ActiveAbilityType.SkyStrike, ActiveAbilityType.SlashingDive,
        ActiveAbilityType.ThunderousAssault, ActiveAbilityType.TournamentCharge, ActiveAbilityType.UnstoppableMomentumReworked,
    ];

    private readonly IMatchState _battle = runner.Match.GetState();
    private readonly BattleForecast.ExpectedOutcome _random = new();
    private readonly Dictionary<string, IReadOnlyList<ZoneOfTerror>> _answers = [];
    /// <summary>What those have on them who came back after their death.</summary>
    private static readonly EffectType[] _returned = [EffectType.EchoesFromTheVoid_Revive_Done, EffectType.TimeFlux_Revive_Done];

    private readonly HashSet<EntityId> _killed = [];

    /// <summary>Where those stand who seem to fall before the enemies' turn, and may live on.</summary>
    private readonly HashSet<IEntity> _placesOfFallen = [];

    /// <summary>Of enemies who seem to fall before their turn, as the battle stood when the last question was asked.</summary>
    private readonly Dictionary<EntityId, ZoneOfTerror> _zonesBefore = [];

    /// <summary>What stops units now, and may do so no longer after the last plan.</summary>
    private readonly HashSet<EntityId> _loosened = [];
    private int _changes = -1;
    private string _lastTried = "";

    /// <summary>What the last plan did might have gone another way.</summary>
    private bool _hasLuckChosen;
    private EntityId _player, _mover;

    /// <summary>Who did not die before the enemies' turn, though he seemed to.</summary>
    private EntityId? _spared;
    private TrialBattle? _trial;
    private KalnRunner? _next;

    /// <summary>How the battle would stand at the beginning of the enemies' turn, as far as the last question went into it.</summary>
    public IMatchState? Next => _next?.Match.GetState();

    public static bool MayStillMove(IEntity unit) => unit.CanMove() && !unit.HasTrait(UnitTrait.Stationary) && !unit.HasFlag(UnitFlag.ArrivedAtFinalTile) && !unit.HasFlag(UnitFlag.TurnFinished);

    public static IReadOnlyList<IInputMessage> PlanStrike(IMatchState state, IEntity unit, IEntity from, IEntity target, ActiveAbilityType ability)
    {
        ActiveAbilityMessage strike = new(unit.Id, target.Id, ability, skipFlags: false);
        var at = from.GetPosition(state);
        return from == unit.GetMainTile(state) ? [strike] : [new MoveUnitMessage(unit.Id, [new(at.Column, at.Row)], skipFlags: false), strike];
    }

    /// <summary>As long as nothing happens, each question is answered only once.</summary>
    /// <param name="player">Whose enemies.</param>
    /// <param name="mover">Who is about to go: he will no longer be in the way where he stands, and any tile may be his. Without him everybody stays, as if the turn ended now.</param>
    /// <param name="plan">What is done first; then everybody stays where he is.</param>
    /// <returns>One for each enemy that is on the board now. None when there is no next turn, or it cannot be tried out.</returns>
    public IReadOnlyList<ZoneOfTerror> Find(EntityId player, IEntity? mover = null, params IReadOnlyList<IInputMessage> plan)
    {
        if (!_battle.IsMatchRunning()) return [];
        if (_changes != runner.Changes) _answers.Clear();
        _changes = runner.Changes;
        var question = Write(player, mover, plan);
        if (!_answers.TryGetValue(question, out var answer)) _answers.Add(question, answer = TryOut(player, mover, plan));
        return answer;
    }

    /// <summary>What each enemy who reaches the tile could do to the unit if it stood there. Whoever can do it no harm, or is not known to, is left out.</summary>
    /// <inheritdoc cref="Find"/>
    public List<ForeseenStrike> FindStrikes(IEntity unit, IEntity tile, EntityId player, IEntity? mover = null, params IReadOnlyList<IInputMessage> plan)
    {
        var zones = Find(player, mover, plan);
        // Something else may have been asked since.
        if (zones.Count > 0 && _lastTried != Write(player, mover, plan)) TryOut(player, mover, plan);
        // The ground may kill him where he stands, and he is about to leave it. Luck may spare him, too.
        if (zones.Count > 0 && Next is { } next && _spared != unit.Id && (next.Get(unit.Id) is not { } there || there.IsDead(next))) TryOut(player, mover, plan, spared: unit.Id);
        List<ForeseenStrike> strikes = [.. zones.Where(zone => zone.Reaches(tile)).Select(zone => FindStrike(unit, tile, zone)).OfType<ForeseenStrike>()];
        // These shots fall as that turn begins, so in the battle that was tried out they have fallen.
        foreach (var marksman in Threats.GetMarksmen(_battle, unit))
            if (marksman.IsEnemy(unit, _battle) && !_killed.Contains(marksman.Id) && runner.Forecast.PredictShots(unit, tile, marksman) is { } shot) strikes.Add(new(marksman, ActiveAbilityType.HeavyRailRifle, shot.Most));
        return strikes;
    }

    /// <summary>Who could take aim at the unit in the enemies' next turn, wherever it stands. The shot comes a turn later, and whoever aims at it already is left out.</summary>
    /// <inheritdoc cref="Find"/>
    public List<IEntity> FindMarksmen(IEntity unit, EntityId player, IEntity? mover = null, params IReadOnlyList<IInputMessage> plan)
    {
        var zones = Find(player, mover, plan);
        if (zones.Count == 0) return [];
        if (_lastTried != Write(player, mover, plan)) TryOut(player, mover, plan);
        var aiming = Threats.GetMarksmen(_battle, unit).ToList();
        return [.. zones.Select(zone => zone.Unit!).Where(enemy => enemy.IsUnit() && !aiming.Contains(enemy) && Next?.Get(enemy.Id) is { } then && !then.IsDead(Next) && Has(then, ActiveAbilityType.HeavyRailRifle))];
    }

    /// <summary>As in the last question that was tried out.</summary>
    public ForeseenStrike? FindStrike(IEntity unit, IEntity tile, ZoneOfTerror zone)
    {
        var state = _next!.Match.GetState();
        if (state.Get(unit.Id) is not { } struck || struck.IsDead(state) || state.Get(zone.Unit!.Id) is not { } enemy || enemy.IsDead(state)) return null;
        // Who cannot go has no places to go to, and strikes all the same.
        List<IEntity> places = [.. (zone.MovableTiles ?? []).Select(place => state.Get(place.Id)).Append(enemy.GetMainTile(state)).OfType<IEntity>().Distinct()];
        // Whoever stands where somebody comes up is thrown aside first.
        if (places is [var only] && only.Id == tile.Id) places = [.. only.TileNeighbours(state)];
        return _next.Forecast.PredictStrike(struck, state.Get(tile.Id)!, enemy, places) is var (ability, most, later) ? new(zone.Unit, ability, most, later) : null;
    }

    /// <summary>As in the last question that was tried out, but with these out of everybody's way as well.</summary>
    public IReadOnlyList<ZoneOfTerror> Without(IReadOnlyCollection<EntityId> leaving)
    {
        var state = _next!.Match.GetState();
        foreach (var id in leaving)
            if (state.Get(id) is { } unit && !unit.IsDead(state))
            {
                _next.OperationProcessor.RemoveUnitFromTiles(unit, removeTileFromUnit: true);
                // Whom he has provoked is held only as long as he stays beside him.
                foreach (var other in state.GetPool(EntityPool.AliveUnits))
                    if (other.TryGetBondEffect(state, EffectType.Taunted_OnlySpecificTargets, unit) is { } taunt) _next.OperationProcessor.RemoveEffect(taunt);
            }
        if (leaving.Count > 0) _next.OperationProcessor.RefreshEffects(new RefreshEffectOptions(RefreshEffectType.Automatically, RefreshEffectTrigger.UnitPositionChanged));
        _placesOfFallen.Clear();
        foreach (var unit in _battle.GetPool(EntityPool.AliveUnits))
        {
            if (unit.IsEnemy(_player, _battle) || state.Get(unit.Id) is { } then && !then.IsDead(state) || unit.GetMainTile(_battle) is not { } place) continue;
            var placeThen = state.Get(place.Id)!;
            _placesOfFallen.Add(placeThen);
            // The ground may not break there.
            placeThen.GetComponent<TileMovementComponent>().WalkableType = place.GetComponent<TileMovementComponent>().WalkableType;
        }
        _next.InvalidateCaches();

        List<ZoneOfTerror> zones = [];
        foreach (var unit in state.GetPool(EntityPool.AliveUnits))
        {
            if (_battle.Get(unit.Id) is not { } enemy || !unit.IsEnemy(_player, state)) continue;
            if (unit.GetMainTile(state) is not { } place)
            {
                if (FindZoneOfAbsent(unit, state) is { } below) zones.Add(InBattle(enemy, below));
                continue;
            }
            ZoneOfTerror zone;
            if (unit.IsMultiTileUnit()) zone = FindZoneOfLarge(unit, state);
            else
            {
                zone = _next.InternalBattleQuery.GetZoneOfTerror(unit);
                if (zone.MovableTiles == null) AddAbilities(unit, zone, [place]);
                else
                {
                    AddFurtherPlaces(unit, zone, state);
                    AddFlight(unit, zone, state);
                    AddThoseWhoMayBecomeTargets(unit, zone, state);
                }
            }
            AddThoseBeside(unit, zone, state);
            zones.Add(InBattle(enemy, zone));
        }
        // Whoever nobody strikes may live on, though fire or poison would kill him now. Those who leave are out of his way, too.
        foreach (var unit in _battle.GetPool(EntityPool.AliveUnits))
        {
            if (!unit.IsEnemy(_player, _battle) || _killed.Contains(unit.Id) || unit.IsMultiTileUnit() || zones.Exists(zone => zone.Unit == unit)) continue;
            if (!_zonesBefore.TryGetValue(unit.Id, out var before))
            {
                if (unit.GetMainTile(_battle) == null) continue;
                _zonesBefore.Add(unit.Id, before = runner.InternalBattleQuery.GetZoneOfTerror(unit));
            }
            var zone = state.Get(unit.Id) is { } fallen && fallen.GetMainTile(state) != null ? InBattle(unit, _next.InternalBattleQuery.GetZoneOfTerror(fallen)) : new() { Unit = unit };
            zone.Merge(before);
            zones.Add(zone);
        }
        foreach (var machine in state.GetPool(EntityPool.AliveMachines))
            if (_battle.Get(machine.Id) is { } enemy && machine.IsEnemy(_player, state)) zones.Add(InBattle(enemy, _next.InternalBattleQuery.GetMachineZoneOfTerror(machine)));
        AddShotsThatFollow(zones, state);
        return zones;
    }

    /// <summary>Whoever is aimed at cannot walk away from the shot.</summary>
    private void AddShotsThatFollow(List<ZoneOfTerror> zones, IMatchState state)
    {
        foreach (var unit in _battle.GetPool(EntityPool.AliveUnits))
        {
            if (unit.IsEnemy(_player, _battle) || unit.GetMainTile(_battle) is not { } place) continue;
            foreach (var marksman in Threats.GetMarksmen(_battle, unit))
            {
                if (zones.Find(zone => zone.Unit == marksman) is not { } zone) continue;
                var special = zone.AttackableTilesSpecial ??= [];
                special.Add(_battle.Get(state.Get(unit.Id).GetMainTileId(state)) ?? place);
                if (unit.Id == _mover) special.AddRange(runner.InternalBattleQuery.GetMovableTilesFor(unit));
            }
        }
    }

    /// <summary>As in the last question that was tried out, but with the unit on that tile.</summary>
    public IReadOnlyList<ZoneOfTerror> With(EntityId unit, EntityId tile)
    {
        var state = _next!.Match.GetState();
        if (state.Get(unit) is { } arriving && !arriving.IsDead(state) && state.Get(tile) is { } place && place.IsEmpty()) _next.OperationProcessor.SetUnitPosition(arriving, [place], resetPreviousTile: true);
        return Without([]);
    }

    /// <summary>Whether the last plan would kill the unit.</summary>
    public bool WouldFall(EntityId unit) => _killed.Contains(unit);

    private static string Write(EntityId player, IEntity? mover, IReadOnlyList<IInputMessage> plan) => $"{player} {mover?.Id} {string.Join(' ', plan)}";

    /// <param name="spared">Does not die before the enemies' turn.</param>
    private IReadOnlyList<ZoneOfTerror> TryOut(EntityId player, IEntity? mover, IReadOnlyList<IInputMessage> plan, EntityId? spared = null)
    {
        try
        {
            _lastTried = Write(player, mover, plan);
            (_player, _mover, _spared) = (player, mover?.Id ?? EntityId.NO_ENTITY, spared);
            _zonesBefore.Clear();
            Carry(plan);
            var state = _next!.Match.GetState();
            // He will stop elsewhere, so whom he would strike, stun or kill by stopping here is not held up by that.
            if (mover != null) state.Get(mover.Id)?.GetComponent<UnitFlagsComponent>().Add(UnitFlag.ArrivedAtFinalTile);
            if (state.GetCurrentPlayerEntityId() == player) _next.Apply(new EndTurnMessage());
            if (state.GetMatchTurn().CurrentTurnStage != TurnStage.Start) _next.Apply(new StartTurnMessage());
            if (_spared is { } alive) state.Get(alive)!.GetComponent<HealthComponent>().MinimumValue = _battle.Get(alive)!.GetComponent<HealthComponent>().MinimumValue;
            // Whoever was held back from a charge keeps the place at its end only until somebody acts.
            foreach (var tile in state.GetAllTiles()) tile.GetComponent<TileComponent>().ReservedFor = null;
            foreach (var tile in state.GetAllTiles())
                foreach (var effect in _loosened) tile.GetComponent<TileMovementComponent>().Blockers.Remove(effect);
            if (_hasLuckChosen) DistrustGround(state);
            LetHowl(state);
            // They go for whoever is nearest, and that changes with every step of theirs.
            foreach (var unit in state.GetPool(EntityPool.AliveUnits))
                if (unit.HasTriggeredAbility(TriggeredAbilityType.InstinctiveBehaviour) && !unit.HasEffect(state, EffectType.Taunted_OnlySpecificTargets, onlyActive: false)) unit.GetComponent<AttackComponent>().OnlyTargets.Clear();
            // Where somebody who is called will stand, luck decides.
            List<EntityId> called = [.. state.GetPool(EntityPool.AliveUnits).Where(unit => _battle.Get(unit.Id) == null).Select(unit => unit.Id)];
            var zones = Without(mover != null ? [mover.Id, .. called] : called);
            // Whoever is hurt as the turn begins may flee from whom he would not meet then.
            AddPlacesNow(zones, state, onlyReturned: !_hasLuckChosen && mover == null);
            return zones;
        }
        catch (Exception e) when (TrialBattle.IsFailure(e))
        {
            TrialBattle.Report(e, runner);
            _trial = null;
            return [];
        }
    }

    /// <summary>Whom luck has driven away may also stay, come back, or go another way. And whoever has fallen and come back elsewhere may as well live on where he is.</summary>
    private void AddPlacesNow(IReadOnlyList<ZoneOfTerror> zones, IMatchState state, bool onlyReturned)
    {
        foreach (var zone in zones)
        {
            if (zone.Unit is not { } enemy || !enemy.IsUnit() || enemy.IsMultiTileUnit() || enemy.GetMainTile(_battle) is not { } now || state.Get(enemy.Id) is not { } unit || unit.IsDead(state)
                || unit.GetMainTile(state) is not { } then || then.Id == now.Id || onlyReturned && !_returned.Any(effect => unit.HasEffect(state, effect, onlyActive: false) && !enemy.HasEffect(_battle, effect, onlyActive: false))) continue;
            var place = state.Get(now.Id)!;
            if (!place.IsEmpty())
            {
                zone.Merge(runner.InternalBattleQuery.GetZoneOfTerror(enemy));
                continue;
            }
            _next!.OperationProcessor.SetUnitPosition(unit, [place], resetPreviousTile: true);
            _next.InvalidateCaches();
            var other = _next.InternalBattleQuery.GetZoneOfTerror(unit);
            if (other.MovableTiles != null) AddPlaces(unit, other, _next.InternalBattleQuery.GetTilesToStrikeFrom(unit, unit.GetComponent<MovementComponent>().CurrentValue + 1));
            zone.Merge(InBattle(enemy, other));
        }
    }

    /// <summary>With luck a poisoned blow leaves something on the ground, and the ice that was there is gone.</summary>
    private void FindLoosened(IMatchState state)
    {
        foreach (var tile in _battle.GetAllTiles())
            foreach (var effect in tile.GetComponent<TileMovementComponent>().Blockers.Keys)
                if (!state.Get(tile.Id)!.GetComponent<TileMovementComponent>().Blockers.ContainsKey(effect)) _loosened.Add(effect);
    }

    /// <summary>
    /// What luck has laid on one tile might lie on another. It stops nobody for certain, and in the place of what stops somebody now it would let those pass who walk on it: spikes of ice put fires out.
    /// </summary>
    private void DistrustGround(IMatchState state)
    {
        UnitAffinity? passing = null;
        foreach (var tile in state.GetAllTiles())
        {
            var (ground, before) = (tile.GetComponent<TileMovementComponent>(), _battle.Get(tile.Id)!.GetComponent<TileMovementComponent>());
            foreach (var (effect, blocker) in ground.Blockers.ToList())
            {
                if (before.Blockers.ContainsKey(effect)) continue;
                passing ??= blocker.ExceptAffinity;
                ground.Blockers.Remove(effect);
            }
        }
        if (passing == null) return;
        foreach (var tile in state.GetAllTiles())
        {
            var ground = tile.GetComponent<TileMovementComponent>();
            foreach (var (effect, blocker) in ground.Blockers.ToList())
                if (blocker.ExceptAffinity == null) ground.Blockers[effect] = blocker with { ExceptAffinity = passing };
        }
    }

    /// <summary>Before they go, some take away what would hold them up.</summary>
    private void LetHowl(IMatchState state)
    {
        if (!state.GetPool(EntityPool.AliveUnits).Any(unit => unit.IsEnemy(_player, state) && Has(unit, ActiveAbilityType.WarHowl))) return;
        foreach (var unit in state.GetPool(EntityPool.AliveUnits))
            if (unit.IsEnemy(_player, state) && !unit.HasTrait(UnitTrait.Unstoppable)) _next!.OperationProcessor.AddTrait(unit, UnitTrait.Unstoppable, isTemporary: true);
    }

    /// <summary>Enemies who may block a blow, or may not, do what saves them.</summary>
    private void Carry(IReadOnlyList<IInputMessage> plan)
    {
        _loosened.Clear();
        var killed = 0;
        if (plan.Count > 0)
        {
            Play(whateverCan: true);
            killed = _killed.Count;
            FindLoosened(_next!.Match.GetState());
        }
        Play(whateverCan: false);
        if (_killed.Count > 0 && killed <= _killed.Count) Play(whateverCan: true);
        _random.Begin(0, highest: false, onlyCertain: true);

        void Play(bool whateverCan)
        {
            _random.Begin(0, highest: false, whateverCan, onlyCertain: !whateverCan);
            _next = (_trial ??= new(runner, _random)).Stand();
            if (_spared is { } alive) _next.Match.GetState().Get(alive)!.GetComponent<HealthComponent>().MinimumValue = 1;
            foreach (var message in plan) _next.Apply(message);
            _hasLuckChosen = _random.HasChosen;
            _killed.Clear();
            var state = _next.Match.GetState();
            foreach (var unit in _battle.GetPool(EntityPool.AliveUnits))
                if (unit.IsEnemy(_player, _battle) && (state.Get(unit.Id) is not { } after || after.IsDead(state))) _killed.Add(unit.Id);
        }
    }

    /// <summary>Enemies make room for each other, and help each other on. Whoever is bound may fall in his own turn.</summary>
    private void AddFurtherPlaces(IEntity unit, ZoneOfTerror zone, IMatchState state)
    {
        var lifted = Lift(state, friend => friend.Id != unit.Id && friend.IsEnemy(_player, state) && !friend.HasTrait(UnitTrait.Stationary) && friend.GetStat(StatType.Movement, StatPart.Initial) > 0);
        AddPlaces(unit, zone, _next!.InternalBattleQuery.GetTilesToStrikeFrom(unit, unit.GetComponent<MovementComponent>().CurrentValue + FindHelp(unit, state)));
        AddSecondWay(unit, zone);
        SetDown(lifted);
    }

    /// <summary>Some strike only those who are weakened or marked, and who is not yet may be by then.</summary>
    private void AddThoseWhoMayBecomeTargets(IEntity unit, ZoneOfTerror zone, IMatchState state)
    {
        if (!unit.GetComponent<ActiveAbilityComponent>().Abilities.Any(ability => ability.CanCurrentlyBeUsed && !StaticBattleRules.ActiveAbility.IsRegularAttack(ability.AbilityName)
            && _next!.InternalBattleQuery.GetAbilityTargetingOptions(ability.AbilityName) is { IsEnemyTargeting: true } options && (options.Rules & TargetingRule.TargetMatchesDynamicRule) != 0)) return;
        var lifted = Lift(state, other => other.IsEnemy(unit, state));
        AddAbilities(unit, zone, zone.MovableTiles!);
        SetDown(lifted);
    }

    /// <summary>What holds those who stand in it tears when they leave.</summary>
    private static List<Lifted> Lift(IMatchState state, Predicate<IEntity> isMeant)
    {
        List<Lifted> lifted = [];
        foreach (var unit in state.GetPool(EntityPool.AliveUnits))
            if (!unit.IsMultiTileUnit() && isMeant(unit) && unit.GetMainTile(state) is { } tile)
            {
                var (place, ground) = (tile.GetComponent<TileContentComponent>(), tile.GetComponent<TileMovementComponent>());
                lifted.Add(new(place, place.ContentId, ground, ground.Blockers));
                place.ContentId = EntityId.NO_ENTITY;
                if (ground.Blockers.Count > 0) ground.Blockers = new(ground.Blockers.Where(blocker => blocker.Value.Type != TileBlockingType.EnterAndExit));
            }
        return lifted;
    }

    private static void SetDown(List<Lifted> lifted)
    {
        foreach (var (place, foot, ground, blockers) in lifted) (place.ContentId, ground.Blockers) = (foot, blockers);
    }

    /// <summary>How much farther somebody's war cry drives the unit.</summary>
    private int FindHelp(IEntity unit, IMatchState state)
    {
        var most = 0;
        foreach (var friend in state.GetPool(EntityPool.AliveUnits))
        {
            if (!friend.IsEnemy(_player, state)) continue;
            foreach (var type in _driving)
                if (Has(friend, type) && _next!.AbilitiesDatabase.GetActive(type) is { } cry && (cry switch
                {
                    DaGreatHurrokAbility ability => ability.GetPeople(friend),
                    HurrokAbility ability => ability.GetBuffedUnitsSelector(),
                    _ => null,
                })?.Select(new(caster: friend, owner: friend, actor: friend)).Contains(unit) == true)
                    most = Math.Max(most, cry.Config.GetNumberConstant(AbilityConstantType.extraMovement));
        }
        return most;
    }

    private void AddPlaces(IEntity unit, ZoneOfTerror zone, OrderedSet<IEntity> further)
    {
        further.RemoveWhere(zone.MovableTiles!.Contains);
        if (further.Count == 0) return;
        (zone.AttackableTilesNormal ??= []).AddRange(_next!.AttackQuery.GetAllTilesInNormalAttackRange(unit, further));
        AddAbilities(unit, zone, further);
        zone.MovableTiles!.AddRange(further);
    }

    private void AddAbilities(IEntity unit, ZoneOfTerror zone, OrderedSet<IEntity> places) =>
        (zone.AttackableTilesSpecial ??= []).AddRange(_next!.AttackQuery.GetAllTilesInAbilityRange(unit, places, includeNormalAttack: false));

    /// <summary>Some have their turn back once they have done something beside an enemy.</summary>
    private void AddSecondWay(IEntity unit, ZoneOfTerror zone)
    {
        if (!Has(unit, ActiveAbilityType.FightingRetreat)) return;
        OrderedSet<IEntity> further = [];
        foreach (var tile in zone.MovableTiles!)
            if (_next!.InternalBattleQuery.GetAdjacentEnemies(tile, unit).Count > 0) further.AddRange(_next.InternalBattleQuery.GetMovableTilesFor(unit, tile, ignoreFlags: true));
        AddPlaces(unit, zone, further);
    }

    /// <summary>Some strike beside any friend, wherever that one has gone or leapt before.</summary>
    private void AddFlight(IEntity unit, ZoneOfTerror zone, IMatchState state)
    {
        if (!Has(unit, ActiveAbilityType.ExemplarOfTheMesharo)) return;
        var special = zone.AttackableTilesSpecial ??= [];
        OrderedSet<IEntity> landings = [];
        foreach (var friend in state.GetPool(EntityPool.AliveUnits))
        {
            if (friend.Id == unit.Id || !friend.IsEnemy(_player, state) || friend.GetMainTile(state) is not { } place) continue;
            OrderedSet<IEntity> places = [place, .. _next!.InternalBattleQuery.GetTilesToStrikeFrom(friend)];
            if (_leaping.Any(leap => Has(friend, leap)))
            {
                // Whoever is struck so has both beside him.
                var struck = _next.AttackQuery.GetAllTilesInAbilityRange(friend, places, includeNormalAttack: false);
                special.AddRange(struck);
                foreach (var tile in struck)
                    if (tile.GetUnit(state).IsEnemy(unit, state)) places.AddRange(tile.TileNeighbours(state).Where(beside => beside.IsWalkable()));
            }
            foreach (var tile in places) landings.AddRange(tile.TileNeighbours(state).Where(beside => beside.IsWalkable()));
        }
        special.AddRange(_next!.AttackQuery.GetAllTilesInNormalAttackRange(unit, landings));
    }

    /// <summary>Whoever is off the board comes back in its next turn and strikes from there: where it has marked a tile, or else beside anybody, wherever he is.</summary>
    /// <returns>None for those who are away for another reason.</returns>
    private ZoneOfTerror? FindZoneOfAbsent(IEntity unit, IMatchState state)
    {
        OrderedSet<IEntity> marked = [.. state.GetAllTiles().Where(tile => tile.HasBondEffect(state, EffectType.TunnelingHorror_PendingSummon, unit))];
        if (marked.Count == 0 && !_returning.Exists(effect => unit.HasEffect(state, effect, onlyActive: false))) return null;
        OrderedSet<IEntity> places = marked.Count > 0 && !marked.Any(tile => MayBeTaken(tile, unit, state)) ? marked : [.. state.GetAllTiles().Where(tile => tile.IsWalkable())];
        // It throws aside whoever stands on the mark.
        return new() { Unit = unit, AttackableTilesNormal = _next!.AttackQuery.GetAllTilesInNormalAttackRange(unit, places), AttackableTilesSpecial = marked, MovableTiles = places };
    }

    /// <summary>Some cannot be thrown aside, and the enemy's own friends may go there before.</summary>
    private bool MayBeTaken(IEntity mark, IEntity unit, IMatchState state)
    {
        if (!IsFree(mark) && (mark.GetUnit(state) == null || !mark.TileNeighbours(state).Any(IsFree))) return true;
        foreach (var other in state.GetPool(EntityPool.AliveUnits))
            if (other.Id != unit.Id && !other.IsDisplaceable() && (other.GetTiles(state).Contains(mark) || other.IsEnemy(_player, state) && other.GetMainTile(state) != null && _next!.InternalBattleQuery.GetTilesToStrikeFrom(other).Contains(mark))) return true;
        return false;

        bool IsFree(IEntity tile) => tile.CanAddUnit(state, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false);
    }

    /// <summary>Whoever has several feet strikes from each of them.</summary>
    private ZoneOfTerror FindZoneOfLarge(IEntity unit, IMatchState state)
    {
        ZoneOfTerror zone = new() { Unit = unit, AttackableTilesNormal = [], AttackableTilesSpecial = [], MovableTiles = [] };
        OrderedSet<UnitPosition> positions = [unit.GetUnitPosition(state), .. _next!.InternalBattleQuery.GetMovablePositionsFor(unit, ignoreFlags: true)];
        foreach (var position in positions) zone.MovableTiles.AddRange(position.Tiles!);
        foreach (var ability in unit.GetComponent<ActiveAbilityComponent>().Abilities)
        {
            if (!ability.CanCurrentlyBeUsed || StaticBattleRules.ActiveAbility.OnlyAnnounces(ability.AbilityName) || _next.AbilitiesDatabase.GetActive(ability.AbilityName) is not { } active || active.IsDisabled(unit))
                continue;
            var tiles = ability.AbilityName == unit.GetNormalAttackType() ? zone.AttackableTilesNormal : zone.AttackableTilesSpecial;
            foreach (var foot in zone.MovableTiles) tiles.AddRange(active.GetPossibleTargetTiles(unit, foot));
            if (active is not ABossBreathAbility breath) continue;
            foreach (var position in positions) tiles.AddRange(breath.ConeTiles().SelectTiles(new(caster: unit, casterTiles: position.Tiles)));
        }
        return zone;
    }

    private static bool Has(IEntity unit, ActiveAbilityType type) => unit.GetComponent<ActiveAbilityComponent>().GetOrNull(type)?.CanCurrentlyBeUsed == true;

    /// <summary>Abilities, and blows that come with a plain attack, mostly go on from whoever is struck to those beside him, and some from there.</summary>
    private void AddThoseBeside(IEntity unit, ZoneOfTerror zone, IMatchState state)
    {
        var special = zone.AttackableTilesSpecial ??= [];
        var (isAimedAtGround, jumps, isCarried) = (false, unit.HasTriggeredAbility(TriggeredAbilityType.LivingLightning), false);
        foreach (var ability in unit.GetComponent<ActiveAbilityComponent>().Abilities)
        {
            var active = _next!.AbilitiesDatabase.GetActive(ability.AbilityName);
            isAimedAtGround |= special.Count > 0 && !StaticBattleRules.ActiveAbility.OnlyAnnounces(ability.AbilityName) && _next.InternalBattleQuery.GetAbilityTargetingOptions(ability.AbilityName).IsTileTargeting && !active.BeginsWithCharge
                && (active is BarrelOfBrewAbility || active.GetPossibleAdditionalTargetTilesForDangerZone(unit, unit.GetMainTile(state), []) == null);
            jumps |= _jumping.Contains(ability.AbilityName);
            isCarried |= ability.CanCurrentlyBeUsed && active is DiveAttackAbilityBase or ALineChargeAbility;
        }
        HashSet<IEntity> reached = [.. special];
        if (isAimedAtGround)
            foreach (var tile in reached) special.AddRange(tile.TileNeighbours(state).Where(beside => beside.IsWalkable()));
        if (FindRangeOfPassives(unit) is { } range)
        {
            // Some of these blows fall where it stops, also behind whom it has struck.
            if (isCarried) reached.UnionWith(_next!.InternalBattleQuery.GetSurroundingTiles([.. special], range + 1));
            reached.UnionWith(zone.AttackableTilesNormal ?? []);
            if (zone.MovableTiles is { Count: > 0 } places) reached.UnionWith(_next!.InternalBattleQuery.GetSurroundingTiles([.. places], range));
            special.AddRange(reached);
        }
        foreach (var (ability, ground) in _strikingGround)
            if (Has(unit, ability)) special.AddRange(state.GetAllTiles().Where(tile => tile.HasEffect(state, ground, onlyActive: false)));
        // Whoever has several feet is struck on all of them. Friends are struck to free them from a cage.
        Dictionary<IEntity, List<IEntity>> targets = [];
        foreach (var place in _placesOfFallen) targets[place] = [place];
        foreach (var other in state.GetPool(EntityPool.AliveUnits))
            if ((other.IsEnemy(unit, state) || other.HasEnemyShield() || _next!.InternalBattleQuery.AreUnitsFriendlyPossessedUnits(unit, other)) && other.GetTiles(state) is var feet)
                foreach (var foot in feet) targets[foot] = feet;
        HashSet<IEntity> known = [];
        Queue<IEntity> struck = [];
        foreach (var tile in targets.Keys)
            if (reached.Contains(tile)) Strike(tile);
        // Its arc also takes the way over machines of the own side.
        if (Has(unit, ActiveAbilityType.ArcScourge))
            foreach (var friend in state.GetPool(EntityPool.AliveUnits))
                if (friend.Id != unit.Id && friend.IsMechanical() && friend.GetTiles(state) is var feet)
                    foreach (var foot in feet) targets.TryAdd(foot, feet);
        // Whoever is thrown hurts others where he lands, and a spear from afar may come out two tiles behind.
        if (Has(unit, ActiveAbilityType.LivingBatteringRam) || unit.HasTriggeredAbility(TriggeredAbilityType.Skewer))
            foreach (var tile in struck) special.AddRange(_next!.InternalBattleQuery.GetSurroundingTiles(tile, 2));
        while (struck.TryDequeue(out var tile))
            foreach (var beside in tile.TileNeighbours(state))
            {
                if (!beside.IsWalkable()) continue;
                special.Add(beside);
                if (jumps && targets.ContainsKey(beside)) Strike(beside);
            }

        void Strike(IEntity tile)
        {
            foreach (var foot in targets[tile])
                if (known.Add(foot)) struck.Enqueue(foot);
        }
    }

    /// <returns>None when it has a plain attack and nothing else that strikes.</returns>
    private int? FindRangeOfPassives(IEntity unit)
    {
        int? range = unit.GetNormalAttackType() != _next!.Configuration!.DefaultActiveAbility ? 1 : null;
        foreach (var ability in unit.GetComponent<TriggeredAbilityComponent>().Abilities)
            if (_next.AbilitiesDatabase.GetConfig(ability.Type) is { } numbers && (_damage.Any(numbers.Variables.ContainsKey) || _shareOfDamage.Any(numbers.Constants.ContainsKey)))
                range = Math.Max(range ?? 1, numbers.Constants.ContainsKey(AbilityConstantType.range) ? numbers.GetNumberConstant(AbilityConstantType.range) : 1);
        return range;
    }

    private ZoneOfTerror InBattle(IEntity enemy, ZoneOfTerror zone) => new()
    {
        Unit = enemy, AttackableTilesNormal = InBattle(zone.AttackableTilesNormal), AttackableTilesSpecial = InBattle(zone.AttackableTilesSpecial), MovableTiles = InBattle(zone.MovableTiles),
    };

    private OrderedSet<IEntity>? InBattle(OrderedSet<IEntity>? tiles) => tiles == null ? null : [.. tiles.Select(tile => _battle.Get(tile.Id)).OfType<IEntity>()];

    private readonly record struct Lifted(TileContentComponent Place, EntityId Foot, TileMovementComponent Ground, OrderedDictionary<EntityId, TileBlocker> Blockers);
}
