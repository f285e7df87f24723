namespace KalnBattle;

public partial class RenskethAbility
{
    /// <summary>A caster that has not moved hits more often.</summary>
    public static IAmountFormula GetHitFormula(DSLFactory dsl, IAmountFormula normalHits, IAmountFormula extraHits) =>
        dsl.If(dsl.HasFlag(dsl.Caster, UnitFlag.Moved), normalHits, dsl.Sum(normalHits, extraHits));
}
