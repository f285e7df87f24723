/*
 * Adapts overwatch reactivation with extra damage from a variable and a wider set of accepted
 * deaths.
 */
namespace KalnBattle;

public sealed class EarlyWarningOverride_ReactivateOverwatchEffect() : AReactivateOverwatchEffect(ActiveAbilityType.EarlyWarningOverride)
{
    protected override EffectType GetHitReductionEffectType() => EffectType.EarlyWarningOverride_HitReduction;
    protected override IAmountFormula GetOverwatchExtraDamage(AbilityState abilityState) => Variable(Var.extraDmg);

    /// <summary>
    /// Without this addition, a kill by the added hits of CyclicPulseBlaster would depend on the
    /// base reasons alone.
    /// </summary>
    protected override AbilityTrigger LegitDeathReasons() =>
        base.LegitDeathReasons() | DSL.HasDeathReason(DSL.Target, DamageReason.Ability, EffectType.CyclicPulseBlaster_AdditionalHits);
}

public sealed class EarlyWarningOverride_VisualEffect() : NoneEffect(ActiveAbilityType.EarlyWarningOverride);
