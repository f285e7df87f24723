namespace KalnBattle;

/// <summary>Active while the owner has not moved and no enemy is adjacent.</summary>
public sealed class InescapableAccuracyEffect() : StaticStatModifierEffect(TriggeredAbilityType.InescapableAccuracy)
{
    protected override AbilityTrigger ActiveWhen => TakesAim(DSL);

    internal static AbilityTrigger TakesAim(DSLFactory dsl) =>
        !dsl.HasFlag(dsl.Owner, UnitFlag.Moved) & dsl.AmountIsZero(dsl.AdjacentEnemies(dsl.Owner, unique: true));
}

/// <summary>Nothing lowers the number of hits of the owner's ranged attacks while the owner has not moved and no enemy is adjacent.</summary>
public sealed class InescapableAccuracy_OverridHitsEffect() : BonusEffect(TriggeredAbilityType.InescapableAccuracy)
{
    protected override AbilityTrigger ActiveWhen => InescapableAccuracyEffect.TakesAim(DSL);

    protected override EffectBonus? AttackHits
    {
        get
        {
            var abilityHits = RenskethAbility.GetHitFormula(
                DSL, DSL.ConfigConst(ActiveAbilityType.Rensketh, DSL.Owner, Const.nrOfHits),
                DSL.ConfigConst(ActiveAbilityType.Rensketh, DSL.Owner, Const.extraHit));
            return EffectBonus.ForOverride(
                OwnerAttacksFromAfar,
                DSL.ConditionalAmount(DSL.TriggeringAbilityIs(ActiveAbilityType.Rensketh), abilityHits, DSL.RangedWeaponHits(DSL.Caster)), null, null);
        }
    }
}
