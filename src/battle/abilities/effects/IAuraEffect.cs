namespace KalnBattle;

/// <summary>An effect that reaches as far as the units with its trait carry it.</summary>
public interface IAuraEffect
{
    UnitTrait GetTrait();
    IAmountFormula GetMaxRange();

    /// <summary>For the owner that is asked about, the carrier.</summary>
    IAmountFormula GetCurrentRange();

    /// <inheritdoc cref="GetCurrentRange"/>
    IAmountFormula GetNextTurnRange();
}
