using KalnBattle.AI;
using KalnCore;

namespace KalnBattle;

/// <summary>The strongest single attack of an enemy on a unit.</summary>
/// <param name="Ability">The ability that the enemy would use, which may be its normal attack.</param>
/// <param name="Later">The additional damage of the ability's effects, such as fire, at the start of the unit's next turn.</param>
/// <param name="Afar">The greatest damage of attacks after which the enemy doesn't stand next to the unit, so that others have room there.</param>
/// <param name="IsOnItsWay">Whether the enemy aims at the unit already, and needs no turn for the attack.</param>
public readonly record struct ForeseenStrike(IEntity Enemy, ActiveAbilityType Ability, int Most, int Later = 0, int Afar = 0, bool IsOnItsWay = false)
{
    public int Whole => Most + Later;
}

/// <summary>The greatest damage that enemies could do to a unit together.</summary>
/// <param name="Bursts">The exploding enemies among them; null without any.</param>
/// <param name="Later">The part of the damage that comes at the start of the unit's own turn, for instance from a fire. Several fires burn it only once.</param>
public readonly record struct ForeseenLoss((IEntity First, int Count, int Most, int Later)? Bursts, List<ForeseenStrike> Strikes, int Most, int Later);

/// <summary>
/// Finds the tiles that enemies could attack in their next turn. A second battle, a copy of the current one, ends the player's turn first, because slowed or bound enemies may be free again by then, and abilities ready. Unlikely outcomes, such as extra hits, are left out there.
/// </summary>
public sealed class EnemyReach(KalnRunner runner)
{
    /// <summary>Values that show that a passive ability deals damage.</summary>
    private static readonly AbilityVariableType[] _damage = [AbilityVariableType.dmg, AbilityVariableType.minDmg, AbilityVariableType.dmgPct, AbilityVariableType.extraDmgPct];
    private static readonly AbilityConstantType[] _shareOfDamage = [AbilityConstantType.dmgPct, AbilityConstantType.extraDmgPct];

    /// <summary>Abilities that spread from the target to adjacent units, and on from there.</summary>
    private static readonly HashSet<ActiveAbilityType> _jumping =
    [
        ActiveAbilityType.ArcScourge, ActiveAbilityType.ChainLightning, ActiveAbilityType.CursedArrow, ActiveAbilityType.DarkDragon, ActiveAbilityType.DarkTalonStrike,
        ActiveAbilityType.GavrusksPlagueWind, ActiveAbilityType.KissOfDeath, ActiveAbilityType.PlagueWind, ActiveAbilityType.SilentDeath,
        ActiveAbilityType.StormOfWrath, ActiveAbilityType.SwordStorm,
    ];

    /// <summary>Abilities that hurt nobody but the unit at which they are aimed.</summary>
    private static readonly HashSet<ActiveAbilityType> _meantForOne =
    [
        ActiveAbilityType.BarkBlast, ActiveAbilityType.BloodyFury, ActiveAbilityType.CordClaw, ActiveAbilityType.FlailSwing, ActiveAbilityType.ForHonor, ActiveAbilityType.Grudgemaul,
        ActiveAbilityType.HellfireShells, ActiveAbilityType.HeraldOfTheApocalypse, ActiveAbilityType.HolyBolt, ActiveAbilityType.IncendiaryShells, ActiveAbilityType.LifeSteal,
        ActiveAbilityType.MightFromBelow, ActiveAbilityType.MortisRound, ActiveAbilityType.PinDown, ActiveAbilityType.PsychicMaelstrom, ActiveAbilityType.RazorClaws, ActiveAbilityType.SlayMaimSear,
        ActiveAbilityType.SpiritLeech, ActiveAbilityType.StormOfFlensingBlades, ActiveAbilityType.TongueStrike, ActiveAbilityType.Ulcrath, ActiveAbilityType.WormAttack,
    ];

    /// <summary>Abilities that hit all units on tiles with an effect, wherever the tiles are.</summary>
    private static readonly (ActiveAbilityType Ability, EffectType Ground)[] _strikingGround =
        [(ActiveAbilityType.Stormcaller, EffectType.Ice), (ActiveAbilityType.CallToDarkness, EffectType.Darkness)];

    /// <summary>Effects on units that are off the board and can return on any free tile.</summary>
    private static readonly List<EffectType> _returning = [EffectType.Burrowers_Hidden, EffectType.FlarretsStrike_TeleportingIn];

    /// <summary>Abilities that let certain friends of the caster move farther.</summary>
    private static readonly ActiveAbilityType[] _driving = [ActiveAbilityType.DaGreatHurrok, ActiveAbilityType.Hurrok];

