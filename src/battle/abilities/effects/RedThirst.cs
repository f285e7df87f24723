namespace KalnBattle;

/// <summary>Gives extra damage and hits to an owner with little health. The amounts come from the owner's own ability.</summary>
public sealed class RedThirst_ExtraDamageAndHitEffect() : BonusEffect(TriggeredAbilityType.RedThirst)
{
    protected override AbilityTrigger ActiveWhen =>
        DSL.StatPercentageIsBelowOrEqual(DSL.Owner, StatType.Health, DSL.ConfigConst(TriggeredAbilityType.RedThirst, DSL.Owner, Const.healthPct));

    protected override EffectBonus? AttackDamage =>
        Plus(DSL.ConfigVar(TriggeredAbilityType.RedThirst, DSL.Owner, Var.extraDmg), OwnerAttacks) with { AbilityOrEffect = null };

    protected override EffectBonus? AttackHits =>
        Plus(DSL.ConfigConst(TriggeredAbilityType.RedThirst, DSL.Owner, Const.extraHit), OwnerAttacks & IsCharging) with { AbilityOrEffect = null };
}
