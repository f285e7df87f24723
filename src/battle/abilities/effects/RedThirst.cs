namespace KalnBattle;

/// <summary>While the unit is badly wounded. All numbers are those of the unit's own ability.</summary>
public sealed class RedThirst_ExtraDamageAndHitEffect() : BonusEffect(TriggeredAbilityType.RedThirst)
{
    protected override AbilityTrigger ActiveWhen =>
        DSL.StatPercentageIsBelowOrEqual(DSL.Owner, StatType.Health, DSL.ConfigConst(TriggeredAbilityType.RedThirst, DSL.Owner, Const.healthPct));

    protected override EffectBonus? AttackDamage =>
        Plus(DSL.ConfigVar(TriggeredAbilityType.RedThirst, DSL.Owner, Var.extraDmg), OwnerAttacks) with { AbilityOrEffect = null };

    protected override EffectBonus? AttackHits =>
        Plus(DSL.ConfigConst(TriggeredAbilityType.RedThirst, DSL.Owner, Const.extraHit), OwnerAttacks & IsCharging) with { AbilityOrEffect = null };
}
