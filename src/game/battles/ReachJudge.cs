using KalnBattle;
using KalnBattle.AI;
using KalnCore;

namespace Kaln;

/// <summary>A blow at somebody whose tile had been called out of the striker's reach.</summary>
/// <param name="Reason">Why nobody could have told; none when it was simply wrong.</param>
public sealed record Surprise(string Unit, string By, string Blow, string? Reason);

/// <summary>What the tiles said of the enemies' reach, and what came of it.</summary>
public sealed class ToldReach
{
    /// <summary>Each unit counts once for each enemy that strikes it in a turn.</summary>
    public int Struck;
    public readonly List<Surprise> Surprises = [];
    public int Questions;
    public TimeSpan Time;
}

/// <summary>
/// Before each step of a side it asks what a player would be told, and then hears whom the others strike in their turn. The battle goes the same way with
/// and without it.
/// </summary>
public sealed class ReachJudge(KalnRunner runner, ToldReach reach) : IAiInputMessageListener, IStreamListener
{
    /// <summary>What acts beyond reach, and why it can't be foreseen.</summary>
    static readonly Dictionary<string, string> _exceptions = new()
    {
        [nameof(TriggeredAbilityType.DrawFire)] = "steps in by itself for a friend who is struck",
        [nameof(ActiveAbilityType.BarrelOfBrew)] = "rolls until something stops it, and bursts over all around",
        [nameof(TriggeredAbilityType.BombsAway)] = "falls beside wherever it set off or stopped, also within a dive",
        [nameof(TriggeredAbilityType.IntegratedCircuits)] = "shares the blow that kills a friend, wherever it is",
        [nameof(ActiveAbilityType.ExemplarOfTheMesharo)] = "flies to wherever a friend has gone by then",
        [nameof(ActiveAbilityType.DaGreatHurrok)] = "drives all of its people on, and itself",
        [nameof(TriggeredAbilityType.Skewer)] = "runs through whoever is struck, and on",
    };

    readonly IMatchState _state = runner.Match.GetState();
    readonly Dictionary<EntityId, Told> _told = [];
    readonly HashSet<EntityId> _struck = [];
    EntityId _acting, _start;
    string _reach = "";
    IInputMessage? _message;

    public void Listen(IInputMessage message)
    {
        // Others may act within an ability; that belongs to it.
        if (_state.GetCurrentPhase() != null) return;
        var id = message switch { MoveUnitMessage move => move.UnitId, ActiveAbilityMessage use => use.CasterId, FinishUnitTurnMessage finish => finish.UnitId, _ => EntityId.NO_ENTITY };
        if (id != _acting)
        {
            _struck.Clear();
            var unit = _state.Get(id);
            (_start, _reach) = unit.IsUnit() ? (unit.GetMainTileId(_state), DescribeReach(unit)) : (EntityId.NO_ENTITY, "");
        }
        (_acting, _message) = (id, message);
        if (message is MoveUnitMessage or ActiveAbilityMessage) Tell(message);
    }

    void Tell(IInputMessage message)
    {
        var player = _state.GetCurrentPlayerEntityId();
        if (!_told.TryGetValue(player, out var told)) _told.Add(player, told = new(new(runner)));
        var start = TimeProvider.System.GetTimestamp();
        var move = message as MoveUnitMessage;
        told.Zones = move != null ? told.Reach.Find(player, _state.Get(move.UnitId)) : told.Reach.Find(player, null, message);
        reach.Time += TimeProvider.System.GetElapsedTime(start);
        reach.Questions++;
        told.Mover = move?.UnitId;
        told.Places.Clear();
        told.Aiming.Clear();
        foreach (var unit in _state.GetPool(EntityPool.AliveUnits))
        {
            var tile = unit.Id == move?.UnitId ? _state.GetTileAt(move.UnitFeetPositions![0].Column, move.UnitFeetPositions[0].Row) : unit.GetMainTile(_state);
            if (tile == null) continue;
            told.Places[unit.Id] = tile.Id;
            // Blows that are announced are told as well.
            if (unit.GetCurrentOwnerEntityId() == player) told.Aiming[unit.Id] = [.. Threats.GetAiming(_state, tile).Concat(Threats.GetMarksmen(_state, unit)).Select(it => it.Id)];
        }
    }

    public void StartGroup(GroupType groupType, EntityId entityId, string? sourceId, EntityId? initialTarget) { }
    public void FinishGroup() { }

