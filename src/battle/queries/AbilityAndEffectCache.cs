/*
 * Keeps the triggered abilities and effects of a battle in lists sorted by falling priority, so
 * that they need not be collected from the entities each time. Entities are added, refreshed and
 * removed one by one, while TakeOver rebuilds both lists from the cache of another battle.
 * Abilities that simulations need stand in a second list as well, and each change has to keep the
 * two in step. The two classes at the end are separate from this and pass an invalidation on to
 * other caches.
 */
using KalnCore;

namespace KalnBattle;

/// <inheritdoc/>
public sealed class AbilityAndEffectCache(IEffectsDatabase effects, IAbilitiesDatabase abilities) : IAbilityAndEffectCache
{
    // Entries with the same priority stay in the order in which they were added.
    private readonly List<SortedTriggered> _sortedList = [];
    /// <summary>
    /// Holds the abilities whose type ShouldBeSimulated accepts. Effects are never in this list.
    /// </summary>
    private readonly List<SortedTriggeredAbility> _sortedSimulationList = [];

    /// <summary>
    /// Does not look for existing entries, so adding the same entity twice would store its entries
    /// twice. Use RefreshEntity when it may already be known.
    /// </summary>
    public void AddEntity(IEntity entity) => AddEntity(entity, checkIfAlreadyExist: false);

    /// <summary>
    /// Only adds what is missing. Entries for abilities that the entity no longer has stay until
    /// they are removed.
    /// </summary>
    public void RefreshEntity(IEntity entity) => AddEntity(entity, checkIfAlreadyExist: true);

    public void RemoveEntity(IEntity entity)
    {
        // AddEntity stores an entity with an EffectComponent only as an effect, so there are no
        // ability entries to look for.
        if (entity.HasComponent<EffectComponent>())
        {
            _sortedList.RemoveAll(triggered => triggered is SortedEffect effect && effect.Effect.Id == entity.Id);
            return;
        }
        _sortedList.RemoveAll(triggered => triggered is SortedTriggeredAbility ability && ability.Entity.Id == entity.Id);
        _sortedSimulationList.RemoveAll(ability => ability.Entity.Id == entity.Id);
    }

    /// <summary>Copies the entries of another battle in their order, after the state has been copied from that battle.</summary>
    public void TakeOver(AbilityAndEffectCache other, IMatchState state)
    {
        // The other cache must not be this one, since clearing the lists first would also empty
        // the source.
        _sortedList.Clear();
        _sortedSimulationList.Clear();
        // Entries point to entities of the other battle, so each is rebuilt around the entity with
        // the same id in the given state, and dropped if there is none. They are appended rather
        // than sorted in again, which keeps the order among equal priorities the same in both
        // battles.
        foreach (var theirs in other._sortedList)
        {
            if (theirs is SortedEffect effect)
            {
                if (state.Get(effect.Effect.Id) is { } mine) _sortedList.Add(new SortedEffect(mine, mine.GetComponent<EffectComponent>(), effects.GetEffect(mine.GetComponent<EffectComponent>().EffectType)));
            }
            else if (Find((SortedTriggeredAbility)theirs) is { } ability) _sortedList.Add(ability);
        }
        foreach (var theirs in other._sortedSimulationList)
            if (Find(theirs) is { } ability) _sortedSimulationList.Add(ability);

        // Finds the counterpart by ability type and by the class of the part, so the entity in
        // this state must still have that ability. Otherwise the result is null and the entry is
        // left out.
        SortedTriggeredAbility? Find(SortedTriggeredAbility theirs)
        {
            if (state.Get(theirs.Entity.Id) is not { } mine || !mine.TryGetComponent<TriggeredAbilityComponent>(out var component)) return null;
            foreach (var configured in component.Abilities)
                if (configured.Type == theirs.AbilityType && abilities.GetTriggered(configured.ConfigId).Find(part => part.GetType() == theirs.Ability.GetType()) is { } part)
                    return new(mine, theirs.AbilityType, part);
            return null;
        }
    }