    /// <summary>Abilities that carry the caster to its target, farther than it could walk.</summary>
    private static readonly ActiveAbilityType[] _leaping =
    [
        ActiveAbilityType.BlackRage, ActiveAbilityType.Brem_StoopingFalcon, ActiveAbilityType.GrapnelLauncher, ActiveAbilityType.HammerOfWrath, ActiveAbilityType.HeroicFusillade,
        ActiveAbilityType.Kaln_StoopingFalcon, ActiveAbilityType.LightOfCaldreth, ActiveAbilityType.RammingSpeed, ActiveAbilityType.SkyStrike, ActiveAbilityType.SlashingDive,
        ActiveAbilityType.ThunderousAssault, ActiveAbilityType.TournamentCharge, ActiveAbilityType.UnstoppableMomentumReworked,
    ];

    private readonly IMatchState _battle = runner.Match.GetState();
    private readonly StrikingRoom _room = new(runner.Match.GetState());
    private readonly BattleForecast.ExpectedOutcome _random = new();
    private readonly Dictionary<string, IReadOnlyList<ZoneOfTerror>> _answers = [];
    /// <summary>Effects on units that have revived after their death.</summary>
    private static readonly EffectType[] _returned = [EffectType.EchoesFromTheVoid_Revive_Done, EffectType.TimeFlux_Revive_Done];

    private readonly HashSet<EntityId> _killed = [];

    /// <summary>The tiles of the player's units that seem to die before the enemies' turn, but may survive.</summary>
    private readonly HashSet<IEntity> _placesOfFallen = [];

    /// <summary>The current zones of the enemies that seem to die before their turn in the last trial.</summary>
    private readonly Dictionary<EntityId, ZoneOfTerror> _zonesBefore = [];

    /// <summary>Effects that block tiles now, but may be gone after the last plan.</summary>
    private readonly HashSet<EntityId> _loosened = [];
    private int _changes = -1;
    private string _lastTried = "";

    /// <summary>Whether the last plan had random choices, so that it could have other results.</summary>
    private bool _hasLuckChosen;
    private EntityId _player, _mover;

    /// <summary>What the units had left just before the enemies' turn in the last trial.</summary>
    private readonly LeftListener _left = new();

    /// <summary>The unit that was kept alive until the enemies' turn.</summary>
    private EntityId? _spared;
    private TrialBattle? _trial;
    private KalnRunner? _next;

    /// <summary>The state at the start of the enemies' turn in the last trial; null before the first trial.</summary>
    public IMatchState? Next => _next?.Match.GetState();

    public static bool MayStillMove(IEntity unit) => unit.CanMove() && !unit.HasTrait(UnitTrait.Stationary) && !unit.HasFlag(UnitFlag.ArrivedAtFinalTile) && !unit.HasFlag(UnitFlag.TurnFinished);

    public static IReadOnlyList<IInputMessage> PlanStrike(IMatchState state, IEntity unit, IEntity from, IEntity target, ActiveAbilityType ability)
    {
        ActiveAbilityMessage strike = new(unit.Id, target.Id, ability, skipFlags: false);
        var at = from.GetPosition(state);
        return from == unit.GetMainTile(state) ? [strike] : [new MoveUnitMessage(unit.Id, [new(at.Column, at.Row)], skipFlags: false), strike];
    }

    /// <summary>Finds the zones of all enemies. The answers are cached until the battle changes.</summary>
    /// <param name="player">The player whose enemies are meant.</param>
    /// <param name="mover">The unit that is about to move. It no longer blocks its current tile, and may stand on any tile later. When it is null, all units stay, as if the turn ended now.</param>
    /// <param name="plan">The messages that are carried out first. No unit moves after them.</param>
    /// <returns>One zone for each enemy on the board; empty when there is no next turn, or when it cannot be tried.</returns>
    public IReadOnlyList<ZoneOfTerror> Find(EntityId player, IEntity? mover = null, params IReadOnlyList<IInputMessage> plan)
    {
        if (!_battle.IsMatchRunning()) return [];
        if (_changes != runner.Changes)
        {
            _answers.Clear();
            _room.Forget();
        }
        _room.Leaving = mover?.Id;
        _changes = runner.Changes;
        var question = Write(player, mover, plan);
        if (!_answers.TryGetValue(question, out var answer)) _answers.Add(question, answer = TryOut(player, mover, plan));
        return answer;
    }

