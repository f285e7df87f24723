using KalnBattle;
using KalnBattle.AI;
using KalnCore;

namespace Kaln;

/// <summary>A blow at a unit whose tile had been shown as out of the striker's reach.</summary>
/// <param name="Place">The seed, turn and tiles, with which the moment can be found again.</param>
/// <param name="Reason">Why the blow could not be foreseen; none when the warning was simply missing.</param>
public sealed record Surprise(string Unit, string By, string Blow, string Place, string? Reason);

/// <summary>A blow that took more than the warning had said.</summary>
public sealed record HarderBlow(string By, string Blow, int Told, int Lost, string Place);

/// <summary>A turn in which a unit lost more than all enemies together could take, by what was foretold.</summary>
/// <param name="Blows">The place of the unit, and what it lost to whom.</param>
public sealed record HarderTurn(int Told, int Lost, string Blows);

/// <summary>The results of comparing the warnings on tiles with what the enemies did.</summary>
public sealed class ToldReach
{
    /// <summary>The number of blows at people's units whose damage was compared with the warning; critical ones are left out.</summary>
    public int Measured;
    public readonly List<HarderBlow> Harder = [];

    /// <summary>How many units were struck; each counts once for each enemy that strikes it in a turn.</summary>
    public int Struck;
    public readonly List<Surprise> Surprises = [];
    public int Questions;

    /// <summary>How often the damage of all enemies together was foretold for a unit, how often the unit then lost anything, and the sums of both.</summary>
    public int Units, Hurt, ToldTogether, LostTogether;
    public readonly List<HarderTurn> HarderTurns = [];
    public TimeSpan LossTime;

    /// <summary>How many tiles were looked at, and how many of them were shown as dangerous. Warnings everywhere would never be wrong, but useless.</summary>
    public int Tiles, Dangerous;
    public TimeSpan Time, StrikeTime;
}

/// <summary>Asks before each step of a side for the warnings that a player would see, and then records whom the enemies strike in their turn, without changing the battle.</summary>
public sealed class ReachJudge(KalnRunner runner, ToldReach reach) : IAiInputMessageListener, IStreamListener
{
    /// <summary>Abilities that act beyond the shown reach, and why they can't be foreseen.</summary>
    private static readonly Dictionary<string, string> _exceptions = new()
    {
        [nameof(TriggeredAbilityType.DrawFire)] = "steps in by itself for a friend who is struck",
        [nameof(ActiveAbilityType.DanceOfDaggers)] = "goes on after each kill, and whom the others will have worn down by then nobody knows",
        [nameof(ActiveAbilityType.FrostSpikes)] = "spreads at random from tile to tile",
        [nameof(ActiveAbilityType.Stormcaller)] = "strikes whoever stands on ice by then, wherever that is",
        [nameof(ActiveAbilityType.CallToDarkness)] = "strikes whoever stands in the dark by then, wherever that is",
        [nameof(ActiveAbilityType.BrimflareMissileRack)] = "strikes whoever another one has hurt with the mind's powers in that turn, wherever he is",
        [nameof(TriggeredAbilityType.Lifewards)] = "steps in by itself for a friend who is struck",
        [nameof(TriggeredAbilityType.IntegratedCircuits)] = "shares the blow that kills a friend, wherever it is",
        [nameof(TriggeredAbilityType.SaviorProtocols)] = "takes over the blow that was meant for a friend beside him",
    };

    /// <summary>The player for whom warnings are shown.</summary>
    private readonly EntityId _people = runner.Match.GetState().GetPlayers().First(static player => player.GetPlayerComponent()!.Type != PlayerType.Environment).Id;

    private readonly IMatchState _state = runner.Match.GetState();
    private readonly Dictionary<EntityId, Told> _told = [];
    private readonly HashSet<EntityId> _struck = [], _hurt = [], _strikers = [];

