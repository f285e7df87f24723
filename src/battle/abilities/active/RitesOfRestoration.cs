/*
 * Heals living friends around the caster and brings fallen ones back onto free tiles beside it.
 * The check on the caster and the execution use the same selectors, so a change to one of these
 * affects both when the ability is offered and what it does. Either half alone is enough to make
 * it usable.
 */
namespace KalnBattle;

/// <summary>Heals the caster and its friends around, and resurrects some dead units next to the caster.</summary>
public sealed class RitesOfRestorationAbility() : AActiveAbility(
    new(
        true, TargetingRange.AdjacentOnly, RangedBool.False,
        TargetingRule.AddCasterIfMatchesDynamicRule | TargetingRule.TargetIsHealable | TargetingRule.TargetIsFriendly | TargetingRule.CasterIsPossibleTarget),
    AbilityAttackType.Others)
{
    public TargetsSelector GetHealTargets() => DSL.Healable(DSL.Caster + DSL.AdjacentFriends(DSL.Caster, DSL.CasterTiles, unique: true));
    public TargetsSelector GetResurrectTiles() => DSL.CanAddUnit(DSL.AdjacentTiles(DSL.CasterTile));

    /// <summary>
    /// Only fallen friends with Dominion and without Mechanical qualify. Any is passed at each
    /// step, as the units are dead.
    /// </summary>
    public TargetsSelector GetPossibleResurrectTargets()
    {
        var fallen = DSL.Friends(DSL.Owner, DSL.AllDeadUnits(), UnitSelectionType.Any);
        return DSL.UnitsWithoutTrait(DSL.UnitsWithTrait(fallen, UnitTrait.Dominion, UnitSelectionType.Any), UnitTrait.Mechanical, UnitSelectionType.Any);
    }

    /// <summary>
    /// Heroes and summons are kept as separate pools because each has its own limit in the
    /// execution.
    /// </summary>
    public TargetsSelector GetPossibleResurrectHeroTargets() =>
        DSL.UnitsWithTrait(GetPossibleResurrectTargets(), UnitTrait.Hero, UnitSelectionType.Any);

    public TargetsSelector GetPossibleResurrectSummonTargets() =>
        DSL.UnitsWithTrait(GetPossibleResurrectTargets(), UnitTrait.Summon, UnitSelectionType.Any);

    protected override TargetingRule GetDynamicInvalidCasterReason(IEntity caster, List<IEntity> casterTiles)
    {
        // The selectors need entities to be counted, so the check builds a set in which the caster
        // is also target and owner. A caster without tiles gets a null casterTile.
        var entities = new AbilityEntities(
            caster: caster, actor: caster, target: caster, owner: caster, casterTile: casterTiles.Count > 0 ? casterTiles[0] : null, casterTiles: casterTiles,
            targetTiles: casterTiles);
        var canHeal = GetHealTargets().Count(entities) > 0;
        // Resurrecting takes both a fallen unit and a free tile; with either count at 0, only
        // healing can make the ability valid.
        var canResurrect = (GetPossibleResurrectHeroTargets() + GetPossibleResurrectSummonTargets()).Count(entities) > 0 && GetResurrectTiles().Count(entities) > 0;
        return canHeal || canResurrect ? TargetingRule.None : TargetingRule.TargetMatchesDynamicRule;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The draws are separate, so many fallen summons cannot crowd out the heroes.
        var returning = DSL.PickRandomly(GetPossibleResurrectHeroTargets(), Constant(Const.nrOfHeroes))
            + DSL.PickRandomly(GetPossibleResurrectSummonTargets(), Constant(Const.nrOfSummons));
        // Returning units get their health from Var.hp, not from the heal, which stands first.
        Execute(
            DSL.Heal(DSL.Caster, GetHealTargets(), Variable(Var.hpToHeal, abilityState))
            & DSL.Resurrect(returning, GetResurrectTiles(), Variable(Var.hp, abilityState), HealType.NonMechanical, AbilityType),
            entities);
    }
}
