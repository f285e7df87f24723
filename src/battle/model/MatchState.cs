/*
 * Stores the entities of a battle in a list indexed by id, and beside it the groups by component,
 * the pools, and the queues and stacks of work in progress. Add puts an entity into the list and
 * its groups, while pools are joined and left separately. Operations enqueue deaths, damage,
 * abilities and events, which callers take out later; two counters hold back battle events and
 * effect refreshes. A trial run is bracketed by Mark and ReturnTo, whereas Copy and TakeOver carry
 * entities and pools from one state to another.
 */
using System.Runtime.CompilerServices;
using KalnCore;

namespace KalnBattle;

/// <summary>
/// Lets callers name a component type in place of its id. The lookup itself stays with the state,
/// so these work on any IMatchState.
/// </summary>
public static class MatchStateExtensions
{
    /// <inheritdoc cref="IMatchState.GetAllWith"/>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static List<IEntity> GetAllWith<T>(this IMatchState state) where T : BaseComponent =>
        state.GetAllWith(ComponentIdOf<T>.Value);

    /// <inheritdoc cref="IMatchState.GetWith"/>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static IEntity GetWith<T>(this IMatchState state) where T : BaseComponent =>
        state.GetWith(ComponentIdOf<T>.Value);
}

public sealed class MatchState : IMatchState
{
    private readonly Queue<PendingDeath> _pendingDeaths = new();
    private readonly Queue<DamageEvent> _damageEvents = new();
    private readonly Queue<PendingTriggeredAbility> _pendingTriggeredAbilities = new();

    // Entities by id and groups by component id; null for ids not given out and for groups never filled.
    private readonly List<IEntity?> _entities = new(1000);
    private readonly List<IEntity>?[] _groups = new List<IEntity>?[BaseComponent.ComponentAmount];
    /// <summary>
    /// Indexed by pool number, so a pool numbered above DestroyedMachines needs a larger array.
    /// Each pool also takes one bit of an int, which leaves room for the numbers 0 to 31.
    /// </summary>
    private readonly List<IEntity>?[] _pools = new List<IEntity>?[(int)EntityPool.DestroyedMachines + 1];

    // The pools that each entity is in, as bits, by id. It is fast because rules ask very often whether a unit is alive.
    private readonly List<int> _poolsOfEntity = new(1000);

    private readonly Stack<OngoingAttack> _ongoingAttacks = new();
    private readonly Stack<PhaseType> _runningPhases = new();
    private readonly Queue<BattleEvent> _battleEventQueue = new();
    private readonly Queue<EffectRefreshEvent> _effectRefreshEventQueue = new();

    public bool InSimulationMode { get; set; }
    public bool InSimulationCleanupPhase { get; set; }
    public bool IsSimulationDisallowed { get; set; }
    public int AtomicModeCounter { get; private set; }
    public int AutomaticEffectUpdatesPausedCounter { get; private set; }

    public bool InAtomicMode => AtomicModeCounter > 0;
    public bool IsAutomaticEffectUpdatesPaused => AutomaticEffectUpdatesPausedCounter > 0;

    public Queue<PendingDeath> GetPendingDeaths() => _pendingDeaths;

    public void AddDeath(IEntity? killer, IEntity killed, AbilityOrEffect? triggeringAbilityOrEffect)
    {
        // Compares the killed unit alone, so a second killer is ignored while the death waits.
        // Once the death is dequeued, the same unit can be announced again.
        foreach (var death in _pendingDeaths)
            if (death.KilledId == killed.Id)
                return;
        _pendingDeaths.Enqueue(new(IdOf(killer), killed.Id, triggeringAbilityOrEffect));
    }

    public void RemoveDeath(IEntity killed)
    {
        // Turns the queue round once: each death is taken from the front, and those to keep go to
        // the back, so their order survives. Removing B from A, B, C gives B, C, A, then C, A,
        // then A, C. The count is read before the loop because the queue changes during it.
        for (var left = _pendingDeaths.Count; left > 0; left--)
        {
            var death = _pendingDeaths.Dequeue();
            if (death.KilledId != killed.Id) _pendingDeaths.Enqueue(death);
        }
    }

    public Queue<PendingTriggeredAbility> GetPendingTriggeredAbilities() => _pendingTriggeredAbilities;

    public void AddPendingTriggeredAbility(IEntity owner, TriggeredAbilityType triggeredAbilityType, AbilityEntities entities) =>
        _pendingTriggeredAbilities.Enqueue(new(owner.Id, triggeredAbilityType, entities));

    public Queue<DamageEvent> GetDamageEvents() => _damageEvents;

