namespace KalnBattle;

/// <summary>Nobody can be in two cages.</summary>
public sealed class GlimbrassCageAbility() : ADeprecatedActiveAbility(
    TargetingOptions.CustomKalnNormalAttackOptions(TargetingRule.TargetMatchesDynamicRule), AbilityAttackType.Others)
{
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target?.HasEnemyShield() == true ? TargetingRule.TargetMatchesDynamicRule : TargetingRule.None;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.AddEffect(EffectType.GlimbrassCage_Effect, AbilityStateReference, DSL.Target, 4);
}
