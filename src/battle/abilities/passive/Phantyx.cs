namespace KalnBattle;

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
