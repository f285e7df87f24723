/*
 * Adds the stun ahead of the strike, whose damage grows with the number of dead heroes.
 */
namespace KalnBattle;

/// <summary>Stuns the target, and deals more damage for every fallen hero.</summary>
public sealed class GrudgemaulAbility() : AActiveAbility(TargetingOptions.DefaultAttackDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The bonus goes into the strike's damage formula: with an extraDmg of 5 and three dead
        // heroes it is 15, and with none it is 0.
        var grudge = DSL.Multiply(Variable(Var.extraDmg, abilityState), DSL.Count(GetDeadHeroes()));
        Execute(
            DSL.AddEffect(EffectType.Stunned, AbilityStateReference, DSL.Owner, DSL.Target, DSL.TurnsFromRounds(1))
            + Strike(DSL.Target, DSL.Sum(MinMaxDamage(abilityState), grudge)),
            entities);
    }

    private TargetsSelector GetDeadHeroes() => DSL.HeroUnits(DSL.AllDeadUnits(), UnitSelectionType.Any);
}
