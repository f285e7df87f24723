namespace KalnBattle;

/// <param name="KillerId"><see cref="EntityId.NO_ENTITY"/> for a death without a killer.</param>
public readonly record struct PendingDeath(EntityId KillerId, EntityId KilledId, AbilityOrEffect? TriggeringAbilityOrEffect);

public readonly record struct DamageEvent(AbilityOrEffect? Source, EntityId CasterId, EntityId TargetId);

public readonly record struct PendingTriggeredAbility(
    EntityId OwnerId, TriggeredAbilityType TriggeredAbilityType, AbilityEntities Entities);

/// <summary>Something that abilities and effects may react to.</summary>
public readonly struct BattleEvent
{
    public BattleEventType Type { get; }
    public EventTriggerType Trigger { get; }
    public AbilityEntities Entities { get; }
    public bool OnlyNonAtomic { get; }
    public EntityId EntityId { get; }

    public BattleEvent(EventTriggerType trigger, AbilityEntities entities, bool onlyNonAtomic)
    {
        Type = BattleEventType.Trigger;
        Trigger = trigger;
        Entities = entities;
        OnlyNonAtomic = onlyNonAtomic;
    }

    public BattleEvent(BattleEventType type, EntityId entityId)
    {
        Type = type;
        Trigger = EventTriggerType.Custom;
        EntityId = entityId;
    }

    public override string ToString() => $"BattleEvent Type={Type} Trigger={Trigger} EntityId={EntityId}";
}

public readonly record struct EffectRefreshEvent(RefreshEffectTrigger Trigger, EntityId EffectId);

/// <summary>
/// The part of a match state that is not in its entities, as it was at one moment. Empty queues and stacks are null. The lists are pooled, so the match state can return to a mark only once.
/// </summary>
public readonly record struct MatchStateMark(
    int CurrentId, int AtomicModeCounter, int PausedCounter, List<PendingDeath>? Deaths, List<DamageEvent>? DamageEvents,
    List<PendingTriggeredAbility>? TriggeredAbilities, List<BattleEvent>? BattleEvents, List<EffectRefreshEvent>? RefreshEvents,
    List<OngoingAttack>? Attacks, List<PhaseType>? Phases);

/// <summary>An attack in progress. The operation that strikes fills it in, hit by hit.</summary>
public sealed class OngoingAttack(EntityId casterId, List<EntityId> targetIds)
{
    public EntityId CasterIdId = casterId;
    public List<EntityId> TargetIds = targetIds;
    public int TotalDamage;
    public int TotalHealthDamage;
    public int TotalCrits;
    public bool HasUsedAttackDamage;
    public int CurrentHitIndex;
    public bool DidCrit;
    public bool DidBlock;
    public bool IsCriticalDamageAllowed = true;
    public List<EntityId> FailedBlockIds = [];
    public List<int> IndividualHitDamage = [];
    public List<DamageProfileType> UsedDamageProfiles = [];
    public List<DamageProfileType> AppliedDamageProfiles = [];

    public OngoingAttack() : this(EntityId.NO_ENTITY, EntityId.NO_ENTITY) { }

    public OngoingAttack(EntityId casterId, EntityId targetId) : this(casterId, [targetId]) { }
}

/// <summary>The changing state of one battle: its entities, and the events that wait to be processed.</summary>
public interface IMatchState
{
    /// <summary>The queue itself, from which the caller dequeues.</summary>
    Queue<PendingDeath> GetPendingDeaths();

    /// <summary>Announces a death. Only the first announcement for a unit counts, with its killer and its reason.</summary>
    void AddDeath(IEntity? killer, IEntity killed, AbilityOrEffect? triggeringAbilityOrEffect);

    void RemoveDeath(IEntity killed);

    /// <inheritdoc cref="GetPendingDeaths"/>
    Queue<PendingTriggeredAbility> GetPendingTriggeredAbilities();

    void AddPendingTriggeredAbility(IEntity owner, TriggeredAbilityType triggeredAbilityType, AbilityEntities entities);

    /// <inheritdoc cref="GetPendingDeaths"/>
    Queue<DamageEvent> GetDamageEvents();

    void AddDamageEvent(AbilityOrEffect? source, IEntity? caster, IEntity target);
    void AddBattleEvent(BattleEvent battleEvent);

    /// <summary>Takes the next event. Inside an atomic group there is none, because events wait for its end.</summary>
    bool TryDequeueBattleEvent(out BattleEvent battleEvent);

    /// <summary>Whether operations run only to find out what would happen, and are undone afterwards.</summary>
    bool InSimulationMode { get; set; }

    bool InSimulationCleanupPhase { get; set; }
    bool IsSimulationDisallowed { get; set; }

    /// <summary>Whether random numbers may be drawn: not during simulations.</summary>
    bool IsRandomAllowed => !InSimulationMode;

    /// <summary>Remembers the state, so that a trial run can be undone with <see cref="ReturnTo"/>.</summary>
    MatchStateMark Mark();

    /// <summary>Drops the entities added since the mark, whose ids are given out again, and restores the events that waited then. The caller has to undo changes of older entities.</summary>
    void ReturnTo(in MatchStateMark mark);

    void IncreaseAtomicModeCounter();
    void DecreaseAtomicModeCounter();
    bool InAtomicMode { get; }

    /// <summary>Adds the event, unless an equal one waits already.</summary>
    void AddEffectRefreshEvent(EffectRefreshEvent refreshEvent);

    /// <summary>Takes the next event; there is none while automatic updates are paused.</summary>
    bool TryDequeueEffectRefreshEvent(out EffectRefreshEvent refreshEvent);

    void PauseAutomaticEffectUpdates();
    void UnpauseAutomaticEffectUpdates();
    bool IsAutomaticEffectUpdatesPaused { get; }

    void StartAttack(OngoingAttack attack);
    OngoingAttack FinishAttack();
    bool HasCurrentAttack();
    OngoingAttack? GetCurrentAttack();

    void StartPhase(PhaseType phase);

    /// <summary>Ends the innermost phase, whatever type is given.</summary>
    void EndPhase(PhaseType phase);

    PhaseType? GetCurrentPhase();

    /// <summary>
    /// The entities that had the component when they were added, in that order. The live list: do not change it.
    /// <see cref="MatchStateExtensions.GetAllWith{T}"/> is the convenient form.
    /// </summary>
    List<IEntity> GetAllWith(ComponentId componentId);

    /// <summary>The first entity with the component. Fails when there is none.</summary>
    IEntity GetWith(ComponentId componentId);

    IEntity? Get(EntityId id);

    /// <summary>A new list with the entity of each id.</summary>
    List<IEntity> Get(List<EntityId> ids);

    void Add(IEntity entity);

    /// <summary>The entities of the pool: the live list, not to be changed.</summary>
    List<IEntity> GetPool(EntityPool pool);

    void AddToPools(IEntity entity, params ReadOnlySpan<EntityPool> pools);
    void RemoveFromPools(IEntity entity, params ReadOnlySpan<EntityPool> pools);
    bool IsInPool(IEntity entity, EntityPool pool);

    /// <summary>An independent copy of all entities and pools, without the events that wait to be processed.</summary>
    IMatchState Copy();

    void Clear();
    bool IsEmpty();
}
