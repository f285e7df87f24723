namespace KalnBattle;

public sealed class RighteousRepugnanceAbility : EmptyTriggeredAbility
{
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Melee;

    /// <summary>Enemies next to both.</summary>
    public static TargetsSelector GetAdditionalTargets(DSLFactory dsl) =>
        dsl.AdjacentEnemies(dsl.Caster, unique: true) & dsl.AdjacentUnits(dsl.Target, unique: true);
}