    /// <summary>Finds the strongest attack of each enemy that reaches the tile on a unit that stands there. Enemies without any harmful attack are left out.</summary>
    /// <inheritdoc cref="Find"/>
    public List<ForeseenStrike> FindStrikes(IEntity unit, IEntity tile, EntityId player, IEntity? mover = null, params IReadOnlyList<IInputMessage> plan)
    {
        var zones = Find(player, mover, plan);
        // Another search may have changed the second battle since then.
        if (zones.Count > 0 && _lastTried != Write(player, mover, plan)) TryOut(player, mover, plan);
        // The unit may die on its current tile in the second battle, although it is about to leave it, or may be lucky. So the turn is repeated with the unit kept alive.
        if (zones.Count > 0 && Next is { } next && _spared != unit.Id && (next.Get(unit.Id) is not { } there || there.IsDead(next))) TryOut(player, mover, plan, spared: unit.Id);
        List<ForeseenStrike> strikes = [.. zones.Where(zone => zone.Reaches(tile)).Select(zone => FindStrike(unit, tile, zone)).OfType<ForeseenStrike>()];
        // Announced blows and these shots fall at the start of the enemies' turn, so they are already over in the second battle.
        foreach (var (enemy, ability, most) in runner.Forecast.PredictAnnounced(unit, tile, plan)) strikes.Add(new(enemy, ability, most, IsOnItsWay: true));
        foreach (var marksman in Threats.GetMarksmen(_battle, unit))
            if (marksman.IsEnemy(unit, _battle) && !_killed.Contains(marksman.Id) && runner.Forecast.PredictShots(unit, tile, marksman) is { } shot) strikes.Add(new(marksman, ActiveAbilityType.HeavyRailRifle, shot.Most, IsOnItsWay: true));
        return strikes;
    }

    /// <summary>The greatest damage that all enemies together could do to the unit on the tile.</summary>
    /// <inheritdoc cref="Find"/>
    public ForeseenLoss FindLoss(IEntity unit, IEntity tile, EntityId player, IEntity? mover = null, params IReadOnlyList<IInputMessage> plan)
    {
        var strikes = FindStrikes(unit, tile, player, mover, plan);
        var zones = Find(player, mover, plan);
        // Mines set each other off, so they are foreseen together.
        var bursts = runner.Forecast.PredictBurstsOf(unit, tile, [.. zones.Where(zone => zone.Reaches(tile)).Select(zone => zone.Unit!)]);
        if (bursts != null) strikes.RemoveAll(it => !StaticBattleRules.ActiveAbility.IsRegularAttackThatNeedAttackStat(it.Enemy.GetNormalAttackType()));
        var (most, later) = _room.FindMost(tile, zones, strikes, bursts?.Later ?? 0);
        return new(bursts, strikes, most + (bursts?.Most ?? 0), later);
    }

    /// <summary>How many of the zones' enemies can strike the tile in the same turn. The others that reach it find no free place around it.</summary>
    public int CountStrikers(IEntity tile, IReadOnlyList<ZoneOfTerror> zones) => _room.Count(tile, zones);

    /// <summary>
    /// Finds the enemies that could start to aim at the unit in their next turn, wherever it stands. Their shots come one turn later. Enemies that already aim at the unit are left out.
    /// </summary>
    /// <inheritdoc cref="Find"/>
    public List<IEntity> FindMarksmen(IEntity unit, EntityId player, IEntity? mover = null, params IReadOnlyList<IInputMessage> plan)
    {
        var zones = Find(player, mover, plan);
        if (zones.Count == 0) return [];
        if (_lastTried != Write(player, mover, plan)) TryOut(player, mover, plan);
        var aiming = Threats.GetMarksmen(_battle, unit).ToList();
        return [.. zones.Select(zone => zone.Unit!).Where(enemy => enemy.IsUnit() && !aiming.Contains(enemy) && Next?.Get(enemy.Id) is { } then && !then.IsDead(Next) && Has(then, ActiveAbilityType.HeavyRailRifle))];
    }

    /// <summary>The strongest attack of the zone's enemy on the unit, in the state of the last trial; null when there is none.</summary>
    public ForeseenStrike? FindStrike(IEntity unit, IEntity tile, ZoneOfTerror zone)
    {
        var state = _next!.Match.GetState();
        if (state.Get(unit.Id) is not { } struck || struck.IsDead(state) || state.Get(zone.Unit!.Id) is not { } enemy || enemy.IsDead(state)) return null;
        // An enemy that cannot move can still attack from its own tile.
        List<IEntity> places = [.. (zone.MovableTiles ?? []).Select(place => state.Get(place.Id)).Append(enemy.GetMainTile(state)).OfType<IEntity>().Distinct()];
        // The only place is the unit's own tile, where the enemy will come up. It pushes the unit aside first, so the attack comes from next to the tile.
        if (places is [var only] && only.Id == tile.Id) places = [.. only.TileNeighbours(state)];
        return _next.Forecast.PredictStrike(struck, state.Get(tile.Id)!, enemy, places, zone.Footholds?.FindPosition(tile)) is var (ability, most, later, afar) ? new(zone.Unit, ability, most, later, afar) : null;
    }

