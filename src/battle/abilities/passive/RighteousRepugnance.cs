namespace KalnBattle;

public sealed class RighteousRepugnanceAbility : EmptyTriggeredAbility
{
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Melee;

    /// <summary>The enemies next to both caster and target.</summary>
    public static TargetsSelector GetAdditionalTargets(DSLFactory dsl) =>
        dsl.AdjacentEnemies(dsl.Caster, unique: true) & dsl.AdjacentUnits(dsl.Target, unique: true);
}