    /// <summary>For each unit that the current message has struck: the foretold damage, and the damage so far.</summary>
    private readonly Dictionary<EntityId, (int Told, int Lost, string Blow, bool IsCritical)> _blows = [];

    /// <summary>For units that were struck: what was foretold of the ground, which does its damage when their own turn begins.</summary>
    private readonly Dictionary<EntityId, (int Told, EntityId Tile, HashSet<EntityId> Strikers)> _later = [];

    /// <summary>For each burning tile who acted when it last caught fire.</summary>
    private readonly Dictionary<EntityId, EntityId> _lit = [];

    /// <summary>The tile of each unit when the last message came.</summary>
    private readonly Dictionary<EntityId, EntityId> _standing = [];

    /// <summary>Health and shield of each unit after the last blow.</summary>
    private readonly Dictionary<EntityId, int> _left = [];

    /// <summary>For each of the people's units the foretold damage of all enemies together, and what it has lost to them so far in their turn.</summary>
    private readonly Dictionary<EntityId, (int Told, int Lost, bool IsCritical, string By)> _together = [];
    private readonly EnemyReach _reachTogether = new(runner);
    private int _turnTogether;
    private EntityId _acting, _start;
    private Means _means = Means.None;
    private IInputMessage? _message;

    public void Listen(IInputMessage message)
    {
        // Messages while another ability runs belong to that ability.
        if (_state.GetCurrentPhase() != null) return;
        Measure();
        if (_state.GetCurrentPlayerEntityId() == _people) TellTogether(message);
        var id = message switch { MoveUnitMessage move => move.UnitId, ActiveAbilityMessage use => use.CasterId, FinishUnitTurnMessage finish => finish.UnitId, _ => EntityId.NO_ENTITY };
        if (id != _acting)
        {
            _struck.Clear();
            _hurt.Clear();
            _strikers.Clear();
            var unit = _state.Get(id);
            (_start, _means) = unit.IsUnit() ? (unit.GetMainTileId(_state), Means.Of(unit)) : (EntityId.NO_ENTITY, Means.None);
        }
        (_acting, _message) = (id, message);
        _standing.Clear();
        _left.Clear();
        foreach (var unit in _state.GetPool(EntityPool.AliveUnits))
        {
            _standing.Add(unit.Id, unit.GetMainTileId(_state));
            _left.Add(unit.Id, GetLeft(unit));
        }
        // A unit that ends its turn without moving has seen the warnings as well.
        if (message is MoveUnitMessage or ActiveAbilityMessage || message is FinishUnitTurnMessage && _told.GetValueOrDefault(_state.GetCurrentPlayerEntityId())?.Turn != Turn) Tell(message);
    }

    private int Turn => _state.GetMatchTurn().GetAmountOfTurnsEnded(0) + 1;

    private void Tell(IInputMessage message)
    {
        var player = _state.GetCurrentPlayerEntityId();
        if (!_told.TryGetValue(player, out var told)) _told.Add(player, told = new(new(runner)));
        var start = TimeProvider.System.GetTimestamp();
        var move = message as MoveUnitMessage;
        told.Zones = move != null ? told.Reach.Find(player, _state.Get(move.UnitId)) : told.Reach.Find(player, null, message is ActiveAbilityMessage ? [message] : []);
        reach.Time += TimeProvider.System.GetElapsedTime(start);
        reach.Questions++;
        foreach (var tile in _state.GetAllTiles())
            if (tile.IsWalkable())
            {
                reach.Tiles++;
                if (told.Zones.Any(zone => zone.Reaches(tile))) reach.Dangerous++;
            }
        (told.Mover, told.Turn, told.HasOtherGround) = (move?.UnitId, Turn, false);
        told.Places.Clear();
        told.Aiming.Clear();
        foreach (var machine in _state.GetPool(EntityPool.AliveMachines)) told.Places[machine.Id] = EntityId.NO_ENTITY;
        foreach (var unit in _state.GetPool(EntityPool.AliveUnits))
        {
            var tile = unit.Id == move?.UnitId ? _state.GetTileAt(move.UnitFeetPositions![0].Column, move.UnitFeetPositions[0].Row) : unit.GetMainTile(_state);
            // An ability can move other units and bring hidden ones up, so their places are noted again.
            if (message is ActiveAbilityMessage && unit.GetCurrentOwnerEntityId() == player && told.Reach.Next is { } next && _state.Get(next.Get(unit.Id).GetMainTileId(next)) is { } end) tile = end;
            // A unit below the ground has no tile.
            told.Places[unit.Id] = tile?.Id ?? EntityId.NO_ENTITY;
            if (tile == null) continue;
            // Announced blows are part of the warning.
            if (unit.GetCurrentOwnerEntityId() == player) told.Aiming[unit.Id] = [.. Threats.GetAiming(_state, tile).Select(it => it.Id)];
        }
    }

