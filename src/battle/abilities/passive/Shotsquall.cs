/*
 * Builds the target set of a spreading ranged attack: the target itself, plus the enemies beside
 * it that lie within the given range of the owner and are not obscured from it.
 */
namespace KalnBattle;

/// <summary>The owner's ranged attacks also hit enemies next to the target.</summary>
public sealed class ShotsquallAbility : EmptyTriggeredAbility
{
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Ranged;

    public static TargetsSelector GetAdditionalTargets(DSLFactory dsl, IAmountFormula range) =>
        dsl.SurroundingEnemies(dsl.Owner, range, unique: true) & dsl.Unobscured(dsl.Owner, dsl.Enemies(dsl.Caster, dsl.AdjacentUnits(dsl.Target, unique: true)));

    public static TargetsSelector GetAllTargets(DSLFactory dsl, IAmountFormula range) => dsl.Target + GetAdditionalTargets(dsl, range);
}
