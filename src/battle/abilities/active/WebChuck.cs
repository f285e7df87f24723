/*
 * Pairs a physical attack on the target alone with a SpiderWeb effect on the surrounding tiles, so
 * units beside the target get webs under them but are not hit by the attack.
 */
namespace KalnBattle;

/// <summary>Throws a web onto the target and all tiles around it.</summary>
public sealed class WebChuckAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.Others)
{
    public IAmountFormula DamageAmount(AbilityState abilityState) => DmgDamage(abilityState);
    /// <summary>
    /// Without includeCenter the target's own tile would get no web.
    /// </summary>
    public TargetsSelector GetSpiderWebTilesSelector() => DSL.SurroundingTiles(DSL.Target, includeCenter: true);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.AttackWithAbilityDamage(DSL.Caster, DSL.Target, DamageAmount(abilityState), AbilityType, DamageType.Physical)
        & DSL.AddEffect(EffectType.SpiderWeb, AbilityStateReference, GetSpiderWebTilesSelector());
}
