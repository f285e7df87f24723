/*
 * Strikes the target and one randomly picked enemy beside the caster, each with its own hit count,
 * inside one atomic group.
 */
namespace KalnBattle;

/// <summary>Also attacks one more enemy next to the caster.</summary>
public sealed class BringerOfDespairAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// The target is taken out, so that it can't be picked as its own bonus target.
    /// </summary>
    public ITargetsSelector GetValidBonusTargets() => DSL.Damageable(DSL.AdjacentEnemies(DSL.Owner, DSL.CasterTile, unique: true)) - DSL.Target;
    public int GetHitsToMainTarget() => GetHits();
    public int GetHitsToBonusTarget() => GetHits2();
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);
    /// <summary>
    /// Needs a damage profile in the configuration, as Value throws on null.
    /// </summary>
    public new DamageProfileType GetDamageProfile() => Config.GetDamageProfile()!.Value;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var bonusTarget = DSL.PickRandomly(GetValidBonusTargets(), 1, includeTaunt: true);
        ExecuteAtomic(
            Strike(DSL.Target, MinMaxDamage(abilityState), profile: GetDamageProfile())
            & Strike(bonusTarget, MinMaxDamage(abilityState), DSL.Direct(GetHitsToBonusTarget()), GetDamageProfile()),
            entities, GroupType.BringerOfDespair_Attacks);
    }
}
