/*
 * Offers menu entries that act on units and machines of a running battle. GetElements reads the
 * battle's state, yields the entries that fit the chosen target, and each order sends a message
 * through runner.Apply. The choices are kept as ids and a position, not as entities, and are
 * looked up again on every pass.
 */
using KalnBattle;

namespace KalnClient;

/// <summary>Changes a battle in ways that its rules would not allow at the moment, to see the consequences.</summary>
internal sealed class BattleOrders
{
    private const int MostDamage = 1000;

    /// <summary>
    /// An id that matches nobody, as at the start, leads to the first entry of the list through
    /// Find.
    /// </summary>
    private EntityId _who, _by;
    private Position _place;
    /// <summary>
    /// Serves as damage and as chance: 250 damage shows as a chance of 100, but stays 250 until the
    /// chance is moved.
    /// </summary>
    private int _damage = 50;

    public IEnumerable<DebugElement> GetElements(KalnRunner runner)
    {
        var state = runner.Match.GetState();
        List<IEntity> able = [.. state.GetPool(EntityPool.AliveUnits), .. state.GetPool(EntityPool.AliveMachines)];
        // Only the fallen that stand on one tile are listed, as the resurrection message carries a
        // single tile.
        List<IEntity> all = [.. able, .. state.GetPool(EntityPool.DeadUnits).Where(it => it.GetFeetCount() == 1 && runner.BattleQuery.CanBeResurrected(it, HealType.Any))];
        var places = state.GetAllTiles().FindAll(IsFree).ConvertAll(it => it.TileToPosition());
        // Without this the lookups below would index into empty lists.
        if (able.Count == 0 || places.Count == 0) yield break;
        IEntity who = all[Find(all, _who)], by = able[Find(able, _by)];
        // The chosen tile may have been taken since the last pass.
        if (!places.Contains(_place)) _place = places[0];
        DebugChoice where = new("Where, as column/row", places.ConvertAll(it => $"{it}"), () => places.IndexOf(_place), index => _place = places[index]);

        yield return new DebugHeading("Do something to somebody");
        yield return new DebugChoice("Whom", all.ConvertAll(Describe), () => Find(all, _who), index => _who = all[index].Id);
        if (state.IsInPool(who, EntityPool.DeadUnits))
        {
            yield return where;
            // The pattern fits exactly one tile; otherwise the message is null and nothing is
            // sent.
            yield return Order("Resurrect there", EntityPool.DeadUnits, () => GetFeet() is [var tile]
                ? new ResurrectUnitMessage { UnitId = who.Id, HealType = HealType.Any, TileId = tile.Id, Health = who.GetStat(StatType.Health, StatPart.Initial) } : null);
            yield break;
        }
        yield return new DebugChoice("By whom", able.ConvertAll(Describe), () => Find(able, _by), index => _by = able[index].Id);
        if (who.IsMachine())
        {
            yield return new DebugNumber("Chance to destroy it", 0, 100, () => Math.Min(_damage, 100), chance => _damage = chance);
            yield return Order("Hit the machine", EntityPool.AliveMachines, () => new MachineDamageMessage { CasterId = by.Id, TargetId = who.Id, Hits = 1, DestroyChance = Math.Min(_damage, 100) }) with
                { Note = "Recordings do not repeat it." };
            yield return Order("Destroy the machine", EntityPool.AliveMachines, () => new DestroyMachineMessage(who.Id));
            yield break;
        }
        yield return new DebugNumber("Damage", 1, MostDamage, () => _damage, damage => _damage = damage);
        yield return Order("Damage past armour", EntityPool.AliveUnits, () => new DirectDamageMessage { CasterId = by.Id, TargetId = who.Id, Damage = _damage });
        yield return Order("Damage of an ability", EntityPool.AliveUnits, () => new AbilityDamageMessage { CasterId = by.Id, TargetId = who.Id, Damage = _damage, Hits = 1 });
        yield return Order("Let flee", EntityPool.AliveUnits, () => new FleeMessage { ActorId = who.Id, attackingUnitId = by.Id });
        yield return Order("Remove", EntityPool.AliveUnits, () => new RemoveUnitMessage { UnitId = who.Id });
        yield return where;
        yield return Order("Move there", EntityPool.AliveUnits, () => GetFeet() is { } feet ? new CheatMoveUnitMessage(who.Id, feet.ConvertAll(tile => tile.TileToPosition()), fly: true) : null);

        // The battle continues behind the menu.
        DebugButton Order(string text, EntityPool pool, Func<IInputMessage?> create) => new(text, () =>
        {
            // A fallen unit stays chosen, so that it can be resurrected.
            _who = who.Id;
            // Checked on each press, as the target may have changed pools: if a first hit kills
            // it, a second does nothing. The message is made only now, with the current damage and
            // place.
            if (state.IsInPool(who, pool) && create() is { } message) runner.Apply(message);
        });

        // Returns the tiles that the unit would stand on, or null if there is no room.
        List<IEntity>? GetFeet() => state.GetTileAt(_place.Column, _place.Row) is { } tile && who.GetUnitPositionAtTile(tile, state).Tiles is { } feet
            && feet.Count == who.GetFeetCount() && feet.TrueForAll(IsFree) ? feet : null;

        // Filters the offered places one by one, so a larger unit may still find no room on one of
        // them; GetFeet then checks all its tiles.
        bool IsFree(IEntity tile) => tile.CanAddUnit(state, allowSteppable: false, allowTemporaryTile: false, allowAnyUnit: false);
    }

    /// <summary>
    /// FindIndex gives -1 for an unknown id, which becomes 0, so the list must not be empty when
    /// the result is used as an index.
    /// </summary>
    private static int Find(List<IEntity> actors, EntityId id) => Math.Max(0, actors.FindIndex(it => it.Id == id));
    private static string Describe(IEntity actor) => $"{actor.GetUnitId()} ({actor.Id})";
}
