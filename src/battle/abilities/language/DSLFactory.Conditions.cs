namespace KalnBattle;

// Words for conditions.
public partial class DSLFactory
{
    // Who is who in the event
    public AbilityTrigger CasterIsTarget => new XIsYAbilityTrigger(Caster, Target);
    public AbilityTrigger OwnerIsTarget => new XIsYAbilityTrigger(Owner, Target);
    public AbilityTrigger OwnerIsCaster => new XIsYAbilityTrigger(Owner, Caster);
    public AbilityTrigger OwnerIsCasterTile => new XIsYAbilityTrigger(Owner, CasterTile);
    public AbilityTrigger OwnerIsTargetTile => new XContainsYTrigger(TargetTiles, Owner);
    public AbilityTrigger CasterIsCasterTile => new XIsYAbilityTrigger(Caster, CasterTile);
    public AbilityTrigger OwnerTileIsTarget => new XIsYAbilityTrigger(MainTileOfUnits(Owner), Target);
    public AbilityTrigger OwnerOrOwnerTileIsTarget => OwnerIsTarget | OwnerTileIsTarget;

    // Amounts
    public AbilityTrigger AmountIsEqualOrGreater(ITargetsSelector selector, IAmountFormula minAmount) =>
        new AmountIsEqualOrGreaterAbilityTrigger(selector, minAmount);

    public AbilityTrigger AmountIsEqualOrGreater(IAmountFormula amount, IAmountFormula minAmount) =>
        new AmountIsEqualOrGreaterAbilityTrigger(amount, minAmount);

    public AbilityTrigger AmountIsGreater(ITargetsSelector amount, IAmountFormula minAmount) => new AmountIsGreaterAbilityTrigger(amount, minAmount);
    public AbilityTrigger AmountIsGreater(IAmountFormula amount, IAmountFormula minAmount) => new AmountIsGreaterAbilityTrigger(amount, minAmount);
    public AbilityTrigger AmountIsZero(ITargetsSelector selector) => !AmountIsEqualOrGreater(selector, One);
    public AbilityTrigger AmountIsGreaterThanZero(ITargetsSelector amount) => AmountIsGreater(amount, Zero);
    public AbilityTrigger AmountIsEqual(ITargetsSelector selector, IAmountFormula amount) => new AmountIsEqualAbilityTrigger(selector, amount);
    public AbilityTrigger AmountIsEqual(IAmountFormula amount1, IAmountFormula amount2) => new AmountIsEqualAbilityTrigger(amount1, amount2);
    public AbilityTrigger AmountIsEqual(TargetsSelector amount1, ITargetsSelector amount2) => new AmountIsEqualAbilityTrigger(amount1, amount2);
    public AbilityTrigger AmountIsEven(IAmountFormula amount) => new AmountIsEvenAbilityTrigger(amount);
    public AbilityTrigger AmountIsOdd(IAmountFormula amount) => !AmountIsEven(amount);
    public AbilityTrigger Modulo(IAmountFormula number, IAmountFormula mod, IAmountFormula result) => new ModuloAbilityTrigger(number, mod, result);

    public AbilityTrigger StatPercentageIsBelowOrEqual(ITargetsSelector unit, StatType statType, IAmountFormula percentage) =>
        new StatPercentageIsBelowOrEqualAbilityTrigger(unit, statType, percentage);

    public AbilityTrigger IsUnitWithStatAmount(ITargetsSelector unit, StatType statType, StatPart statPart, IAmountFormula amount) =>
        new UnitsWithStatEqualToTrigger(unit, statType, statPart, amount);

    public AbilityTrigger IsDamaged(ITargetsSelector unit) => !IsUnitWithStatAmount(unit, StatType.Health, StatPart.Missing, Zero);

    // Chance, conditions written in code, lists
    public AbilityTrigger Maybe(int chance) => Maybe(Direct(chance));
    public AbilityTrigger Maybe(IAmountFormula chance) => new MaybeTrigger(_state, _random, chance);
    public AbilityTrigger Is(Func<AbilityEntities, bool> condition) => new IsTrigger(condition);
    public AbilityTrigger Cache(AbilityTrigger trigger) => new CacheTrigger(trigger);
    public AbilityTrigger AreEqual(IStringFormula a, IStringFormula b) => new StringAreEqualTrigger(a, b);
    public AbilityTrigger AreEqual(ITargetsSelector entity1, ITargetsSelector entity2) => new XIsYAbilityTrigger(entity1, entity2);
    public AbilityTrigger AreEquivalent(ITargetsSelector targets1, ITargetsSelector targets2) => new AreEquivalentAbilityTrigger(targets1, targets2);