    public void StartGroup(GroupType groupType, EntityId entityId, string? sourceId, EntityId? initialTarget) { }
    public void FinishGroup() { }

    public void Action(StepType actionType, EntityId entityId, OrderedDictionary<TagKey, int> tags)
    {
        if (actionType == StepType.ReceiveEffect && _state.Get((EntityId)tags.GetValueOrDefault(TagKey.Effect_Id))?.GetEffectType() == EffectType.Fire) _lit[entityId] = _acting;
        if (actionType != StepType.UnitDamaged || _state.Get(entityId) is not { } unit) return;
        if ((EffectType)tags.GetValueOrDefault(TagKey.Effect_Type) == EffectType.Fire) MeasureLater(unit);
        if (_acting == EntityId.NO_ENTITY) return;
        var (lost, isCritical) = (Math.Max(0, _left.GetValueOrDefault(entityId) - GetLeft(unit)), tags.GetValueOrDefault(TagKey.Attack_DidCrit) > 0);
        _left[entityId] = GetLeft(unit);
        if (_together.TryGetValue(entityId, out var together) && _state.GetCurrentPlayerEntityId() != _people) _together[entityId] = (together.Told, together.Lost + lost, together.IsCritical || isCritical, $"{together.By}, {lost} {_state.Get((EntityId)tags.GetValueOrDefault(TagKey.Attacker_Id))?.GetUnitId()} {OwnHarmListener.NameOf(tags)} from {_state.Get(_acting)?.GetMainTile(_state)?.GetCoordinates()}");
        // Only the computer leads units that cover several tiles, so no warnings are shown for them.
        if (_state.Get((EntityId)tags.GetValueOrDefault(TagKey.Attacker_Id)) is not { } striker || !striker.IsActor() || unit.IsMultiTileUnit()) return;
        if (entityId == _acting) _strikers.Add(striker.Id);
        var (attacking, struck) = (striker.GetCurrentOwnerEntityId(), unit.GetCurrentOwnerEntityId());
        if (attacking != _state.GetCurrentPlayerEntityId() || struck == attacking || !_told.TryGetValue(struck, out var told)) return;
        var tile = unit.GetMainTileId(_state);
        _hurt.Add(entityId);
        if (_blows.TryGetValue(entityId, out var before) && striker.Id == _acting)
            _blows[entityId] = before with { Lost = before.Lost + lost, IsCritical = before.IsCritical || isCritical };
        if (told.Places.GetValueOrDefault(entityId) != tile || !told.Aiming.TryGetValue(entityId, out var aiming) || !_struck.Add(entityId)) return;
        reach.Struck++;
        if (Reaches(told.Zones, striker, unit) || aiming.Contains(striker.Id))
        {
            // What was foretold for a unit that seemed to die before can only be asked in its own turn.
            if (struck == _people && striker.Id == _acting && told.Places.GetValueOrDefault(striker.Id) == _start && told.Reach.Next is { } next && next.Get(entityId) is { } then && !then.IsDead(next)
                && told.Zones.FirstOrDefault(zone => zone.Unit == striker && zone.Reaches(unit.GetMainTile(_state)!)) is { } zone)
            {
                var start = TimeProvider.System.GetTimestamp();
                var strike = FindStrike(told, zone, unit);
                var most = strike?.Most ?? 0;
                var later = _later.GetValueOrDefault(entityId);
                _later[entityId] = (Math.Max(strike?.Later ?? 0, later.Told), tile, [.. later.Strikers ?? [], striker.Id]);
                reach.StrikeTime += TimeProvider.System.GetElapsedTime(start);
                // The warning was about a blow that passes on from another unit, but by now the way to this unit is free.
                var isPlain = _message is ActiveAbilityMessage { ActiveAbilityType: var used } && used == striker.GetNormalAttackType();
                if (most == 0 && isPlain && !Strikes(zone, unit, isPlain) && FindReason(told, striker, unit, isPlain) != null) return;
                _blows.Add(entityId, (most, lost, OwnHarmListener.NameOf(tags), isCritical));
            }
            return;
        }
        // The unit that moved last may have drawn a blow which then passed on. The game shows that danger once the unit stands there.
        if (told.Mover is { } mover && mover != entityId && Reaches(told.Reach.With(mover, told.Places[mover]), striker, unit)) return;
        var blow = OwnHarmListener.NameOf(tags);
        var place = $"turn {Turn}: {_state.Get(_start)?.GetCoordinates()} to {_state.Get(tile)?.GetCoordinates()}, {_message}";
        reach.Surprises.Add(new(unit.GetUnitId(), striker.GetUnitId(), blow, place, FindReason(told, striker, unit) ?? _exceptions.GetValueOrDefault(blow) ?? _exceptions.GetValueOrDefault($"{(_message as ActiveAbilityMessage)?.ActiveAbilityType}")));
    }

