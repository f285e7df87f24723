namespace KalnBattle;

/// <summary>Strikes all enemies around the caster. A single enemy takes extra damage.</summary>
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
        // The enemies are counted before the strike. Otherwise the last survivor would count as a single enemy.
        var count = DSL.Get(enemies.Count(entities));
        Execute(Strike(enemies, GetCorrectDamage(abilityState, count, isPrediction: false)), entities);
    }
}
