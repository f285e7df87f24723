namespace KalnBattle;

/// <summary>Gives an extra hit to weapons with a long range against targets two tiles away.</summary>
public sealed class Pokka_ExtraHitsEffect() : BonusEffect(TriggeredAbilityType.Pokka)
{
    public const int WEAPON_MIN_RANGE = 3;
    public const int TARGET_RANGE = 2;

    protected override EffectBonus? AttackHits => Plus(
        Constant(Const.extraHit),
        DSL.OwnerIsActor & IsNormalAttack & DSL.IsRangedAttack() & DSL.AmountIsEqualOrGreater(DSL.AttackWeaponRange(), DSL.Direct(WEAPON_MIN_RANGE)) &
            DSL.AmountIsEqual(DSL.MinDistance(DSL.Caster, DSL.Target), DSL.Direct(TARGET_RANGE)),
        by: DSL.Owner);
}
