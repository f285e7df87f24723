namespace KalnBattle;

/// <summary>Sets the target's tiles on fire and makes daemons around it take more damage. A daemon as target takes another number of hits.</summary>
public sealed class BrazierOfHolyFireAbility() : AActiveAbility(TargetingOptions.DefaultAttackDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula GetNumberOfHits(TargetsSelector target) => DSL.ConditionalAmount(DSL.HasTrait(target, UnitTrait.Daemon), GetHits2(), GetHits());
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var around = DSL.SurroundingUnits(DSL.Target, Constant(Const.range_2), unique: true, includeCenter: true);
        Execute(
            Strike(DSL.Target, MinMaxDamage(abilityState), GetNumberOfHits(DSL.Target))
            & DSL.AddEffect(EffectType.Fire, AbilityStateReference, DSL.TargetTiles)
            & AddEffect(EffectType.BrazierOfHolyFire_ExtraDmg, DSL.UnitsWithTrait(around, UnitTrait.Daemon), DSL.TurnsFromRounds(2)),
            entities);
    }
}
