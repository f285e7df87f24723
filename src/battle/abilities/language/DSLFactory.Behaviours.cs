namespace KalnBattle;

// Methods for behaviours that choose, repeat and group others, and that publish information. The behaviours that change the battle are in DSLFactory.Attacks.cs, .Units.cs, .Effects.cs and .Abilities.cs.
public partial class DSLFactory
{
    public AbilityBehaviour Nothing() => new NoBehaviour();

    /// <summary>A behaviour written in code.</summary>
    public AbilityBehaviour Do(Action<AbilityEntities> behaviour) => new DoBehaviour(behaviour);

    public AbilityBehaviour If(IAbilityTrigger abilityTrigger, IAbilityBehaviour ifBehaviour, IAbilityBehaviour? elseBehaviour = null) =>
        new IfBehaviour(abilityTrigger, ifBehaviour, elseBehaviour);

    /// <summary>Runs the first behaviour if any entity is selected.</summary>
    public AbilityBehaviour If(ITargetsSelector selector, IAbilityBehaviour ifBehaviour, IAbilityBehaviour? elseBehaviour = null) =>
        If(AmountIsGreater(selector, Zero), ifBehaviour, elseBehaviour);

    /// <summary>Runs the first behaviour if the amount is above 0.</summary>
    public AbilityBehaviour If(IAmountFormula formula, IAbilityBehaviour ifBehaviour, IAbilityBehaviour? elseBehaviour = null) =>
        If(AmountIsGreater(formula, Zero), ifBehaviour, elseBehaviour);

    /// <param name="probability">The chance in percent.</param>
    public AbilityBehaviour Maybe(AbilityBehaviour behaviour, IAmountFormula probability) => new MaybeBehaviour(_random, this, behaviour, probability);

    /// <summary>Runs a behaviour for each entity with this chance, with one draw for each.</summary>
    /// <param name="probability">The chance in percent.</param>
    public AbilityBehaviour Maybe(Func<TargetsSelector, AbilityBehaviour> behaviourFactory, ITargetsSelector entities, IAmountFormula probability) =>
        new MaybeBehaviour(_random, this, behaviourFactory, entities, probability);

    /// <inheritdoc cref="Maybe(Func{TargetsSelector, AbilityBehaviour}, ITargetsSelector, IAmountFormula)"/>
    public AbilityBehaviour Maybe(Func<TargetsSelector, AbilityBehaviour> behaviourFactory, ITargetsSelector entities, int probability) =>
        Maybe(behaviourFactory, entities, Direct(probability));

    public AbilityBehaviour Repeat(AbilityBehaviour behaviour, IAmountFormula times) => new RepeatBehaviour(behaviour, times);

    /// <summary>Runs the behaviour for each entity, with the entity as the active target.</summary>
    public AbilityBehaviour Foreach(ITargetsSelector entities, IAbilityBehaviour behaviour) => new ForeachBehaviour(this, entities, behaviour);

    /// <summary>Runs a behaviour for each entity, built by the function. The active target stays as it is.</summary>
    public AbilityBehaviour Foreach(ITargetsSelector entities, Func<TargetsSelector, IAbilityBehaviour> function) =>
        new ForeachBehaviour(this, entities, function);

    /// <summary>Publishes all steps of the behaviour as one group.</summary>
    public AbilityBehaviour Group(IAbilityBehaviour behaviour, ITargetsSelector groupEntity, GroupType groupType) =>
        new GroupBehaviour(behaviour, groupEntity, groupType, _events);

    /// <inheritdoc cref="Group(IAbilityBehaviour, ITargetsSelector, GroupType)"/>
    public AbilityBehaviour Group(Action behaviour, ITargetsSelector groupEntity, GroupType groupType) =>
        new GroupBehaviour(behaviour, groupEntity, groupType, _events);

    /// <summary>Runs the behaviour as an atomic group: other abilities react only at its end.</summary>
    public AbilityBehaviour AtomicGroup(GroupType groupType, AbilityBehaviour behaviour) => new AtomicGroupBehaviour(behaviour, groupType, _operationProcessor);

    /// <inheritdoc cref="AtomicGroup(GroupType, AbilityBehaviour)"/>
    public AbilityBehaviour AtomicGroup(AbilityBehaviour behaviour) => AtomicGroup(GroupType.Ability_AtomicGroup, behaviour);

    /// <summary>Runs the action at once, as an atomic group: other abilities react only at its end.</summary>
    public void AtomicGroup(GroupType groupType, Action behaviour, IEntity? initialTarget = null) =>
        _operationProcessor.CreateAtomicGroup(groupType, behaviour, null, initialTarget, null);

    /// <summary>Clears the caches of the queries, for behaviours that depend on a very recent change.</summary>
    public AbilityBehaviour InvalidateCaches() => new InvalidateCachesBehaviour();

    /// <summary>Makes a caching selector take its value now.</summary>
    public AbilityBehaviour SetCache(ITargetsSelector selector) => new SetCacheBehaviour(selector);

    /// <summary>Makes a caching amount take its value now.</summary>
    public AbilityBehaviour SetCache(IAmountFormula formula) => new SetCacheBehaviour(formula);

    // Published information
    public AbilityBehaviour Inform(OrderedDictionary<TagKey, IAmountFormula> info) => new InformBehaviour(info);
    public AbilityBehaviour Inform(OrderedDictionary<TagKey, int> info) => new InformBehaviour(info);
    public AbilityBehaviour Inform(TagKey tag, IAmountFormula value) => Inform(new OrderedDictionary<TagKey, IAmountFormula> { { tag, value } });
    public AbilityBehaviour Inform(TagKey tag, int value) => Inform(new OrderedDictionary<TagKey, int> { { tag, value } });

    /// <summary>Publishes the id of the entity.</summary>
    public AbilityBehaviour Inform(TagKey tag, ITargetsSelector value) => Inform(tag, EntityId(value));

    /// <summary>Publishes 1 when the condition is met, else 0.</summary>
    public AbilityBehaviour Inform(TagKey tag, AbilityTrigger value) => Inform(tag, ConditionalAmount(value, One, Zero));

    public AbilityBehaviour InformWeapon(DamageProfileType? damageProfileType, bool isMelee, bool useSpecial = false)
    {
        var info = new OrderedDictionary<TagKey, int>
        {
            { TagKey.Attack_Weapon_DamageProfile, (int)(damageProfileType ?? DamageProfileType.None) },
            { TagKey.Attack_Weapon_IsMelee, isMelee ? 1 : 0 },
        };
        if (useSpecial) info.Add(TagKey.Attack_Weapon_Use_Special, 1);
        return Inform(info);
    }

    public AbilityBehaviour InformWeapon(WeaponProfile weapon, bool useSpecial = false) => InformWeapon(weapon.DamageProfileType, weapon.IsMelee, useSpecial);
}
