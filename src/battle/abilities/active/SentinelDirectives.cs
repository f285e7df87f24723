/*
 * Ranged shot at an enemy that isn't adjacent. The weapon is informed of the profile before the
 * strike, and Pinned follows the strike.
 */
namespace KalnBattle;

/// <summary>An additional shot that pins the target and does not end the caster's turn.</summary>
public sealed class SentinelDirectivesAbility() : AActiveAbility(
    new(false, TargetingRange.FromConfig, RangedBool.True, TargetingRule.TargetIsEnemy | TargetingRule.TargetIsNotAdjacent),
    AbilityAttackType.DirectTargetAttack)
{
    public override IAbilityTrigger EndsTurn() => DSL.No;
    /// <summary>
    /// False for any caster, so using the shot doesn't count as using the active ability; EndsTurn
    /// separately keeps the turn open.
    /// </summary>
    public override bool ActiveAbilityIsUsed(IEntity caster) => false;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.InformWeapon(GetDamageProfile(), isMelee: false) + Strike(DSL.Target, MinMaxDamage(abilityState))
        + DSL.AddEffect(EffectType.Pinned, AbilityStateReference, DSL.Target),
        entities);
}
