namespace KalnBattle;

/// <summary>Gives extra damage against targets in vines or webs.</summary>
public sealed class ThornyVinesExtraDmgEffect() : BonusEffect(TriggeredAbilityType.ThornyVines)
{
    protected override EffectBonus? AttackDamage => Plus(
        Variable(Var.extraDmg),
        DSL.OwnerIsActor & DSL.AmountIsGreaterThanZero(DSL.EntitiesWithEffects(DSL.Tiles(DSL.Target), [EffectType.Vines, EffectType.SpiderWeb])),
        by: DSL.Caster) with { AbilityOrEffect = null };
}
