namespace KalnBattle;

public sealed class PhantyxAbility : EmptyTriggeredAbility
{
    /// <summary>One of the units behind the target, seen from the caster.</summary>
    /// <param name="useRandomness">Whether the unit is chosen at random; otherwise it is the first.</param>
    public static TargetsSelector GetUnitBehindTarget(DSLFactory dsl, bool useRandomness)
    {
        var units = dsl.Units(dsl.TileBehindFilled(dsl.CasterTile, dsl.Target), unique: true);
        return dsl.First(useRandomness ? dsl.Randomize(units) : units, 1);
    }
}
