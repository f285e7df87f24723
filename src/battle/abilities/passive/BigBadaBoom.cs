/*
 * Settles two choices for the explosion of a dying owner: summoned units and those with either
 * configured id are killed outright, and damage is a percentage of each target's own maximum
 * health.
 */
namespace KalnBattle;

public sealed class BigBadaBoomAbility : DyingExplosion
{
    protected override AbilityTrigger IsKilledOutright(TargetsSelector unit) =>
        DSL.HasTrait(unit, UnitTrait.Summon) | DSL.IsUnitWithId(unit, Config.GetStringConstant(Const.unitId))
        | DSL.IsUnitWithId(unit, Config.GetStringConstant(Const.unitId_2));

    protected override AbilityBehaviour Damage(TargetsSelector unit) => DSL.AttackWithAbilityDamage(
        DSL.Owner, unit, DSL.PercentageOf(DSL.StatAmount(unit, StatType.Health, StatPart.Maximum), Constant(Const.dmgPct)), GetDamageProfile(), GetHits(),
        AbilityType);
}
