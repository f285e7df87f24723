namespace KalnBattle;

/// <summary>Puts the target into a cage. A target with an enemy's shield, such as another cage, is not valid.</summary>
public sealed class GlimbrassCageAbility() : ADeprecatedActiveAbility(
    TargetingOptions.CustomKalnNormalAttackOptions(TargetingRule.TargetMatchesDynamicRule), AbilityAttackType.Others)
{
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target?.HasEnemyShield() == true ? TargetingRule.TargetMatchesDynamicRule : TargetingRule.None;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.AddEffect(EffectType.GlimbrassCage_Effect, AbilityStateReference, DSL.Target, 4);
}