    public void AddDamageEvent(AbilityOrEffect? source, IEntity? caster, IEntity target) =>
        _damageEvents.Enqueue(new(source, IdOf(caster), target.Id));

    public void AddBattleEvent(BattleEvent battleEvent) => _battleEventQueue.Enqueue(battleEvent);

    public bool TryDequeueBattleEvent(out BattleEvent battleEvent)
    {
        // Assigned first because in atomic mode TryDequeue, which would set it, is not called.
        battleEvent = default;
        return !InAtomicMode && _battleEventQueue.TryDequeue(out battleEvent);
    }

    /// <summary>
    /// Needs a match entity, from which it reads the last id. The queues and stacks are copied item
    /// by item, but attacks are kept as references, so the mark records which attacks run and not
    /// the values in them. The simulation flags are not part of it.
    /// </summary>
    public MatchStateMark Mark() => new(
        this.GetMatch().CurrentId, AtomicModeCounter, AutomaticEffectUpdatesPausedCounter, Keep(_pendingDeaths), Keep(_damageEvents),
        Keep(_pendingTriggeredAbilities), Keep(_battleEventQueue), Keep(_effectRefreshEventQueue), Keep(_ongoingAttacks), Keep(_runningPhases));

    public void ReturnTo(in MatchStateMark mark)
    {
        // Entities go before their ids are reused. With a mark at 40 and trial entities 41 and 42,
        // both leave the list, groups and pools, and the next id is 41 again.
        DropEntitiesAfter(mark.CurrentId);
        this.GetMatch().CurrentId = mark.CurrentId;
        // Set to the marked values, not counted down, so a trial that stopped inside an atomic
        // group or a pause leaves no trace in the counters.
        AtomicModeCounter = mark.AtomicModeCounter;
        AutomaticEffectUpdatesPausedCounter = mark.PausedCounter;
        PutBack(_pendingDeaths, mark.Deaths);
        PutBack(_damageEvents, mark.DamageEvents);
        PutBack(_pendingTriggeredAbilities, mark.TriggeredAbilities);
        PutBack(_battleEventQueue, mark.BattleEvents);
        PutBack(_effectRefreshEventQueue, mark.RefreshEvents);
        PutBack(_ongoingAttacks, mark.Attacks);
        PutBack(_runningPhases, mark.Phases);
    }

    /// <summary>
    /// Groups may nest: after two increases and one decrease the counter is 1, and battle events
    /// still wait. Every increase needs its decrease.
    /// </summary>
    public void IncreaseAtomicModeCounter() => AtomicModeCounter++;
    public void DecreaseAtomicModeCounter() => AtomicModeCounter--;

    public void AddEffectRefreshEvent(EffectRefreshEvent refreshEvent)
    {
        // Events are equal when both trigger and effect id match. One already taken out no longer
        // counts, so it can be queued again.
        if (!_effectRefreshEventQueue.Contains(refreshEvent)) _effectRefreshEventQueue.Enqueue(refreshEvent);
    }

    public bool TryDequeueEffectRefreshEvent(out EffectRefreshEvent refreshEvent)
    {
        refreshEvent = default;
        return !IsAutomaticEffectUpdatesPaused && _effectRefreshEventQueue.TryDequeue(out refreshEvent);
    }

    /// <summary>
    /// Pauses nest like atomic groups. Events are still accepted meanwhile and are handed out once
    /// the counter is back at 0.
    /// </summary>
    public void PauseAutomaticEffectUpdates() => AutomaticEffectUpdatesPausedCounter++;
    public void UnpauseAutomaticEffectUpdates() => AutomaticEffectUpdatesPausedCounter--;

    public void StartAttack(OngoingAttack attack) => _ongoingAttacks.Push(attack);
    /// <summary>
    /// Returns the attack started last, so an attack begun inside another has to finish first. Pop
    /// throws when no attack runs.
    /// </summary>
    public OngoingAttack FinishAttack() => _ongoingAttacks.Pop();
    public bool HasCurrentAttack() => _ongoingAttacks.Count > 0;
    public OngoingAttack? GetCurrentAttack() => _ongoingAttacks.TryPeek(out var attack) ? attack : null;

    public void StartPhase(PhaseType phase) => _runningPhases.Push(phase);
    public void EndPhase(PhaseType phase) => _runningPhases.Pop();
    public PhaseType? GetCurrentPhase() => _runningPhases.TryPeek(out var phase) ? phase : null;

