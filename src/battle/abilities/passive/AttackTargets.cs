namespace KalnBattle;

// Their owners' regular attacks use their numbers, and strike more units than the target.

public sealed class RighteousRepugnanceAbility : EmptyTriggeredAbility
{
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Melee;

    /// <summary>Enemies next to both.</summary>
    public static TargetsSelector GetAdditionalTargets(DSLFactory dsl) =>
        dsl.AdjacentEnemies(dsl.Caster, unique: true) & dsl.AdjacentUnits(dsl.Target, unique: true);
}

public sealed class PhantyxAbility : EmptyTriggeredAbility
{
    /// <summary>One unit behind the target, as the caster sees it.</summary>
    /// <param name="useRandomness">Any of them, not the first.</param>
    public static TargetsSelector GetUnitBehindTarget(DSLFactory dsl, bool useRandomness)
    {
        var units = dsl.Units(dsl.TileBehindFilled(dsl.CasterTile, dsl.Target), unique: true);
        return dsl.First(useRandomness ? dsl.Randomize(units) : units, 1);
    }
}
