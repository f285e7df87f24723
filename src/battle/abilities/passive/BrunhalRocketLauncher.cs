namespace KalnBattle;

/// <summary>The announced rockets hit the target and random tiles around it, and pin the units that they hit. A unit is hit by a limited number of rockets; the others land on empty tiles.</summary>
public sealed class BrunhalRocketLauncher_AttackAbility : FiredPart
{
    /// <summary>The tiles or units that are hit, one for each rocket.</summary>
    public TargetsSelector GetTargetTiles()
    {
        var around = DSL.AdjacentTiles(DSL.Target);
        var (onTarget, astray) = (Constant(Const.nrOfProjectiles), Constant(Const.nrOfProjectiles_2));
        var aimed = DSL.LimitUnitDuplications(
            DSL.Duplicate(DSL.Target, onTarget) + DSL.Cache(DSL.PickRandomly(around, astray, allowDuplicates: true)),
            Config.GetNumberConstant(Const.nrOfProjectiles_3));
        var left = DSL.Subtract(DSL.Sum(onTarget, astray), DSL.Count(aimed));
        return aimed + DSL.Cache(DSL.PickRandomly(DSL.Filter(around, !DSL.HasUnit(DSL.ActiveTarget)), left, allowDuplicates: true));
    }

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var impacts = GetTargetTiles();
        var extra = DSL.ConditionalAmount(
            DSL.HasEffect(DSL.Units(DSL.ActiveTarget, unique: true), EffectType.BrunhalRocketLauncher_SpottedTarget), Variable(Var.extraDmg, abilityState));
        return DSL.AttackWithAbilityDamage(
                DSL.Caster, impacts, DSL.Sum(MinMaxDamage(abilityState), extra), DSL.DamageProfileFromConfig(Config), Constant(Const.nrOfHits),
                ActiveAbilityType.BrunhalRocketLauncher)
            + DSL.AddEffect(EffectType.Pinned, AbilityStateReference, DSL.Caster, DSL.Units(impacts, unique: true))
            + DSL.RemoveEffect(DSL.Target, EffectType.BrunhalRocketLauncher_SpottedTarget);
    }
}