    /// <summary>Asks what a player is told of each hero before the last action of his turn.</summary>
    private void TellTogether(IInputMessage message)
    {
        MeasureTogether();
        var id = message switch { ActiveAbilityMessage use => use.CasterId, FinishUnitTurnMessage finish => finish.UnitId, _ => EntityId.NO_ENTITY };
        if (id == EntityId.NO_ENTITY || _state.GetPool(EntityPool.AliveUnits).Any(unit => unit.Id != id && unit.GetCurrentOwnerEntityId() == _people && unit.HasActionLeft())) return;
        var start = TimeProvider.System.GetTimestamp();
        _turnTogether = Turn;
        foreach (var unit in _state.GetPool(EntityPool.AliveUnits))
            if (unit.GetCurrentOwnerEntityId() == _people && !unit.IsMultiTileUnit() && unit.GetMainTile(_state) is { } tile)
            {
                _reachTogether.Find(_people, null, [message]);
                if (_reachTogether.Next is { } next && _state.Get(next.Get(unit.Id).GetMainTileId(next)) is { } end) tile = end;
                var loss = _reachTogether.FindLoss(unit, tile, _people, null, [message]);
                _together.Add(unit.Id, (loss.Most, 0, false, $" at {tile.GetCoordinates()}, told of {string.Join(" and ", loss.Strikes.Select(it => $"{it.Enemy.GetUnitId()} {it.Ability} {it.Whole}"))}; lost"));
            }
        reach.LossTime += TimeProvider.System.GetElapsedTime(start);
    }

    private void MeasureTogether()
    {
        foreach (var (id, (told, lost, isCritical, by)) in _together)
        {
            if (isCritical || Turn == _turnTogether) continue;
            reach.Units++;
            reach.ToldTogether += told;
            reach.LostTogether += lost;
            if (lost > 0) reach.Hurt++;
            if (lost > told) reach.HarderTurns.Add(new(told, lost, $"turn {Turn}, {_state.Get(id)?.GetUnitId()}{by}"));
        }
        _together.Clear();
    }

