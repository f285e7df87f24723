/*
 * Strikes one enemy and puts an effect on the caster that carries the growing bonus. The strike is
 * given the plain damage range, and the percentage is worked out in
 * MartialInspiration_ExtraDamageEffect.
 */
namespace KalnBattle;

/// <summary>Deals more damage for each turn in which the caster has attacked.</summary>
public sealed class MartialInspirationAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.Others)
{
    /// <summary>
    /// Ignores the count, so earlier uses do not bar another.
    /// </summary>
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => true;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        AddEffect(EffectType.MartialInspiration_ExtraDamage, DSL.Caster, DSL.One) & Strike(DSL.Target, MinMaxDamage(abilityState)), entities);

    /// <summary>
    /// Asks the effect class for the percentage, so the text cannot drift from its formula.
    /// </summary>
    public override Dictionary<AbilityParam, int> GetLocalizationData(AbilityState abilityState, AbilityEntities entities) => new()
    {
        { AbilityLocaParamType.extraDmgPctCurrent, MartialInspiration_ExtraDamageEffect.GetBuffPct(DSL, Config, abilityState).Calculate(entities) },
    };
}