    public void Action(StepType actionType, EntityId entityId, OrderedDictionary<TagKey, int> tags)
    {
        if (actionType != StepType.UnitDamaged || _acting == EntityId.NO_ENTITY || _state.Get(entityId) is not { } unit) return;
        // Bosses on several tiles have no reach to show.
        if (_state.Get((EntityId)tags.GetValueOrDefault(TagKey.Attacker_Id)) is not { } striker || !striker.IsUnit() || striker.IsMultiTileUnit() || unit.IsMultiTileUnit()) return;
        var (attacking, struck) = (striker.GetCurrentOwnerEntityId(), unit.GetCurrentOwnerEntityId());
        if (attacking != _state.GetCurrentPlayerEntityId() || struck == attacking || !_told.TryGetValue(struck, out var told)) return;
        var tile = unit.GetMainTileId(_state);
        if (told.Places.GetValueOrDefault(entityId) != tile || !told.Aiming.TryGetValue(entityId, out var aiming) || !_struck.Add(entityId)) return;
        reach.Struck++;
        if (Reaches(told.Zones, striker.Id, tile) || aiming.Contains(striker.Id)) return;
        // Whoever has gone somewhere may have drawn a blow there that goes on. The line shows that once he stands there.
        if (told.Mover is { } mover && mover != entityId && Reaches(told.Reach.With(mover, told.Places[mover]), striker.Id, tile)) return;
        var blow = OwnHarmListener.NameOf(tags);
        reach.Surprises.Add(new(unit.GetUnitId(), striker.GetUnitId(), blow, FindReason(told, striker, unit, tile) ?? _exceptions.GetValueOrDefault(blow) ?? _exceptions.GetValueOrDefault($"{(_message as ActiveAbilityMessage)?.ActiveAbilityType}")));
    }

    string? FindReason(Told told, IEntity striker, IEntity unit, EntityId tile)
    {
        if (!told.Places.TryGetValue(striker.Id, out var place)) return "the striker was called";
        if (striker.Id != _acting) return "somebody else made the striker act";
        if (place != _start) return "the striker was moved";
        if (_message is ActiveAbilityMessage { TargetId: var target } && _state.Get(target).GetUnit(_state) is { } aimed && !told.Places.ContainsKey(aimed.Id)) return "it was meant for somebody who was called";
        if (told.Reach.WouldFall(striker.Id)) return "the striker had luck: the blow before should have killed him";
        if (told.Reach.Next is { } next && next.Get(striker.Id) is { } then && then.IsUnit() && !then.IsDead(next) && DescribeReach(then) != _reach) return "the striker was freed, or helped on";
        var current = _state.GetCurrentPlayerEntityId();
        List<EntityId> gone = [.. told.Places.Where(it => it.Key != unit.Id && _state.Get(it.Key) is { } other && other.GetCurrentOwnerEntityId() != current && (other.IsDead(_state) || other.GetMainTileId(_state) != it.Value)).Select(it => it.Key)];
        if (gone.Count > 0 && Reaches(told.Reach.Without(gone), striker.Id, tile)) return "somebody who was in the way had fallen, or was moved";
        return DescribeGround(told.Reach.Next!) != DescribeGround(_state) ? "ground that stopped the striker was changed" : null;
    }

    static bool Reaches(IReadOnlyList<ZoneOfTerror> zones, EntityId striker, EntityId tile) =>
        zones.Any(zone => zone.Unit!.Id == striker && (zone.AttackableTilesNormal?.Exists(it => it.Id == tile) == true || zone.AttackableTilesSpecial?.Exists(it => it.Id == tile) == true));

    static string DescribeReach(IEntity unit) =>
        $"{unit.CanMove()} {unit.GetComponent<MovementComponent>().CurrentValue} {unit.GetStat(StatType.ExtraRange, StatPart.Current)} {string.Join(' ', unit.GetComponent<ActiveAbilityComponent>().Abilities.Where(it => it.CanCurrentlyBeUsed).Select(it => it.AbilityName))}";

    /// <summary>Where nobody gets on.</summary>
    static string DescribeGround(IMatchState state) => string.Join(' ', state.GetAllTiles().Where(tile => tile.GetComponent<TileMovementComponent>().Blockers.Count > 0).Select(tile => tile.Id));

    /// <summary>What a player was told last.</summary>
    sealed class Told(EnemyReach reach)
    {
        public EnemyReach Reach => reach;
        public IReadOnlyList<ZoneOfTerror> Zones = [];
        public EntityId? Mover;
        public readonly Dictionary<EntityId, EntityId> Places = [];
        public readonly Dictionary<EntityId, HashSet<EntityId>> Aiming = [];
    }
}