    /// <summary>The first of the elements is in the list.</summary>
    public AbilityTrigger Contains(ITargetsSelector list, ITargetsSelector elements) => new XContainsYTrigger(list, elements);

    /// <summary>The condition holds while one of the list is the active target.</summary>
    public AbilityTrigger Any(ITargetsSelector list, AbilityTrigger trigger) => new XAnyYTrigger(list, trigger);

    public AbilityTrigger IsEntityWithIdTarget(EntityId entityId) => new IsEntityWithIdAbilityTrigger(entityId, false);

    // The state of a unit
    public AbilityTrigger OwnerIsAlive() => _isAlive;
    public AbilityTrigger HasFlag(ITargetsSelector unit, UnitFlag flag) => new HasFlagAbilityTrigger(unit, flag, true);

    /// <summary>Does not hold without a unit, either.</summary>
    public AbilityTrigger DoesNotHaveFlag(ITargetsSelector unit, UnitFlag flag) => new HasFlagAbilityTrigger(unit, flag, false);

    public AbilityTrigger CanBeDisplaced(ITargetsSelector unit) =>
        !HasTrait(unit, UnitTrait.Hulking) & !HasTrait(unit, UnitTrait.Immovable) & !HasTrait(unit, UnitTrait.BigTarget);

    public AbilityTrigger IsObjectOrSteppable(ITargetsSelector selector) => HasTrait(selector, UnitTrait.Steppable) | HasTrait(selector, UnitTrait.Object);
    public AbilityTrigger IsLikeFlying(ITargetsSelector unit) => HasTrait(unit, UnitTrait.Flying) | HasTrait(unit, UnitTrait.Burrow);
    public AbilityTrigger IsHero(ITargetsSelector unit) => HasTrait(unit, UnitTrait.Hero);

    /// <summary>All of them can be targeted; holds without units, too.</summary>
    public AbilityTrigger IsTargetable(ITargetsSelector unit) =>
        AmountIsEqual(Units(unit, true, UnitSelectionType.OnlyTargetable), Units(unit, true, UnitSelectionType.Any));

    public AbilityTrigger IsMechanical(ITargetsSelector unit, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) =>
        AmountIsEqualOrGreater(MechanicalUnits(unit, selectionType), One);

    public AbilityTrigger IsUnitWithId(ITargetsSelector unit, string id, bool withoutLevel = false) => new IsUnitWIthIdTrigger(unit, id, withoutLevel);
    public AbilityTrigger IsUnitWithVisualId(ITargetsSelector unit, string id) => new IsUnitWithVisualIdTrigger(unit, id);

    // Places and turns
    public AbilityTrigger HasAdjacentEnemies(ITargetsSelector unit, ITargetsSelector unitTile, bool includeSteppableOrObjects)
    {
        var enemies = Enemies(unit, AdjacentUnits(unitTile, true));
        return AmountIsEqualOrGreater(includeSteppableOrObjects ? enemies : NonSteppableOrObjectUnits(enemies), Direct(1));
    }

    /// <summary>Steppable units and objects count.</summary>
    public AbilityTrigger HasAdjacentFriends(ITargetsSelector unit, ITargetsSelector unitTile) =>
        AmountIsEqualOrGreater(Friends(unit, AdjacentUnits(unitTile, true)), Direct(1));

    public AbilityTrigger IsMeleePosition() => _isMeleePosition;
    public AbilityTrigger IsRangedPosition() => !IsMeleePosition();
    public AbilityTrigger IsTurnOf(ITargetsSelector selector) => new IsTurnOfUnitTrigger(selector);
    public AbilityTrigger IsOwnersTurn() => _isOwnersTurn;

    // Abilities
    public AbilityTrigger AreEqual(IAbilityTypeSelector x, IAbilityTypeSelector y) => new AbilitiesAreEqualTrigger(x, y);
    public AbilityTrigger AreEqual(IAbilityTypeSelector x, AbilityOrEffect y) => AreEqual(x, Direct(y));
    public AbilityTrigger CurrentAbilityIs(AbilityOrEffect abilityOrEffect) => AreEqual(CurrentAbility, abilityOrEffect);
    public AbilityTrigger TriggeringEffectIs(EffectType effectType) => AreEqual(TriggeringAbility, effectType);
}
