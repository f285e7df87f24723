namespace KalnBattle;

/// <summary>An effect with a range around units with a certain trait, its carriers.</summary>
public interface IAuraEffect
{
    UnitTrait GetTrait();
    IAmountFormula GetMaxRange();

    /// <summary>The current range around the carrier, which is the owner in this formula.</summary>
    IAmountFormula GetCurrentRange();

    /// <inheritdoc cref="GetCurrentRange"/>
    IAmountFormula GetNextTurnRange();
}
