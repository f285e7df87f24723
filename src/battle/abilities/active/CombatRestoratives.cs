/*
 * Heals a fixed list of units in one atomic group, split by trait so that each gets a single heal.
 */
namespace KalnBattle;

/// <summary>Heals the caster and adjacent friends. Units of the Dominion are healed by another amount.</summary>
public sealed class CombatRestorativesAbility() : AActiveAbility(
    new(
        true, TargetingRange.AdjacentOnly, RangedBool.False,
        TargetingRule.TargetIsHealable | TargetingRule.TargetIsFriendly | TargetingRule.CasterIsPossibleTarget),
    AbilityAttackType.Others)
{
    public ITargetsSelector HealTargets() => DSL.AdjacentFriends(DSL.Caster, DSL.CasterTile, unique: true) + DSL.Caster;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Selecting at once gives both heals the same list, without duplicates.
        var targets = DSL.Get(HealTargets().SelectUniqueUnits(entities));
        // The two trait filters exclude each other: Dominion units get hpToHeal_2, and the others
        // get hpToHeal.
        Execute(
            DSL.AtomicGroup(
                GroupType.Ability_Heal,
                DSL.Heal(DSL.Caster, DSL.UnitsWithTrait(targets, UnitTrait.Dominion), Variable(Var.hpToHeal_2, abilityState))
                + DSL.Heal(DSL.Caster, DSL.UnitsWithoutTrait(targets, UnitTrait.Dominion), Variable(Var.hpToHeal, abilityState))),
            entities);
    }
}