    /// <summary>The zones in the state of the last trial, but without these units on the board.</summary>
    public IReadOnlyList<ZoneOfTerror> Without(IReadOnlyCollection<EntityId> leaving)
    {
        var state = _next!.Match.GetState();
        foreach (var id in leaving)
            if (state.Get(id) is { } unit && !unit.IsDead(state))
            {
                _next.OperationProcessor.RemoveUnitFromTiles(unit, removeTileFromUnit: true);
                // A taunted unit is free as soon as the unit that taunted it has left.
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
            // Ground that breaks under the dead unit in the second battle may stay whole.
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
        // Fire or poison seems to kill these enemies before their turn, but they may survive. So their current zones count, too.
        foreach (var unit in _battle.GetPool(EntityPool.AliveUnits))
        {
            if (!unit.IsEnemy(_player, _battle) || _killed.Contains(unit.Id) || unit.IsMultiTileUnit() || zones.Exists(zone => zone.Unit == unit)) continue;
            if (!_zonesBefore.TryGetValue(unit.Id, out var before))
            {
                if (unit.GetMainTile(_battle) == null) continue;
                _zonesBefore.Add(unit.Id, before = runner.InternalBattleQuery.GetZoneOfTerror(unit));
            }
            var zone = state.Get(unit.Id) is { } fallen && fallen.GetMainTile(state) is { } grave ? InBattle(unit, FindZoneOfFallen(fallen, grave)) : new() { Unit = unit };
            zone.Merge(before);
            zones.Add(zone);
        }
        foreach (var machine in state.GetPool(EntityPool.AliveMachines))
            if (_battle.Get(machine.Id) is { } enemy && machine.IsEnemy(_player, state)) zones.Add(InBattle(enemy, _next.InternalBattleQuery.GetMachineZoneOfTerror(machine)));
        AddShotsThatFollow(zones, state);
        AddAnnounced(zones);
        return zones;
    }

    /// <summary>Ways are searched for whoever stands on their first tile, so the fallen unit has to stand there again for a moment. Otherwise nobody would block its way.</summary>
    private ZoneOfTerror FindZoneOfFallen(IEntity fallen, IEntity grave)
    {
        var place = grave.GetComponent<TileContentComponent>();
        var content = place.ContentId;
        if (content == EntityId.NO_ENTITY) place.ContentId = fallen.Id;
        _next!.InvalidateCaches();
        var zone = _next.InternalBattleQuery.GetZoneOfTerror(fallen);
        place.ContentId = content;
        _next.InvalidateCaches();
        return zone;
    }

    /// <summary>Adds the tiles that enemies have announced to strike.</summary>
    private void AddAnnounced(List<ZoneOfTerror> zones)
    {
        foreach (var tile in _battle.GetAllTiles())
            foreach (var enemy in Threats.GetAiming(_battle, tile))
                if (zones.Find(zone => zone.Unit == enemy) is { } zone) (zone.AttackableTilesSpecial ??= []).Add(tile);
    }

    /// <summary>Adds the tiles of units that enemies already aim at, because these shots follow a unit wherever it goes.</summary>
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

    /// <summary>The zones in the state of the last trial, but with the unit on this tile.</summary>
    public IReadOnlyList<ZoneOfTerror> With(EntityId unit, EntityId tile)
    {
        var state = _next!.Match.GetState();
        if (state.Get(unit) is { } arriving && !arriving.IsDead(state) && state.Get(tile) is { } place && place.IsEmpty()) _next.OperationProcessor.SetUnitPosition(arriving, [place], resetPreviousTile: true);
        return Without([]);
    }

    /// <summary>The health and shield that the unit will have left before the enemies' next turn, by the last trial. Without one these are its present values.</summary>
    public int GetLeft(IEntity unit) => _left.Units.TryGetValue(unit.Id, out var left) ? left : LeftListener.Count(unit);

    /// <summary>Whether the last plan would kill the unit.</summary>
    public bool WouldFall(EntityId unit) => _killed.Contains(unit);

    private static string Write(EntityId player, IEntity? mover, IReadOnlyList<IInputMessage> plan) => $"{player} {mover?.Id} {string.Join(' ', plan)}";

    /// <param name="spared">A unit that is kept alive until the enemies' turn.</param>
    private IReadOnlyList<ZoneOfTerror> TryOut(EntityId player, IEntity? mover, IReadOnlyList<IInputMessage> plan, EntityId? spared = null)
    {
        try
        {
            _lastTried = Write(player, mover, plan);
            (_player, _mover, _spared) = (player, mover?.Id ?? EntityId.NO_ENTITY, spared);
            _zonesBefore.Clear();
            Carry(plan);
            var state = _next!.Match.GetState();
            // The unit will stop on another tile, so the enemies that it would hit, stun or kill by stopping here must stay free.
            if (mover != null) state.Get(mover.Id)?.GetComponent<UnitFlagsComponent>().Add(UnitFlag.ArrivedAtFinalTile);
            if (state.GetCurrentPlayerEntityId() == player) _next.Apply(new EndTurnMessage());
            if (state.GetMatchTurn().CurrentTurnStage != TurnStage.Start) _next.Apply(new StartTurnMessage());
            if (_spared is { } alive) state.Get(alive)!.GetComponent<HealthComponent>().MinimumValue = _battle.Get(alive)!.GetComponent<HealthComponent>().MinimumValue;
            // A tile that is reserved for the end of a charge becomes free as soon as another unit acts.
            foreach (var tile in state.GetAllTiles()) tile.GetComponent<TileComponent>().ReservedFor = null;
            foreach (var tile in state.GetAllTiles())
                foreach (var effect in _loosened) tile.GetComponent<TileMovementComponent>().Blockers.Remove(effect);
            if (_hasLuckChosen) DistrustGround(state);
            LetHowl(state);
            // These units must attack the nearest enemy, which changes with each of their steps.
            foreach (var unit in state.GetPool(EntityPool.AliveUnits))
                if (unit.HasTriggeredAbility(TriggeredAbilityType.InstinctiveBehaviour) && !unit.HasEffect(state, EffectType.Taunted_OnlySpecificTargets, onlyActive: false)) unit.GetComponent<AttackComponent>().OnlyTargets.Clear();
            // The tiles of newly summoned units are random, so these units must not block any tile.
            List<EntityId> called = [.. state.GetPool(EntityPool.AliveUnits).Where(unit => _battle.Get(unit.Id) == null).Select(unit => unit.Id)];
            var zones = Without(mover != null ? [mover.Id, .. called] : called);
            // Enemies that are hurt at the start of their turn may flee to another tile in the second battle. Their current tile counts, too.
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

    /// <summary>
    /// Adds the zones from the current tiles of enemies that have moved in the second battle. An enemy that fled at random may also stay, and one that has revived elsewhere may not die at all.
    /// </summary>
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

    /// <summary>Remembers the blocking effects that are gone after the plan when all unlikely outcomes occur.</summary>
    private void FindLoosened(IMatchState state)
    {
        foreach (var tile in _battle.GetAllTiles())
            foreach (var effect in tile.GetComponent<TileMovementComponent>().Blockers.Keys)
                if (!state.Get(tile.Id)!.GetComponent<TileMovementComponent>().Blockers.ContainsKey(effect)) _loosened.Add(effect);
    }

    /// <summary>
    /// Removes the blocking effects that the plan has added to random tiles, because they might be on other tiles as well. Such an effect may also replace one
    /// that blocks a tile now, so units that could pass it may pass everywhere.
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

    /// <summary>Frees all enemies from obstacles if one of them has a war cry that does so.</summary>
    private void LetHowl(IMatchState state)
    {
        if (!state.GetPool(EntityPool.AliveUnits).Any(unit => unit.IsEnemy(_player, state) && Has(unit, ActiveAbilityType.WarHowl))) return;
        foreach (var unit in state.GetPool(EntityPool.AliveUnits))
            if (unit.IsEnemy(_player, state) && !unit.HasTrait(UnitTrait.Unstoppable)) _next!.OperationProcessor.AddTrait(unit, UnitTrait.Unstoppable, isTemporary: true);
    }

    /// <summary>Carries out the plan with and without unlikely outcomes, and keeps the result with fewer dead enemies, because enemies may block an attack or not.</summary>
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
            _left.State = _next.Match.GetState();
            _next.Subscribe(_left);
            if (_spared is { } alive) _next.Match.GetState().Get(alive)!.GetComponent<HealthComponent>().MinimumValue = 1;
            foreach (var message in plan) _next.Apply(message);
            _hasLuckChosen = _random.HasChosen;
            _killed.Clear();
            var state = _next.Match.GetState();
            foreach (var unit in _battle.GetPool(EntityPool.AliveUnits))
                if (unit.IsEnemy(_player, _battle) && (state.Get(unit.Id) is not { } after || after.IsDead(state))) _killed.Add(unit.Id);
        }
    }

    /// <summary>Adds the tiles that the enemy can reach when its friends move out of the way or help it to move farther.</summary>
    private void AddFurtherPlaces(IEntity unit, ZoneOfTerror zone, IMatchState state)
    {
        var lifted = Lift(state, friend => friend.Id != unit.Id && friend.IsEnemy(_player, state) && !friend.HasTrait(UnitTrait.Stationary) && friend.GetStat(StatType.Movement, StatPart.Initial) > 0);
        AddPlaces(unit, zone, _next!.InternalBattleQuery.GetTilesToStrikeFrom(unit, unit.GetComponent<MovementComponent>().CurrentValue + FindHelp(unit, state)));
        AddSecondWay(unit, zone);
        SetDown(lifted);
    }

    /// <summary>Adds the targets of abilities that need a weakened or marked target, because any unit may be one by then.</summary>
    private void AddThoseWhoMayBecomeTargets(IEntity unit, ZoneOfTerror zone, IMatchState state)
    {
        if (!unit.GetComponent<ActiveAbilityComponent>().Abilities.Any(ability => ability.CanCurrentlyBeUsed && !StaticBattleRules.ActiveAbility.IsRegularAttack(ability.AbilityName)
            && _next!.InternalBattleQuery.GetAbilityTargetingOptions(ability.AbilityName) is { IsEnemyTargeting: true } options && (options.Rules & TargetingRule.TargetMatchesDynamicRule) != 0)) return;
        var lifted = Lift(state, other => other.IsEnemy(unit, state));
        AddAbilities(unit, zone, zone.MovableTiles!);
        SetDown(lifted);
    }

    /// <summary>Removes the units from their tiles for a moment, and the effects that only hold units in place.</summary>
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

    /// <summary>The extra movement that a friend's war cry can give the unit.</summary>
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
        (zone.AttackableTilesNormal ??= []).AddRange(_next!.AttackQuery.GetAllTilesInNormalAttackRange(unit, further, zone.Footholds));
        AddAbilities(unit, zone, further);
        zone.MovableTiles!.AddRange(further);
    }

