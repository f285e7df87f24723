using KalnCore;

namespace KalnBattle;

/// <summary>
/// The methods with which abilities and effects are written. They build conditions, selectors, amounts and behaviours. Each part has its own file; this one has
/// the shared fields and the events. Methods return new objects, which may keep a state for as long as they live. Only properties without arguments may return
/// shared ones.
/// </summary>
public partial class DSLFactory
{
    /// <summary>The text for [Obsolete] attributes on methods of this class.</summary>
    public const string OBSOLETE_KALN_REASON = "Kaln function should not be used anymore";

    private readonly IMatchState _state;
    private readonly IPseudoRNG _random;
    private readonly IStreamDispatcher _events;
    private readonly IBattleQuery _battleQuery;

    // These services need the factory themselves, so they are set later, by Init.
    private IAttackQuery _attackQuery = null!;
    private IEffectsQuery _effectsQuery = null!;
    private IEffectsDatabase _effectsDatabase = null!;
    private IOperationProcessor _operationProcessor = null!;
    private IAbilitiesDatabase _abilitiesDatabase = null!;
    private IUtilitiesDatabase _utilitiesDatabase = null!;
    private ITargetingQuery _targetingQuery = null!;
    private IEntityServices _entityServices = null!;

    private readonly TargetsSelector _allTiles;
    private readonly TargetsSelector _allAliveUnits;
    private readonly TargetsSelector _currentTurnUnits;
    private readonly AbilityTrigger _isMeleePosition;
    private readonly AbilityTrigger _isAlive;
    private readonly AbilityTrigger _isOwnersTurn;

    public readonly IAmountFormula Zero = new DirectAmount(0);
    public readonly IAmountFormula One = new DirectAmount(1);
    public readonly IAmountFormula Two = new DirectAmount(2);
    public readonly IAmountFormula OneHundred = new DirectAmount(100);
    public readonly IAmountFormula MinusOne = new DirectAmount(-1);

    /// <summary>The damage that the previous behaviour dealt, for one that is chained to it. <see cref="ResultHeal"/> is the same for healing.</summary>
    public readonly IAmountFormula ResultDamage = new ResultDamage();

    /// <inheritdoc cref="ResultDamage"/>
    public readonly IAmountFormula ResultHeal = new ResultHeal();

    /// <summary>The total damage of the event.</summary>
    public readonly IAmountFormula TotalDamage = new CurrentDamageFormula();

    public readonly AbilityTrigger True = new TrueAbilityTrigger();
    public readonly AbilityTrigger False = !new TrueAbilityTrigger();

    /// <summary>Whether nothing is on the tile that owns the ability.</summary>
    public readonly AbilityTrigger IsOwnerEmpty = new IsOwnerEmptyTrigger();

    public readonly AbilityTrigger HasOwnersActiveAbilityBeenUsed = new HasActiveAbilityBeenUsedByOwnerAbilityTrigger();
    public readonly AbilityTrigger No = new NoTrigger();
    public readonly AbilityTrigger Never = new NoTrigger();
    public readonly AbilityTrigger Yes = new YesTrigger();

    public readonly IAbilityTypeSelector CurrentAbility = new CurrentAbilitySelector();
    public readonly IAbilityTypeSelector TriggeringAbility = new TriggeringAbilitySelector();
    public readonly IAbilityTypeSelector ParentAbility = new ParentAbilitySelector();

    private IKalnLogger Logger => _entityServices.Logger;

    internal void LogError(string message) => Logger.Log(message, LogTopic.BattleLogic, LogLevel.Error);

    public DSLFactory(IMatchState state, IPseudoRNG random, IStreamDispatcher events, IBattleQuery battleQuery)
    {
        _state = state;
        _random = random;
        _events = events;
        _battleQuery = battleQuery;

        Caster = new CasterSelector(state);
        CasterTile = new CasterTileSelector(state);
        CasterTiles = new CasterTileSelector(state);
        Owner = new OwnerSelector(state);
        Effect = new EffectSelector(state);
        Target = new TargetSelector(state);
        ActiveTarget = new ActiveTargetSelector(state);
        PreviousActiveTarget = new PreviousActiveTargetSelector(state);
        TargetTiles = new TargetTilesSelector(state);
        Actor = new ActorSelector(state);
        UnitFeetTiles = new CasterBossPlatformSelector(state);

        _allTiles = new AllTilesSelector(state, false);
        _allAliveUnits = new AllAliveUnitsSelector(state, battleQuery);
        _currentTurnUnits = new CurrentTurnUnitsSelector(state);
        _isAlive = new OwnerIsAliveAbilityTrigger(state);
        _isMeleePosition = new IsMeleePositionAbilityTrigger(battleQuery);
        _isOwnersTurn = new IsTurnOfUnitTrigger(Owner);
        OnOwnerAbilityInit = On(EventTriggerType.AbilityInit, false) & OwnerIsActor;
    }