    /// <summary>
    /// A group never filled gives a new list that is not stored, so that list stays empty when
    /// entities join later.
    /// </summary>
    public List<IEntity> GetAllWith(ComponentId componentId) => _groups[(int)componentId] ?? [];

    /// <summary>
    /// The count is checked as well as null, because ReturnTo can empty a group and leave its list
    /// in place.
    /// </summary>
    public IEntity GetWith(ComponentId componentId) => _groups[(int)componentId] is { Count: > 0 } group
        ? group[0]
        : throw new InvalidOperationException($"No entity has the component {(int)componentId}");

    /// <summary>
    /// Null also for an id that was skipped, whose slot was padded by Add.
    /// </summary>
    public IEntity? Get(EntityId id) =>
        id != EntityId.NO_ENTITY && (int)id < _entities.Count ? _entities[(int)id] : null;

    public List<IEntity> Get(List<EntityId> ids)
    {
        // The result lines up with the ids, duplicates included; an unknown id takes its place
        // with a null.
        var entities = new List<IEntity>(ids.Count);
        foreach (var id in ids) entities.Add(Get(id)!);
        return entities;
    }

    public void Add(IEntity entity)
    {
        // Ids may arrive with gaps. With 3 slots and id 5, the loop adds slots 3, 4 and 5, and the
        // entity then fills the last.
        var id = (int)entity.Id;
        while (_entities.Count <= id) _entities.Add(null);
        _entities[id] = entity;
        foreach (var component in entity.GetComponents())
            (_groups[(int)component.GetComponentId()] ??= []).Add(entity);
    }

    /// <summary>
    /// Moving entities in or out of the pool during a foreach over this list makes the enumerator
    /// throw, so iterate over a copy for that.
    /// </summary>
    public List<IEntity> GetPool(EntityPool pool) => _pools[(int)pool] ?? [];

    public void AddToPools(IEntity entity, params ReadOnlySpan<EntityPool> pools)
    {
        var id = (int)entity.Id;
        while (_poolsOfEntity.Count <= id) _poolsOfEntity.Add(0);
        foreach (var pool in pools)
        {
            // Keeps an entity from being listed twice. The bit and the list must change together,
            // since IsInPool reads the bit and GetPool the list.
            if (IsInPool(entity, pool)) continue;
            _poolsOfEntity[id] |= 1 << (int)pool;
            (_pools[(int)pool] ??= []).Add(entity);
        }
    }

    public void RemoveFromPools(IEntity entity, params ReadOnlySpan<EntityPool> pools)
    {
        foreach (var pool in pools)
        {
            // A set bit also proves that the pool's list exists, which the removal below relies
            // on.
            if (!IsInPool(entity, pool)) continue;
            _poolsOfEntity[(int)entity.Id] &= ~(1 << (int)pool);
            // Searches from the front and keeps the order of the others.
            _pools[(int)pool]!.Remove(entity);
        }
    }

    /// <summary>
    /// The shift binds tighter than the &amp;, so pool 3 tests the bit of value 8. An id past the
    /// end of the list has never joined a pool.
    /// </summary>
    public bool IsInPool(IEntity entity, EntityPool pool) =>
        (int)entity.Id < _poolsOfEntity.Count && (_poolsOfEntity[(int)entity.Id] & 1 << (int)pool) != 0;

    public IMatchState Copy()
    {
        // Entities come first, because the pools are rebuilt by looking up the copied entity of
        // each id. Groups fill in the order of ids, and flags and counters start at their
        // defaults.
        var copy = new MatchState();
        foreach (var entity in _entities)
            if (entity != null)
                copy.Add(entity.Copy());
        for (var pool = 0; pool < _pools.Length; pool++)
            foreach (var entity in _pools[pool] ?? [])
                copy.AddToPools(copy.Get(entity.Id)!, (EntityPool)pool);
        return copy;
    }