    public DisposableList<SortedTriggered> GetActiveTriggeredAbilitiesAndEffects() => ListPool<SortedTriggered>.GetDisposable(_sortedList);

    public DisposableList<SortedTriggeredAbility> GetSimulatedActiveTriggeredAbilities() => ListPool<SortedTriggeredAbility>.GetDisposable(_sortedSimulationList);

    /// <summary>
    /// Other ability types of the target stay. One shared predicate for both lists keeps them in
    /// step.
    /// </summary>
    public void RemoveTriggered(IEntity target, TriggeredAbilityType triggeredAbilityType)
    {
        _sortedList.RemoveAll(triggered => triggered is SortedTriggeredAbility ability && Matches(ability));
        _sortedSimulationList.RemoveAll(Matches);

        bool Matches(SortedTriggeredAbility ability) => ability.Entity.Id == target.Id && ability.AbilityType == triggeredAbilityType;
    }

    private void AddEntity(IEntity entity, bool checkIfAlreadyExist)
    {
        if (entity.TryGetComponent<EffectComponent>(out var effect))
        {
            // An effect has a single entry, so its id is enough to recognise it.
            if (checkIfAlreadyExist && _sortedList.Exists(triggered => triggered is SortedEffect known && known.Effect.Id == entity.Id)) return;
            AddSorted(new SortedEffect(entity, effect, effects.GetEffect(effect.EffectType)), _sortedList);
            return;
        }
        if (!entity.TryGetComponent<TriggeredAbilityComponent>(out var component)) return;
        foreach (var configured in component.Abilities)
        {
            var isSimulated = StaticBattleRules.TriggeredAbility.ShouldBeSimulated(configured.Type);
            foreach (var part in abilities.GetTriggered(configured.ConfigId))
            {
                var ability = new SortedTriggeredAbility(entity, configured.Type, part);
                // The two lists are checked separately, so an ability that is missing from only
                // one of them is added just there.
                if (!checkIfAlreadyExist || !Contains(_sortedList, ability)) AddSorted(ability, _sortedList);
                if (isSimulated && (!checkIfAlreadyExist || !Contains(_sortedSimulationList, ability))) AddSorted(ability, _sortedSimulationList);
            }
        }
    }

    /// <summary>
    /// The part is compared too, because one configured ability can have several parts that share
    /// entity and type.
    /// </summary>
    private static bool Contains<T>(List<T> list, SortedTriggeredAbility ability) where T : SortedTriggered => list.Exists(triggered =>
        triggered is SortedTriggeredAbility known && known.Entity.Id == ability.Entity.Id && known.AbilityType == ability.AbilityType
        && known.Ability == ability.Ability);

    private static void AddSorted<T>(T value, List<T> list) where T : SortedTriggered
    {
        // Inserts before the first entry with a strictly lower priority: a new 3 in 5, 3, 3, 1
        // gets index 3, behind its equals. FindIndex gives -1 when no entry is lower, and the
        // value then goes to the end.
        var index = list.FindIndex(other => other.Priority < value.Priority);
        list.Insert(index < 0 ? list.Count : index, value);
    }
}

/// <inheritdoc/>
public sealed class CacheInvalidator(List<ICached> caches) : ICacheInvalidator
{
    /// <summary>
    /// The list is held by reference, so a cache added to it after construction is invalidated as
    /// well.
    /// </summary>
    public void Invalidate()
    {
        foreach (var cache in caches) cache.Invalidate();
    }
}

/// <summary>Clears the caches before every message, including those of the computer player. It never rejects a message.</summary>
public sealed class CacheInvalidatingMessageInterceptor : IMessageInputInterceptor, IAiInputMessageListener
{
    private readonly List<ICached> _caches = [];

    public void AddCache(ICached cache) => _caches.Add(cache);

    public bool Intercept(IInputMessage message, IMatchState state)
    {
        // Both ways in share this method, so whoever handles the message next does not read values
        // cached before it.
        Listen(message);
        return false;
    }

    public void Listen(IInputMessage message)
    {
        foreach (var cache in _caches) cache.Invalidate();
    }
}
