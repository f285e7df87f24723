namespace KalnBattle;

/// <summary>Enemy thessiks in range deal less psychic damage.</summary>
public sealed class ShadowInTheVoid_LessDmg_Effect() : BonusEffect(TriggeredAbilityType.ShadowInTheVoid_AddEffect)
{
    protected override RefreshEffectTrigger[] GetRefreshTriggers() => WhenUnitsMove;

    protected override TargetsSelector Targets => DSL.UnitsNotFromFaction(
        DSL.UnitsWithTrait(DSL.SurroundingEnemies(DSL.Owner, Constant(Const.range), unique: true), UnitTrait.Thessik), UnitFaction.Vharrids);

    // The configured percentage is negative, so the bonus lowers the damage.
    protected override EffectBonus? AttackDamage =>
        PercentMore(Constant(Const.dmgPct), DSL.OwnerIsActor & DSL.DamageProfileIs(DamageProfileType.Psychic));
}