    /// <summary>Sets the services that are built after the factory. Abilities are built only after that.</summary>
    public void Init(
        IEffectsDatabase effectsDatabase, IOperationProcessor operationProcessor, IAbilitiesDatabase abilitiesDatabase, IUtilitiesDatabase utilitiesDatabase,
        ITargetingQuery targetingQuery, IAttackQuery attackQuery, IEffectsQuery effectsQuery, IEntityServices entityServices)
    {
        _effectsDatabase = effectsDatabase;
        _operationProcessor = operationProcessor;
        _abilitiesDatabase = abilitiesDatabase;
        _utilitiesDatabase = utilitiesDatabase;
        _targetingQuery = targetingQuery;
        _attackQuery = attackQuery;
        _effectsQuery = effectsQuery;
        _entityServices = entityServices;
    }

    // The entities of the event, as explained in AbilityEntities.
    public TargetsSelector Owner { get; }
    public TargetsSelector Effect { get; }
    public TargetsSelector Actor { get; }
    public TargetsSelector Caster { get; }
    public TargetsSelector CasterTile { get; }
    public TargetsSelector CasterTiles { get; }
    public TargetsSelector Target { get; }
    public TargetsSelector ActiveTarget { get; }
    public TargetsSelector PreviousActiveTarget { get; }
    public TargetsSelector TargetTiles { get; }
    public TargetsSelector UnitFeetTiles { get; }

    /// <summary>The event in which the owner receives the ability.</summary>
    public AbilityTrigger OnOwnerAbilityInit { get; }

    public AbilityTrigger OwnerIsActor => new XIsYAbilityTrigger(Owner, Actor);

    public TargetsSelector Get(IEntity? entity) => new EntitySelector(_state, entity);
    public TargetsSelector Get(List<IEntity> entities) => new EntitiesSelector(_state, entities);

    public AbilityTrigger On(EventTriggerType triggerType, bool ownerNeedsToBeAlive = true) =>
        new EventAbilityTrigger(triggerType) & (ownerNeedsToBeAlive ? _isAlive : Yes);

    public AbilityTrigger On(EventTriggerType triggerType, IAbilityTrigger ownerNeedsToBeAlive) =>
        new EventAbilityTrigger(triggerType) & (_isAlive | Not(ownerNeedsToBeAlive));

    /// <summary>Whether the event is one of these types, even when the owner is dead.</summary>
    public AbilityTrigger On(params EventTriggerType[] triggerTypes)
    {
        var trigger = Never;
        foreach (var triggerType in triggerTypes) trigger |= new EventAbilityTrigger(triggerType);
        return trigger;
    }

    public AbilityTrigger OnNormalAttackOrSmite(bool ownerNeedsToBeAlive = true) =>
        On(EventTriggerType.NormalAttack, ownerNeedsToBeAlive) | OnAttackFromAbility(TriggeredAbilityType.ThessikExtraAttack, ownerNeedsToBeAlive);

    public AbilityTrigger OnAttackFromAbility(TriggeredAbilityType abilityType, bool ownerNeedsToBeAlive = true) =>
        On(EventTriggerType.Attack, ownerNeedsToBeAlive) & TriggeringAbilityIs(abilityType);

    public AbilityTrigger OnDeathEvent(EventTriggerType triggerType, bool triggerOnOverKill, bool triggerOnSteppable) =>
        On(triggerType, false) & (triggerOnOverKill ? Yes : !TargetIsOverkilled()) & (triggerOnSteppable ? Yes : !HasTrait(Target, UnitTrait.Steppable));

    public AbilityTrigger OnDeath(bool triggerOnOverkill, bool triggerOnSteppable) =>
        OnDeathEvent(EventTriggerType.UnitDeath, triggerOnOverkill, triggerOnSteppable);

    public AbilityTrigger OnPreDeath(bool triggerOnOverkill, bool triggerOnSteppable) =>
        OnDeathEvent(EventTriggerType.PreUnitDeath, triggerOnOverkill, triggerOnSteppable);

    public AbilityTrigger OnPreDeath2(bool triggerOnOverkill, bool triggerOnSteppable) =>
        OnDeathEvent(EventTriggerType.PreUnitDeath_2, triggerOnOverkill, triggerOnSteppable);

    public AbilityTrigger TriggeringAbilityIs(AbilityOrEffect abilityType) => new AbilitiesAreEqualTrigger(TriggeringAbility, Direct(abilityType));
    public AbilityTrigger TargetIsOverkilled() => HasFlag(Target, UnitFlag.Overkilled);
    public AbilityTrigger HasTrait(ITargetsSelector unit, UnitTrait trait) => new HasTraitTrigger(unit, trait);
    public AbilityTrigger Not(IAbilityTrigger trigger) => new NegatedAbilityTrigger(trigger);
}