    /// <summary>
    /// Turns this state into a copy of another one that began in the same way and has nothing waiting. Entities that exist in both keep their objects, so references to them stay valid.
    /// </summary>
    public void TakeOver(MatchState other)
    {
        ClearTransient();
        // ClearTransient leaves the phases alone, so they are cleared separately.
        _runningPhases.Clear();
        (InSimulationMode, InSimulationCleanupPhase, IsSimulationDisallowed, AtomicModeCounter, AutomaticEffectUpdatesPausedCounter) = (false, false, other.IsSimulationDisallowed, 0, 0);
        while (_entities.Count > other._entities.Count) _entities.RemoveAt(_entities.Count - 1);
        for (var id = 0; id < other._entities.Count; id++)
        {
            var theirs = (Entity?)other._entities[id];
            // The list was trimmed to at most the other's length, so the id is never beyond its
            // end and one added slot is enough.
            if (id == _entities.Count) _entities.Add(null);
            if (theirs == null) _entities[id] = null;
            else if (_entities[id] is Entity mine) mine.TakeOver(theirs);
            else _entities[id] = theirs.Copy();
        }
        // Runs after the entities are in place, because Follow translates each foreign entity into
        // the one with the same id here.
        for (var group = 0; group < _groups.Length; group++) Follow(ref _groups[group], other._groups[group]);
        for (var pool = 0; pool < _pools.Length; pool++) Follow(ref _pools[pool], other._pools[pool]);
        // The bits can be copied as they are, since ids and pool numbers mean the same in both
        // states.
        _poolsOfEntity.Clear();
        _poolsOfEntity.AddRange(other._poolsOfEntity);

        // Refills the existing list instead of replacing it, so a caller that holds the live list
        // sees the new content. A list is created just when the other state has something to put
        // in it.
        void Follow(ref List<IEntity>? mine, List<IEntity>? theirs)
        {
            mine?.Clear();
            foreach (var entity in theirs ?? []) (mine ??= []).Add(_entities[(int)entity.Id]!);
        }
    }

    public void Clear()
    {
        // Destroys the entities while the list still holds them.
        foreach (var entity in _entities) entity?.Destroy();
        _entities.Clear();
        // Sets the groups to null instead of emptying them, which is what IsEmpty checks for.
        Array.Clear(_groups);
        Array.Clear(_pools);
        _poolsOfEntity.Clear();
        ClearTransient();
    }

    /// <summary>Drops the events that wait to be processed, and the attacks in progress.</summary>
    public void ClearTransient()
    {
        _pendingDeaths.Clear();
        _pendingTriggeredAbilities.Clear();
        _damageEvents.Clear();
        _battleEventQueue.Clear();
        _effectRefreshEventQueue.Clear();
        _ongoingAttacks.Clear();
    }

    public bool IsEmpty() =>
        _entities.Count == 0 && Array.TrueForAll(_groups, group => group == null) && Array.TrueForAll(_pools, pool => pool == null);

    private void DropEntitiesAfter(int lastId)
    {
        // Goes backwards so that each removal takes the last slot and ids keep matching their
        // index. An entity whose id equals the last id stays.
        for (var id = _entities.Count - 1; id > lastId; id--)
        {
            if (_entities[id] is { } entity)
            {
                // The entities to drop were the last to join each group and pool, so the search starts at the end.
                foreach (var component in entity.GetComponents())
                    if (_groups[(int)component.GetComponentId()] is { } group && group.LastIndexOf(entity) is >= 0 and var index) group.RemoveAt(index);
                // Tries every pool; RemoveFromPools skips those the entity is not in.
                for (var pool = 0; pool < _pools.Length; pool++) RemoveFromPools(entity, (EntityPool)pool);
            }
            _entities.RemoveAt(id);
        }
    }

    private static List<T>? Keep<T>(Queue<T> queue)
    {
        // Null spares a pooled list for the common empty case, and PutBack reads it as nothing to
        // restore.
        if (queue.Count == 0) return null;
        var kept = ListPool<T>.Get();
        foreach (var item in queue) kept.Add(item);
        return kept;
    }

    /// <summary>A copy of the stack, its top first; null when it is empty.</summary>
    private static List<T>? Keep<T>(Stack<T> stack)
    {
        if (stack.Count == 0) return null;
        var kept = ListPool<T>.Get();
        foreach (var item in stack) kept.Add(item);
        return kept;
    }

    private static void PutBack<T>(Queue<T> queue, List<T>? kept)
    {
        // Whatever was queued since the mark is dropped first, even when nothing waited at the
        // mark.
        queue.Clear();
        if (kept == null) return;
        foreach (var item in kept) queue.Enqueue(item);
        kept.ReturnToPool();
    }

    private static void PutBack<T>(Stack<T> stack, List<T>? kept)
    {
        stack.Clear();
        if (kept == null) return;
        // The list has the top first, so it is pushed from its end: a stack built as A, B, C is
        // kept as C, B, A and pushed as A, B, C, with C on top again.
        for (var i = kept.Count - 1; i >= 0; i--) stack.Push(kept[i]);
        kept.ReturnToPool();
    }

    /// <summary>
    /// Queued records hold plain ids, so a missing killer or caster becomes NO_ENTITY.
    /// </summary>
    private static EntityId IdOf(IEntity? entity) => entity?.Id ?? EntityId.NO_ENTITY;
}