    private void MeasureLater(IEntity unit)
    {
        var lost = _left.GetValueOrDefault(unit.Id) - GetLeft(unit);
        if (!_later.Remove(unit.Id, out var later) || unit.GetCurrentOwnerEntityId() != _state.GetCurrentPlayerEntityId() || unit.GetMainTileId(_state) != later.Tile) return;
        // Another unit may have lit the fire, such as one that was summoned since.
        if (_lit.TryGetValue(later.Tile, out var lighter) && !later.Strikers.Contains(lighter)) return;
        reach.Measured++;
        if (lost > later.Told) reach.Harder.Add(new("the ground", $"{EffectType.Fire}", later.Told, lost, $"turn {Turn}, {unit.GetUnitId()}"));
    }

    private ForeseenStrike? FindStrike(Told told, ZoneOfTerror zone, IEntity unit)
    {
        var tile = unit.GetMainTile(_state)!;
        if (told.Reach.FindStrike(unit, tile, zone) is { } strike) return strike;
        // A blow may pass on from the unit that moved last. So the search is repeated with that unit in its new place.
        if (told.Mover is not { } mover || mover == unit.Id) return null;
        told.Reach.With(mover, told.Places[mover]);
        return told.Reach.FindStrike(unit, tile, zone);
    }

    private static int GetLeft(IEntity unit) => unit.GetStat(StatType.Health, StatPart.Current) + unit.GetStat(StatType.Shield, StatPart.Current);

    private void Measure()
    {
        foreach (var (id, (told, lost, blow, isCritical)) in _blows)
        {
            if (isCritical) continue;
            reach.Measured++;
            if (lost > told) reach.Harder.Add(new(_state.Get(_acting)?.GetUnitId() ?? "", blow, told, lost, $"turn {Turn}, {_state.Get(id)?.GetUnitId()}"));
        }
        _blows.Clear();
    }

    /// <param name="isPlain">Whether only the normal attack counts.</param>
    private string? FindReason(Told told, IEntity striker, IEntity unit, bool isPlain = false)
    {
        if (!told.Places.TryGetValue(striker.Id, out var place)) return "the striker was called";
        if (striker.Id != _acting) return "somebody else made the striker act";
        if (place != _start) return "the striker was moved";
        if (_message is ActiveAbilityMessage { TargetId: var target } && _state.Get(target).GetUnit(_state) is { } aimed && !told.Places.ContainsKey(aimed.Id)) return "it was meant for somebody who was called";
        if (unit.GetMainTile(_state)!.TileNeighbours(_state).Any(beside => beside.GetUnit(_state) is { } called && _hurt.Contains(called.Id) && !told.Places.ContainsKey(called.Id))) return "it went on from somebody who was called";
        if (_message is ActiveAbilityMessage { ActiveAbilityType: ActiveAbilityType.ExemplarOfTheMesharo, TargetId: var landing } && _state.Get(landing)!.TileNeighbours(_state).Any(beside => beside.GetUnit(_state) is { } called && !told.Places.ContainsKey(called.Id)))
            return "it went to somebody who was called";
        if (_strikers.Contains(unit.Id)) return "it answered a blow";
        if (told.Reach.Next?.Get(striker.Id)?.GetOnlyTargets() is { Count: > 0 } meant && !meant.Contains(unit.Id) && meant.Exists(HasGone)) return "whom the striker was bound to strike had fallen, or was moved";
        if (told.Reach.WouldFall(striker.Id)) return "the striker had luck: the blow before should have killed him";
        if (told.Reach.Next is { } next && next.Get(striker.Id) is { } then && then.IsUnit() && !then.IsDead(next) && _means.IsMoreThan(Means.Of(then))) return "the striker was freed, or helped on";
        List<EntityId> gone = [.. told.Places.Keys.Where(id => id != unit.Id && id != striker.Id && HasGone(id) && (!_standing.ContainsKey(id) || _state.Get(id)?.GetCurrentOwnerEntityId() != _state.GetCurrentPlayerEntityId()))];
        if (gone.Count > 0 && Reaches(told.Reach.Without(gone), striker, unit, isPlain)) return "somebody who was in the way had fallen, or was moved";
        if (gone.Exists(id => _standing.TryGetValue(id, out var now) && Reaches(told.Reach.With(id, now), striker, unit, isPlain))) return "it went on from somebody who was moved";
        // Some units step back for a guard when they are struck, and the blow passes on from their new place.
        foreach (var (id, before) in _standing)
            if (id != unit.Id && id != striker.Id && _hurt.Contains(id) && _state.Get(id)?.GetMainTileId(_state) is { } now && now != before && now != EntityId.NO_ENTITY && Reaches(told.Reach.With(id, now), striker, unit, isPlain))
                return "it went on from somebody who was moved";
        // An explosion or another wide blow may strike several units at once.
        if (!(told.HasOtherGround |= TakeOverGround(told.Reach.Next!))) return null;
        return Reaches(told.Reach.Without([]), striker, unit, isPlain) ? "ground that stopped the striker was changed" : null;

        bool HasGone(EntityId id) => told.Places.TryGetValue(id, out var before) && before != EntityId.NO_ENTITY && (!_standing.TryGetValue(id, out var now) || now != before);
    }

