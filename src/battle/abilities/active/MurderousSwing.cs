namespace KalnBattle;

/// <summary>Strikes all enemies around the caster, one alone the harder.</summary>
public sealed class MurderousSwingAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula GetCorrectDamage(AbilityState abilityState, IAmountFormula adjacentUnits, bool isPrediction) => DSL.If(
        DSL.AmountIsGreater(adjacentUnits, DSL.One), GetMultipleUnitsDamage(abilityState, isPrediction), GetSingleUnitDamage(abilityState, isPrediction));

    public IAmountFormula GetMultipleUnitsDamage(AbilityState abilityState, bool isPrediction) => MinMaxDamage(abilityState, isPrediction);

    public IAmountFormula GetSingleUnitDamage(AbilityState abilityState, bool isPrediction) =>
        DSL.Sum(GetMultipleUnitsDamage(abilityState, isPrediction), Variable(Var.extraDmg, abilityState));

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var enemies = DSL.AdjacentEnemies(DSL.Caster, unique: true);
        // Before anybody falls: the last one left was not alone.
        var count = DSL.Get(enemies.Count(entities));
        Execute(Strike(enemies, GetCorrectDamage(abilityState, count, isPrediction: false)), entities);
    }
}