    private void AddAbilities(IEntity unit, ZoneOfTerror zone, OrderedSet<IEntity> places) =>
        (zone.AttackableTilesSpecial ??= []).AddRange(_next!.AttackQuery.GetAllTilesInAbilityRange(unit, places, includeNormalAttack: false, zone.Footholds));

    /// <summary>Adds the tiles of a second move, which units with this ability get after an action next to an enemy.</summary>
    private void AddSecondWay(IEntity unit, ZoneOfTerror zone)
    {
        if (!Has(unit, ActiveAbilityType.FightingRetreat)) return;
        OrderedSet<IEntity> further = [];
        foreach (var tile in zone.MovableTiles!)
            if (_next!.InternalBattleQuery.GetAdjacentEnemies(tile, unit).Count > 0) further.AddRange(_next.InternalBattleQuery.GetMovableTilesFor(unit, tile, ignoreFlags: true));
        AddPlaces(unit, zone, further);
    }

    /// <summary>Adds the attacks next to any friend, wherever that friend may move or leap before.</summary>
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
                // Both the friend and this unit can then attack the friend's target.
                var struck = _next.AttackQuery.GetAllTilesInAbilityRange(friend, places, includeNormalAttack: false);
                special.AddRange(struck);
                foreach (var tile in struck)
                    if (tile.GetUnit(state).IsEnemy(unit, state)) places.AddRange(tile.TileNeighbours(state).Where(beside => beside.IsWalkable()));
            }
            foreach (var tile in places) landings.AddRange(tile.TileNeighbours(state).Where(beside => beside.IsWalkable()));
        }
        special.AddRange(_next!.AttackQuery.GetAllTilesInNormalAttackRange(unit, landings));
    }

    /// <summary>Finds the zone of a unit that is off the board and returns in its next turn. It attacks from the tile that it has marked, or else from any free tile.</summary>
    /// <returns>Null for units that are off the board for another reason.</returns>
    private ZoneOfTerror? FindZoneOfAbsent(IEntity unit, IMatchState state)
    {
        OrderedSet<IEntity> marked = [.. state.GetAllTiles().Where(tile => tile.HasBondEffect(state, EffectType.TunnelingHorror_PendingSummon, unit))];
        if (marked.Count == 0 && !_returning.Exists(effect => unit.HasEffect(state, effect, onlyActive: false))) return null;
        OrderedSet<IEntity> places = marked.Count > 0 && !marked.Any(tile => MayBeTaken(tile, unit, state)) ? marked : [.. state.GetAllTiles().Where(tile => tile.IsWalkable())];
        // The unit pushes aside whatever stands on the marked tile.
        Footholds footholds = new();
        return new() { Unit = unit, AttackableTilesNormal = _next!.AttackQuery.GetAllTilesInNormalAttackRange(unit, places, footholds), AttackableTilesSpecial = marked, MovableTiles = places, Footholds = footholds };
    }

    /// <summary>Whether the marked tile may be blocked, by a unit that cannot be pushed aside or by a friend of the enemy that moves there first.</summary>
    private bool MayBeTaken(IEntity mark, IEntity unit, IMatchState state)
    {
        if (!IsFree(mark) && (mark.GetUnit(state) == null || !mark.TileNeighbours(state).Any(IsFree))) return true;
        foreach (var other in state.GetPool(EntityPool.AliveUnits))
            if (other.Id != unit.Id && !other.IsDisplaceable() && (other.GetTiles(state).Contains(mark) || other.IsEnemy(_player, state) && other.GetMainTile(state) != null && _next!.InternalBattleQuery.GetTilesToStrikeFrom(other).Contains(mark))) return true;
        return false;

        bool IsFree(IEntity tile) => tile.CanAddUnit(state, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false);
    }

    /// <summary>A unit with several tiles attacks from each of them.</summary>
    private ZoneOfTerror FindZoneOfLarge(IEntity unit, IMatchState state)
    {
        ZoneOfTerror zone = new() { Unit = unit, AttackableTilesNormal = [], AttackableTilesSpecial = [], MovableTiles = [] };
        OrderedSet<UnitPosition> positions = [unit.GetUnitPosition(state), .. _next!.InternalBattleQuery.GetMovablePositionsFor(unit, ignoreFlags: true)];
        foreach (var position in positions) zone.MovableTiles.AddRange(position.Tiles!);
        var footholds = zone.Footholds = new() { Positions = positions };
        foreach (var ability in unit.GetComponent<ActiveAbilityComponent>().Abilities)
        {
            if (!ability.CanCurrentlyBeUsed || StaticBattleRules.ActiveAbility.OnlyAnnounces(ability.AbilityName) || _next.AbilitiesDatabase.GetActive(ability.AbilityName) is not { } active || active.IsDisabled(unit))
                continue;
            var tiles = ability.AbilityName == unit.GetNormalAttackType() ? zone.AttackableTilesNormal : zone.AttackableTilesSpecial;
            foreach (var foot in zone.MovableTiles)
            {
                var struck = active.GetPossibleTargetTiles(unit, foot);
                footholds.Add(foot, struck);
                tiles.AddRange(struck);
            }
            if (active is not ABossBreathAbility breath) continue;
            foreach (var position in positions) tiles.AddRange(breath.ConeTiles().SelectTiles(new(caster: unit, casterTiles: position.Tiles)));
        }
        return zone;
    }

    private static bool Has(IEntity unit, ActiveAbilityType type) => unit.GetComponent<ActiveAbilityComponent>().GetOrNull(type)?.CanCurrentlyBeUsed == true;

    /// <summary>Adds the tiles to which abilities and extra attacks can spread from their targets.</summary>
    private void AddThoseBeside(IEntity unit, ZoneOfTerror zone, IMatchState state)
    {
        var special = zone.AttackableTilesSpecial ??= [];
        var (isAimedAtGround, jumps, isCarried) = (false, unit.HasTriggeredAbility(TriggeredAbilityType.LivingLightning), false);
        var (range, spreads) = (FindRangeOfPassives(unit), jumps || unit.IsMultiTileUnit());
        foreach (var ability in unit.GetComponent<ActiveAbilityComponent>().Abilities)
        {
            var active = _next!.AbilitiesDatabase.GetActive(ability.AbilityName);
            isAimedAtGround |= special.Count > 0 && !StaticBattleRules.ActiveAbility.OnlyAnnounces(ability.AbilityName) && _next.InternalBattleQuery.GetAbilityTargetingOptions(ability.AbilityName).IsTileTargeting && !active.BeginsWithCharge
                && (active is BarrelOfBrewAbility || active.GetPossibleAdditionalTargetTilesForDangerZone(unit, unit.GetMainTile(state), []) == null);
            jumps |= _jumping.Contains(ability.AbilityName);
            // Whoever strikes all around himself reaches only the tiles beside him.
            spreads |= range != null || ability.CanCurrentlyBeUsed && !StaticBattleRules.ActiveAbility.IsRegularAttack(ability.AbilityName) && !_meantForOne.Contains(ability.AbilityName)
                && (_jumping.Contains(ability.AbilityName) || !_next.InternalBattleQuery.GetAbilityTargetingOptions(ability.AbilityName).IsSelfCasting);
            isCarried |= ability.CanCurrentlyBeUsed && active is DiveAttackAbilityBase or ALineChargeAbility;
        }
        HashSet<IEntity> reached = [.. special];
        if (isAimedAtGround)
            foreach (var tile in reached) special.AddRange(tile.TileNeighbours(state).Where(beside => beside.IsWalkable()));
        if (range != null)
        {
            // Some extra attacks hit units around the tile where the ability ends, which may lie behind the target.
            if (isCarried) reached.UnionWith(_next!.InternalBattleQuery.GetSurroundingTiles([.. special], range.Value + 1));
            reached.UnionWith(zone.AttackableTilesNormal ?? []);
            if (zone.MovableTiles is { Count: > 0 } places) reached.UnionWith(_next!.InternalBattleQuery.GetSurroundingTiles([.. places], range.Value));
            special.AddRange(reached);
        }
        foreach (var (ability, ground) in _strikingGround)
            if (Has(unit, ability)) special.AddRange(state.GetAllTiles().Where(tile => tile.HasEffect(state, ground, onlyActive: false)));
        if (!spreads) return;
        // A unit with several tiles is hit on all of them. Friends can be targets as well, to free them from a cage.
        Dictionary<IEntity, List<IEntity>> targets = [];
        foreach (var place in _placesOfFallen) targets[place] = [place];
        foreach (var other in state.GetPool(EntityPool.AliveUnits))
            if ((other.IsEnemy(unit, state) || other.HasEnemyShield() || _next!.InternalBattleQuery.AreUnitsFriendlyPossessedUnits(unit, other)) && other.GetTiles(state) is var feet)
                foreach (var foot in feet) targets[foot] = feet;
        HashSet<IEntity> known = [];
        Queue<IEntity> struck = [];
        foreach (var tile in targets.Keys)
            if (reached.Contains(tile)) Strike(tile);
        // This ability also spreads over friendly machines.
        if (Has(unit, ActiveAbilityType.ArcScourge))
            foreach (var friend in state.GetPool(EntityPool.AliveUnits))
                if (friend.Id != unit.Id && friend.IsMechanical() && friend.GetTiles(state) is var feet)
                    foreach (var foot in feet) targets.TryAdd(foot, feet);
        // A thrown unit hurts others where it lands, and a skewer may hit a unit two tiles behind the target.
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

    /// <returns>Null when the unit has only the default normal attack and no passive ability that deals damage.</returns>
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
        Unit = enemy, AttackableTilesNormal = InBattle(zone.AttackableTilesNormal), AttackableTilesSpecial = InBattle(zone.AttackableTilesSpecial), MovableTiles = InBattle(zone.MovableTiles), Footholds = zone.Footholds,
    };

    private OrderedSet<IEntity>? InBattle(OrderedSet<IEntity>? tiles) => tiles == null ? null : [.. tiles.Select(tile => _battle.Get(tile.Id)).OfType<IEntity>()];

    /// <summary>Notes what units have left when the next turn comes. Blows that were announced fall as soon as it begins.</summary>
    private sealed class LeftListener : IStreamListener
    {
        public readonly Dictionary<EntityId, int> Units = [];
        public IMatchState? State { get; set; }

        public static int Count(IEntity unit) => unit.GetStat(StatType.Health, StatPart.Current) + unit.GetStat(StatType.Shield, StatPart.Current);

        public void StartGroup(GroupType groupType, EntityId entityId, string? sourceId, EntityId? initialTarget) { }
        public void FinishGroup() { }

        public void Action(StepType actionType, EntityId entityId, OrderedDictionary<TagKey, int> tags)
        {
            if (actionType != StepType.PrepareTurn) return;
            Units.Clear();
            foreach (var unit in State!.GetPool(EntityPool.AliveUnits)) Units.Add(unit.Id, Count(unit));
        }
    }

    private readonly record struct Lifted(TileContentComponent Place, EntityId Foot, TileMovementComponent Ground, OrderedDictionary<EntityId, TileBlocker> Blockers);
}