    private bool Reaches(IReadOnlyList<ZoneOfTerror> zones, IEntity striker, IEntity unit, bool isPlain = false) => zones.Any(zone => zone.Unit == striker && Strikes(zone, unit, isPlain));

    /// <param name="isPlain">Whether only the normal attack counts.</param>
    private bool Strikes(ZoneOfTerror zone, IEntity unit, bool isPlain) =>
        isPlain ? zone.AttackableTilesNormal?.Contains(unit.GetMainTile(_state)!) == true : zone.Reaches(unit.GetMainTile(_state)!);

    /// <returns>Whether something about the ground had changed.</returns>
    private bool TakeOverGround(IMatchState next)
    {
        var isChanged = false;
        foreach (var tile in _state.GetAllTiles())
        {
            var (now, then) = (tile.GetComponent<TileMovementComponent>(), next.Get(tile.Id)!.GetComponent<TileMovementComponent>());
            if (now.WalkableType == then.WalkableType && now.Blockers.Keys.SequenceEqual(then.Blockers.Keys)) continue;
            (then.WalkableType, then.Blockers, isChanged) = (now.WalkableType, new(now.Blockers), true);
        }
        return isChanged;
    }

    /// <summary>The properties of a unit that decide how far it can strike.</summary>
    private sealed record Means(bool CanMove, int Movement, int Range, IReadOnlyList<ActiveAbilityType> Abilities, IReadOnlyList<UnitTrait> Traits)
    {
        public static readonly Means None = new(false, 0, 0, [], []);

        public static Means Of(IEntity unit) => new(
            unit.CanMove(), unit.GetComponent<MovementComponent>().CurrentValue, unit.GetExtraRange(),
            [.. unit.GetComponent<ActiveAbilityComponent>().Abilities.Where(it => it.CanCurrentlyBeUsed).Select(it => it.AbilityName)], [.. unit.GetTraits() ?? []]);

        public bool IsMoreThan(Means other) =>
            CanMove && !other.CanMove || Movement > other.Movement || Range > other.Range || Abilities.Except(other.Abilities).Any() || Traits.Except(other.Traits).Any();
    }

    /// <summary>The warnings that a player saw last.</summary>
    private sealed class Told(EnemyReach reach)
    {
        public EnemyReach Reach => reach;
        public IReadOnlyList<ZoneOfTerror> Zones = [];
        public EntityId? Mover;
        public int Turn;

        /// <summary>Whether the simulated next turn has taken over the ground as it is now.</summary>
        public bool HasOtherGround;
        public readonly Dictionary<EntityId, EntityId> Places = [];
        public readonly Dictionary<EntityId, HashSet<EntityId>> Aiming = [];
    }
}
