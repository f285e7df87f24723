/*
 * Looks for webs on the target's tile, not on the target itself, and adds damage only when the
 * owner attacks.
 */
namespace KalnBattle;

/// <summary>Gives extra damage against targets in webs.</summary>
public sealed class SpiderWebExtraDamageEffect() : BonusEffect(TriggeredAbilityType.SpiderWeb)
{
    protected override EffectBonus? AttackDamage =>
        Plus(Variable(Var.extraDmg), OwnerAttacks & DSL.AmountIsGreaterThanZero(WebsOfTarget), by: WebsOfTarget);

    private TargetsSelector WebsOfTarget => DSL.EntitiesWithEffects(DSL.Tiles(DSL.Target), [EffectType.SpiderWeb]);
}
