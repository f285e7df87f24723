/*
 * Heals the caster and adjacent friends in one atomic group, with a larger amount for units that
 * have the Chaos trait.
 */
namespace KalnBattle;

/// <summary>Heals the caster and its friends around. Units of chaos are healed more than others.</summary>
public sealed class RevitalizingMalignancyAbility() : AActiveAbility(
    new(
        true, TargetingRange.AdjacentOnly, RangedBool.False,
        TargetingRule.TargetIsHealable | TargetingRule.TargetIsFriendly | TargetingRule.CasterIsPossibleTarget),
    AbilityAttackType.Others)
{
    /// <summary>
    /// One use only: any earlier use closes the ability.
    /// </summary>
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => amountOfTimesAlreadyUsed == 0;

    /// <summary>
    /// The caster is added before the traits are filtered, so it too is left out if it has one of
    /// them.
    /// </summary>
    public TargetsSelector GetAllHealTargets() =>
        DSL.UnitsWithoutTraits(DSL.AdjacentFriends(DSL.Owner, DSL.CasterTiles, unique: true) + DSL.Owner, [UnitTrait.Dominion, UnitTrait.Mechanical]);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var amount = Variable(Var.hpToHeal, abilityState);
        // The second value is a bonus, not a total: 10 and 5 give units of chaos 15.
        var amountForChaos = DSL.Sum(amount, Variable(Var.hpToHeal_2, abilityState));
        // The two selections split the same group by one trait, so no unit gets both heals.
        ExecuteAtomic(
            DSL.Heal(DSL.Caster, DSL.UnitsWithoutTrait(GetAllHealTargets(), UnitTrait.Chaos), amount)
            + DSL.Heal(DSL.Caster, DSL.UnitsWithTrait(GetAllHealTargets(), UnitTrait.Chaos), amountForChaos),
            entities, GroupType.Ability_Heal);
    }
}
