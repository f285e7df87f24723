namespace KalnBattle;

// Words for steps that choose, repeat and group others, and that tell the output something. The other files have the words
// for what steps do: DSLFactory.Attacks.cs, .Units.cs, .Effects.cs and .Abilities.cs.
public partial class DSLFactory
{
    public AbilityBehaviour Nothing() => new NoBehaviour();

    /// <summary>A step written in code.</summary>
    public AbilityBehaviour Do(Action<AbilityEntities> behaviour) => new DoBehaviour(behaviour);

    public AbilityBehaviour If(IAbilityTrigger abilityTrigger, IAbilityBehaviour ifBehaviour, IAbilityBehaviour? elseBehaviour = null) =>
        new IfBehaviour(abilityTrigger, ifBehaviour, elseBehaviour);

    /// <summary>If anything is selected.</summary>
    public AbilityBehaviour If(ITargetsSelector selector, IAbilityBehaviour ifBehaviour, IAbilityBehaviour? elseBehaviour = null) =>
        If(AmountIsGreater(selector, Zero), ifBehaviour, elseBehaviour);

    /// <summary>If the amount is above 0.</summary>
    public AbilityBehaviour If(IAmountFormula formula, IAbilityBehaviour ifBehaviour, IAbilityBehaviour? elseBehaviour = null) =>
        If(AmountIsGreater(formula, Zero), ifBehaviour, elseBehaviour);

    /// <param name="probability">In percent.</param>
    public AbilityBehaviour Maybe(AbilityBehaviour behaviour, IAmountFormula probability) => new MaybeBehaviour(_random, this, behaviour, probability);

    /// <summary>For each entity by a draw of its own.</summary>
    /// <param name="probability">In percent.</param>
    public AbilityBehaviour Maybe(Func<TargetsSelector, AbilityBehaviour> behaviourFactory, ITargetsSelector entities, IAmountFormula probability) =>
        new MaybeBehaviour(_random, this, behaviourFactory, entities, probability);

    /// <inheritdoc cref="Maybe(Func{TargetsSelector, AbilityBehaviour}, ITargetsSelector, IAmountFormula)"/>
    public AbilityBehaviour Maybe(Func<TargetsSelector, AbilityBehaviour> behaviourFactory, ITargetsSelector entities, int probability) =>
        Maybe(behaviourFactory, entities, Direct(probability));

    public AbilityBehaviour Repeat(AbilityBehaviour behaviour, IAmountFormula times) => new RepeatBehaviour(behaviour, times);

    /// <summary>With each entity as the active target.</summary>
    public AbilityBehaviour Foreach(ITargetsSelector entities, IAbilityBehaviour behaviour) => new ForeachBehaviour(this, entities, behaviour);

    /// <summary>The function is given each entity. The active target stays as it is.</summary>
    public AbilityBehaviour Foreach(ITargetsSelector entities, Func<TargetsSelector, IAbilityBehaviour> function) =>
        new ForeachBehaviour(this, entities, function);

    /// <summary>Shows what the step does as one group of the output.</summary>
    public AbilityBehaviour Group(IAbilityBehaviour behaviour, ITargetsSelector groupEntity, GroupType groupType) =>
        new GroupBehaviour(behaviour, groupEntity, groupType, _events);

    /// <inheritdoc cref="Group(IAbilityBehaviour, ITargetsSelector, GroupType)"/>
    public AbilityBehaviour Group(Action behaviour, ITargetsSelector groupEntity, GroupType groupType) =>
        new GroupBehaviour(behaviour, groupEntity, groupType, _events);

    /// <summary>Others react to what the step does only when all of it is done.</summary>
    public AbilityBehaviour AtomicGroup(GroupType groupType, AbilityBehaviour behaviour) => new AtomicGroupBehaviour(behaviour, groupType, _operationProcessor);

    /// <inheritdoc cref="AtomicGroup(GroupType, AbilityBehaviour)"/>
    public AbilityBehaviour AtomicGroup(AbilityBehaviour behaviour) => AtomicGroup(GroupType.Ability_AtomicGroup, behaviour);

    /// <summary>Runs at once: what it does forms one group, and only then others react to it.</summary>
    public void AtomicGroup(GroupType groupType, Action behaviour, IEntity? initialTarget = null) =>
        _operationProcessor.CreateAtomicGroup(groupType, behaviour, null, initialTarget, null);

    /// <summary>Makes the queries look again, where a step goes by what has just changed.</summary>
    public AbilityBehaviour InvalidateCaches() => new InvalidateCachesBehaviour();

    /// <summary>Makes a selection that remembers what it found first do so now.</summary>
    public AbilityBehaviour SetCache(ITargetsSelector selector) => new SetCacheBehaviour(selector);

    /// <summary>Makes an amount that remembers what it was first do so now.</summary>
    public AbilityBehaviour SetCache(IAmountFormula formula) => new SetCacheBehaviour(formula);

    // What the output is told
    public AbilityBehaviour Inform(OrderedDictionary<TagKey, IAmountFormula> info) => new InformBehaviour(info);
    public AbilityBehaviour Inform(OrderedDictionary<TagKey, int> info) => new InformBehaviour(info);
    public AbilityBehaviour Inform(TagKey tag, IAmountFormula value) => Inform(new OrderedDictionary<TagKey, IAmountFormula> { { tag, value } });
    public AbilityBehaviour Inform(TagKey tag, int value) => Inform(new OrderedDictionary<TagKey, int> { { tag, value } });

    /// <summary>The id of the entity.</summary>
    public AbilityBehaviour Inform(TagKey tag, ITargetsSelector value) => Inform(tag, EntityId(value));

    /// <summary>1 while the condition holds, else 0.</summary>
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
